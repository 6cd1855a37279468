// How the player learns that the daily race or the league's week is over.
#pragma once

#include "ecs/systems.h"

// Waits for a second on the map in which nothing else is open.
class ShowContestEndSystem : public IExecuteSystem {
public:
    void Execute() final;

protected:
    virtual bool isWaiting() const = 0;
    virtual void open() = 0;

private:
    float freeSeconds_ = 0;
};
