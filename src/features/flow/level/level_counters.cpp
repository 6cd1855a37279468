#include "features/flow/level/level_counters.h"

#include "components/game_state.h"
#include "features/shared/levels/level_meta_data.h"
#include "framework/saving/persisted_value.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ltv_service.h"

template <class Component>
using Counter = PersistedValue<Component, GameStateEntity>;

LevelCountersFeature::LevelCountersFeature(Contexts& contexts) {
    using Is = GameStateMatcher;
    GameStateContext& state = contexts.gameState;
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

// Lets those who reckon what a player is worth read a counter.
template <class Read>
static void share(LtvParam param, Read counter) {
    LtvService::Instance().RegisterRetrievingFunction(
        param, [counter] { return (Contexts::sharedInstance().gameState.*counter)().Value; });
}

TotalLevelStartsSystem::TotalLevelStartsSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added()}), contexts_(contexts) {}

void TotalLevelStartsSystem::Initialize() {
    share(LtvParam::LevelStarts, &GameStateContext::totalLevelStarts);
    share(LtvParam::LevelStartsFirstSession, &GameStateContext::totalLevelStartsFirstSession);
    share(LtvParam::Retries, &GameStateContext::totalLevelRetries);
}

void TotalLevelStartsSystem::Trigger() {
    GameStateContext& state = contexts_.gameState;
    state.ReplaceTotalLevelStarts(state.totalLevelStarts().Value + 1);
    if (OskelnService::Instance().IsFirstSession)
        state.ReplaceTotalLevelStartsFirstSession(state.totalLevelStartsFirstSession().Value + 1);
    if (!contexts_.game.hasCurrentLevelMetaData()) return;
    const LevelMetaData& data = *contexts_.game.currentLevelMetaData().Data;
    if (data.Retries > 0 || data.Fails > 0)
        state.ReplaceTotalLevelRetries(state.totalLevelRetries().Value + 1);
}

TotalLevelCompletesSystem::TotalLevelCompletesSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::LevelComplete().Added()}), contexts_(contexts) {}

void TotalLevelCompletesSystem::Initialize() {
    share(LtvParam::LevelCompletes, &GameStateContext::totalLevelCompletes);
    share(LtvParam::LevelCompletesFirstSession, &GameStateContext::totalLevelCompletesFirstSession);
}

void TotalLevelCompletesSystem::Trigger() {
    if (!contexts_.game.isLevelComplete()) return;
    GameStateContext& state = contexts_.gameState;
    state.ReplaceTotalLevelCompletes(state.totalLevelCompletes().Value + 1);
    if (OskelnService::Instance().IsFirstSession)
        state.ReplaceTotalLevelCompletesFirstSession(state.totalLevelCompletesFirstSession().Value + 1);
}
