/*
 * Moves collected coins into the wallet, gives a new player the first ones and sets what a won
 * level pays. A request entity wakes CollectCurrencySystem, which finds where on the screen the
 * coins start, asks for a flight, pays the wallet and marks the request as destroyed. The pay for
 * a level is kept in the game context from the time the level is complete until that flag goes.
 */
#include "features/coins/currency_feature.h"

#include "engine/camera.h"
#include "engine/random.h"
#include "features/coins/currency.h"
#include "features/levels/coilvane_config.h"
#include "features/levels/level_service.h"
#include "framework/key_migration.h"
#include "framework/user_data.h"
#include "framework/wallet.h"
#include "ui/opening_views.h"

CurrencyFeature::CurrencyFeature(Contexts& contexts) {
    Add<InitializeFlyingCurrencySystem>(contexts);
    Add<CollectCurrencySystem>(contexts);
    Add<InitializeStartCoinsSystem>();
    Add<LevelCompleteCurrencySystem>(contexts);
}

// On the upper canvas, because coins fly over the store, too.
void InitializeFlyingCurrencySystem::Initialize() {
    CreateAppCanvasView(contexts_.game, "FlyingCurrency", true);
}

void InitializeStartCoinsSystem::Initialize() {
    static constexpr const char* Key = "currency.firstTime";
    // Coins in the purse end this before the key is written, so such a player is looked at again
    // at the next start. Once the key is there, an empty purse is not filled again.
    if (UserData::Instance().HasKey(Key) || CurrencyService::GetGoldCurrencyBalance() > 0) return;
    Wallet::Instance().AddCurrency(CurrencyService::GoldCurrencyId, Configs::Coilvane->InitCurrency);
    UserData::Instance().SetBool(Key, true);
}

// Both components are needed, so a request that has just one of them waits until the other is
// added.
CollectCurrencySystem::CollectCurrencySystem(Contexts& contexts)
    : ReactiveSystem(
          contexts.game,
          {GameMatcher::AllOf(GameMatcher::CurrencyAmount(), GameMatcher::CurrencyCollected()).Added()}),
      contexts_(contexts) {}

// The flight begins first: a counter that hears of the new balance then knows that coins are on their way.
void CollectCurrencySystem::Execute(Entities entities) {
    for (GameEntity& request : entities) {
        const CurrencyAmountComponent& coins = request.currencyAmount();
        std::optional<Vector2> from;
        // A point on the screen wins over one in the world, which needs a camera to be turned into
        // screen coordinates. With no usable origin the flight is left out, but the coins are paid
        // all the same.
        if (request.hasCurrencySourceScreen()) {
            from = request.currencySourceScreen().Value;
        } else if (request.hasCurrencySourceWorld() && contexts_.game.hasCamera()) {
            const Vector3 point =
                contexts_.game.camera().Value->worldToScreen(request.currencySourceWorld().Value);
            from = Vector2{point.x, point.y};
        }
        if (from) {
            const Curve* curve = request.hasFlyingParticleCustomCurve()
                                     ? request.flyingParticleCustomCurve().Value.get()
                                     : nullptr;
            contexts_.game.CreateEntity().AddStartFlyingParticles(
                {"Currency"}, *from, CurrencyService::GetParticlesCountForReward(coins.Value, curve));
        }
        Wallet::Instance().AddCurrency(coins.Id, coins.Value);
        request.isDestroyed(true);
    }
}

LevelCompleteCurrencySystem::LevelCompleteCurrencySystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelComplete().AddedOrRemoved()}), contexts_(contexts) {}

void LevelCompleteCurrencySystem::Execute(Entities) {
    GameContext& game = contexts_.game;
    // The trigger fires when the flag goes, too. The old amount is then taken away, but only if
    // there is one, because the flag may go without an amount ever having been set.
    if (!game.isLevelComplete()) return game.hasLevelEndCurrency() ? game.RemoveLevelEndCurrency() : void();
    const PrefabLevelCurrencyConfig& config = *Configs::LevelCurrency;
    Random random{std::uint64_t(LevelService::CompletedLevels())};
    game.ReplaceLevelEndCurrency(
        random.integer(config.CurrencyFromLevelCompleteMin, config.CurrencyFromLevelCompleteMax + 1));
}
