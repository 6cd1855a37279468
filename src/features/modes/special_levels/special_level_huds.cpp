/*
 * Keeps the display above a special level in step with the game through entity listeners. The base
 * class reacts to a change of level type: it updates visibility and, for its own kind, writes the
 * title and calls setUp. The derived classes start their counters or hint there, and then follow
 * later events or the camera. Giving up is handled in the base for all of them.
 */
#include "features/modes/special_levels/special_level_huds.h"

#include "components/game.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/helpers/text_helpers.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

void SpecialLevelHud::whenCreated() { CancelButton->AddClickListener({this, &SpecialLevelHud::giveUp}); }

void SpecialLevelHud::Link(Contexts& contexts, GameEntity& entity) {
    CoilvaneGameUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
}

bool SpecialLevelHud::IsVisible() const {
    return CoilvaneGameUiView::IsVisible() && LevelService::CurrentLevelType() == Kind;
}

// On the map a level's number is that of its node, so the title has none.
std::string SpecialLevelHud::title() const {
    // An empty number can leave a space at the edge of the localized title; trimming takes it off.
    const std::string number = SagaMapService::SagaMapEnabled() ? "" : toText(kind().played());
    return std::string(trimmed(kind().title(number)));
}

void SpecialLevelHud::OnAnyLevelType(GameEntity&, const std::string& type) {
    // Runs for other kinds as well, so that this display goes away when the level type changes to
    // one of them.
    UpdateVisible();
    if (type != Kind) return;
    TitleLabel->SetStaticText(title());
    setUp();
}

// The last snake may have set out while the advertisement was on its way; that win stands.
void SpecialLevelHud::giveUp(UiButtonBase& button) {
    if (!LevelService::canBeGivenUp()) return;
    // Captures the kind, an element of a static table, and not the display, so the callback
    // doesn't depend on this object still being there.
    ShowInterstitial(button, {kind().name, kind().name + "_give_up", ""}, [&kind = kind()] {
        if (LevelService::isAsGoodAsWon()) return;
        kind.reportEnd("quit");
        // The flag isn't set in one case: the map is off and its alternative view is on.
        if (Configs::SagaMap->SagaMapEnabled || !Configs::SagaMap->SagaMapAlternativeView)
            game().isLastLevelCompleted(true);
        SagaMapService::GameModeBackWrapper({}, LevelService::StartCurrentLevel);
    });
}

// --- bonus levels ---

void BonusGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    SpecialLevelHud::Link(contexts, entity);
    entity.AddAnyBonusTimeListener(*this);
    entity.AddAnyBonusFreedSnakesListener(*this);
}

void BonusGameUiView::setUp() {
    CoinAmountLabel->SetStaticText("x0");
    time_.reveal(*RemainingTimeLabel, game().hasBonusTime() ? game().bonusTime().Value : 0, HudCounter::Slow);
}

void BonusGameUiView::OnAnyBonusFreedSnakes(GameEntity&, std::int32_t snakes) {
    CoinAmountLabel->SetStaticText(
        format("x{0}", std::int64_t(snakes) * Configs::Coilvane->BonusCurrencyPerSnake));
    // Finishing the earlier knock puts both parts back at full size before the next begins, as
    // snakes can be freed in quick succession.
    knock_.complete();
    knock_ = TweenSequence(this).append(knock(CoinAmountLabel, 0.2f)).join(knock(CoinImage, 0.2f));
}

// --- bosses ---

void BossGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    SpecialLevelHud::Link(contexts, entity);
    entity.AddAnyBossMovesAndTimeListener(*this);
}

void BossGameUiView::setUp() {
    if (!game().hasBossMovesAndTime()) return;
    moves_.reveal(*RemainingMovesLabel, float(game().bossMovesAndTime().Moves), HudCounter::Slow);
    time_.reveal(*RemainingTimeLabel, game().bossMovesAndTime().Time, HudCounter::Slow);
}

void BossGameUiView::OnAnyBossMovesAndTime(GameEntity&, std::int32_t moves, float seconds) {
    // The event carries both limits, so a tick of the clock passes the moves too. An equal value
    // is ignored by change, which keeps them from knocking each time.
    moves_.change(float(moves));
    time_.change(seconds);
}

// --- levels in space ---

static constexpr float HintFade = 0.5f;  // seconds

void Plexen3DGameUiView::setUp() {
    isHinting_ = LevelService::Plexen3DPlayedLevels() == 0;
    // An old fade-out left running would switch the hand off again when it completes.
    fading_.kill();
    MovementTutorial->alpha(0);
    MovementTutorial->object().active(isHinting_);
    if (isHinting_) fading_ = Tween::fade(MovementTutorial, 1, HintFade);
}

void Plexen3DGameUiView::eachStep() {
    if (!isHinting_) return;
    // For unit directions this is the cosine of the angle between them, and it falls as the camera
    // turns away. With a threshold of 20 degrees the hint goes once it drops below about 0.94.
    const float straightness = dot(game().cameraContainer().Value->forward(), Forward);
    if (straightness >= std::cos(Configs::Plexen3D->TutorialThreshold * DegreesToRadians)) return;
    isHinting_ = false;
    fading_.kill();
    fading_ = Tween::fade(MovementTutorial, 0, HintFade).whenCompleted([this] {
        MovementTutorial->object().active(false);
    });
}
