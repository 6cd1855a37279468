/*
 * Counts level starts, wins and retries in the game state and offers the totals to the LTV
 * service. The stored values are added to the feature first and the two counting systems after
 * them. Each counter is read before it is replaced, so it must hold a value by the first start or
 * win.
 */
#include "features/flow/level/level_counters.h"

#include "components/game.h"
#include "components/game_state.h"
#include "ecs/reactive_system.h"
#include "features/shared/levels/level_meta_data.h"
#include "framework/saving/stored_values.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ltv_service.h"

namespace {

// Lets those who reckon what a player is worth read a counter.
template <class Read>
void share(LtvParam param, Read counter) {
    // The registered function keeps the getter and not a number, so each call reads the counter as
    // it stands at that moment.
    LtvService::Instance().RegisterRetrievingFunction(param,
                                                      [counter] { return (gameState().*counter)().Value; });
}

struct TotalLevelStartsSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem {
    TotalLevelStartsSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::StartLevel().Added()}) {}
    void Initialize() override {
        share(LtvParam::LevelStarts, &GameStateContext::totalLevelStarts);
        share(LtvParam::LevelStartsFirstSession, &GameStateContext::totalLevelStartsFirstSession);
        share(LtvParam::Retries, &GameStateContext::totalLevelRetries);
    }

    void Trigger() override {
        gameState().ReplaceTotalLevelStarts(gameState().totalLevelStarts().Value + 1);
        // The counter of the first session comes on top of the total: a start in that session
        // raises both, a later one the total alone.
        if (OskelnService::Instance().IsFirstSession)
            gameState().ReplaceTotalLevelStartsFirstSession(gameState().totalLevelStartsFirstSession().Value +
                                                            1);
        // Without figures a retry can't be told from a fresh start, so the pass ends with the
        // start counted.
        if (!game().hasCurrentLevelMetaData()) return;
        const LevelMetaData& data = *game().currentLevelMetaData().Data;
        // Either figure is enough: a level with 1 fail and 0 retries counts as tried again, and so
        // does one with 0 fails and 1 retry. With both at 0 it is a first try.
        if (data.Retries > 0 || data.Fails > 0)
            gameState().ReplaceTotalLevelRetries(gameState().totalLevelRetries().Value + 1);
    }
};

struct TotalLevelCompletesSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem {
    TotalLevelCompletesSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}
    void Initialize() override {
        share(LtvParam::LevelCompletes, &GameStateContext::totalLevelCompletes);
        share(LtvParam::LevelCompletesFirstSession, &GameStateContext::totalLevelCompletesFirstSession);
    }

    void Trigger() override {
        // The flag may have been lowered again between its raising and this pass; then there is no
        // win to count.
        if (!game().isLevelComplete()) return;
        gameState().ReplaceTotalLevelCompletes(gameState().totalLevelCompletes().Value + 1);
        if (OskelnService::Instance().IsFirstSession)
            gameState().ReplaceTotalLevelCompletesFirstSession(
                gameState().totalLevelCompletesFirstSession().Value + 1);
    }
};

}  // namespace

LevelCountersFeature::LevelCountersFeature() {
    // This total is stored here but raised by the system that starts levels, not by the counting
    // systems of this feature.
    Add<StoredValue>(game(), GameMatcher::TotalLevels(), "Coilvane.Level.TotalLevels");
    Add<StoredValue>(gameState(), GameStateMatcher::TotalLevelStarts(), "Coilvane.TotalLevelStart");
    Add<StoredValue>(gameState(), GameStateMatcher::TotalLevelStartsFirstSession(),
                     "Coilvane.TotalLevelStartsFirstSession");
    Add<StoredValue>(gameState(), GameStateMatcher::TotalLevelCompletes(), "Coilvane.TotalLevelCompletes");
    Add<StoredValue>(gameState(), GameStateMatcher::TotalLevelCompletesFirstSession(),
                     "Coilvane.TotalLevelCompletesFirstSession");
    Add<StoredValue>(gameState(), GameStateMatcher::TotalLevelRetries(), "Coilvane.TotalLevelRetries");
    Add<TotalLevelStartsSystem>();
    Add<TotalLevelCompletesSystem>();
}
