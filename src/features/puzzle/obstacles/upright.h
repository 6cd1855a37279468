// Keeps a sign that lies flat on the board readable, however the board or the camera is turned.
#pragma once

#include "engine/scene/behaviour.h"

class Upright final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void eachLateStep() override;
};
