#include "features/modes/challenges/challenge_hud.h"

#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/shared/levels/level_service.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

static GameContext& game() { return Contexts::sharedInstance().game; }

void ChallengeGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyLevelTypeRemovedListener(*this);
}

bool ChallengeGameUiView::IsVisible() const {
    return GameUiView::IsVisible() && ChallengesService::isPlaying();
}

void CurrentChallengeView::whenEnabled() {
    listener_.create(game()).AddAnyCurrentLevelListener(*this);
    if (game().hasCurrentLevel()) show(LevelService::CurrentLevel());
}

void CurrentChallengeView::show(std::int32_t row) {
    Label->SetStaticText(Localization::ChallengeGameUiChallengeLevel(toText(row + 1)));
}

// The last snake may have left while the advertisement was on its way; that win stands.
void ChallengeCancelButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase& button) {
        if (!LevelService::IsUndecided()) return;
        ChallengeFlow::markAsLost();
        ShowInterstitial(button, {"challenge", "challenge_give_up", ""}, [] {
            if (ChallengesService::isPlaying() && !game().isLevelComplete()) ChallengeFlow::leave();
        });
    });
}

// --- counters ---

static Tween knock(UiLabel& label, float seconds) {
    return Tween::punchScale(label, One * -0.2f, seconds, 1, 0);
}

void ChallengeCounter::reveal(UiLabel& label, Unit unit, float delay, float growing) {
    label_ = &label;
    unit_ = unit;
    show(0);
    TweenSequence sequence(&label);
    sequence.interval(delay).call([this] { isSetUp_ = true; });
    if (growing > 0) {
        label.object().localScale(One * 0.7f);
        sequence.append(Tween::scale(label, 1, growing));
    }
    sequence.append(Tween::value<float>(&label, 0, 1, 0.4f, [this](float part) {
                        show(part * value_);
                    }).ease(Ease::Linear));
    counting_ = sequence.append(knock(label, 0.2f)).realTime();
}

void ChallengeCounter::change(float value) {
    if (std::exchange(value_, value) == value || !isSetUp_) return;
    counting_.kill();
    knock_.kill();
    label_->object().localScale(One);
    if (unit_ == Moves) knock_ = knock(*label_, 0.15f);
    show(value);
}

void ChallengeCounter::show(float value) {
    label_->SetStaticText(unit_ == Moves ? Localization::ChallengeMovesMovesLeft(toText(std::int64_t(value)))
                                         : minutesAndSeconds(value));
}

void ChallengeMovesView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyChallengeRemainingMovesListener(*this);
    moves_.reveal(*RemainingMovesLabel, ChallengeCounter::Moves, 0.2f, 0);
    if (game().hasChallengeRemainingMoves())
        OnAnyChallengeRemainingMoves(entity, game().challengeRemainingMoves().Value);
}

bool ChallengeMovesView::IsVisible() const { return ChallengesService::isPlaying(); }

void ChallengeTimerView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyChallengeRemainingTimeListener(*this);
    if (game().hasChallengeRemainingTime())
        OnAnyChallengeRemainingTime(entity, game().challengeRemainingTime().Value);
}

void ChallengeTimerView::OnAnyChallengeRemainingTime(GameEntity&, float seconds) {
    RemainingTimeLabel->SetStaticText(minutesAndSeconds(seconds));
}

void ChallengeMovesAndTimeView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyChallengeRemainingMovesAndTimeListener(*this);
    moves_.reveal(*RemainingMovesLabel, ChallengeCounter::Moves, 0.5f, 0.5f);
    time_.reveal(*RemainingTimeLabel, ChallengeCounter::Seconds, 0.5f, 0.5f);
    if (!game().hasChallengeRemainingMovesAndTime()) return;
    const ChallengeRemainingMovesAndTimeComponent& left = game().challengeRemainingMovesAndTime();
    OnAnyChallengeRemainingMovesAndTime(entity, left.Moves, left.Time);
}

void ChallengeMovesAndTimeView::OnAnyChallengeRemainingMovesAndTime(GameEntity&, std::int32_t moves,
                                                                    float seconds) {
    moves_.change(float(moves));
    time_.change(seconds);
}
