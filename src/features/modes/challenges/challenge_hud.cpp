/*
 * Fills the display above a challenge board and handles giving up. The counters register as
 * listeners when they are linked and then read the value that is already there, since a listener
 * is told only of later changes. Giving up marks the loss at once, shows an advertisement and then
 * hands over to ChallengeFlow.
 */
#include "features/modes/challenges/challenge_hud.h"

#include "features/flow/level/level_progress.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenge_reports.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/shared/level_clock.h"
#include "features/shared/levels/level_service.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

void ChallengeGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyLevelTypeRemovedListener(*this);
}

bool ChallengeGameUiView::IsVisible() const {
    return GameUiView::IsVisible() && ChallengesService::isPlaying();
}

void CurrentChallengeView::whenEnabled() {
    // Registered anew at each enabling, as whenDisabled destroys the listener. The row may have
    // changed in between, so the current one is shown right away.
    listener_.create(game()).AddAnyCurrentLevelListener(*this);
    if (game().hasCurrentLevel()) show(LevelService::CurrentLevel());
}

void CurrentChallengeView::show(std::int32_t row) {
    // Rows count from zero, the label from one: row 0 is shown as 1.
    Label->SetStaticText(Localization::ChallengeGameUiChallengeLevel(toText(row + 1)));
}

// The last snake may have set out while the advertisement was on its way; that win stands.
void ChallengeCancelButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase& button) {
        if (!LevelService::canBeGivenUp()) return;
        // Marked before the advertisement. If the level is still won meanwhile,
        // ChallengeCompleteSystem replaces Failed with Completed.
        ChallengeFlow::markAsLost();
        ShowInterstitial(button, {"challenge", "challenge_give_up", ""}, [] {
            // Asked anew because this runs only after the advertisement, when the challenge may
            // already be over; otherwise a quit would be reported for it.
            if (!ChallengesService::isPlaying() || LevelService::isAsGoodAsWon()) return;
            TrackChallengeLevelEnd("quit");
            ChallengeFlow::leave();
        });
    });
}

// --- counters ---

void ChallengeMovesView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyChallengeRemainingMovesListener(*this);
    if (game().hasChallengeRemainingMoves())
        moves_.reveal(*RemainingMovesLabel, float(game().challengeRemainingMoves().Value), HudCounter::Quick);
}

// Doesn't ask GameUiView as ChallengeGameUiView does, so only the running challenge decides here.
bool ChallengeMovesView::IsVisible() const { return ChallengesService::isPlaying(); }

void ChallengeTimerView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyChallengeRemainingTimeListener(*this);
    // Goes through the handler, so the first value is written in the same form as the later ones.
    if (game().hasChallengeRemainingTime())
        OnAnyChallengeRemainingTime(entity, game().challengeRemainingTime().Value);
}

void ChallengeTimerView::OnAnyChallengeRemainingTime(GameEntity&, float seconds) {
    RemainingTimeLabel->SetStaticText(minutesAndSeconds(seconds));
}

void ChallengeMovesAndTimeView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyChallengeRemainingMovesAndTimeListener(*this);
    // Moves and time sit in one component, so this one check covers both counters.
    if (!game().hasChallengeRemainingMovesAndTime()) return;
    const ChallengeRemainingMovesAndTimeComponent& left = game().challengeRemainingMovesAndTime();
    moves_.reveal(*RemainingMovesLabel, float(left.Moves), HudCounter::Slow);
    time_.reveal(*RemainingTimeLabel, left.Time, HudCounter::Slow);
}

void ChallengeMovesAndTimeView::OnAnyChallengeRemainingMovesAndTime(GameEntity&, std::int32_t moves,
                                                                    float seconds) {
    moves_.change(float(moves));
    time_.change(seconds);
}
