/*
 * Gives a hint or a way past the level in return for a video. The LevelHint component holds the
 * number of levels completed when the hint was given; one system mirrors it into the user data and
 * reads it back, another removes it once that number has changed. The hint button plays its video
 * directly, while the skip button opens a popup that asks for the video itself.
 */
#include "features/level_popups/hint_and_skip.h"

#include "features/level_flow/level_meta_data.h"
#include "features/level_flow/level_reports.h"
#include "features/level_flow/level_settings.h"
#include "features/levels/coilvane_config.h"
#include "features/levels/level_service.h"
#include "framework/user_data.h"
#include "ui/game_ads.h"
#include "ui/opening_views.h"

static constexpr const char* HintKey = "Game.Level.Hint";

LevelHintFeature::LevelHintFeature(Contexts& contexts) {
    Add<LevelHintUserDataSystem>(contexts);
    Add<RemoveLevelHintSystem>(contexts);
}

// Removal has to set it off too, or the stored key would outlive the hint.
LevelHintUserDataSystem::LevelHintUserDataSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::LevelHint().AddedOrRemoved()}),
      contexts_(contexts) {}

void LevelHintUserDataSystem::Initialize() {
    load();
    // Data loaded later replaces the hint as well. TearDown() must take off this same pair, as it
    // points to this system.
    UserData::Instance().Loaded += {this, &LevelHintUserDataSystem::load};
}
void LevelHintUserDataSystem::TearDown() {
    UserData::Instance().Loaded -= {this, &LevelHintUserDataSystem::load};
}

void LevelHintUserDataSystem::load() {
    if (UserData::Instance().HasKey(HintKey))
        contexts_.game.ReplaceLevelHint(UserData::Instance().GetInt(HintKey));
}

void LevelHintUserDataSystem::Trigger() {
    if (contexts_.game.hasLevelHint())
        UserData::Instance().SetInt(HintKey, contexts_.game.levelHint().Value);
    else
        UserData::Instance().DeleteKey(HintKey);
}

RemoveLevelHintSystem::RemoveLevelHintSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::CompletedLevels().Added()}),
      contexts_(contexts) {}

void RemoveLevelHintSystem::Trigger() {
    GameContext& game = contexts_.game;
    // A hint given after 7 completed levels survives every retry while the number is 7, and goes
    // when it becomes 8.
    if (game.hasLevelHint() && game.levelHint().Value != LevelService::CompletedLevels())
        game.RemoveLevelHint();
}

// --- the two buttons ---

void LevelHelpView::Link(Contexts& contexts, GameEntity& entity) {
    BottomUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyLevelHintListener(*this);
    entity.AddAnyLevelHintRemovedListener(*this);
    HintButton->AddClickListener({this, &LevelHelpView::OnHint});
    // The listeners above report changes only, so a hint that is already there must disable the
    // button here.
    HintButton->IsEnabled(!contexts.game.hasLevelHint());
    SkipButton->AddClickListener({this, &LevelHelpView::OnSkip});
    SkipButton->object().active(Configs::Coilvane->SkipEnabled);
}

void LevelHelpView::OnDestroyed(GameEntity& entity) {
    HintButton->RemoveAllClickListeners();
    SkipButton->RemoveAllClickListeners();
    BottomUiView::OnDestroyed(entity);
}

std::int32_t LevelHelpView::minLevel() const { return Configs::Level->MinLevelForBottomUi; }

bool LevelHelpView::IsVisible() const {
    // The level type is part of the condition, which is why a change of type calls
    // UpdateVisible().
    return BottomUiView::IsVisible() && LevelService::CurrentLevelType() == "Normal";
}

void LevelHelpView::OnHint(UiButtonBase& button) {
    // The callback captures nothing and fetches the context anew, so it doesn't need this view to
    // be there when the video ends.
    ShowRewardedVideo(button, {"level", "level_hint", ""}, [] {
        GameContext& game = Contexts::sharedInstance().game;
        LevelService::ChangeMetaData([](LevelMetaData& data) { data.Hint = true; });
        game.ReplaceLevelEndResult("hint");
        // The hint is set before the level starts again, so that the new attempt begins with it.
        game.ReplaceLevelHint(LevelService::CompletedLevels());
        reportHint();
        LevelService::StartCurrentLevel();
    });
}

void LevelHelpView::OnSkip(UiButtonBase&) {
    CreateGamePopup(Contexts::sharedInstance().game, Configs::Coilvane->SkipPopupRef);
}

// --- the way past a level ---

void SkipLevelPopupView::AddListeners() {
    on(*SkipButton, [this] { settleForVideo({"level", "level_skip", ""}, [this] { skip(); }); });
}

void SkipLevelPopupView::skip() {
    LevelService::ChangeMetaData([](LevelMetaData& data) { data.Skipped = true; });
    contexts().game.ReplaceLevelEndResult("skip");
    reportSkip();
    // Completion comes last, so whatever reacts to it finds the mark in the meta data and the end
    // result "skip" already set.
    contexts().game.isLevelComplete(true);
    Close();
}
