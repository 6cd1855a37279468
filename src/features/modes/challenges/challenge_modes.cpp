/*
 * Runs the limits of a challenge from a table of modes, each row holding the functions for one
 * kind of budget, counter, view and score. A change of level, level type or main menu makes the
 * start system set up the matching mode and clear the others. Snake moves then spend from the
 * counter, the limits system checks for a loss and runs the clock, and on completion the end
 * system turns what is left into a best score. The systems share two flags in the Game context:
 * one for a snake on the move, one that lets the clock run.
 */
#include "features/modes/challenges/challenge_modes.h"

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/level/level_progress.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/shared/level_clock.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "ui/modal/opening_views.h"

namespace {

void keepBestScore(GameEntity& challenge, std::int32_t score) {
    // The score is what was left over, so higher is better: with a best of 5, a 7 replaces it and
    // a 3 does not. Without any score even 0 is stored.
    if (!challenge.hasChallengeScore() || challenge.challengeScore().Value < score)
        challenge.ReplaceChallengeScore(score);
}

// Each of the two is bettered by itself.
void keepBestMovesAndTime(GameEntity& challenge) {
    // With a best of 4 moves and 30 seconds, an end with 6 moves and 12.9 seconds left stores 6
    // and 30. Seconds are cut to whole ones before they are compared, and a missing best counts as
    // 0.
    const ChallengeRemainingMovesAndTimeComponent& left = game().challengeRemainingMovesAndTime();
    const bool hasBest = challenge.hasHardChallengeScore();
    challenge.ReplaceHardChallengeScore(
        std::max(left.Moves, hasBest ? challenge.hardChallengeScore().Moves : 0),
        std::max(std::int32_t(left.Time), hasBest ? challenge.hardChallengeScore().Time : 0));
}

// One kind of limit. The counter and shownView functions give null while there is none, and that
// is how the systems below tell whether a mode is in use.
struct Mode {
    const char *name, *view;
    bool (*hasBudget)(const GameEntity& challenge);
    void (*fillCounter)(const GameEntity& challenge);
    GameEntity* (*counter)();
    GameEntity* (*shownView)();
    // Sets the flag on a view's entity by which shownView finds it again, so a new view has to be
    // marked as soon as it is created.
    void (GameEntity::*markView)(bool);
    void (*keepBest)(GameEntity& challenge);
};

const Mode Modes[] = {
    {.name = ChallengeMode::Moves,
     .view = "CoilvaneChallengeGameUiMovesView",
     .hasBudget = [](const GameEntity& challenge) { return challenge.hasChallengeMoves(); },
     .fillCounter =
         [](const GameEntity& challenge) {
             game().ReplaceChallengeRemainingMoves(challenge.challengeMoves().Value);
         },
     .counter = [] { return game().challengeRemainingMovesEntity(); },
     .shownView = [] { return game().challengeMovesViewEntity(); },
     .markView = &GameEntity::isChallengeMovesView,
     .keepBest =
         [](GameEntity& challenge) { keepBestScore(challenge, game().challengeRemainingMoves().Value); }},
    {.name = ChallengeMode::Time,
     .view = "Coilvane ChallengeGameUiTimeView",
     .hasBudget = [](const GameEntity& challenge) { return challenge.hasChallengeTime(); },
     .fillCounter =
         [](const GameEntity& challenge) {
             game().ReplaceChallengeRemainingTime(challenge.challengeTime().Value);
         },
     .counter = [] { return game().challengeRemainingTimeEntity(); },
     .shownView = [] { return game().challengeTimerViewEntity(); },
     .markView = &GameEntity::isChallengeTimerView,
     .keepBest =
         [](GameEntity& challenge) {
             keepBestScore(challenge, std::int32_t(game().challengeRemainingTime().Value));
         }},
    {.name = ChallengeMode::MovesAndTime,
     .view = "ChallengeGameUiMovesAndTimeView",
     .hasBudget = [](const GameEntity& challenge) { return challenge.hasChallengeMovesAndTime(); },
     .fillCounter =
         [](const GameEntity& challenge) {
             const ChallengeMovesAndTimeComponent& budget = challenge.challengeMovesAndTime();
             game().ReplaceChallengeRemainingMovesAndTime(budget.Moves, budget.Time);
         },
     .counter = [] { return game().challengeRemainingMovesAndTimeEntity(); },
     .shownView = [] { return game().challengeMovesAndTimeViewEntity(); },
     .markView = &GameEntity::isChallengeMovesAndTimeView,
     .keepBest = keepBestMovesAndTime},
};

struct ChallengeModeStartSystem final : UnfilteredReactiveSystem<GameEntity> {
    ChallengeModeStartSystem()
        : UnfilteredReactiveSystem(
              game(), {GameMatcher::CurrentLevel().Added(), GameMatcher::LevelType().AddedOrRemoved(),
                       GameMatcher::MainMenu().Added()}) {}

