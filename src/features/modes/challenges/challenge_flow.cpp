/*
 * Leads a start through gate, payment, fade and request, in that order, and brings the player back
 * when a challenge is left. A first play goes straight to the fade, while playAgain and retry pay
 * before it. A path that gives up before the fade has to release the gate itself; after that the
 * delayed call does it. The fade view covers the change and lifts once its entity is destroyed.
 */
#include "features/modes/challenges/challenge_flow.h"

#include "components/game_state.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_reports.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/challenges/lives.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

static constexpr float FadeSeconds = 0.3f;
static constexpr const char* Screen = "CoilvaneChallengesScreen";

// Whoever gets true must see to it that releaseGate runs later, or no further challenge can be
// started.
static bool takeGate() {
    if (game().GetGroup(GameMatcher::ChallengeStarting()).count() > 0) return false;
    game().CreateEntity().isChallengeStarting(true);
    return true;
}

// The fade is among the holders, and lifts now.
static void releaseGate() {
    for (GameEntity& holder : game().GetEntities(GameMatcher::ChallengeStarting())) {
        // Taken off at once rather than left to the destruction, so that takeGate can succeed
        // right after this.
        holder.isChallengeStarting(false);
        holder.isDestroyed(true);
    }
}

static void fadeAndStart(std::int32_t row, ChallengeDifficulty difficulty) {
    CreateUnsafeForegroundCanvasView(game(), "ChallengeFadeScreen").isChallengeStarting(true);
    const SceneObject* owner = game().cameraContainer().Value.get();  // it goes with the game
    // The delay is as long as the fade-in, so the screens close behind the picture. It runs in
    // real time because the pause is lifted only inside this call.
    callLater(owner, FadeSeconds, [row, difficulty] {
        game().CreateEntity().AddStartChallenge(row, difficulty);
        ModalService::Instance().CloseAllScreens();
        gameState().isPause(false);
        releaseGate();
    }).realTime();
}

// True when a life was spent.
static bool payAndStart(const GameEntity& challenge, const char* videoLocation) {
    if (!takeGate()) return false;
    const std::int32_t row = challenge.challengeLevel().Value;
    const ChallengeDifficulty difficulty = challenge.challengeLevel().Difficulty;
    if (!Configs::Challenge->LivesEnabled) {
        const auto answer = [row, difficulty](bool isWatched) {
            if (!isWatched) return releaseGate();
            fadeAndStart(row, difficulty);
        };
        GameAdService::ShowRewardedVideo({"challenge", videoLocation, ""}, answer, releaseGate);
        // The answer comes later, so this is false even when the video leads to a start.
        return false;
    }
    if (Lives::count() < 1) {
        // Released before the store opens, so that the player can try again after a visit there.
        // With one life left the start goes ahead and leaves 0.
        releaseGate();
        Lives::openStore();
        return false;
    }
    Lives::set(Lives::count() - 1);
    TrackChallengeLifeSpend(difficulty);
    fadeAndStart(row, difficulty);
    return true;
}

void ChallengeFlow::openScreen() {
    game().ReplaceCurrentChallengeDifficulty(ChallengeDifficulty::Normal);
    CreateGameScreen(game(), Screen);
}

void ChallengeFlow::play(const GameEntity& challenge) {
    if (takeGate()) fadeAndStart(challenge.challengeLevel().Value, challenge.challengeLevel().Difficulty);
}

void ChallengeFlow::playAgain(const GameEntity& challenge) { payAndStart(challenge, "challenge_play_again"); }

void ChallengeFlow::retry(const GameEntity& challenge) {
    // Where videos take the place of lives this is false, so the restart isn't reported here.
    if (payAndStart(challenge, "challenge_retry"))
        TrackChallengeLevelRestart(challenge.challengeLevel().Value);
}

void ChallengeFlow::markAsLost() {
    GameEntity* challenge = ChallengesService::current();
    if (challenge && challenge->challengeState().Value != ChallengeState::Completed)
        challenge->ReplaceChallengeState(ChallengeState::Failed);
}

void ChallengeFlow::leave() {
    // Must come first, or it would close the new screen of challenges too.
    ModalService::Instance().CloseAllScreens();
    SagaMapService::GoToMainMenu();
    CreateGameScreen(game(), Screen);
}

void ChallengeFadeView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    Image->color(Image->color().withAlpha(0));
    Tween::fade(Image, 1, FadeSeconds).realTime().whenCompleted([this] { Close(); });
}

void ChallengeFadeView::OnDestroyed(GameEntity&) {
    isClosing(true);
    Unlink();
    // Ends the fade-in if it still runs, so that it can't call Close again or work against the
    // fade-out. The alpha is then set to full, wherever it had stopped.
    Tween::killAll(*Image);
    Image->color(Image->color().withAlpha(1));
    // Waits 0.35 - 0.3 = 0.05 seconds and fades for 0.3, so it is gone after exactly Lifting. The
    // view was unlinked above and so destroys its own object at the end.
    Tween::fade(Image, 0, FadeSeconds).delay(Lifting - FadeSeconds).realTime().whenCompleted([this] {
        object().destroy();
    });
}
