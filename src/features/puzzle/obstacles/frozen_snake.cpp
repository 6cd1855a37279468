/*
 * Holds a snake still under layers of ice until enough others have left. FrozenBreakSystem calls
 * BreakIce on each entity marked as frozen, and the last layer ends in thaw, which clears both
 * isFrozen_ and the mark. While isFrozen_ is set, moves are refused and touches only make the ice
 * gleam; afterwards moves go to SnakeController. Setup has to come before SetupSkin, which draws
 * the ice from its counts.
 */
#include "features/puzzle/obstacles/frozen_snake.h"

#include "ecs/contexts.h"

void FrozenSnakeController::Setup(std::shared_ptr<::SnakeConfig> config) {
    constexpr double BehindTheHead = 5.4;  // clear of the face, where the ice stays longest
    takeShape(std::move(config), "Frozen snake");
    // The fraction runs from the tail at 0 to the head at 1: a body 18 long puts the badge at 1 -
    // 5.4 / 18 = 0.7. One shorter than 5.4 gets 0.
    IceBadge->fraction(std::max(1 - BehindTheHead / computer->length(), 0.0));
    const std::int32_t iceCount = static_cast<const FrozenSnakeConfig&>(*SnakeConfig).IceCount;
    iceAmount_ = std::max(iceCount, 0);
    // Never below 1, since iceBegins divides by it. With a count of 0 or less the first BreakIce
    // thaws the snake.
    allIce_ = std::max(iceCount, 1);
    IceCounter->text(std::to_string(iceCount));
    SnakeEntity()->isFrozenSnake(true);
}

double FrozenSnakeController::iceBegins(std::int32_t layers) const {
    // With 3 layers in all, the ice starts at 0 for three, 1/3 for two and 2/3 for one, and always
    // reaches to the head.
    return 1 - double(std::min(layers, allIce_)) / allIce_;
}

void FrozenSnakeController::SetupSkin(SkinEnum skinValue) {
    SnakeController::SetupSkin(skinValue);
    SnakeHead->SetAnimated(!isFrozen_);
    // A thawed snake can be given a skin too, and must not get its ice back.
    if (!isFrozen_) return;
    IceBody->clip(iceBegins(iceAmount_), 1);
    IceBody->object().active(iceAmount_ > 0);
}

void FrozenSnakeController::TryMovingForward(bool doWiggle) {
    if (!isFrozen_) SnakeController::TryMovingForward(doWiggle);
}

void FrozenSnakeController::TouchSnake(Vector3 hitPoint) {
    if (!isFrozen_) return;
    showBurst("IceDust", hitPoint + Up);
    playObstacleSound(anyOf(IceEmphasizeClips));
    if (SnakeHead->Emoji) SnakeHead->Emoji->TryMakeFrozen();
    gleam();
    knockBadge();
}

void FrozenSnakeController::gleam() {
    static const MaterialKey overlay = "_OverlayAmount";
    const auto show = [this](float amount) {
        for (Drawable* ice : {IceBody->get<MeshView>(), IceHead->getBelow<MeshView>(true)})
            ice->ownValues.set(overlay, amount);
    };
    gleaming_.kill();
    gleaming_ = Tween::value<float>(this, 0.9f, 0, 0.5f, show).ease(Ease::InOutSine);
}

// Its number tells what there is to wait for.
void FrozenSnakeController::knockBadge() {
    // A punch goes back to the scale it began with, so one cut off halfway would leave the badge
    // at the wrong size.
    Tween::completeAll(IceBadge->object());
    Tween::punchScale(IceBadge, One * 0.4f, 0.3f, 2);
}

void FrozenSnakeController::BreakIce() {
    if (!isFrozen_) return;
    // Read before the count drops, so the burst shows at the edge of the layer that breaks, not of
    // the next one.
    showBreak(computer->at(iceBegins(iceAmount_)).position);
    --iceAmount_;
    if (iceAmount_ < 1) return thaw();
    IceBody->clip(iceBegins(iceAmount_), 1);
    IceCounter->text(std::to_string(iceAmount_));
    knockBadge();
}

void FrozenSnakeController::showBreak(Vector3 place) const {
    showBurst("IceBreak", place + Up * 2);
    playObstacleSound(IceBreakSound);
}

void FrozenSnakeController::thaw() {
    isFrozen_ = false;
    // Without the mark the snake is no longer among those that breakOneLayerOfAll looks up.
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isFrozenSnake(false);
    showBreak(HeadTransform().position());
    for (SceneObject* ice : {&IceBody->object(), IceHead.get(), &IceBadge->object()}) ice->active(false);
    SnakeHead->SetAnimated(true);
    if (SnakeHead->Emoji) SnakeHead->Emoji->MakeRandomHappy();
}

FrozenBreakSystem::FrozenBreakSystem()
    : ReactiveSystem(board(), {CoilvaneMatcher::SnakeLeavingScreen().Added()}) {}

void FrozenBreakSystem::Execute(Entities snakes) {
    // Two snakes leaving in the same batch break two layers.
    for ([[maybe_unused]] CoilvaneEntity& leaving : snakes) breakOneLayerOfAll();
}

void FrozenBreakSystem::breakOneLayerOfAll() {
    // The cast holds only as long as the mark is put on no entity but those of a
    // FrozenSnakeController, as its Setup does.
    for (CoilvaneEntity& frozen : board().GetEntities(CoilvaneMatcher::FrozenSnake()))
        static_cast<FrozenSnakeController&>(*frozen.snake().SnakeController).BreakIce();
}
