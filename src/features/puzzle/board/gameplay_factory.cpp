/*
 * Builds the board of a level below one container. Create empties the container, sets up the
 * snakes, then the obstacles, which can look up their snakes in the list gathered so far, and lets
 * ResetContainer turn and move the whole at the end. Until then the container stands unturned at
 * the origin. The objects get pointers into the records of the shared LevelConfig rather than
 * copies.
 */
#include "features/puzzle/board/gameplay_factory.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/scene/delayed_call.h"
#include "features/puzzle/board/camera_service.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/carnivore_snake.h"
#include "features/puzzle/obstacles/frozen_snake.h"
#include "features/puzzle/obstacles/gem.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/puzzle/obstacles/propeller.h"
#include "features/puzzle/obstacles/snake_lock.h"
#include "features/puzzle/obstacles/spike_ball.h"
#include "features/puzzle/obstacles/trap.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/tube.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/plexen3d_config.h"
#include "features/shared/skins/skin_game_service.h"

namespace {

// Snakes come into being below the board: nobody sees them before their path is laid.
constexpr Vector3 SnakePlace{0, -50, 0};

// Throws with the missing name, so that the functions which place objects needn't deal with null.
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
// A skin that the kind of level prescribes is enforced as well; the player's selected one is
// passed on without force.
Wear skinOfSnakes() {
    const std::string type = LevelService::CurrentLevelType();
    if (type == LevelKind::Bonus) return {SkinEnum::SkinGold, true};
    if (type == LevelKind::Plexen3D && Configs::Plexen3D->ForceGhostSkin) return {SkinEnum::SkinGhost, true};
    return {SkinGameService::GetSelectedSnakeSkin()};
}

// The entity must come before Setup, because FrozenSnakeController::Setup sets a flag on it
// without checking that it exists. The snake is shown last, once its config and skin are in place.
void setUpSnake(SnakeController& snake, std::shared_ptr<SnakeConfig> config, Wear wear) {
    board().CreateEntity().AddSnake(&snake);
    snake.Setup(std::move(config));
    snake.SetSkin(wear.skin, wear.isEnforced);
    snake.SetVisible(true);
}

// Board objects share the records of their level.
struct BoardBuilder {
    SceneObject& container;
    const std::shared_ptr<LevelConfig> level;
    // Filled by addSnakes and read by add, so all snakes must be added before the first obstacle
    // that needs them. The pointers own nothing.
    std::vector<SnakeController*> snakes = {};

    template <class T, class Record>
    void addSnakes(const std::string& prefab, std::vector<Record>& records, Wear wear) {
        for (Record& record : records) {
            snakes.push_back(&placeSnake<T>(prefab, container));
            // The pointer leads to the record but shares ownership of the whole level, so the
            // level lives as long as any snake holds its config. The vector of records must not
            // grow afterwards, or these pointers would dangle.
            setUpSnake(*snakes.back(), {level, &record}, wear);
        }
    }

    // Obstacles that belong to snakes find them by their numbers.
    template <class T, class Record>
    void add(const std::string& prefab, std::vector<Record>& records) {
        for (Record& record : records) {
            T& object = place<T>(prefab, container);
            // Shares the level in the same way. Which Setup runs is settled at compile time: a
            // type whose Setup accepts the list of snakes gets it, the others get their record
            // alone.
            const std::shared_ptr<Record> own(level, &record);
            if constexpr (requires { object.Setup(own, snakes); })
                object.Setup(own, snakes);
            else
                object.Setup(own);
        }
    }
};

}  // namespace

