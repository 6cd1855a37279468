/*
 * Turns systems and their wishes for a place into run orders. Add, Insert and Remove only note
 * what is wanted, in issued_ and held_; the phases run what members_ lists, which changes nowhere
 * but in CommitChanges. A commit walks the tree of lists, hands instructions to the features that
 * they name, sorts each list and then swaps the new members in. A system may commit in the middle
 * of a pass, so what a commit replaces goes to InFlight.
 */
#include "ecs/systems.h"

#include <algorithm>
#include <iostream>
#include <unordered_map>

#include "ecs/in_flight.h"
#include "ecs/topology_sort.h"
#include "ecs/vesk_exception.h"

// One system and its wishes. The list that issued it keeps it; the list that holds it runs it.
struct Systems::Instruction {
    std::shared_ptr<ISystem> system;
    Systems* list;  // the system itself, when it is a list
    SystemClass type;
    SystemPlace place;
    Systems* origin;
    Systems* holder = nullptr;  // none until a commit finds its feature

    void moveTo(Systems& list) {
        if (holder) std::erase(holder->held_, this);
        list.held_.push_back(this);
        holder = &list;
    }
    // Back to where it was issued, with all that a list has placed elsewhere.
    void giveBack() {
        if (list) {
            for (const auto& issued : list->issued_) issued->giveBack();
        }
        moveTo(*origin);
    }
};

Systems::Systems() = default;

// Instructions held here may belong to other lists and live on, so they forget this holder. The
// second loop then meets only those that another list holds, and takes them out before they are
// freed with issued_.
Systems::~Systems() {
    for (Instruction* held : held_) held->holder = nullptr;
    for (const auto& issued : issued_) {
        if (issued->holder) std::erase(issued->holder->held_, issued.get());
    }
}

// --- notes ---

Systems& Systems::Add(std::shared_ptr<ISystem> system) {
    if (!system) {
        throw VeskException("Null reference sent to " + systemClass().name() + "::Add",
                            "Check for Null reference before adding systems");
    }
    added_.push_back(&issue(std::move(system), {}));
    chain();
    return *this;
}

Systems& Systems::Insert(std::shared_ptr<ISystem> system, SystemPlace place) {
    if (!system) {
        throw VeskException("Null reference sent to " + systemClass().name() + "::Insert",
                            "Check for Null reference before inserting systems");
    }
    issue(std::move(system), place);
    return *this;
}

Systems::Instruction& Systems::issue(std::shared_ptr<ISystem> system, SystemPlace place) {
    auto* list = dynamic_cast<Systems*>(system.get());
    const SystemClass type = system->systemClass();
    Instruction& issued = *issued_.emplace_back(new Instruction{std::move(system), list, type, place, this});
    // Without a feature, or with this very one, the holder is known at once. Otherwise it stays
    // null until a commit finds the feature, and the system doesn't run before that.
    if (!place.in || place.in == systemClass()) issued.moveTo(*this);
    return issued;
}

// Added systems run one after the other, also when one between them has gone.
void Systems::chain() {
    for (std::size_t i = 0; i < added_.size(); ++i) {
        // With A, B and C added, B is after A and before C. Once B is removed, A is before C and C
        // after A.
        added_[i]->place.after = i > 0 ? added_[i - 1]->type : SystemClass();
        added_[i]->place.before = i + 1 < added_.size() ? added_[i + 1]->type : SystemClass();
    }
}

void Systems::Remove(const ISystem* system) {
    if (!system) return;
    const auto found =
        std::ranges::find_if(issued_, [&](const auto& each) { return each->system.get() == system; });
    if (found == issued_.end()) {
        throw VeskException(
            "There is no system " + system->systemClass().name() + " in " + systemClass().name() + ",",
            "When removing system be sure that it exists");
    }
    Instruction& leaving = **found;
    if (leaving.list) {
        // What the leaving list had placed in other features comes back to it, so that it goes as
        // a whole.
        for (std::size_t i = leaving.list->issued_.size(); i-- > 0;) leaving.list->issued_[i]->giveBack();
    }
    // held_ and added_ have bare pointers, so they must let go before the erase below frees the
    // instruction. A system that was committed stays in members_, and runs, until the next commit.
    if (leaving.holder) std::erase(leaving.holder->held_, &leaving);
    std::erase(added_, &leaving);
    chain();
    issued_.erase(found);
}

// --- commit ---

// All lists and instructions below a list, each before what is below it.
struct Systems::Tree {
    std::vector<Systems*> lists;
    std::vector<Instruction*> instructions;
    std::unordered_map<SystemClass, Systems*> classes;  // with the list that is of that class, if it is one

    void enter(Systems& list, SystemClass type) {
        enter(type, &list);
        lists.push_back(&list);
        for (const auto& issued : list.issued_) {
            instructions.push_back(issued.get());
            if (issued->list)
                enter(*issued->list, issued->type);
            else
                enter(issued->type, nullptr);
        }
    }

    // Places are looked up by class, so a class may occur once in the whole tree, not just once in
    // each list.
    void enter(SystemClass type, Systems* list) {
        if (classes.emplace(type, list).second) return;
        throw VeskException("System " + type.name() + " has been added twice",
                            "Don't add the same system twice.");
    }

    // Null when the named class isn't in the tree or is no list; the instruction then stays where
    // it is.
    Systems* featureFor(const Instruction& instruction) const {
        if (!instruction.place.in) return instruction.origin;
        const auto found = classes.find(instruction.place.in);
        return found == classes.end() ? nullptr : found->second;
    }
};

