/*
 * Links the building mode to the main game. Completed levels decide whether the mode is available,
 * going into it marks it as visited in the saved data, and arriving at the main menu may bring up
 * a reminder for players without that mark. The map button and the reminder's start button both
 * end in the same open request. The systems share their findings through flags on the app and game
 * contexts.
 */
#include "features/game/tap_to_build_entry.h"

#include "app/game_switcher.h"
#include "components/app.h"
#include "components/game.h"
#include "components/tap_to_build.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/saving/user_data.h"
#include "taptobuild/shell/service.h"
#include "ui/modal/opening_views.h"

namespace {

constexpr const char* VisitedKey = "TapToBuild.TapToBuildVisitedKey";

struct TapToBuildAvailableSystem final : UnfilteredReactiveSystem<GameEntity> {
    TapToBuildAvailableSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::CompletedLevels().Added()}) {}

    // The flag is written both ways, so the mode becomes unavailable again if the unlock level
    // drops below the configured one.
    void Trigger() override {
        app().isTapToBuildGameAvailable(UnlockService::UnlockLevel() >=
                                        Configs::Coilvane->TapToBuildIdleUnlockLevel);
    }
};

struct TapToBuildVisitedSystem final : UnfilteredReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    TapToBuildVisitedSystem()
        : UnfilteredReactiveSystem(TapToBuild::mode(), {TapToBuildMatcher::TapToBuildGameActive().Added()}) {}

    void Initialize() override { game().isTapToBuildVisited(UserData::Instance().GetBool(VisitedKey)); }

    void Trigger() override {
        // The flag serves this run and the saved value the next one, where Initialize reads it
        // back.
        game().isTapToBuildVisited(true);
        UserData::Instance().SetBool(VisitedKey, true);
    }
};

// Waits for another arrival when some other popup has greeted the player first.
struct TapToBuildReminderSystem final : ReactiveSystem<GameEntity> {
    TapToBuildReminderSystem() : ReactiveSystem(game(), {GameMatcher::MainMenu().Added()}) {}

    void Execute(Entities) override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        if (!config.TapToBuildIdleEnabled || !config.IsTapToBuildReminderEnabled) return;
        if (game().isTapToBuildVisited() || game().isFirstPopUpShown()) return;
        const std::int32_t level =
            SagaMapService::SagaMapEnabled() ? SagaMapService::CurrentLevel() : LevelService::CurrentLevel();
        if (!isDue(level) || level == remindedAt_) return;
        // Kept in memory only: returning to the menu at the same level doesn't remind twice, but a
        // restart forgets it.
        remindedAt_ = level;
        // Takes the place of the first popup, the same flag that held this reminder back above.
        game().isFirstPopUpShown(true);
        CreateGamePopup(game(), "TapToBuildPopup");
    }

private:
    // With a first reminder at 10 and a frequency of 4, step is 15, so levels 10, 14, 29 and 44
    // are due. The sum is made in 64 bits so that large settings can't overflow it, and a step of
    // zero or less leaves just the first reminder instead of dividing by zero.
    static bool isDue(std::int64_t level) {
        const std::int64_t first = Configs::Coilvane->TapToBuildFirstReminder;
        const std::int64_t step = first + Configs::Coilvane->TapToBuildIdleReminderFrequency + 1;
        return level == first || (step > 0 && (level + 1) % step == 0);
    }

    // No level asked about is expected to be −1, so the first due level gets its reminder.
    std::int32_t remindedAt_ = -1;
};

struct GameSwitcherCheats final : IInitializeSystem {
    void Initialize() override {
        DebugConsole::option(
            {"Game switcher", "Coilvane", [] { GameSwitcherService::Instance().SwitchGame("Coilvane"); }});
    }
};

}  // namespace

TapToBuildIntegrationFeature::TapToBuildIntegrationFeature() {
    Add<TapToBuildAvailableSystem>();
    Add<TapToBuildVisitedSystem>();
    Add<TapToBuildReminderSystem>();
    Add<TapToBuild::EntranceFeature>(std::vector<const IGroup*>{
        &game().GetGroup(GameMatcher::LevelComplete()), &game().GetGroup(GameMatcher::LevelFailed())});
    if (Phone::isDebugBuild()) Add<GameSwitcherCheats>();
}

bool OpenGameButton::isShown() const {
    return Configs::Coilvane->TapToBuildIdleEnabled && app().isTapToBuildGameAvailable();
}

void OpenGameButton::update() { badge(app().isTapToBuildSeenByPlayer() ? "" : "!"); }

void OpenGameButton::open() { TapToBuild::TapToBuildService::requestOpen(); }

void TapToBuildOfferPopupUiView::AddListeners() {
    on(*StartButton, [this] {
        settle();
        TapToBuild::TapToBuildService::requestOpen();
        Close();
    });
}
