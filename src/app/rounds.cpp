/*
 * Keeps score for a game of rounds by reacting to changes in the game state. A StartRound request
 * sets the score to zero and marks the round as started; each new score is then held against the
 * best one. The best score is stored under a key of the game that plays.
 */
#include "app/rounds.h"

#include "components/app.h"
#include "components/game_state.h"
#include "ecs/reactive_system.h"
#include "framework/saving/stored_values.h"

class StartRoundSystem final : public ReactiveSystem<GameStateEntity> {
public:
    explicit StartRoundSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameState, {GameStateMatcher::StartRound().Added()}),
          state_(contexts.gameState) {}

protected:
    bool Filter(GameStateEntity& entity) override {
        // A request during a running round is dropped, so it cannot wipe the score.
        return entity.isStartRound() && !state_.isRoundStarted();
    }
    void Execute(Entities) override {
        state_.ReplaceScore(0);
        state_.isRoundStarted(true);
    }

private:
    GameStateContext& state_;
};

class HighScoreSystem final : public ReactiveSystem<GameStateEntity> {
public:
    explicit HighScoreSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameState, {GameStateMatcher::Score().Added()}),
          state_(contexts.gameState) {}

protected:
    bool Filter(GameStateEntity& entity) override { return entity.hasScore(); }
    void Execute(Entities) override {
        // An equal score changes nothing, so listeners to the high score hear only of real
        // records.
        if (state_.highScore().Value < state_.score().Value) state_.ReplaceHighScore(state_.score().Value);
    }

private:
    GameStateContext& state_;
};

RoundsFeature::RoundsFeature(Contexts& contexts) {
    Add<StartRoundSystem>(contexts);
    Add<HighScoreSystem>(contexts);
    // The game's name in the key keeps the records of several games apart. It is read here, so a
    // game must already be active when this feature is built.
    Add<StoredValue>(contexts.gameState, GameStateMatcher::HighScore(),
                     contexts.app.activeGameEntity()->game().GameName + ".HighScore");
}