// The new order is put together beside the old one, so that a mistake in it changes nothing.
Systems& Systems::CommitChanges() {
    Tree tree;
    tree.enter(*this, systemClass());

    std::unordered_map<Systems*, std::vector<Instruction*>> held;
    const auto heldBy = [&](Systems* list) -> std::vector<Instruction*>& {
        return held.try_emplace(list, list->held_).first->second;
    };
    for (Instruction* instruction : tree.instructions) {
        Systems* feature = tree.featureFor(*instruction);
        if (!feature || feature == instruction->holder) continue;
        if (instruction->holder) std::erase(heldBy(instruction->holder), instruction);
        heldBy(feature).push_back(instruction);
    }
    std::vector<Members> members;
    // Sorting waits until all moves are done, since wishes count only among systems of the same
    // list.
    for (Systems* list : tree.lists) {
        heldBy(list) = ordered(heldBy(list));
        members.emplace_back(heldBy(list));
    }

    for (auto& [list, instructions] : held) {
        for (Instruction* instruction : instructions) instruction->holder = list;
        list->held_ = std::move(instructions);
    }
    for (std::size_t i = 0; i < members.size(); ++i) std::swap(tree.lists[i]->members_, members[i]);
    // After the swap, members has the old orders. A pass under way may still stand in one of their
    // systems, so InFlight keeps them until it is over; outside a pass they are freed at once.
    InFlight::release(std::make_shared<std::vector<Members>>(std::move(members)));
    return *this;
}

std::vector<Systems::Instruction*> Systems::ordered(const std::vector<Instruction*>& held) {
    std::unordered_map<SystemClass, Instruction*> byClass;
    for (Instruction* each : held) byClass.emplace(each->type, each);
    std::unordered_map<Instruction*, std::vector<Instruction*>> earlier;
    const auto runs = [&](SystemClass first, SystemClass then) {
        const auto a = byClass.find(first), b = byClass.find(then);
        // A wish about a class that this list doesn't hold is dropped. For added A and B the pair
        // is noted twice, from A's before and from B's after.
        if (a != byClass.end() && b != byClass.end()) earlier[b->second].push_back(a->second);
    };
    for (const Instruction* each : held) {
        runs(each->type, each->place.before);
        runs(each->place.after, each->type);
    }
    return TopologySort::GetOrder(
        held, [&](Instruction* each) -> const std::vector<Instruction*>& { return earlier[each]; },
        [](const Instruction* each) { return each->type.name(); });
}

Systems::Members::Members(const std::vector<Instruction*>& instructions) {
    const auto enlist = []<class Phase>(ISystem* system, std::vector<Phase*>& phase) {
        // ISystem is a virtual base, from which static_cast can't go down. A system with several
        // phases enters several lists, and the shared pointers in all keep these bare ones valid.
        if (auto* member = dynamic_cast<Phase*>(system)) phase.push_back(member);
    };
    for (const Instruction* each : instructions) {
        all.push_back(each->system);
        enlist(each->system.get(), initialize);
        enlist(each->system.get(), execute);
        enlist(each->system.get(), cleanup);
        enlist(each->system.get(), tearDown);
    }
}

// --- passes ---

// By position, because a member may commit a new order while the pass is under way.
template <class Phase>
static void pass(const std::vector<Phase*>& members, void (Phase::*operation)()) {
    const InFlight running;
    // The vector is the list's own field, so size and element are read anew each time; after a
    // commit the loop goes on at the next position of the new order.
    for (std::size_t i = 0; i < members.size(); ++i) (members[i]->*operation)();
}

void Systems::Initialize() { pass(members_.initialize, &IInitializeSystem::Initialize); }
void Systems::Execute() { pass(members_.execute, &IExecuteSystem::Execute); }
void Systems::Cleanup() { pass(members_.cleanup, &ICleanupSystem::Cleanup); }
void Systems::TearDown() { pass(members_.tearDown, &ITearDownSystem::TearDown); }

void Systems::eachReactive(void (IReactiveSystem::*operation)()) {
    const InFlight running;
    for (std::size_t i = 0; i < members_.execute.size(); ++i) {
        IExecuteSystem* member = members_.execute[i];
        if (auto* reactive = dynamic_cast<IReactiveSystem*>(member)) (reactive->*operation)();
        // Nested lists are found among the executing members, so the operation reaches systems at
        // any depth.
        if (auto* list = dynamic_cast<Systems*>(member)) list->eachReactive(operation);
    }
}

void Systems::ActivateReactiveSystems() { eachReactive(&IReactiveSystem::Activate); }
void Systems::DeactivateReactiveSystems() { eachReactive(&IReactiveSystem::Deactivate); }
void Systems::ClearReactiveSystems() { eachReactive(&IReactiveSystem::Clear); }

void Systems::Print(int depth) const {
    std::cout << std::string(std::size_t(depth), '\t') << systemClass().name() << "\n";
    // Shows the committed order; what was added since the last commit isn't in it yet.
    for (const auto& member : members_.all) {
        if (const auto* list = dynamic_cast<const Systems*>(member.get()))
            list->Print(depth + 1);
        else
            std::cout << std::string(std::size_t(depth) + 1, '\t') << member->systemClass().name() << "\n";
    }
}
