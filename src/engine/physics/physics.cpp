// Every collider has a leaf in one tree of boxes. The boxes are a little too large, so that most movements
// leave the tree alone, and they are brought up to date when somebody asks: a body may move a hundred
// colliders many times between two questions. Layers and activity are read from the objects themselves.

#include "engine/physics/physics.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/physics_2d.h"
#include "engine/physics/physics_body.h"

namespace {

constexpr float Slack = 1;  // by which the boxes in the tree are too large

struct State {
    std::vector<Collider*> colliders, triggers;
    btDbvt tree;
    btAlignedObjectArray<const btDbvtNode*> stack;
    std::uint64_t seenPlaces = 0;
    std::vector<std::uint32_t> inside;
    std::vector<Collider*> entering;

    Vector3 gravity{0, -9.81f, 0};
    float stepTime = 0.02f;
    double gathered = 0;
};

State& state() {
    static State& instance = *new State;
    return instance;
}

btVector3 toBullet(Vector3 v) { return {v.x, v.y, v.z}; }

btDbvtVolume volume(const Box& box) { return btDbvtVolume::FromMM(toBullet(box.min()), toBullet(box.max())); }

// Calls a function for each leaf that a walk through the tree comes upon.
template <class F>
struct Visitor final : btDbvt::ICollide {
    explicit Visitor(F see) : see(std::move(see)) {}
    void Process(const btDbvtNode* leaf) override { see(*static_cast<Collider*>(leaf->data)); }
    F see;
};

bool counts(const Collider& collider, std::uint32_t layers) {
    return maskOf(collider.object().layer()) & layers && !collider.isDestroyed();
}

// Where a ball that moves along the ray meets the solid. From outside, the distance to a convex shape along a
// line falls ever more slowly, so following its slope comes nearer with each round and never goes too far.
std::optional<float> meet(const Solid& solid, const Ray& ray, float radius, float limit) {
    const float reach = solid.skin + radius;
    float along = 0;
    for (int round = 0; round < 32; ++round) {
        const Vector3 point = ray.at(along);
        const Vector3 away = point - solid.nearestInCore(point);
        const float gap = length(away) - reach;
        if (gap <= 1e-4f + 1e-6f * along) return round ? std::optional(along) : std::nullopt;
        const float approach = -dot(away, ray.direction) / length(away);
        if (approach <= 0) return std::nullopt;
        along += gap / approach;
        if (along > limit) return std::nullopt;
    }
    return along;
}

template <class F>
void eachAlong(const Ray& ray, float radius, float limit, F see) {
    State& s = state();
    const Vector3 d = ray.direction;
    const auto inverse = [](float v) { return v == 0 ? float(BT_LARGE_FLOAT) : 1 / v; };
    const btVector3 inverted(inverse(d.x), inverse(d.y), inverse(d.z));
    unsigned int signs[3] = {inverted.x() < 0, inverted.y() < 0, inverted.z() < 0};
    const btVector3 around(radius, radius, radius);
    Visitor visitor(std::move(see));
    s.tree.rayTestInternal(s.tree.m_root, toBullet(ray.origin), {}, inverted, signs,
                           std::min(limit, float(BT_LARGE_FLOAT)), -around, around, s.stack, visitor);
}

template <class F>
void eachWithin(const Box& box, F see) {
    Visitor visitor(std::move(see));
    state().tree.collideTV(state().tree.m_root, volume(box), visitor);
}

}  // namespace

// --- the tree ---

void PhysicsWorld::add(Collider& collider) {
    State& s = state();
    collider.index_ = s.colliders.size();
    s.colliders.push_back(&collider);
    if (collider.isTrigger_) s.triggers.push_back(&collider);
    collider.leaf_ = s.tree.insert(volume(collider.worldBox()), &collider);
    collider.seenPlace_ = collider.object().placeVersion();
}

void PhysicsWorld::remove(Collider& collider) {
    State& s = state();
    s.tree.remove(static_cast<btDbvtNode*>(collider.leaf_));
    collider.inside_.clear();
    if (collider.isTrigger_) std::erase(s.triggers, &collider);
    s.colliders.back()->index_ = collider.index_;
    s.colliders[collider.index_] = s.colliders.back();
    s.colliders.pop_back();
}

void PhysicsWorld::reshaped(Collider& collider) { collider.seenPlace_ = state().seenPlaces = 0; }

