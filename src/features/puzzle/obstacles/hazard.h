// What kills the first snake that touches it: traps, propellers, spike balls. It stands still from then on,
// and is gone when the player goes on with the level.
#pragma once

#include "components/coilvane.h"
#include "engine/physics/collider.h"

class SnakeController;

class Hazard : public Behaviour {
public:
    void touchedBy(SnakeController& snake);
    bool hasStruck() const { return hasStruck_; }
    virtual CoilvaneEntity* entity() const = 0;

    FIELDS(Behaviour)

protected:
    // A pause holds snakes in the middle of their way, so nothing may set out towards them then.
    bool isPaused() const;

    virtual bool spares(const SnakeController&) const { return false; }
    // Stops, flags its entity, and kills the snake unless the level is lost already.
    virtual void strike(SnakeController& snake) = 0;

private:
    bool hasStruck_ = false;
};

// Stands beside each trigger of a hazard.
class HazardTouch final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenEntered(Collider& other) override;
};
