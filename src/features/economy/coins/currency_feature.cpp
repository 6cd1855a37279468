#include "features/economy/coins/currency_feature.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "engine/render/camera.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/configs.h"
#include "framework/config/framework_configs.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/user_data.h"
#include "framework/saving/wallet.h"
#include "ui/modal/opening_views.h"

CurrencyFeature::CurrencyFeature(Contexts& contexts) {
    Add<CurrencyUserDataMigrationSystem>();
    Add<InitializeFlyingCurrencySystem>(contexts);
    Add<CollectCurrencySystem>(contexts);
    Add<InitializeStartCoinsSystem>();
    if (Phone::isDebugBuild()) Add<CurrencyCheats>();
}

void CurrencyUserDataMigrationSystem::Initialize() {
    moveStoredValues(
        {{"Game.Currency", "Game.Currency.GC"}, {"Game.CurrencySpent", "Game.CurrencySpent.GC"}});
    Wallet::Instance().LoadWallet(Configs::App->CurrencyIds);
    OwedCoins::payWhatIsLeft();
}

// On the upper canvas, because coins fly over the store, too.
void InitializeFlyingCurrencySystem::Initialize() {
    CreateAppCanvasView(contexts_.game, "FlyingCurrency", true);
}

void InitializeStartCoinsSystem::Initialize() {
    static constexpr const char* Key = "currency.firstTime";
    if (UserData::Instance().HasKey(Key) || CurrencyService::GetGoldCurrencyBalance() > 0) return;
    CurrencyService::AddGoldCurrency(Configs::Coilvane->InitCurrency);
    UserData::Instance().SetBool(Key, true);
}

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
        if (coins.Id == CurrencyService::GoldCurrencyId) OwedCoins::arrive(coins.Value);
        Wallet::Instance().AddCurrency(coins.Id, coins.Value);
        request.isDestroyed(true);
    }
}

void CurrencyCheats::Initialize() {
    static std::int32_t target = 0;
    const auto adjust = [] {
        const std::int32_t lacking = target - CurrencyService::GetGoldCurrencyBalance();
        if (lacking > 0) CurrencyService::AddGoldCurrency(lacking);
        if (lacking < 0) CurrencyService::TryTakeGoldCurrency(-lacking);
    };
    const auto balance = [] { return toText(CurrencyService::GetGoldCurrencyBalance()); };
    const auto aim = [](const std::string& text) {
        constexpr std::int64_t Most = std::numeric_limits<std::int32_t>::max();
        target = std::int32_t(std::clamp<std::int64_t>(parseInteger(text).value_or(target), 0, Most));
    };
    DebugConsole::option({"Currency", "Currency", {}, balance});
    DebugConsole::option({"Currency", "CurrencyTarget", {}, [] { return toText(target); }, aim});
    DebugConsole::option({"Currency", "AdjustCurrencyToTarget", adjust});
    DebugConsole::option({"Currency", "Add100Currency", [] { CurrencyService::AddGoldCurrency(100); }});
    DebugConsole::option({"Currency", "Add1000Currency", [] { CurrencyService::AddGoldCurrency(1000); }});
}
