/*
 * Offers two ways on from a hard level, each for a rewarded video: a hint, which restarts the
 * level and marks a snake that can leave, and a skip, which completes it. The hint is a component
 * on the game that holds the number of levels completed when it was given; it is stored between
 * runs and removed once that number differs. While it is there, snakes that appear, set out or
 * stop cause a new look at the board. The buttons follow game events to enable or disable
 * themselves, and check again when pressed.
 */
#include "features/flow/popups/hint_and_skip.h"

#include "ecs/reactive_system.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/rewards/booster_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_reports.h"
#include "features/flow/popups/snakes_left.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_settings.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

namespace {

constexpr const char* HintKey = "Game.Level.Hint";

// A level's snakes are numbered in the order of its solution, so the first that can leave is never a mistake.
// The right moment, where something moves about, stays the player's business.
struct PointOutSnakeSystem final : UnfilteredReactiveSystem<CoilvaneEntity> {
    PointOutSnakeSystem()
        : UnfilteredReactiveSystem(
              board(), {CoilvaneMatcher::Snake().Added(), CoilvaneMatcher::SnakeMoving().AddedOrRemoved()}) {}

    void Trigger() override {
        if (!game().hasLevelHint() || LevelService::CurrentLevelType() != LevelKind::Normal) return;
        // The board is read when the 0.4 seconds are over, not as it was at the trigger.
        look_ = callLater(nullptr, RestBeforeHint, [this] { pointOut(); });
    }

private:
    static constexpr float RestBeforeHint = 0.4f;

    void pointOut() {
        SnakeController* next = nullptr;
        // The loop visits every remaining snake, since each has to lose its old mark. Of those
        // that can leave, the lowest ID wins: with 7, 3 and 5, where 3 is blocked, next is first 7
        // and then 5.
        for (CoilvaneEntity& snake : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
            SnakeController& controller = *snake.snake().SnakeController;
            controller.hideMoveHint();
            if ((!next || controller.ID < next->ID) && controller.canLeave()) next = &controller;
        }
        // When no snake can leave, none is marked until the next trigger looks again.
        if (next) next->ShowMoveHint(Configs::Boosters->BoosterHintPrefab.instantiate());
    }

    TimerHandle look_;
};

// A hint belongs to one level, told by the number of those won before.
struct RemoveLevelHintSystem final : UnfilteredReactiveSystem<GameEntity> {
    RemoveLevelHintSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::CompletedLevels().Added()}) {}

    void Trigger() override {
        // A hint given after 12 completed levels holds 12 and survives any number of retries; at
        // 13 it goes.
        if (!game().hasLevelHint() || game().levelHint().Value == LevelService::CompletedLevels()) return;
        game().RemoveLevelHint();
        // The stored key goes too, or loadHint would bring the hint back at the next start.
        UserData::Instance().DeleteKey(HintKey);
    }
};

void loadHint() {
    if (UserData::Instance().HasKey(HintKey)) game().ReplaceLevelHint(UserData::Instance().GetInt(HintKey));
}
void storeHint(const GameEntity& holder) { UserData::Instance().SetInt(HintKey, holder.levelHint().Value); }

}  // namespace

// --- the two buttons ---

void LevelHelpView::Link(Contexts& contexts, GameEntity& entity) {
    BottomUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyMainMenuListener(*this);
}

std::int32_t LevelHelpView::minLevel() const { return Configs::Level->MinLevelForBottomUi; }

bool LevelHelpView::IsVisible() const {
    return BottomUiView::IsVisible() && LevelService::CurrentLevelType() == LevelKind::Normal;
}

void LevelHelpButton::whenEnabled() {
    // The listener lives only while the button is enabled as an object. Changes in between go
    // unheard, so update() at the end catches up with them.
    GameEntity& listener = listener_.create(game());
    listener.AddAnyCurrentLevelListener(*this);
    listener.AddAnyLevelFailedListener(*this);
    listener.AddAnyLevelFailedRemovedListener(*this);
    listen(listener);
    Button->AddClickListener({this, &LevelHelpButton::press});
    update();
}

