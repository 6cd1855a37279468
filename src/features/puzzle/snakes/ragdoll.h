// A snake that was blown up: each point of its path becomes a bone that flies and drags the body along.
#pragma once

#include <vector>

#include "engine/splines/spline.h"

class SnakeController;

class RagdollBone : public Behaviour {
public:
    RefOrNone<Spline> Computer;
    std::int32_t SplinePointIndex = -1;
    float Size = 1;
    FIELDS(Behaviour, Computer, SplinePointIndex, Size)

protected:
    void eachPhysicsStep() override;
};

struct SnakeRagdollExtension {
    // From the tail to the head. A snake that is one already keeps its bones.
    static const std::vector<Ref<RagdollBone>>& TransformToRagdoll(SnakeController& snakeController);
};
