// A passage: a snake that finds one of its two entries ahead of it goes on at the other end.
#pragma once

#include "engine/splines/spline.h"
#include "features/shared/levels/level_config.h"

class Tube : public Behaviour {
public:
    Ref<Spline> Computer;
    std::shared_ptr<TubeConfig> tubeConfig;
    FIELDS(Behaviour, Computer)

    std::int32_t ID() const { return tubeConfig ? tubeConfig->ID : -1; }
    void Setup(std::shared_ptr<TubeConfig> config);
    // In the world, in the order in which a snake passes them.
    std::vector<SplinePoint> GetPoints(bool shouldReverse) const;
};

class TubeEntry : public Behaviour {
public:
    bool IsReverse = false;  // the far end: a snake that comes in here goes through backwards
    Ref<::Tube> Tube;
    FIELDS(Behaviour, IsReverse, Tube)
};
