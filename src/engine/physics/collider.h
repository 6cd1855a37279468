// What rays hit and triggers feel: a ball, a box or a capsule around an object.
//
// A trigger tells the behaviours on its object of every other collider that comes into it (whenEntered). A
// body's own colliders run along its forward axis, as a body does along its path. Scaling an object scales
// its colliders; a ball and the round of a capsule take the largest scale across.
#pragma once

#include "engine/scene/behaviour.h"

// A box, perhaps flat or without any size, in a round skin: a point makes a ball, a line a capsule.
struct Solid {
    Vector3 center;
    Quaternion rotation;
    Vector3 core;  // half the size of the box
    float skin = 0;

    Vector3 nearestInCore(Vector3 point) const;
    float distance(Vector3 point) const;  // to the surface; 0 or less inside
    Box box() const;
    bool touches(const Solid& other) const;
};

class Collider : public Behaviour {
public:
    bool isTrigger() const { return isTrigger_; }
    void isTrigger(bool isTrigger);
    Vector3 center() const { return center_; }
    void center(Vector3 center) { set(center_, center); }

    virtual Solid solid() const = 0;  // as it is in the world now
    Box worldBox() const { return solid().box(); }

    FIELDS(Behaviour, center_, isTrigger_)

protected:
    void whenEnabled() override;
    void whenStarted() override;
    void whenDisabled() override;
    template <class T>
    void set(T& value, T to) {
        value = to;
        reshaped();
    }

private:
    friend class PhysicsWorld;
    void reshaped();

    Vector3 center_;
    bool isTrigger_ = false;
    bool hasStarted_ = false;
    // The physics world's notes: where it keeps this collider, the place it last saw it at, and who was in
    // this trigger after the last step.
    std::size_t index_ = 0;
    void* leaf_ = nullptr;
    std::uint32_t seenPlace_ = 0;
    std::vector<std::uint32_t> inside_;
};

class SphereCollider final : public Collider {
public:
    float radius() const { return radius_; }
    void radius(float radius) { set(radius_, radius); }
    Solid solid() const override;
    FIELDS(Collider, radius_)

private:
    float radius_ = 0.5f;
};

class BoxCollider final : public Collider {
public:
    Vector3 size() const { return size_; }
    void size(Vector3 size) { set(size_, size); }
    Solid solid() const override;
    FIELDS(Collider, size_)

private:
    Vector3 size_ = One;
};

class CapsuleCollider final : public Collider {
public:
    float radius() const { return radius_; }
    void radius(float radius) { set(radius_, radius); }
    float height() const { return height_; }  // from tip to tip
    void height(float height) { set(height_, height); }
    Solid solid() const override;
    FIELDS(Collider, radius_, height_)

private:
    float radius_ = 0.5f, height_ = 2;
};
