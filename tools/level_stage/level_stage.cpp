/*
 * Sets up a board, a camera and the rules in the engine's scene, and lets a caller start levels,
 * pass time and tap. show() fills the shared contexts and starts the level; from then on the pulse
 * object runs the rules as the engine's frames go by, so nothing happens between calls of frame(),
 * play() or tap(). The contexts are one shared instance, which the destructor resets, so two
 * stages at a time would disturb each other.
 */
#include "level_stage.h"

#include "components/coilvane.h"
#include "components/features.h"
#include "components/game.h"
#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "features/flow/level/level_board.h"
#include "features/puzzle/board/board_camera.h"
#include "features/puzzle/obstacles/obstacles_feature.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/puzzle/snakes/tap_input.h"
#include "features/shared/levels/level_service.h"

namespace {

// The rules of the board, in the order in which the whole game has them.
struct StageRules final : Feature {
    explicit StageRules(Contexts& contexts) {
        Add<InputFeature>();
        Add<ObstaclesFeature>();
        Add<GemsFeature>();
        Add<DynamicCameraSystem>();
        Add<CoilvaneEventSystems>(contexts);
        Add<CoilvaneCleanupSystems>(contexts);
        Add<GameCleanupSystems>(contexts);
        // Both calls come after the last Add, so that they find the whole list of rules.
        CommitChanges();
        Initialize();
    }
};

}  // namespace

// Runs the rules once a frame, where the game runs them.
struct StagePulse final : Behaviour {
    FIELDS(Behaviour)
    std::unique_ptr<Systems> rules = std::make_unique<StageRules>(Contexts::sharedInstance());
    void whenDestroyed() override { rules.reset(); }  // they may hold entities that they were yet to see
    void eachStep() override {
        rules->Execute();
        rules->Cleanup();
    }
};

static SceneObject& place(const char* name) { return AssetLibrary::load<Template>(name)->instantiate(); }

LevelStage::LevelStage() : contexts(Contexts::sharedInstance()) {
    board_ = &place("Board");
    camera_ = &place("Coilvane Camera").getBelow<ViewCamera>()->object();
    pulse_ = &SceneObject::create("Rules");
    pulse_->add<StagePulse>();
    contexts.game.ReplaceCamera(camera_->get<ViewCamera>());
}

LevelStage::~LevelStage() {
    // The rules go first, since they may hold entities of the contexts that are reset last. The
    // list is built before anything is destroyed, so the camera can still be asked for its parent.
    for (const Ref<SceneObject>& object : {pulse_, board_, Ref(camera_->parent())}) object->destroyNow();
    contexts.Reset();
}

void LevelStage::show(std::shared_ptr<LevelConfig> level, int iteration) {
    // Measured first, because the level is moved away when it starts.
    const Box bounds = LevelService::CalculateLevelSize(*level);
    contexts.game.isLevelFailed(false);
    contexts.game.ReplaceMovesUsed(0);
    contexts.game.ReplaceLevelType(type);
    contexts.game.ReplaceCurrentLevelIteration(iteration);
    // Off while the bounds are replaced and the level starts; the kind of level switches it on
    // again afterwards.
    contexts.coilvane.isPlexen3DEnabled(false);
    contexts.coilvane.ReplaceDynamicCameraBounds(Quaternion::euler({90, 0, 0}), bounds.min(), bounds.max());
    LevelService::SetFadeoutDistance(bounds.size());
    LevelService::StartLevel(std::move(level), iteration);
    contexts.coilvane.isPlexen3DEnabled(type == LevelKind::Plexen3D);
    frame();
}

void LevelStage::frame(double seconds) { Engine::frame(seconds); }

void LevelStage::play(double seconds) {
    // Sums of 1/60 aren't exact. The small margin keeps play(0.5) at 30 frames, even if their sum
    // ends a hair below 0.5.
    for (double time = 0; time < seconds - 1e-6; time += 1.0 / 60) frame();
}

std::vector<SnakeController*> LevelStage::remaining() const {
    std::vector<SnakeController*> snakes;
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        snakes.push_back(entity.snake().SnakeController.get());
    }
    return snakes;
}

SnakeController* LevelStage::snake(int id) const {
    // Goes through all entities that have a snake, not through the group that remaining() uses;
    // null when no ID matches.
    for (CoilvaneEntity& entity : contexts.coilvane.GetGroup(CoilvaneMatcher::Snake()).GetEntities()) {
        if (entity.snake().SnakeController->ID == id) return entity.snake().SnakeController.get();
    }
    return nullptr;
}

void LevelStage::tap(const SnakeController& snake, double seconds) {
    tap(snake.HeadTransform().position(), seconds);
}

void LevelStage::tap(Vector3 place, double seconds) {
    // The place is projected with the camera as it stands now, and both events are queued before
    // the one frame that handles them.
    const Vector2 finger = camera_->get<ViewCamera>()->worldToScreen(place).xy();
    UserInput::put({.kind = InputEvent::PointerDown, .position = finger});
    UserInput::put({.kind = InputEvent::PointerUp, .position = finger});
    frame(seconds);
}

void LevelStage::turn(Vector2 degrees) {
    const SceneObject& camera = *camera_;
    camera_->parent()->turn(camera.up(), degrees.x, true);
    // The right-hand axis is read after the first turn has moved the camera along with its parent,
    // so the second turn follows the new view.
    camera_->parent()->turn(-camera.right(), degrees.y, true);
}
