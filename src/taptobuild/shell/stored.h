// What the mode remembers from one visit to the next: single values as rows of their features, and records.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/stored_record.h"
#include "framework/saving/stored_values.h"

namespace TapToBuild {

// For systems that gather a record, such as a whole board. Trigger() writes it once, at the end of the pass
// in which anything in it changed, so that goods reach the disk in the same frame as their price; and for the
// last changes of a visit.
class SavingSystem : public CollectingSystem, public ICleanupSystem, public ITearDownSystem {
public:
    void Execute() final {}
    void Cleanup() final;
    void TearDown() final { Cleanup(); }
    std::string toString() const final { return simpleName(); }

protected:
    SavingSystem(std::initializer_list<TriggerOnEvent<TapToBuildEntity>> changes)
        : CollectingSystem(watch(mode(), changes)) {}

    virtual void Trigger() = 0;
};

}  // namespace TapToBuild
