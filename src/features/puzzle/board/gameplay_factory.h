// Turns a level into its board: the snakes first, then what sits on and between them.
//
// Everything stands below one container, which is moved so that the middle of the level lies at the origin,
// and turned half round on every other pass through the levels.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"

class LevelConfig;
class SnakeController;
struct SnakeConfig;

struct GameplayFactory {
    static void Create(SceneObject& container, std::shared_ptr<LevelConfig> config);
    static void Clear();  // the board of the current level container
    static void Clear(SceneObject& container);
    static void ResetContainer(SceneObject& container);
    static SnakeController& CreateSingleSnake(std::shared_ptr<SnakeConfig> snakeConfig);
};