void LevelHelpButton::whenDisabled() {
    Button->RemoveAllClickListeners();
    listener_.destroy();
}

void LevelHelpButton::press(UiButtonBase& button) {
    // No listener here tells when a level becomes as good as won, so that is asked at the press
    // itself.
    if (LevelService::canBeGivenUp()) OnClick(button);
}

void LevelHelpButton::update() { SetEnabled(!game().isLevelFailed() && canHelp()); }

void LevelHintView::listen(GameEntity& listener) {
    listener.AddAnyLevelHintListener(*this);
    listener.AddAnyLevelHintRemovedListener(*this);
}

bool LevelHintView::canHelp() const { return !game().hasLevelHint(); }

// The last snake may have set out while the video was on its way; that win stands.
static void activateHint() {
    if (LevelService::isAsGoodAsWon()) return;
    // The meta data and the end result are set before the restart, while the try they describe is
    // still the current one.
    LevelService::changeMetaData([](LevelMetaData& data) { data.Hint = true; });
    game().ReplaceLevelEndResult("hint");
    // The hint has to be in place before the level starts again: the snakes of the new board
    // trigger PointOutSnakeSystem, which turns back without it.
    game().ReplaceLevelHint(LevelService::CompletedLevels());
    reportHint();
    LevelService::StartCurrentLevel();
}

static AdCallParameters hintVideo() { return {"level", "level_hint", ""}; }

void LevelHintView::OnClick(UiButtonBase&) {
    // Once a move has been used or a snake freed, a restart costs progress, so a popup asks first.
    // An untouched board goes straight to the video.
    if (game().movesUsed().Value > 0 || hasFreedAny()) return void(CreateGamePopup(game(), "LevelHintPopup"));
    // The view may be gone when the video ends. The hint is given all the same, and only the
    // button's update needs the view.
    const auto answer = [self = Ref<LevelHintView>(this)](bool isWatched) {
        if (isWatched) activateHint();
        if (self) self->update();
    };
    // This blocks a second press while the video is on its way. A video that was not watched or
    // could not be shown ends in update(), which enables the button again if it can still help.
    SetEnabled(false);
    GameAdService::ShowRewardedVideo(hintVideo(), answer, [answer] { answer(false); });
}

void LevelHintPopupView::AddListeners() {
    on(*HintButton, [this] {
        settleForVideo(hintVideo(), [this] {
            Close();
            activateHint();
        });
    });
}

// canHelp reads the level type, so both its arrival and its removal have to reach update().
void LevelSkipView::listen(GameEntity& listener) {
    listener.AddAnyLevelTypeListener(*this);
    listener.AddAnyLevelTypeRemovedListener(*this);
}

bool LevelSkipView::canHelp() const {
    return Configs::Coilvane->SkipEnabled && LevelService::CurrentLevelType() == LevelKind::Normal;
}

void LevelSkipView::OnClick(UiButtonBase&) { CreateGamePopup(game(), Configs::Coilvane->SkipPopupRef); }

// --- the way past a level ---

void SkipLevelPopupView::AddListeners() {
    on(*SkipButton, [this] { settleForVideo({"level", "level_skip", ""}, [this] { skip(); }); });
}

// A snake that was still sliding may have decided the level meanwhile: a win stands, a loss is taken back.
void SkipLevelPopupView::skip() {
    Close();
    if (game().isLevelComplete()) return;
    // The loss is taken back and its popups are closed before the win is set, so the level is not
    // failed and complete at once.
    if (game().isLevelFailed()) {
        game().isLevelFailed(false);
        ModalService::Instance().CloseAllPopups();
    }
    LevelService::changeMetaData([](LevelMetaData& data) { data.Skipped = true; });
    game().ReplaceLevelEndResult("skip");
    reportSkip();
    // This comes last, so that whatever reacts to the completed level finds the skip already noted
    // in the meta data and the end result.
    game().isLevelComplete(true);
}

LevelHintFeature::LevelHintFeature() {
    Add<StoredValue>(game(), GameMatcher::LevelHint(), &loadHint, &storeHint);
    Add<RemoveLevelHintSystem>();
    Add<PointOutSnakeSystem>();
}
