// Workers walk over the board and tap for the player: stacks that have a partner first, then crates.
//
// A worker is an entity of its own and belongs to an owner, at whose cell it is at home. Its tap is the same
// flag that a finger raises, so these systems run before the board objects' own.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/system.h"

namespace TapToBuild {

enum class WorkerState : std::int32_t {
    Idle,        // at home, or on the way there
    Walking,     // to its target
    Activating,  // there, tapping
    Resetting    // on the way home, where it ends
};

// Idle, at the pace of the workers' boost. An owner has one at most.
TapToBuildEntity& CreateActivatedWorker(const TapToBuildEntity& owner);

// Lets those tap whose time has come.
struct ActivateWorkersSystem final : IExecuteSystem {
    ActivateWorkersSystem();
    void Execute() override;

private:
    const Group<TapToBuildEntity>& workers_;
};

// Ends workers whose owner is gone, calls home those whose target is no longer worth tapping, and gives the
// idle ones something to do.
struct ControlActivatedWorkersSystem final : IExecuteSystem {
    ControlActivatedWorkersSystem();
    void Execute() override;

private:
    struct Worker {
        TapToBuildEntity* entity;
        Vector2Int home;
        bool hasRoom;  // with N empty tiles, only the first N workers may open crates
    };
    struct Jobs {
        std::vector<Vector2Int> stacks, crates;
    };

    std::vector<Worker> workersWithOwners();
    void callBack(const Worker& worker);
    Jobs openJobs(const std::vector<Worker>& workers) const;
    void assign(const std::vector<Worker>& workers);

    const Group<TapToBuildEntity>&workers_, &objects_;
};

}  // namespace TapToBuild
