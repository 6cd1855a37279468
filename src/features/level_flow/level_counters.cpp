/*
 * Counts level starts, completions and retries, with separate totals of starts and completions for
 * the first session. The feature binds each total to a saved key, then adds two systems that wait
 * for StartLevel and LevelComplete in the game context and raise the totals in the game state
 * context. They read the old totals without asking whether they exist, so these components must be
 * there before the first level starts.
 */
#include "features/level_flow/level_counters.h"

#include "components/game_state.h"
#include "features/level_flow/level_meta_data.h"
#include "framework/oskeln_service.h"
#include "framework/persisted_value.h"

// Shortens the entries for totals kept in the game state. TotalLevels lives in the game context
// and is therefore spelled out in full.
template <class Component>
using Counter = PersistedValue<Component, GameStateEntity>;

LevelCountersFeature::LevelCountersFeature(Contexts& contexts) {
    using Is = GameStateMatcher;
    GameStateContext& state = contexts.gameState;
    // The key strings name the saved values, so changing one would cut players off from the total
    // stored under it.
    Add<PersistedValue<TotalLevelsComponent, GameEntity>>(contexts.game, GameMatcher::TotalLevels(),
                                                          "Coilvane.Level.TotalLevels");
    Add<Counter<TotalLevelStartsComponent>>(state, Is::TotalLevelStarts(), "Coilvane.TotalLevelStart");
    Add<Counter<TotalLevelStartsFirstSessionComponent>>(state, Is::TotalLevelStartsFirstSession(),
                                                        "Coilvane.TotalLevelStartsFirstSession");
    Add<Counter<TotalLevelCompletesComponent>>(state, Is::TotalLevelCompletes(),
                                               "Coilvane.TotalLevelCompletes");
    Add<Counter<TotalLevelCompletesFirstSessionComponent>>(state, Is::TotalLevelCompletesFirstSession(),
                                                           "Coilvane.TotalLevelCompletesFirstSession");
    Add<Counter<TotalLevelRetriesComponent>>(state, Is::TotalLevelRetries(), "Coilvane.TotalLevelRetries");
    Add<TotalLevelStartsSystem>(contexts);
    Add<TotalLevelCompletesSystem>(contexts);
}

TotalLevelStartsSystem::TotalLevelStartsSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added()}), contexts_(contexts) {}

void TotalLevelStartsSystem::Trigger() {
    GameStateContext& state = contexts_.gameState;
    state.ReplaceTotalLevelStarts(state.totalLevelStarts().Value + 1);
    // A start in the first session raises both totals, so the first session's is a part of the
    // whole and not an addition to it.
    if (OskelnService::Instance().IsFirstSession)
        state.ReplaceTotalLevelStartsFirstSession(state.totalLevelStartsFirstSession().Value + 1);
    // The start has been counted by now; just the retry count depends on the meta data.
    if (!contexts_.game.hasCurrentLevelMetaData()) return;
    const LevelMetaData& data = *contexts_.game.currentLevelMetaData().Data;
    // An earlier retry or failure makes this start a retry. It adds one however many there were: 0
    // retries and 2 fails raise the total by 1, not by 2.
    if (data.Retries > 0 || data.Fails > 0)
        state.ReplaceTotalLevelRetries(state.totalLevelRetries().Value + 1);
}

TotalLevelCompletesSystem::TotalLevelCompletesSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::LevelComplete().Added()}), contexts_(contexts) {}

void TotalLevelCompletesSystem::Trigger() {
    GameStateContext& state = contexts_.gameState;
    state.ReplaceTotalLevelCompletes(state.totalLevelCompletes().Value + 1);
    if (OskelnService::Instance().IsFirstSession)
        state.ReplaceTotalLevelCompletesFirstSession(state.totalLevelCompletesFirstSession().Value + 1);
}
