/*
 * Turns balls, boxes and capsules into a Solid, a rotated box core in a round skin, so that
 * nearest points, distances, bounds and overlaps need one calculation for all shapes. solid() is
 * worked out afresh from the object's place and scale at each call. The hooks at the end enter a
 * collider in PhysicsWorld and take it out again.
 */
#include "engine/physics/collider.h"

#include "engine/physics/physics.h"

static Vector3 clamped(Vector3 v, Vector3 limit) {
    return {std::clamp(v.x, -limit.x, limit.x), std::clamp(v.y, -limit.y, limit.y),
            std::clamp(v.z, -limit.z, limit.z)};
}

static float largest(Vector3 v) { return std::max({v.x, v.y, v.z}); }

Vector3 Solid::nearestInCore(Vector3 point) const {
    return center + rotation * clamped(inverse(rotation) * (point - center), core);
}

float Solid::distance(Vector3 point) const { return ::distance(point, nearestInCore(point)) - skin; }

// The rotated half axes add up on each world axis: a core of 1 by 1, turned by 45 degrees about z,
// reaches 0.71 + 0.71 = 1.41 along x, plus the skin.
Box Solid::box() const {
    const Vector3 x = rotation * Vector3{core.x, 0, 0}, y = rotation * Vector3{0, core.y, 0},
                  z = rotation * Vector3{0, 0, core.z};
    return {center,
            {std::abs(x.x) + std::abs(y.x) + std::abs(z.x) + skin,
             std::abs(x.y) + std::abs(y.y) + std::abs(z.y) + skin,
             std::abs(x.z) + std::abs(y.z) + std::abs(z.z) + skin}};
}

// Goes to and fro between the nearest points of both cores, which draws them together until neither moves.
bool Solid::touches(const Solid& other) const {
    Vector3 theirs = other.nearestInCore(center);
    for (int round = 0; round < 32; ++round) {
        const Vector3 ours = nearestInCore(theirs);
        const Vector3 next = other.nearestInCore(ours);
        if (::distance(ours, next) <= skin + other.skin) return true;
        if (::distance(theirs, next) < 1e-4f) return false;
        theirs = next;
    }
    return false;
}

Solid SphereCollider::solid() const {
    const SceneObject& at = object();
    return {at.toWorld(center()), {}, {}, radius_ * largest(at.scale())};
}

Solid BoxCollider::solid() const {
    const SceneObject& at = object();
    return {at.toWorld(center()), at.rotation(), size_ / 2 * at.scale(), 0};
}

Solid CapsuleCollider::solid() const {
    const SceneObject& at = object();
    const Vector3 scale = at.scale();
    const float skin = radius_ * std::max(scale.x, scale.y);
    // The skin forms the round ends, so it comes off the half height: height 2 and radius 0.5
    // leave a core of 0.5. A capsule shorter than its width becomes a ball.
    return {at.toWorld(center()), at.rotation(), {0, 0, std::max(0.f, height_ / 2 * scale.z - skin)}, skin};
}

void Collider::isTrigger(bool isTrigger) {
    if (isTrigger_ == isTrigger) return;
    if (isRunning()) PhysicsWorld::remove(*this);
    // remove() and add() read the flag to keep the list of triggers, so it changes between them.
    isTrigger_ = isTrigger;
    if (isRunning()) PhysicsWorld::add(*this);
}

void Collider::whenEnabled() { PhysicsWorld::add(*this); }
void Collider::whenStarted() { hasStarted_ = true; }
void Collider::whenDisabled() { PhysicsWorld::remove(*this); }
void Collider::reshaped() { PhysicsWorld::reshaped(*this); }
