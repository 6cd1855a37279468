// One snake on the board.
//
// Its body is drawn along a path whose last point is the head. A tap decides what the snake does: it probes
// ahead from its last two points and, when it can move, appends points to its path: up to the snake ahead,
// through a tube, or off the board. Sliding then moves only the window through which the path is seen, and
// all that rides on the body keeps its place in that window. The points of the level stay the first ones, so
// a snake that was stopped can slide back into the shape that it had.
//
// snake_controller.cpp decides, snake_sliding.cpp moves.
#pragma once

#include <memory>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_view.h"
#include "engine/scene/routine.h"
#include "engine/splines/spline_mesh.h"
#include "engine/splines/spline_positioner.h"
#include "features/puzzle/snakes/dead_cause.h"
#include "features/puzzle/snakes/ragdoll.h"
#include "features/puzzle/snakes/snake_head.h"
#include "features/shared/settings/coilvane_config.h"

class CoilvaneEntity;
class ViewCamera;

class SnakeController : public Behaviour {
public:
    std::int32_t ID = -1;
    bool isCoiled = false;  // nobody counts as lying on top of it
    Ref<SplineMesh> splineMesh;
    Ref<Spline> computer;
    Ref<SceneObject> colliderContainer;
    Ref<CapsuleCollider> headCollider, tailCollider;
    std::vector<Ref<CapsuleCollider>> colliders;  // the template brings the first one
    RefOrNone<SplinePositioner> tailPoint;
    ColorEnum colorEnum = ColorEnum::Green;
    SkinEnum EquippedSkin = SkinEnum::Undefined;
    std::shared_ptr<::SnakeConfig> SnakeConfig;  // as the level has it
    std::vector<Ref<RagdollBone>> RagdollBones;
    Ref<::SnakeHead> SnakeHead;
    SnakeMovementConfig MovementConfig;
    FIELDS(Behaviour, splineMesh, computer, colliderContainer, headCollider, tailCollider, colliders,
           tailPoint)

    // --- set-up and looks ---
    virtual void Setup(std::shared_ptr<::SnakeConfig> config);
    void SetPointsAndRebuild(const std::vector<Vector3>& points, float size, bool doRebuildColliders);
    void RebuildColliders();  // once in a snake's life
    // An enforced skin wins over every later wish.
    void SetSkin(SkinEnum newSkinEnum, bool enforcedSkin);
    void turnGolden();  // and worth catching, whatever the others wear
    void UpdateSkin() { SetSkin(EquippedSkin, false); }
    virtual void SetupSkin(SkinEnum skinValue);
    virtual void RenderSnakeMaterial();
    void SetColorMaterial(ColorEnum color);
    void SetAccessory(AccessoryEnum newAccessoryEnum);
    void SetHeadScale(float size) { SnakeHead->SetSize(size); }
    void showHalo(bool isShown);
    void SetVisible(bool value);  // the body
    void vanish();                // all of it, also for rays and fingers

    // --- a tap ---
    // Wiggling snakes leave the board in waves, others straight ahead.
    virtual void TryMovingForward(bool doWiggle);
    virtual void PerformAnotherSnakeHit(const Ray& ray, const RayHit& anotherSnakeHit, float offset);
    virtual void TouchSnake(Vector3 /*hitPoint*/) {}
    void WiggleWithoutMovingForward(float strength);
    void MoveBack();
    virtual void OnSnakeBump();

    // --- probes ---
    struct Probe {
        Ray ray;
        RayHit hit;
    };
    Ray forwardRay() const;
    Probe CheckForwardHit(std::uint32_t mask, float distance = PhysicsWorld::Unlimited) const;
    std::size_t CheckForwardHits(std::uint32_t mask, Ray& ray, std::span<RayHit> hits) const;
    // Whether a tap couldn't move it: somebody lies on it or right ahead.
    bool CheckBlockedSnake(RayHit& snakeHit);
    // Whether a tap would take it off the board, if nobody is glued to it.
    bool canLeave();
    Vector3 GetLookDirection() const;
    static bool IsVisible(const ViewCamera& camera, Vector3 position);
    // How far along a ray the snake is, as it is drawn.
    std::optional<float> seenAlong(const Ray& ray) const;
    // The snake that a collider belongs to.
    static SnakeController* of(const Collider& collider);