void PhysicsWorld::updateTree() {
    State& s = state();
    if (s.seenPlaces == SceneObject::placeVersions()) return;
    s.seenPlaces = SceneObject::placeVersions();
    for (Collider* collider : s.colliders) {
        const std::uint32_t place = collider->object().placeVersion();
        if (collider->seenPlace_ == place) continue;
        collider->seenPlace_ = place;
        btDbvtVolume box = volume(collider->worldBox());
        s.tree.update(static_cast<btDbvtNode*>(collider->leaf_), box, Slack);
    }
}

// --- questions ---

static RayHit describe(Collider& collider, const Solid& solid, const Ray& ray, float distance) {
    const Vector3 center = ray.at(distance);
    const Vector3 core = solid.nearestInCore(center);
    const Vector3 normal = normalized(center - core);
    return {&collider, core + normal * solid.skin, normal, distance};
}

RayHit PhysicsWorld::castSphere(const Ray& asked, float radius, std::uint32_t layers, float distance) {
    updateTree();
    const Ray ray{asked.origin, normalized(asked.direction)};
    RayHit nearest;
    eachAlong(ray, radius, distance, [&](Collider& collider) {
        if (!counts(collider, layers)) return;
        const Solid solid = collider.solid();
        const auto at = meet(solid, ray, radius, nearest ? nearest.distance : distance);
        if (at) nearest = describe(collider, solid, ray, *at);
    });
    return nearest;
}

std::size_t PhysicsWorld::castRay(const Ray& asked, std::span<RayHit> hits, std::uint32_t layers,
                                  float distance) {
    updateTree();
    const Ray ray{asked.origin, normalized(asked.direction)};
    std::size_t count = 0;
    eachAlong(ray, 0, distance, [&](Collider& collider) {
        if (!counts(collider, layers)) return;
        const Solid solid = collider.solid();
        const auto at = meet(solid, ray, 0, distance);
        if (!at) return;
        std::size_t i = count;
        if (count < hits.size())
            ++count;
        else if (hits.empty() || hits.back().distance <= *at)
            return;
        else
            --i;  // the farthest one falls out of a full buffer
        for (; i > 0 && hits[i - 1].distance > *at; --i) hits[i] = hits[i - 1];
        hits[i] = describe(collider, solid, ray, *at);
    });
    return count;
}

std::size_t PhysicsWorld::overlapSphere(Vector3 center, float radius, std::span<Collider*> found,
                                        std::uint32_t layers) {
    updateTree();
    std::size_t count = 0;
    eachWithin({center, One * radius}, [&](Collider& collider) {
        if (count == found.size() || !counts(collider, layers)) return;
        if (collider.solid().distance(center) <= radius) found[count++] = &collider;
    });
    return count;
}

// --- time ---

Vector3 PhysicsWorld::gravity() { return state().gravity; }
void PhysicsWorld::gravity(Vector3 gravity) { state().gravity = gravity; }
float PhysicsWorld::stepTime() { return state().stepTime; }
void PhysicsWorld::stepTime(float seconds) { state().stepTime = std::clamp(seconds, 0.001f, 0.1f); }

// A body that is in the trigger now and wasn't after the last step has come in.
void PhysicsWorld::tell(Collider& trigger) {
    State& s = state();
    const Solid solid = trigger.solid();
    s.inside.clear();
    s.entering.clear();
    eachWithin(solid.box(), [&](Collider& other) {
        if (other.isTrigger_ || other.isDestroyed() || &other.object() == &trigger.object()) return;
        if (!solid.touches(other.solid())) return;
        s.inside.push_back(other.id());
        const auto& before = trigger.inside_;
        if (std::find(before.begin(), before.end(), other.id()) == before.end()) s.entering.push_back(&other);
    });
    trigger.inside_.swap(s.inside);
    for (Collider* other : s.entering) {
        if (trigger.isRunning()) World::enter(trigger.object(), *other);
    }
}

void PhysicsWorld::advance(double seconds) {
    State& s = state();
    s.gathered += seconds;
    while (s.gathered >= s.stepTime) {
        s.gathered -= s.stepTime;
        World::physicsStep();
        PhysicsBody::stepAll(s.stepTime);
        Physics2D::step(s.stepTime);
        for (std::size_t i = 0; i < s.triggers.size(); ++i) {
            updateTree();
            if (s.triggers[i]->hasStarted_ && !s.triggers[i]->isDestroyed()) tell(*s.triggers[i]);
        }
    }
}
