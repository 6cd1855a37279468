// How a snake moves: the window through which its path is seen slides along the path, and what rides on the
// body goes with it.

#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_service.h"

// --- the window ---

void SnakeController::showWindow(double from, double to) {
    splineMesh->clip(from, to);
    if (tailPoint) tailPoint->fraction(from);
    MovePositioners();
}

void SnakeController::placeColliders(double from, double to) {
    for (std::size_t i = 0; i < positioners_.size(); ++i) {
        positioners_[i]->place(double(i + 1) / double(positioners_.size()), from, to);
    }
    headCollider->get<SplinePositioner>()->place(1, from, to);
    tailCollider->get<SplinePositioner>()->place(0, from, to);
}

// --- riders ---

static void keepRiders(CoilvaneEntity& entity, std::vector<Ref<SplinePositioner>> riders) {
    entity.ReplaceSnakePositionersList(std::make_shared<std::vector<Ref<SplinePositioner>>>(riders));
}

static std::vector<Ref<SplinePositioner>> ridersOf(const CoilvaneEntity& entity) {
    if (!entity.hasSnakePositionersList() || !entity.snakePositionersList().Value) return {};
    return *entity.snakePositionersList().Value;
}

void SnakeController::AddPositioner(SplinePositioner& positioner) {
    positioner.spline(computer.get());
    positioner.clip(splineMesh->clipFrom(), splineMesh->clipTo());
    CoilvaneEntity* entity = SnakeEntity();
    if (!entity) return;
    std::vector<Ref<SplinePositioner>> riders = ridersOf(*entity);
    riders.emplace_back(&positioner);
    keepRiders(*entity, std::move(riders));
}

void SnakeController::RemovePositioner(SplinePositioner& positioner) {
    positioner.spline(nullptr);
    CoilvaneEntity* entity = SnakeEntity();
    if (!entity) return;
    std::vector<Ref<SplinePositioner>> riders = ridersOf(*entity);
    std::erase(riders, Ref<SplinePositioner>(&positioner));
    keepRiders(*entity, std::move(riders));
}

void SnakeController::MovePositioners() {
    const double from = splineMesh->clipFrom(), to = splineMesh->clipTo();
    if (SnakeHead) {
        SnakeHead->Positioner->clip(from, to);
        SnakeHead->loosen(to < 1);  // its way may wind, and ends straight
    }
    const CoilvaneEntity* entity = SnakeEntity();
    if (!entity || !entity->hasSnakePositionersList()) return;
    for (const Ref<SplinePositioner>& rider : *entity->snakePositionersList().Value) {
        if (rider) rider->clip(from, to);
    }
}

// --- forward ---

// The path has to be measured anew before the body can slide on it, so the slide begins with its rebuild,
// still in the frame of the tap.
void SnakeController::slideWhenRebuilt() {
    computer->rebuilt -= {this, &SnakeController::HandleSplineRebuiltForGoingForward};
    computer->rebuilt += {this, &SnakeController::HandleSplineRebuiltForGoingForward};
}

// The body ends where the path ended before its last stretch. Behind a tube that is the tube's far end.
void SnakeController::HandleSplineRebuiltForGoingForward() {
    computer->rebuilt -= {this, &SnakeController::HandleSplineRebuiltForGoingForward};
    const double total = computer->length();
    showWindow((length_ - snakeLength_) / total, length_ / total);
    movingForward_ = start(slideForward(tubesLength_ / total));
}

// For the rules a tube takes no time. The eye must be able to follow, so what it sees begins that part of the
// path further back, and catches up in a rush.
Routine SnakeController::slideForward(double rush) {
    constexpr double RushSeconds = 0.3;
    const double total = computer->length();
    CoilvaneEntity* entity = SnakeEntity();
    if (!entity) co_return;
    entity->isSnakeMoving(true);
    const double body = splineMesh->clipTo() - splineMesh->clipFrom();
    double head = splineMesh->clipTo(), lag = rush;
    showWindow(head - lag - body, head - lag);
    while ((head < 1 || lag > 0) && !entity->isSnakeOutOfScreen()) {
        if (!gameState().isPause()) {
            head = std::min(head + MovementConfig.Speed * Clock::delta() / total, 1.0);
            lag = std::max(lag - rush * Clock::delta() / RushSeconds, 0.0);
            showWindow(head - lag - body, head - lag);
            placeColliders(head - body, head);
        }
        co_await Wait::frame();
        entity = SnakeEntity();
        if (!entity) co_return;
    }
    // The appended point counts from now on; a slide back removes it.
    ++moveForwardCount_;
    if (!entity->isSnakeOutOfScreen()) co_await arrive();
    if (CoilvaneEntity* own = SnakeEntity(); own && !movingBackward_) own->isSnakeMoving(false);
}

// The snake that lay ahead may have left meanwhile.
Routine SnakeController::arrive() {
    const CoilvaneEntity* entity = SnakeEntity();
    const RayHit ahead = CheckForwardHit(maskOf(Layer::Snake), 3).hit;
    const Ref<SnakeController> other = ahead ? of(*ahead.collider) : nullptr;
    if (other && other->isCarnivore() && !isCarnivore()) {
        co_await other->swallow(*this);
    } else if (other) {
        lastBumped_ = other;
        OnSnakeBump();
    } else if (!entity->isSnakeLeavingScreen()) {
        TryMovingForward(!entity->hasGluedSnake());  // a part of the same move
    } else {
        markOutOfScreen(*SnakeEntity());
    }
}