    void Trigger() override {
        // Both flags and the waiting timer belong to what was played before. They are cleared
        // before a mode starts, or an old timer could set the new challenge's clock running too
        // early.
        game().isChallengeMoveInProgress(false);
        game().isChallengeFirstMove(false);
        standing_.kill();
        // In the main menu no challenge counts, so each mode falls into the cleanup branch.
        const GameEntity* challenge = game().isMainMenu() ? nullptr : ChallengesService::current();
        for (const Mode& mode : Modes) {
            // Type and budget must both fit. A challenge whose type matches but which has no such
            // budget gets no counter, and so no limit.
            if (challenge && challenge->challengeType().Value == mode.name && mode.hasBudget(*challenge))
                start(mode, *challenge);
            else
                cleanUp(mode);
        }
    }

private:
    void start(const Mode& mode, const GameEntity& challenge) {
        // With time alone the clock starts once the fade has lifted, counted in real time. With
        // moves and time the first move starts it instead, in ChallengeUseMoveSystem, and with
        // moves alone there is no clock to start.
        if (mode.name == std::string_view(ChallengeMode::Time))
            standing_ = callLater(nullptr, ChallengeFadeView::Lifting, [] {
                            game().isChallengeFirstMove(true);
                        }).realTime();
        // The view may still be up when one challenge follows another of the same mode, so it is
        // kept. The counter is filled again in either case.
        if (!mode.shownView()) (CreateGameCanvasView(game(), mode.view).*mode.markView)(true);
        mode.fillCounter(challenge);
    }

    static void cleanUp(const Mode& mode) {
        if (GameEntity* counter = mode.counter()) counter->Destroy();
        if (GameEntity* view = mode.shownView()) {
            // The view is only flagged for destruction here, while its counter goes at once.
            // Taking off the mark makes shownView give null right away, so a start that comes
            // before the view is gone creates a new one.
            view->isDestroyed(true);
            (view->*mode.markView)(false);
        }
    }

    // Kept so that the next trigger can cancel a start of the clock that is still waiting.
    TimerHandle standing_;
};

struct ChallengeUseMoveSystem final : ReactiveSystem<GameEntity> {
    ChallengeUseMoveSystem() : ReactiveSystem(game(), {GameMatcher::SnakeMoved().Added()}) {}

    bool Filter(GameEntity& move) override { return move.isSnakeMoved() && ChallengesService::isPlaying(); }

    void Execute(Entities moves) override {
        // Moves that arrive together are spent together: two snakes moved in one pass cost 2.
        spendMoves(std::int32_t(moves.size()));
        // Starts the clock on the first move. ChallengeFailPopup::goOn lowers the flag again, so
        // after a revival the clock waits for another move.
        if (game().hasChallengeRemainingMovesAndTime()) game().isChallengeFirstMove(true);
    }
};

// A snake whose way is free counts as gone from its tap on, so the last move and the last moment may still
// win. Where moves count as well, the clock waits for the first of them, and else until the board is seen;
// and in the end it waits for the last snake while that slides.
struct ChallengeLimitsSystem final : IExecuteSystem {
    void Execute() override {
        if (!ChallengesService::isPlaying()) return;
        const bool isAnyMoving = SnakeService::GetOnScreenMovingSnakes().count() > 0;
        game().isChallengeMoveInProgress(isAnyMoving);
        // Without a limit on moves movesLeft() is empty, which is not equal to 0, so a challenge
        // with time alone can't be lost here. With 0 left, the loss waits until no snake is
        // sliding, since that slide may still win.
        if (movesLeft() == 0 && !isAnyMoving) LevelService::loseByLimit();
        if (game().isChallengeFirstMove())
            runClock(isAnyMoving && game().hasChallengeRemainingMovesAndTime() ? 1 : 0);
    }
};

struct ChallengeModeEndSystem final : ReactiveSystem<GameEntity> {
    ChallengeModeEndSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) override {
        GameEntity* challenge = ChallengesService::current();
        if (!challenge) return;
        for (const Mode& mode : Modes) {
            // An existing counter shows which mode was played. It must still hold what was left at
            // the end, so this has to happen before the start system clears or refills it.
            if (mode.counter()) mode.keepBest(*challenge);
        }
    }
};

}  // namespace

ChallengeModesFeature::ChallengeModesFeature() {
    Add<ChallengeUseMoveSystem>();
    Add<ChallengeModeStartSystem>();
    Add<ChallengeLimitsSystem>();
    Add<ChallengeModeEndSystem>();
}
