#include "features/modes/special_levels/special_level_huds.h"

#include "components/game.h"
#include "engine/base/clock.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/helpers/text_helpers.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

static GameContext& game() { return Contexts::sharedInstance().game; }

static Tween knock(TweenTarget target, float seconds) {
    return Tween::punchScale(target, One * -0.2f, seconds, 1, 0);
}

static std::string clockText(float seconds) {
    return toText(TimeSpan::ofSeconds(std::floor(seconds)), "mm\\:ss");
}

void SpecialLevelHud::Counter::reveal(UiLabel& label, std::function<std::string(float)> text) {
    label_ = &label;
    text_ = std::move(text);
    const auto show = [this](float part) {
        part_ = part;
        update();
    };
    revealing_.kill();
    knock_.kill();
    show(0);
    label.object().localScale(One * 0.7f);
    revealing_ = TweenSequence(&label)
                     .interval(0.5f)
                     .append(Tween::scale(label, 1, 0.5f))
                     .append(Tween::value<float>(&label, 0, 1, 0.4f, show).ease(Ease::Linear))
                     .call([this] { nudge(0.2f); })
                     .realTime();
}

bool SpecialLevelHud::Counter::update() {
    if (!label_) return false;
    const std::string text = text_(part_);
    if (text == label_->Text()) return false;
    label_->SetStaticText(text);
    return true;
}

// A knock that began in the middle of another would end at the wrong size.
void SpecialLevelHud::Counter::nudge(float seconds) {
    knock_.complete();
    knock_ = knock(label_, seconds);
}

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
    const std::string number = SagaMapService::SagaMapEnabled() ? "" : toText(kind().played());
    return std::string(trimmed(kind().title(number)));
}

void SpecialLevelHud::OnAnyLevelType(GameEntity&, const std::string& type) {
    UpdateVisible();
    if (type != Kind) return;
    TitleLabel->SetStaticText(title());
    setUp();
}

// The last snake may have left while the advertisement was on its way; that win stands.
void SpecialLevelHud::giveUp(UiButtonBase& button) {
    if (!LevelService::IsUndecided()) return;
    ShowInterstitial(button, {kind().name, kind().name + "_give_up", ""}, [] {
        if (game().isLevelComplete()) return;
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
    time_.reveal(*RemainingTimeLabel, [](float part) {
        return clockText(game().hasBonusTime() ? part * game().bonusTime().Value : 0);
    });
}

void BonusGameUiView::OnAnyBonusFreedSnakes(GameEntity&, std::int32_t snakes) {
    CoinAmountLabel->SetStaticText(
        format("x{0}", std::int64_t(snakes) * Configs::Coilvane->BonusCurrencyPerSnake));
    knock_.complete();
    knock_ = TweenSequence(this).append(knock(CoinAmountLabel, 0.2f)).join(knock(CoinImage, 0.2f));
}

// --- bosses ---

void BossGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    SpecialLevelHud::Link(contexts, entity);
    entity.AddAnyBossMovesAndTimeListener(*this);
}

// A level that is given up at once takes its limits along while they are still being counted.
void BossGameUiView::setUp() {
    moves_.reveal(*RemainingMovesLabel, [](float part) {
        const std::int32_t moves = game().hasBossMovesAndTime() ? game().bossMovesAndTime().Moves : 0;
        return Localization::ChallengeMovesMovesLeft(toText(std::int32_t(part * float(moves))));
    });
    time_.reveal(*RemainingTimeLabel, [](float part) {
        return clockText(game().hasBossMovesAndTime() ? part * game().bossMovesAndTime().Time : 0);
    });
}

void BossGameUiView::OnAnyBossMovesAndTime(GameEntity&, std::int32_t, float) {
    if (moves_.update()) moves_.nudge(0.15f);
    time_.update();
}

// --- levels in space ---

static constexpr float HintFade = 0.5f;  // seconds

void Plexen3DGameUiView::setUp() {
    isHinting_ = LevelService::Plexen3DPlayedLevels() == 0;
    fading_.kill();
    MovementTutorial->alpha(0);
    MovementTutorial->object().active(isHinting_);
    if (isHinting_) fading_ = Tween::fade(MovementTutorial, 1, HintFade);
}

void Plexen3DGameUiView::eachStep() {
    if (!isHinting_) return;
    const float straightness = dot(game().cameraContainer().Value->forward(), Forward);
    if (straightness >= std::cos(Configs::Plexen3D->TutorialThreshold * DegreesToRadians)) return;
    isHinting_ = false;
    fading_.kill();
    fading_ = Tween::fade(MovementTutorial, 0, HintFade).whenCompleted([this] {
        MovementTutorial->object().active(false);
    });
}
