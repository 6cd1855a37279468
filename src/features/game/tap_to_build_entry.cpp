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

class TapToBuildAvailableSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit TapToBuildAvailableSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.game, {GameMatcher::CompletedLevels().Added()}),
          app_(contexts.app) {}

protected:
    void Trigger() override {
        app_.isTapToBuildGameAvailable(UnlockService::UnlockLevel() >=
                                       Configs::Coilvane->TapToBuildIdleUnlockLevel);
    }

private:
    AppContext& app_;
};

class TapToBuildVisitedSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                      public IInitializeSystem {
public:
    explicit TapToBuildVisitedSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::TapToBuildGameActive().Added()}),
          game_(contexts.game) {}

    void Initialize() override { game_.isTapToBuildVisited(UserData::Instance().GetBool(VisitedKey)); }

protected:
    void Trigger() override {
        game_.isTapToBuildVisited(true);
        UserData::Instance().SetBool(VisitedKey, true);
    }

private:
    GameContext& game_;
};

// Waits for another arrival when some other popup has greeted the player first.
class TapToBuildReminderSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit TapToBuildReminderSystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::MainMenu().Added()}), game_(contexts.game) {}

protected:
    bool Filter(GameEntity& entity) override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        return entity.isMainMenu() && config.TapToBuildIdleEnabled && config.IsTapToBuildReminderEnabled &&
               !game_.isTapToBuildVisited() && !game_.isFirstPopUpShown();
    }

    void Execute(Entities) override {
        const std::int32_t level =
            SagaMapService::SagaMapEnabled() ? SagaMapService::CurrentLevel() : LevelService::CurrentLevel();
        if (!isDue(level) || level == remindedAt_) return;
        remindedAt_ = level;
        game_.isFirstPopUpShown(true);
        CreateGamePopup(game_, "TapToBuildPopup");
    }

private:
    static bool isDue(std::int64_t level) {
        const std::int64_t first = Configs::Coilvane->TapToBuildFirstReminder;
        const std::int64_t step = first + Configs::Coilvane->TapToBuildIdleReminderFrequency + 1;
        return level == first || (step > 0 && (level + 1) % step == 0);
    }

    GameContext& game_;
    std::int32_t remindedAt_ = -1;
};

class GameSwitcherCheats final : public IInitializeSystem {
public:
    void Initialize() override {
        DebugConsole::option(
            {"Game switcher", "Coilvane", [] { GameSwitcherService::Instance().SwitchGame("Coilvane"); }});
    }
};

}  // namespace

TapToBuildIntegrationFeature::TapToBuildIntegrationFeature(Contexts& contexts) {
    Add<TapToBuildAvailableSystem>(contexts);
    Add<TapToBuildVisitedSystem>(contexts);
    Add<TapToBuildReminderSystem>(contexts);
    Add<TapToBuild::EntranceFeature>(
        contexts, std::vector<const IGroup*>{&contexts.game.GetGroup(GameMatcher::LevelComplete()),
                                             &contexts.game.GetGroup(GameMatcher::LevelFailed())});
    if (Phone::isDebugBuild()) Add<GameSwitcherCheats>();
}

bool OpenGameButton::isShown() const {
    return Configs::Coilvane->TapToBuildIdleEnabled &&
           Contexts::sharedInstance().app.isTapToBuildGameAvailable();
}

void OpenGameButton::update() { badge(Contexts::sharedInstance().app.isTapToBuildSeenByPlayer() ? "" : "!"); }

void OpenGameButton::open() { TapToBuild::TapToBuildService::RequestOpen(); }

void TapToBuildOfferPopupUiView::AddListeners() {
    on(*CancelButton, [this] { Close(); });
    on(*StartButton, [this] {
        settle();
        TapToBuild::TapToBuildService::RequestOpen();
        Close();
    });
}
