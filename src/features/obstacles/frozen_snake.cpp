/*
 * A snake under layers of ice that refuses to move until the last layer is gone. FrozenBreakSystem
 * calls BreakIce on the frozen snakes for each snake that leaves the screen, and the ice still
 * left is shown as a clipped range of the body. When the count falls below one, thaw clears
 * isFrozen_, and moves reach SnakeController again.
 */
#include "features/obstacles/frozen_snake.h"

#include "ecs/contexts.h"
#include "features/obstacles/obstacle_effects.h"

static void showBreak(Vector3 place) {
    showBurst("IceBreak", place);
    playObstacleSound("ice_crack", 0.3f, LivelyPitch);
}

void FrozenSnakeController::Setup(std::shared_ptr<::SnakeConfig> config) {
    SnakeController::Setup(std::move(config));
    object().name("Frozen snake " + std::to_string(ID));
    const std::int32_t iceCount = static_cast<const FrozenSnakeConfig&>(*SnakeConfig).IceCount;
    iceAmount_ = std::max(iceCount, 0);
    // At least 1 even when the config says 0, because iceBegins divides by it.
    allIce_ = std::max(iceCount, 1);
    IceCounter->text(std::to_string(iceCount));
    SnakeEntity()->isFrozenSnake(true);
}

double FrozenSnakeController::iceBegins(std::int32_t layers) const {
    // The ice runs from here to 1. With 4 layers in all, 4 left begin at 0, 1 left begins at 0.75
    // and none at 1.
    return 1 - double(std::min(layers, allIce_)) / allIce_;
}

void FrozenSnakeController::SetupSkin(SkinEnum skinValue) {
    SnakeController::SetupSkin(skinValue);
    SnakeHead->SetAnimated(!isFrozen_);
    if (!isFrozen_) return;
    IceBody->clip(iceBegins(iceAmount_), 1);
    IceBody->object().active(iceAmount_ > 0);
}

void FrozenSnakeController::TryMovingForward(bool doWiggle) {
    if (!isFrozen_) SnakeController::TryMovingForward(doWiggle);
}

void FrozenSnakeController::TouchSnake(Vector3 hitPoint) {
    if (!isFrozen_) return;
    showBurst("IceDust", hitPoint);
    playObstacleSound("ice_crack", 0.3f, LivelyPitch);
    if (SnakeHead->Emoji) SnakeHead->Emoji->TryMakeFrozen();
}

void FrozenSnakeController::BreakIce() {
    if (!isFrozen_) return;
    // Before the count falls, so that the burst appears where the ice has begun until now.
    showBreak(computer->at(iceBegins(iceAmount_)).position);
    --iceAmount_;
    if (iceAmount_ < 1) return thaw();
    IceBody->clip(iceBegins(iceAmount_), 1);
    IceCounter->text(std::to_string(iceAmount_));
}

void FrozenSnakeController::thaw() {
    isFrozen_ = false;
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isFrozenSnake(false);
    showBreak(HeadTransform().position());
    for (SceneObject* ice : {&IceBody->object(), IceHead.get(), &IceCounter->object()}) ice->active(false);
    SnakeHead->SetAnimated(true);
    if (SnakeHead->Emoji) SnakeHead->Emoji->MakeRandomHappy();
}

FrozenBreakSystem::FrozenBreakSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeLeavingScreen().Added()}),
      coilvane_(contexts.coilvane) {}

bool FrozenBreakSystem::Filter(CoilvaneEntity& snake) { return snake.isSnakeLeavingScreen(); }

void FrozenBreakSystem::Execute(Entities snakes) {
    // One layer for each leaving snake: two that leave in the same pass take two. The group is
    // asked for again each time, so a snake thawed by the first is no longer among them.
    for ([[maybe_unused]] CoilvaneEntity& leaving : snakes) {
        for (CoilvaneEntity& frozen : coilvane_.GetGroup(CoilvaneMatcher::FrozenSnake()).GetEntities()) {
            static_cast<FrozenSnakeController&>(*frozen.snake().SnakeController).BreakIce();
        }
    }
}
