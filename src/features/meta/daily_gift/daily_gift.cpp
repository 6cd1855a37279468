/*
 * Offers the daily gift popup and keeps count of the gifts taken. On the first start of a day the
 * stored count goes back to 0, and StoredValue ties it to the component on board(). The offer
 * system then waits for a level or the menu, and its two flags hold it to one popup in a run.
 */
#include "features/meta/daily_gift/daily_gift.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "ui/modal/opening_views.h"

namespace {

constexpr const char* ClaimsKey = "DailyGift.DailyGiftRedeemCount";

struct InitializeDailyGiftSystem final : IInitializeSystem {
    void Initialize() override {
        board().isDailyGiftShown(false);
        if (board().isInitializedOnNewDay()) UserData::Instance().SetInt(ClaimsKey, 0);
        if (!Phone::isDebugBuild()) return;
        DebugConsole::option(
            {"Daily gift", "ClearDailyRedeems", [] { board().ReplaceDailyGiftClaimCount(0); }});
    }
};

struct DailyGiftOfferSystem final : ReactiveSystem<GameEntity> {
    DailyGiftOfferSystem()
        : ReactiveSystem(game(), {GameMatcher::StartLevel().Added(), GameMatcher::MainMenu().Added()}) {}

    // Gives way when another first popup has been shown already. With a limit of 3, counts 0 to 2
    // pass and 3 doesn't.
    bool Filter(GameEntity&) override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        return config.DailyGiftEnabled && game().gameSession().Value >= config.DailyGiftMinSession &&
               !board().isDailyGiftShown() && !game().isFirstPopUpShown() &&
               board().dailyGiftClaimCount().Value < config.DailyGiftLimit;
    }

    void Execute(Entities) override {
        // Both flags go up before the popup is made, so that the other trigger finds the offer
        // spent.
        board().isDailyGiftShown(true);
        game().isFirstPopUpShown(true);
        CreateGamePopup(game(), "DailyGiftPopup");
    }
};

}  // namespace

DailyGiftFeature::DailyGiftFeature() {
    Add<InitializeDailyGiftSystem>();
    // Comes after the system that zeroes the same key in storage. Keep this order, or yesterday's
    // count could be read before it is reset.
    Add<StoredValue>(board(), CoilvaneMatcher::DailyGiftClaimCount(), ClaimsKey);
    Add<DailyGiftOfferSystem>();
}