    // --- death and revival ---
    void KillSnake(DeadCause deadCause);  // on the spot
    void TrapSnake();
    void PropellerHitSnake();
    void SpikeBallHitSnake();
    void StopSnake();
    // Lies where it is from now on, in the middle of its way; a slide back still brings it home.
    void stayHere();
    void ReviveSnake();
    // Those that eat whoever runs into them.
    virtual bool isCarnivore() const { return false; }
    virtual Routine swallow(SnakeController& /*victim*/) { return {}; }

    // --- what rides on the body ---
    void AddPositioner(SplinePositioner& positioner);
    void RemovePositioner(SplinePositioner& positioner);
    void MovePositioners();
    void UpdateColliderPositions() { placeColliders(splineMesh->clipFrom(), splineMesh->clipTo()); }

    CoilvaneEntity* SnakeEntity() const;
    bool IsMoving() const { return movingForward_ || movingBackward_; }
    bool IsMovingBackward() const { return bool(movingBackward_); }
    // Points beyond the level's shape, which a slide back takes away again.
    std::int32_t MoveForwardCount() const { return moveForwardCount_; }
    void MoveForwardCount(std::int32_t count) { moveForwardCount_ = count; }
    Vector3 TailPointPosition() const { return tailPoint->object().position(); }
    SceneObject& HeadTransform() const { return SnakeHead->Renderer->object(); }

    void ShowMoveHint(SceneObject& hint);  // keeps it on the head until the snake moves
    void hideMoveHint();

protected:
    void eachStep() override;
    void eachLateStep() override;

    virtual void PlayWiggleSound();
    virtual void PlaySnakeMoveSound();
    virtual void PlaySnakeHitSound();

    // Special snakes keep the kind of path that their template has.
    void takeShape(std::shared_ptr<::SnakeConfig> config, const std::string& kind);
    void ChangeLayers(Layer layer);

private:
    std::array<MeshView*, 2> drawnParts() const;
    bool isTreasure() const;  // of real gold; what the player wears only looks like it
    // The decision.
    bool isRefused() const;
    void countMove(CoilvaneEntity& entity) const;
    std::vector<SnakeController*> snakesOnTop() const;
    bool isWayFree() const;
    void struggleUnder(const std::vector<SnakeController*>& onTop);
    void probeAhead(bool doWiggle);
    void takeWayOut(const Ray& ray, bool doWiggle);
    void takeWings(CoilvaneEntity& entity);
    void dropCoins();
    void PerformTubeEntry(const RayHit& tubeEntryHit);
    void UpdateFinalPointDirect(const Ray& ray, float travelDistance);
    void UpdateFinalPointWiggle(const Ray& ray, float travelDistance);
    void slideWhenRebuilt();

    // The motion.
    void HandleSplineRebuiltForGoingForward();
    void showWindow(double from, double to);
    void placeColliders(double from, double to);
    Routine slideForward(double rush = 0);
    Routine arrive();
    Routine slideBack();
    Routine wiggle(float range, float speed);
    void flinch();
    void markOutOfScreen(CoilvaneEntity& entity);
    float pointSize() const;
    float headSize() const;

    std::vector<Ref<SplinePositioner>> positioners_;  // of the body colliders, in their order
    std::shared_ptr<SnakeSkin> skin_;
    Ref<SceneObject> hint_, accessory_, sparkle_;
    Ref<SnakeController> lastBumped_;  // found ahead by the last probe
    bool isEnteringTube_ = false, isInsideTube_ = false;
    // The last stretch that was added to the path: where it sets out, and after how many points.
    Ray way_;
    std::size_t pointsBeforeWay_ = 0;
    double length_ = 0;       // of the path up to there
    double tubesLength_ = 0;  // the part of it that leads to and through the tubes of this move
    double snakeLength_ = 0;  // of the body
    std::int32_t moveForwardCount_ = 0;
    bool hasDroppedCoins_ = false;
    Routine movingForward_, movingBackward_, wiggling_;
    Tween flinching_;
};
