// The part of SagaMapService that keeps the nodes of the road.
//
// A level keeps its place on the road as long as the map is built. Only those near the player have a node:
// when he goes on, the nodes move up, and more are made while the window still grows.

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "ui/views/zunder_view.h"

static GameEntity& addView(const char* name) {
    GameEntity& entity = game().CreateEntity();
    entity.AddAssetReference(AssetReference(name), false);
    return entity;
}

static std::vector<GameEntity*> numberedNodes() {
    std::vector<GameEntity*> nodes;
    for (GameEntity& node : game().GetEntities(GameMatcher::SagaNodeIndex())) nodes.push_back(&node);
    std::ranges::sort(nodes, {}, [](const GameEntity* node) { return node->sagaNodeIndex().Value; });
    return nodes;
}

static void layNodes() {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    const std::int32_t current = SagaMapService::CurrentLevel(), range = std::max(config.NodesRange, 1);
    const std::int32_t first = std::max(current - range, 0), count = current + range - first;
    const float firstPlace = SagaMapService::placeOnRoad(first);

    std::vector<GameEntity*> nodes = numberedNodes();
    for (GameEntity* node : nodes) node->RemoveSagaNodeIndex();  // no two may ever bear the same number
    game().isSagaNodeAdded(!nodes.empty() && std::ssize(nodes) < count);
    for (; std::ssize(nodes) > count; nodes.pop_back()) nodes.back()->isDestroyed(true);
    while (std::ssize(nodes) < count) {
        nodes.push_back(&addView("SagaMapNode"));
        nodes.back()->isSagaMapNode(true);
    }
    for (std::int32_t i = 0; i < count; ++i) {
        GameEntity& node = *nodes[std::size_t(i)];
        node.AddSagaNodeIndex(first + i + 1);
        node.ReplacePosition3({0, 0, firstPlace + config.NodesDistance * float(i)});
        node.ReplaceSagaNodeLevelType(SagaMapService::GetLevelTypeEnum(first + i));
    }
    game().ReplaceSagaScrollLimits(-firstPlace, -nodes.back()->position3().Value.z);
}

float SagaMapService::placeOnRoad(std::int32_t level) {
    const float distance = Configs::SagaMap->NodesDistance;
    for (GameEntity& node : game().GetEntities(GameMatcher::SagaNodeIndex()))
        return node.position3().Value.z + distance * float(level + 1 - node.sagaNodeIndex().Value);
    return distance * float(level - CurrentLevel());
}

void SagaMapService::BuildSagaMap() {
    addView("SagaMapContainer").isSagaMapContainer(true);
    addView("SagaNodeScroller").isSagaNodeScroller(true);
    GameEntity& background = addView("SagaBackground");
    background.isSagaBackground(true);
    background.AddPosition3({0, -1, 0});
    layNodes();
    game().isSagaMapBuilt(true);
}

void SagaMapService::RefreshSagaMap() { layNodes(); }

void SagaMapService::CleanUpSagaMap() {
    game().isSagaMapBuilt(false);
    for (GameEntity* node : numberedNodes()) {
        node->RemoveSagaNodeIndex();
        node->Destroy();
    }
    game().isSagaBackground(false);
    game().isSagaNodeScroller(false);
    game().isSagaMapContainer(false);
}

SceneObject& SagaMapService::GetContainer() {
    return game().sagaMapContainerEntity()->view().Value->object();
}
