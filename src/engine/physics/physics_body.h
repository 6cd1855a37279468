// A body that falls, flies and hangs on others.
//
// It takes its object along while it is active. Bodies pass through colliders and through each other.
#pragma once

#include "engine/scene/behaviour.h"

class PhysicsBody final : public Behaviour {
public:
    PhysicsBody();
    ~PhysicsBody() override;

    void push(Vector3 impulse);
    // Ties both together at the point half-way between them; each may turn around it. The tie goes with the
    // first of the two that leaves the scene.
    void hingeTo(PhysicsBody& other);

    static void stepAll(float seconds);  // a physics step's part

    FIELDS(Behaviour, mass_, radius_, drag_)

private:
    struct Simulated;
    void whenEnabled() override;
    void whenDisabled() override;

    float mass_ = 1;
    float radius_ = 1;  // how hard it is to turn
    float drag_ = 0.1f;
    std::unique_ptr<Simulated> simulated_;
};
