// Lists of systems, which are systems themselves, and the order in which their members run.
//
// Adding, inserting and removing only take notes; nothing changes until a commit on a list above. The commit
// brings each system into the feature that it was meant for, which may be another one than added it, and
// orders each feature so that all wishes hold. A commit that can't do that changes nothing. It may come from
// a running system: the pass goes on at its next position, in the new order.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "ecs/system.h"

// Where a system wants to be: in this list unless another is named, after and before the named classes.
// Classes that the feature doesn't hold don't matter.
struct SystemPlace {
    SystemClass in = {};
    SystemClass after = {};
    SystemClass before = {};
};

class Systems : public IInitializeSystem,
                public IExecuteSystem,
                public ICleanupSystem,
                public ITearDownSystem {
public:
    Systems(const Systems&) = delete;
    ~Systems() override;

    // Runs after the system added before it.
    Systems& Add(std::shared_ptr<ISystem> system);
    template <class T, class... Args>
    Systems& Add(Args&&... args) {
        return Add(std::shared_ptr<ISystem>(new T(std::forward<Args>(args)...)));
    }
    Systems& Insert(std::shared_ptr<ISystem> system, SystemPlace place);
    template <class T, class... Args>
    Systems& Insert(SystemPlace place, Args&&... args) {
        return Insert(std::shared_ptr<ISystem>(new T(std::forward<Args>(args)...)), place);
    }
    // Takes back what this list added or inserted, with everything that it placed elsewhere.
    void Remove(const ISystem* system);
    Systems& CommitChanges();

    void Initialize() override;
    void Execute() override;
    void Cleanup() override;
    void TearDown() override;

    // All reactive systems of the tree.
    void ActivateReactiveSystems();
    void DeactivateReactiveSystems();
    void ClearReactiveSystems();

    const std::vector<IInitializeSystem*>& initializeSystems() const { return members_.initialize; }
    const std::vector<IExecuteSystem*>& executeSystems() const { return members_.execute; }
    const std::vector<ICleanupSystem*>& cleanupSystems() const { return members_.cleanup; }
    const std::vector<ITearDownSystem*>& tearDownSystems() const { return members_.tearDown; }
    void Print(int depth = 0) const;  // the tree, on standard output

protected:
    Systems();

private:
    struct Instruction;
    struct Tree;
    struct Members {
        Members() = default;
        explicit Members(const std::vector<Instruction*>& instructions);

        std::vector<std::shared_ptr<ISystem>> all;
        std::vector<IInitializeSystem*> initialize;
        std::vector<IExecuteSystem*> execute;
        std::vector<ICleanupSystem*> cleanup;
        std::vector<ITearDownSystem*> tearDown;
    };

    Instruction& issue(std::shared_ptr<ISystem> system, SystemPlace place);
    void chain();
    static std::vector<Instruction*> ordered(const std::vector<Instruction*>& held);
    void eachReactive(void (IReactiveSystem::*operation)());

    Members members_;                                   // what runs
    std::vector<std::unique_ptr<Instruction>> issued_;  // by this list, wherever they are now
    std::vector<Instruction*> held_;                    // what runs here after the next commit
    std::vector<Instruction*> added_;
};

// What the game's features derive from; the class is what an order names.
class Feature : public Systems {};
