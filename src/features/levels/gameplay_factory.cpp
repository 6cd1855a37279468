/*
 * Builds a level's board below one container and takes it down again. Create empties the
 * container, sets up snakes and tubes while it stands unturned, and leaves the turn and the camera
 * offset to ResetContainer at the end. CreateSingleSnake adds one snake to the board that is
 * there, in the same order. Scene objects and their entities in the coilvane context are removed
 * separately, so Clear does both.
 */
#include "features/levels/gameplay_factory.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/board_camera/camera_service.h"
#include "features/levels/level_container_view.h"
#include "features/levels/level_service.h"
#include "features/levels/plexen3d_config.h"
#include "features/skins/skin_game_service.h"
#include "features/snakes/snake_controller.h"
#include "features/snakes/tube.h"

namespace {

// Snakes come into being below the board: nobody sees them before their path is laid.
constexpr Vector3 SnakePlace{0, -50, 0};

// Throws on an unknown name, so callers can instantiate the result without a test.
std::shared_ptr<Template> prefab(const std::string& name) {
    std::shared_ptr<Template> found = AssetLibrary::load<Template>(name);
    if (!found) throw std::runtime_error("There is no template " + name);
    return found;
}

template <class T>
T& placeSnake(const std::string& name, SceneObject& container) {
    return TemplateOf<T>(prefab(name)).instantiate(SnakePlace, {}, &container);
}

// Where the container stands, with its turn.
template <class T>
T& place(const std::string& name, SceneObject& container) {
    return TemplateOf<T>(prefab(name)).instantiate(container.position(), container.rotation(), &container);
}

// Bonus levels are golden; levels in space can make their ordinary snakes ghosts.
struct Wear {
    SkinEnum skin;
    bool isEnforced = false;
};
// The kind of level goes before the player's choice, and only that choice is left unenforced.
Wear skinOfSnakes() {
    const std::string type = LevelService::CurrentLevelType();
    if (type == "Bonus") return {SkinEnum::SkinGold, true};
    if (type == "Plexen3D" && Configs::Plexen3D->ForceGhostSkin) return {SkinEnum::SkinGhost, true};
    return {SkinGameService::GetSelectedSnakeSkin()};
}

void setUpSnake(CoilvaneContext& coilvane, SnakeController& snake, std::shared_ptr<SnakeConfig> config,
                Wear wear) {
    coilvane.CreateEntity().AddSnake(&snake);
    snake.Setup(std::move(config));
    snake.SetSkin(wear.skin, wear.isEnforced);
    snake.SetVisible(true);
}

}  // namespace

void GameplayFactory::Create(SceneObject& container, std::shared_ptr<LevelConfig> config) {
    Contexts& contexts = Contexts::sharedInstance();
    // Takes back the turn and offset of the level before, because ResetContainer adds its turn to
    // what is there.
    container.position({});
    container.localRotation({});
    Clear(container);

    std::vector<SnakeController*> snakes;
    for (std::size_t i = 0; i < config->Snakes.size(); ++i) {
        snakes.push_back(&placeSnake<SnakeController>(Configs::Coilvane->SnakePrefab, container));
    }
    const Wear wear = skinOfSnakes();
    for (std::size_t i = 0; i < config->Snakes.size(); ++i) {
        // The pointer to one snake's record shares ownership of the whole config, so the record
        // stays alive as long as the pointer is held.
        setUpSnake(contexts.coilvane, *snakes[i], {config, &config->Snakes[i]}, wear);
    }
    for (TubeConfig& record : config->Tubes) {
        Tube& tube = place<Tube>(Configs::Coilvane->TubePrefab, container);
        tube.Setup({config, &record});
        tube.ResetComputer();
    }
    if (auto* board = container.getAbove<LevelContainerView>())
        board->FitPlate(LevelService::CalculateLevelSize(*config).size());
    ResetContainer(contexts, container);
}

void GameplayFactory::Clear() {
    GameContext& game = Contexts::sharedInstance().game;
    if (game.hasLevelContainer()) Clear(*game.levelContainer().Value->Elements);
}

void GameplayFactory::Clear(SceneObject& container) {
    // Goes through a copy, since destroying a child can change the container's own list.
    for (SceneObject* child : std::vector(container.children())) child->destroy();
    using Is = CoilvaneMatcher;
    for (const auto& matcher : {Is::Snake(), Is::Trap(), Is::Propeller(), Is::SpikeBall(), Is::SnakeLock(),
                                Is::Bomb(), Is::Gem(), Is::Glue()}) {
        // These are the entities of the whole context, not just those of this container.
        for (CoilvaneEntity& entity : Contexts::sharedInstance().coilvane.GetGroup(matcher).GetEntities()) {
            entity.Destroy();
        }
    }
}

// The container must be unturned on entry: a second half turn would cancel the first. Without
// camera bounds it keeps the position that it had.
void GameplayFactory::ResetContainer(Contexts& contexts, SceneObject& container) {
    const float angle = LevelService::GetIterationLevelRotation();
    container.turn(Up, angle);
    if (!contexts.coilvane.hasDynamicCameraBounds()) return;
    const DynamicCameraBoundsComponent& bounds = contexts.coilvane.dynamicCameraBounds();
    const Vector3 offset = CameraService::CalculateMinMaxOffset(bounds.MinPoint, bounds.MaxPoint);
    const bool isInSpace = contexts.coilvane.isPlexen3DEnabled();
    // A half turn about the vertical axis reverses x and z, so the offset is reversed with them: 3
    // and 5 become -3 and -5. Levels in space keep the signs and use the height as well.
    const float side = angle != 0 && !isInSpace ? -1 : 1;
    container.localPosition({side * offset.x, isInSpace ? offset.y : 0, side * offset.z});
}

// Needs a level container and leaves the snakes in it alone. The turn is taken back first and put
// on again by ResetContainer, so that repeated calls don't add up.
SnakeController& GameplayFactory::CreateSingleSnake(Contexts& contexts,
                                                    std::shared_ptr<SnakeConfig> snakeConfig) {
    SceneObject& container = *contexts.game.levelContainer().Value->Elements;
    container.position({});
    container.rotation({});
    auto& snake = placeSnake<SnakeController>(Configs::Coilvane->SnakePrefab, container);
    setUpSnake(contexts.coilvane, snake, std::move(snakeConfig), skinOfSnakes());
    ResetContainer(contexts, container);
    return snake;
}