void SnakeController::OnSnakeBump() {
    CoilvaneEntity* entity = SnakeEntity();
    if (!entity || entity->isSnakeOutOfScreen()) return;
    if (entity->isSnakeLeavingScreen()) return markOutOfScreen(*entity);
    PlaySnakeHitSound();
    if (SnakeHead) SnakeHead->PlayBump();
    // A glued pair bumps once.
    if (entity->hasGluedSnake() && entity->gluedSnake().GluedSnake) {
        const CoilvaneEntity* partner = entity->gluedSnake().GluedSnake->SnakeEntity();
        if (partner && partner->hasSnakeBumping()) return;
    }
    entity->ReplaceSnakeBumped(lastBumped_);
    entity->ReplaceSnakeBumping(this);
}

// The path ends where the head is; the rest of the way is cut off.
void SnakeController::stayHere() {
    StopSnake();
    const double covered = splineMesh->clipTo() * computer->length() - length_;
    computer->keepFirst(pointsBeforeWay_);
    UpdateFinalPointDirect(way_, std::max(float(covered), 0.01f));
    ++moveForwardCount_;
    showWindow(1 - snakeLength_ / computer->length(), 1);
    UpdateColliderPositions();
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isSnakeLeavingScreen(false);
    ChangeLayers(Layer::Snake);
}

// --- back ---

void SnakeController::MoveBack() { movingBackward_ = start(slideBack()); }

Routine SnakeController::slideBack() {
    const double total = computer->length();
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isSnakeMoving(true);
    while (splineMesh->clipFrom() > 0) {
        const double step = std::min(MovementConfig.Speed * Clock::delta() / total, splineMesh->clipFrom());
        const double from = splineMesh->clipFrom() - step;
        showWindow(from < 1e-9 ? 0 : from, splineMesh->clipTo() - step);
        co_await Wait::frame();
    }
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isSnakeMoving(false);
    computer->keepFirst(computer->pointCount() - std::size_t(moveForwardCount_));
    moveForwardCount_ = 0;
    showWindow(0, 1);
    computer->rebuild();
    UpdateColliderPositions();
}

// --- in place ---

void SnakeController::WiggleWithoutMovingForward(float strength) {
    PlayWiggleSound();
    Random& random = Random::global();
    stop(wiggling_);
    wiggling_ = start(wiggle(random.real(0.25f, 0.75f) * strength, random.real(3, 4)));
    flinch();
}

// On a crowded board a wiggle is a few pixels wide, so the whole snake lights up with it and its head swells.
void SnakeController::flinch() {
    static const MaterialKey overlay = "_OverlayAmount";
    constexpr float Seconds = 0.55f;
    const auto show = [this](float amount) {
        splineMesh->get<MeshView>()->ownValues.set(overlay, 0.75f * amount);
        SnakeHead->Renderer->ownValues.set(overlay, 0.75f * amount);
        SnakeHead->SetSize(headSize() * (1 + 0.25f * amount));
    };
    flinching_.kill();
    flinching_ = Tween::value<float>(this, 1, 0, Seconds, show).ease(Ease::InOutSine);
}

// To the right, to the left, and back to the middle.
Routine SnakeController::wiggle(float range, float speed) {
    if (splineMesh->offsets.empty()) splineMesh->offsets.emplace_back();
    splineMesh->offsets[0].fall = 0;  // the neck goes as far as the head
    splineMesh->offsets[0].rise = 0.15f;
    float x = 0;
    for (const float end : {range, -range, 0.0f}) {
        const float way = end > x ? 1 : -1;
        while (x != end) {
            x += way * std::min(speed * Clock::delta(), std::abs(end - x));
            splineMesh->offsets[0].offset = {x, 0};
            splineMesh->rebuild();
            SnakeHead->Positioner->offset({x, 0});
            co_await Wait::frame();
        }
    }
}

// Levels in space are seen from all sides, and a face tells best where a snake is going.
void SnakeController::eachLateStep() {
    if (SnakeHead && board().isPlexen3DEnabled() && game().hasCamera())
        SnakeHead->turnFaceTo(game().camera().Value->object());
}

// --- out ---

void SnakeController::eachStep() {
    CoilvaneEntity* entity = SnakeEntity();
    if (!entity || !entity->isSnakeLeavingScreen() || !game().hasCamera()) return;
    const ViewCamera& camera = *game().camera().Value;
    if (IsVisible(camera, TailPointPosition()) ||
        IsVisible(camera, SnakeHead->Positioner->target().position()))
        return;
    if (entity->isGoldenSnake()) board().isGoldenSnakeCollected(true);
    markOutOfScreen(*entity);
}

void SnakeController::markOutOfScreen(CoilvaneEntity& entity) {
    entity.isSnakeOutOfScreen(true);
    entity.isSnakeLeavingScreen(false);
    vanish();
}

// A unit beside the screen still counts as on it. Levels in space end where everything has faded.
bool SnakeController::IsVisible(const ViewCamera& camera, Vector3 position) {
    if (LevelService::CurrentLevelType() == LevelKind::Plexen3D) {
        return board().hasFadeoutDistance() && length(position) < board().fadeoutDistance().Value * 1.2f;
    }
    return camera.sees({position, {}}, 1);
}
