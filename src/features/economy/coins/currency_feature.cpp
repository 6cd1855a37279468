/*
 * Moves collected coins into the purse and prepares the purse at the start of a run. A request
 * entity carries an amount and perhaps a place of origin; the reactive system turns it into a
 * flight for the views, takes gold off what is owed, and adds the coins to the wallet. The
 * initializing systems build on each other: stored keys are moved, the wallet is loaded, and only
 * then can a balance be judged or topped up.
 */
#include "features/economy/coins/currency_feature.h"

#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "engine/render/camera.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/framework_configs.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/user_data.h"
#include "framework/saving/wallet.h"
#include "ui/modal/opening_views.h"

namespace {

// Earlier versions had one currency, and no id in its keys.
struct CurrencyUserDataMigrationSystem final : IInitializeSystem {
    void Initialize() override {
        // The keys move before the wallet loads, so that a balance stored without an id is found
        // under its new key.
        moveStoredValues(
            {{"Game.Currency", "Game.Currency.GC"}, {"Game.CurrencySpent", "Game.CurrencySpent.GC"}});
        Wallet::Instance().LoadWallet(Configs::App->CurrencyIds);
        // Owed coins come after the load, so that they add to the stored balance.
        OwedCoins::payWhatIsLeft();
    }
};

// Coins fly on the upper canvas, because they fly over the store, too.
struct InitializeFlyingCurrencySystem final : IInitializeSystem {
    void Initialize() override { CreateAppCanvasView(game(), "FlyingCurrency", true); }
};

struct CollectCurrencySystem final : ReactiveSystem<GameEntity> {
    CollectCurrencySystem()
        : ReactiveSystem(
              game(),
              {GameMatcher::AllOf(GameMatcher::CurrencyAmount(), GameMatcher::CurrencyCollected()).Added()}) {
    }

    // The flight begins first, so that a counter knows of it when it hears of the new balance.
    void Execute(Entities requests) override {
        for (GameEntity& request : requests) {
            const CurrencyAmountComponent& coins = request.currencyAmount();
            // Without an origin the request skips the flight but is still paid below.
            if (const std::optional<Vector2> from = originOf(request)) {
                const Curve* curve = request.hasFlyingParticleCustomCurve()
                                         ? request.flyingParticleCustomCurve().Value.get()
                                         : nullptr;
                // The number here is that of pictures, not of coins: by the default curve 25 coins
                // fly as 12.
                game().CreateEntity().AddStartFlyingParticles(
                    {"Currency"}, *from, CurrencyService::GetParticlesCountForReward(coins.Value, curve));
            }
            // Takes the amount off the stored sum under way: with 40 under way, 25 arriving leave
            // 15. Only gold is tracked there.
            if (coins.Id == CurrencyService::GoldCurrencyId) OwedCoins::arrive(coins.Value);
            Wallet::Instance().AddCurrency(coins.Id, coins.Value);
            request.isDestroyed(true);
        }
    }

private:
    // On the screen; none for those that don't fly.
    static std::optional<Vector2> originOf(const GameEntity& request) {
        // A screen point wins over a world position. The latter needs a camera to be projected;
        // while there is none, the coins just don't fly.
        if (request.hasCurrencySourceScreen()) return request.currencySourceScreen().Value;
        if (!request.hasCurrencySourceWorld() || !game().hasCamera()) return {};
        return game().camera().Value->worldToScreen(request.currencySourceWorld().Value).xy();
    }
};

// Relies on the wallet being loaded and owed coins being paid: any gold from there already rules
// out the starting sum.
struct InitializeStartCoinsSystem final : IInitializeSystem {
    void Initialize() override {
        static constexpr const char* Key = "currency.firstTime";
        if (UserData::Instance().HasKey(Key) || CurrencyService::GetGoldCurrencyBalance() > 0) return;
        CurrencyService::AddGoldCurrency(Configs::Coilvane->InitCurrency);
        UserData::Instance().SetBool(Key, true);
    }
};

struct CurrencyCheats final : IInitializeSystem {
    void Initialize() override {
        // Static, because the console's callbacks use it long after Initialize has returned.
        static std::int32_t target = 0;
        const auto adjust = [] {
            // The sign picks the direction: a target of 500 with 620 in the purse gives -120, so
            // 120 are taken; equal values do nothing.
            const std::int32_t lacking = target - CurrencyService::GetGoldCurrencyBalance();
            if (lacking > 0) CurrencyService::AddGoldCurrency(lacking);
            if (lacking < 0) CurrencyService::TryTakeGoldCurrency(-lacking);
        };
        const auto balance = [] { return toText(CurrencyService::GetGoldCurrencyBalance()); };
        const auto aim = [](const std::string& typed) { target = DebugConsole::number(typed, 0); };
        DebugConsole::option({"Currency", "Currency", {}, balance});
        DebugConsole::option({"Currency", "CurrencyTarget", {}, [] { return toText(target); }, aim});
        DebugConsole::option({"Currency", "AdjustCurrencyToTarget", adjust});
        DebugConsole::option({"Currency", "Add100Currency", [] { CurrencyService::AddGoldCurrency(100); }});
        DebugConsole::option({"Currency", "Add1000Currency", [] { CurrencyService::AddGoldCurrency(1000); }});
    }
};

}  // namespace

// The order counts: the migration has to come before the starting coins, which read the balance it
// loads.
CurrencyFeature::CurrencyFeature() {
    Add<CurrencyUserDataMigrationSystem>();
    Add<InitializeFlyingCurrencySystem>();
    Add<CollectCurrencySystem>();
    Add<InitializeStartCoinsSystem>();
    if (Phone::isDebugBuild()) Add<CurrencyCheats>();
}
