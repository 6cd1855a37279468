// One level without the rest of the game: for those who picture it, play it through, or test its rules. The
// engine must have started.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/scene/scene_object.h"
#include "features/shared/levels/level_kind.h"

class LevelConfig;
class SnakeController;

class LevelStage {
public:
    LevelStage();
    ~LevelStage();
    LevelStage(const LevelStage&) = delete;

    Contexts& contexts;

    std::string type = LevelKind::Normal;  // of the levels to come
    void show(std::shared_ptr<LevelConfig> level, int iteration = 0);
    // In frames of a sixtieth of a second.
    void play(double seconds);
    void frame(double seconds = 1.0 / 60);

    std::vector<SnakeController*> remaining() const;  // still on the board
    SnakeController* snake(int id) const;
    // A finger that comes down on the middle of a snake's head and goes up again, in one frame.
    void tap(const SnakeController& snake, double seconds = 1.0 / 60);
    void tap(Vector3 place, double seconds = 1.0 / 60);
    void turn(Vector2 degrees);  // a level in space, as a finger would that moves right and up

private:
    Ref<SceneObject> board_, camera_, pulse_;
};
