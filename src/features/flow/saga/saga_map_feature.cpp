/*
 * Carries the player's node from one run to the next. The level table is chosen first, since
 * loadNode may have to look a node up in it; then the stored node is weighed against the count of
 * completed levels and put on the game's entity. From there SagaMapService reads and moves it, and
 * storeNode writes it back while the map is on.
 */
#include "features/flow/saga/saga_map_feature.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/contexts.h"
#include "engine/platform/phone.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/saga/saga_levels.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "ui/modal/opening_views.h"

namespace {

struct InitializeSagaMapSystem final : IInitializeSystem {
    void Initialize() override {
        if (SagaMapService::SagaMapEnabled()) CreateGameCanvasView(game(), "CoilvaneSagaGameUi", true);
        useTable<ScriptableSagaLevelsConfig>("SagaLevelsConfig_" + Configs::SagaMap->SagaLevelsOverride);
        for (const std::string& fault : Configs::SagaLevels->faults()) logWarning("Saga", fault);
    }
};

// --- the player's node between two runs ---

std::optional<std::int32_t> stored(const char* key) {
    // A missing key and a bad value both come back empty, but only the bad one is logged. The
    // fallback -1 lies outside 0 to LastNode and so counts as bad too.
    UserData& data = UserData::Instance();
    if (!data.HasKey(key)) return {};
    const std::int32_t value = data.GetInt(key, -1);
    if (value >= 0 && value <= ScriptableSagaMapConfig::LastNode) return value;
    logWarning("Saga", format("{0} holds no level", key));
    return {};
}

// Where the count of completed levels is lost, the node or the highest level tells it.
std::int32_t mendedCount(std::optional<std::int32_t> node) {
    if (const std::optional<std::int32_t> completed = stored(LevelService::CompletedLevelsKey))
        return *completed;
    // With the count lost, a node of 12 and a highest level of 9 give 12 while the map is on and 9
    // while it is off.
    const std::int32_t highest = stored(LevelService::HighestLevelKey).value_or(0);
    const std::int32_t count = SagaMapService::SagaMapEnabled() ? node.value_or(highest) : highest;
    UserData::Instance().SetInt(LevelService::CompletedLevelsKey, count);
    return count;
}

// A node that lags behind the completed levels was left while the map was off.
void loadNode() {
    std::optional<std::int32_t> node = stored(SagaMapService::CurrentLevelKey);
    const std::int32_t completed = mendedCount(node);
    // A key that is there but gave no node is damage; a key that was never written is not, and
    // goes on to nodeAfter.
    const bool isDamaged = !node && UserData::Instance().HasKey(SagaMapService::CurrentLevelKey);
    if (isDamaged) node = completed;  // on the map the two are the same
    // An empty node compares as less than any number, so it is never dereferenced here. With 5
    // levels completed, node 7 stays, while node 3 or none is replaced by nodeAfter(5).
    game().ReplaceSagaCurrentLevel(
        node >= completed ? *node
                          : Configs::SagaLevels->nodeAfter(completed, Configs::SagaMap->SagaLevelsLoopStart));
}
void storeNode(const GameEntity& holder) {
    if (SagaMapService::SagaMapEnabled())
        UserData::Instance().SetInt(SagaMapService::CurrentLevelKey, holder.sagaCurrentLevel().Value);
}

struct SagaLevelsCheats final : IInitializeSystem {
    void Initialize() override {
        addDebugNumber(
            "Saga", "SagaCurrentLevel", [] { return SagaMapService::CurrentLevel() + 1; },
            [](std::int32_t number) {
                // The console counts from 1: entering 5 moves the player to node 4.
                game().ReplaceSagaCurrentLevel(number - 1);
                if (SagaMapService::SagaMapEnabled()) game().ReplaceCompletedLevels(number - 1);
                SagaMapService::PlayLevel(number - 1);
            });
        // The node of this run stays on the entity, so its next change can write the key again.
        DebugConsole::option({"Saga", "ClearSagaIndex",
                              [] { UserData::Instance().DeleteKey(SagaMapService::CurrentLevelKey); }});
    }
};

}  // namespace

SagaMapFeature::SagaMapFeature() {
    Add<InitializeSagaMapSystem>();
    Add<StoredValue>(game(), GameMatcher::SagaCurrentLevel(), &loadNode, &storeNode);
    if (Phone::isDebugBuild()) Add<SagaLevelsCheats>();
}
