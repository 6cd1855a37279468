// Questions about what lies where, contacts of triggers, and falling bodies.
//
// Queries see the scene as it is at the moment of the call: places, layers and activity that changed a line
// above count. A shape that holds the ray's origin is passed over, so whoever stands in one can look out of
// it. Triggers count as shapes. Time moves in fixed steps; each calls eachPhysicsStep, moves the bodies, and
// then tells triggers who came in.
#pragma once

#include <limits>
#include <span>

#include "engine/physics/collider.h"

struct RayHit {
    Collider* collider = nullptr;  // for the moment; whoever remembers it keeps a Ref
    Vector3 point, normal;
    float distance = 0;

    explicit operator bool() const { return collider != nullptr; }
};

class PhysicsWorld {
public:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    // The nearest collider on any of these layers (maskOf), or none.
    static RayHit castRay(const Ray& ray, std::uint32_t layers = AllLayers, float distance = Unlimited) {
        return castSphere(ray, 0, layers, distance);
    }
    static RayHit castSphere(const Ray& ray, float radius, std::uint32_t layers = AllLayers,
                             float distance = Unlimited);
    // All of them, nearest first, as far as the buffer goes; gives their number.
    static std::size_t castRay(const Ray& ray, std::span<RayHit> hits, std::uint32_t layers = AllLayers,
                               float distance = Unlimited);
    static std::size_t overlapSphere(Vector3 center, float radius, std::span<Collider*> found,
                                     std::uint32_t layers = AllLayers);

    static Vector3 gravity();
    static void gravity(Vector3 gravity);
    static float stepTime();
    static void stepTime(float seconds);

    // The frame's part: as many steps as fit into the scaled time that has gathered.
    static void advance(double seconds);

private:
    friend class Collider;
    static void add(Collider& collider);
    static void remove(Collider& collider);
    static void reshaped(Collider& collider);
    static void updateTree();
    static void tell(Collider& trigger);
};
