// Physics in the plane of x and y: bodies that fall, push and are stopped, contacts, and casts.
//
// The colliders on one object form one body, which stands still unless there is a Body2D beside them. A
// collider takes its object's scale as it is when the collider is first used. Whoever places an object takes
// its body along, through everything; a body that is to be stopped on its way is told to moveTo().
#pragma once

#include <optional>
#include <span>

#include "engine/scene/behaviour.h"

class Collider2D : public Behaviour {
public:
    bool isTrigger = false;  // stops nothing, and casts pass through it
    float friction = 0.4f;
    FIELDS(Behaviour, isTrigger, friction)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
};

class CircleCollider2D final : public Collider2D {
public:
    float radius = 0.5f;
    FIELDS(Collider2D, radius)
};

class BoxCollider2D final : public Collider2D {
public:
    Vector2 size{1, 1};
    FIELDS(Collider2D, size)
};

class Body2D final : public Behaviour {
public:
    bool isKinematic = false;  // goes where it is told, and pushes the others aside
    bool locksRotation = false;
    float gravityScale = 1, drag = 0;
    FIELDS(Behaviour, isKinematic, locksRotation, gravityScale, drag)

    Vector2 position() const { return object().position().xy(); }
    // Both are carried out by the next step, as far as solids allow.
    void moveTo(Vector2 position) { destination_ = position; }
    void turnBy(float degrees) { turn_ += degrees; }
    Vector2 destination() const { return destination_.value_or(position()); }
    void cancelMove() { destination_.reset(); }

private:
    friend class Physics2D;
    void whenEnabled() override;
    void whenDisabled() override;

    std::optional<Vector2> destination_;
    float turn_ = 0;
};

struct Contact2D {
    struct Point {
        Vector2 normal;        // away from the other
        float separation = 0;  // below 0 where the two overlap
    };
    Ref<Collider2D> other;
    std::vector<Point> points;  // none in a trigger
};

// The nearest one from a collider's object upwards hears, after the step, of each contact that has begun.
struct ContactHandler2D {
    virtual void OnTriggerEnter(const Contact2D&) {}
    virtual void OnCollisionEnter(const Contact2D&) {}
};

struct Hit2D {
    Collider2D* collider = nullptr;  // for the moment; whoever remembers it keeps a Ref
    Vector2 point, normal;
    float distance = 0;

    explicit operator bool() const { return collider != nullptr; }
};

class Physics2D {
public:
    // Casts see the scene as it is at the moment of the call, and pass over what they start in.
    static Hit2D castRay(Vector2 origin, Vector2 direction, float distance);
    // All that an upright box meets, nearest first, as far as the buffer goes; gives their number.
    static std::size_t castBox(Vector2 center, Vector2 size, Vector2 direction, float distance,
                               std::span<Hit2D> hits);

    static void gravity(Vector2 gravity);

    static void step(float seconds);  // a physics step's part
};