void GameplayFactory::Create(SceneObject& container, std::shared_ptr<LevelConfig> config) {
    // ResetContainer turns the container on top of the rotation it finds, so a half turn left from
    // the last level would be undone by the next one instead of starting afresh.
    container.position({});
    container.localRotation({});
    Clear(container);

    const ScriptableCoilvaneConfig& prefabs = *Configs::Coilvane;
    const std::string type = LevelService::CurrentLevelType();
    const Wear ordinary = skinOfSnakes();
    // For carnivores and frozen snakes: golden in a bonus level but not enforced, and untouched by
    // ForceGhostSkin.
    const Wear special{type == LevelKind::Bonus ? SkinEnum::SkinGold
                                                : SkinGameService::GetSelectedSnakeSkin()};
    BoardBuilder board{container, config};
    board.addSnakes<SnakeController>(prefabs.SnakePrefab, config->Snakes, ordinary);
    board.addSnakes<CarnivoreSnakeController>(prefabs.CarnivorePrefab, config->Carnivores, special);
    board.addSnakes<FrozenSnakeController>(prefabs.FrozenSnakePrefab, config->FrozenSnakes, special);
    board.add<Tube>(prefabs.TubePrefab, config->Tubes);
    board.add<SnakeLock>(prefabs.SnakeLockPrefab, config->SnakeLocks);
    board.add<GemView>(prefabs.GemPrefab, config->Gems);
    board.add<Glue>(prefabs.GluePrefab, config->Glues);
    // With an empty type or in a bonus level these four lists are ignored, even if the config
    // fills them.
    if (!type.empty() && type != LevelKind::Bonus) {
        board.add<Trap>(prefabs.TrapPrefab, config->Traps);
        board.add<SpikeBall>(prefabs.SpikeBallPrefab, config->SpikeBalls);
        board.add<Propeller>(prefabs.PropellerPrefab, config->Propellers);
        board.add<Bomb>(prefabs.BombPrefab, config->Bombs);
    }
    // An empty board has no first snake to tie the delayed call to. The call takes along only the
    // ID as a seed, so it doesn't hold on to the config.
    if (!board.snakes.empty() && GoldenSnakeService::IsGoldenSnakePossible()) {
        callLater(board.snakes[0], 0.2f, [seed = config->ID] {
            GoldenSnakeService::TurnRandomSnakeIntoGoldenSnake(seed);
        }).realTime();
    }
    // A container outside a LevelContainerView gets no floor. A size of zero switches the floor
    // off, which is how levels in space go without one.
    if (auto* view = container.getAbove<LevelContainerView>())
        view->layFloor(type == LevelKind::Plexen3D ? Vector3{}
                                                   : LevelService::CalculateLevelSize(*config).size());
    ResetContainer(container);
}

void GameplayFactory::Clear() {
    if (!game().hasLevelContainer()) return;
    Clear(*game().levelContainer().Value->Elements);
    game().levelContainer().Value->layFloor({});
}

void GameplayFactory::Clear(SceneObject& container) {
    // Walks over a copy of the list, so that children may drop out of the real one while they are
    // destroyed.
    for (SceneObject* child : std::vector(container.children())) child->destroy();
    for (const auto& matcher :
         {CoilvaneMatcher::Snake(), CoilvaneMatcher::Trap(), CoilvaneMatcher::Propeller(),
          CoilvaneMatcher::SpikeBall(), CoilvaneMatcher::SnakeLock(), CoilvaneMatcher::Bomb(),
          CoilvaneMatcher::Gem(), CoilvaneMatcher::Glue()}) {
        // Each group is asked for only when its turn comes, after the earlier ones were emptied. A
        // new kind of obstacle with entities of its own needs its matcher in this list.
        for (CoilvaneEntity& entity : board().GetGroup(matcher).GetEntities()) {
            entity.Destroy();
        }
    }
}

// Callers must set the rotation to zero first, since the turn is added to it. Without bounds the
// container is turned but not moved.
void GameplayFactory::ResetContainer(SceneObject& container) {
    const float angle = LevelService::GetIterationLevelRotation();
    container.turn(Up, angle);
    if (!board().hasDynamicCameraBounds()) return;
    const DynamicCameraBoundsComponent& bounds = board().dynamicCameraBounds();
    const Vector3 offset = CameraService::CalculateMinMaxOffset(bounds.MinPoint, bounds.MaxPoint);
    const bool isInSpace = board().isPlexen3DEnabled();
    // A half turn negates x and z, so the offset must flip too. With the middle at x = 3 the
    // offset is -3; after the turn the middle lies at -3 from the container, which therefore has
    // to move by +3.
    const float side = angle != 0 && !isInSpace ? -1 : 1;
    container.localPosition({side * offset.x, isInSpace ? offset.y : 0, side * offset.z});
}

// Puts the container back to the origin, so that the snake is set up in the same frame as those of
// Create, and then restores its turn and offset. A level container must exist; unlike in Clear,
// this isn't checked.
SnakeController& GameplayFactory::CreateSingleSnake(std::shared_ptr<SnakeConfig> snakeConfig) {
    SceneObject& container = *game().levelContainer().Value->Elements;
    container.position({});
    container.rotation({});
    auto& snake = placeSnake<SnakeController>(Configs::Coilvane->SnakePrefab, container);
    setUpSnake(snake, std::move(snakeConfig), skinOfSnakes());
    ResetContainer(container);
    return snake;
}
