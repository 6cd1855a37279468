/*
 * Finds jobs on the board for workers and does their tapping. ControlActivatedWorkersSystem pairs
 * the workers with their owners' cells, sends home those whose job has lapsed and hands out new
 * jobs. ActivateWorkersSystem then deals with those in the state Activating and raises the tap
 * flag on what lies at their target. The two share nothing but the worker's component, and both
 * judge a target by isWorthTapping. The step from Walking to Activating is not taken here.
 */
#include "taptobuild/workers/workers.h"

#include "ecs/contexts.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/store_config.h"

// Changes target and state together and keeps the owner. An entity that is no worker is left as it
// is.
void TapToBuildEntity::ModifyActivatedWorker(Vector2Int target, TapToBuild::WorkerState state) {
    if (hasActivatedWorker()) ReplaceActivatedWorker(target, activatedWorker().OwnerEntityId, state);
}

namespace TapToBuild {

using M = TapToBuildMatcher;

// The owner must have a board position and an entity id. The worker starts with its home as
// target, so callBack finds nothing to change, and with the present time as its last tap, so the
// first one has to wait a full TickSpeed.
TapToBuildEntity& CreateActivatedWorker(const TapToBuildEntity& owner) {
    const ScriptableTapToBuildRewardedVideosConfig& boost = *Configs::TapToBuildRewardedVideos;
    TapToBuildEntity& worker = mode().CreateEntity();
    worker.AddActivatedWorker(owner.boardPosition().Value, owner.entityId().Value, WorkerState::Idle);
    AddAsset(worker, "ActivatedWorker");
    worker.AddWorkerData(boost.ActivatedWorkerTimePerPoint, boost.ActivateWorkersActionDuration, false);
    worker.AddLastActivated(float(Clock::unscaledTime()));
    return worker;
}

// What the player would have to pay or watch for, or can't see, is none of a worker's business.
static bool isAtHand(const TapToBuildEntity& object) {
    // The two has-checks come first because the stack size is read right after, and because
    // callers read the object id once this has said yes.
    return object.hasObjectId() && object.hasStackSize() && object.stackSize().Value > 0 &&
           !object.isUnsavedObject() && !object.isDestroyed() && !object.isObscured() && !object.hasDupe() &&
           !object.hasPremiumCrate() && !object.hasIapCrate();
}

// Needs an object id, so ask isAtHand first.
static bool isCrate(const TapToBuildEntity& object) { return findResourceNode(object.objectId().Value); }

// A kind without a merge rule can't grow, nor can a stack that has reached its StackAmount.
static bool canGrow(const TapToBuildEntity& stack) {
    const MergeConfig* merge = findMerge(stack.objectId().Value);
    return merge && stack.stackSize().Value < merge->StackAmount;
}

// So many of a kind does the board's order ask for. They are left standing.
static std::size_t orderedOf(std::string_view id) {
    // An id that the order lists twice counts twice. Without an active order nothing is held back.
    const TapToBuildEntity* order = orderOfLoadedBoard();
    if (!order || order->beaconOrder().Status != OrderStatus::Active) return 0;
    return std::size_t(std::ranges::count(loadedBoard().Quest.Order, id));
}

// A crate only needs room for what comes out. A stack must be able to grow and must have a partner
// besides those that the order keeps. Null is allowed and is not worth a tap.
static bool isWorthTapping(const TapToBuildEntity* object, bool hasRoom) {
    if (!object || !isAtHand(*object)) return false;
    if (isCrate(*object)) return hasRoom;
    if (!canGrow(*object)) return false;
    const std::string& id = object->objectId().Value;
    std::size_t stacks = 0;
    for (const TapToBuildEntity& stack : GetEntitiesWithObjectId(mode(), id)) stacks += isAtHand(stack);
    // The count includes the object itself. With one ordered, three stacks are enough (3 > 2), but
    // two are not (2 > 2 fails): a tap would use up the one that is to stay.
    return stacks > orderedOf(id) + 1;
}

// Only the next frame shows what a tap leaves of its kind.
static bool isKindBeingTapped(const TapToBuildEntity& object) {
    // Until then the counts in isWorthTapping are those from before the tap, so a second tap on
    // the same kind could use up a stack that the order needs.
    return std::ranges::any_of(GetEntitiesWithObjectId(mode(), object.objectId().Value),
                               [](const TapToBuildEntity& each) { return each.isActivatedBoardObject(); });
}

static const Group<TapToBuildEntity>& livingWorkers() {
    return mode().GetGroup(M::ActivatedWorker().NoneOf(M::Destroyed()));
}

ActivateWorkersSystem::ActivateWorkersSystem() : workers_(livingWorkers()) {}

void ActivateWorkersSystem::Execute() {
    const float now = float(Clock::unscaledTime());
    for (TapToBuildEntity& worker : workers_.GetEntities()) {
        if (worker.activatedWorker().State != WorkerState::Activating) continue;
        // A tap is due once more than TickSpeed has passed. With the last one at 10 and a
        // TickSpeed of 2, nothing happens at 12 yet, but it does just after.
        if (worker.lastActivated().Value >= now - worker.workerData().TickSpeed) continue;
        TapToBuildEntity* target =
            GetEntityWithBoardPosition(mode(), worker.activatedWorker().TargetPosition);
        // Room was already judged by the control system, hence the plain true. The order of the
        // two checks matters, as the first one rules out a missing target and a missing id. A
        // worker that is turned away here keeps its old time and tries again in the next frame.
        if (!isWorthTapping(target, true) || isKindBeingTapped(*target)) continue;
        target->isActivatedBoardObject(true);
        target->isActivatedByWorker(true);
        worker.ReplaceLastActivated(now);
    }
}

ControlActivatedWorkersSystem::ControlActivatedWorkersSystem()
    : workers_(livingWorkers()), objects_(mode().GetGroup(M::AllOf(M::BoardPosition(), M::ObjectId()))) {}

void ControlActivatedWorkersSystem::Execute() {
    // Past this point the loaded board is read without asking, for its order.
    if (workers_.count() == 0 || !mode().hasLoadedBoard() || !mode().hasLockedAreaMap()) return;
    const std::vector<Worker> workers = workersWithOwners();
    // These entries point to the live entities. A worker that is called back here is therefore
    // idle by the time assign looks, and can get its next job within the same frame.
    for (const Worker& worker : workers) callBack(worker);
    assign(workers);
}

std::vector<ControlActivatedWorkersSystem::Worker> ControlActivatedWorkersSystem::workersWithOwners() {
    std::vector<Worker> workers;
    // Counted once and then shared out in the order of the group. With two empty tiles and three
    // workers the comparisons are 2 > 0, 1 > 0 and 0 > 0, so the third has no room. A worker
    // without an owner uses up no tile.
    int emptyTiles = GridService::GetEmptyTilesCount();
    for (TapToBuildEntity& worker : workers_.GetEntities()) {
        // Looked up anew in each pass, so a home follows its owner over the board. An owner that
        // has lost its place on the board ends the worker just as a missing one does.
        const TapToBuildEntity* owner = GetEntityWithEntityId(mode(), worker.activatedWorker().OwnerEntityId);
        if (owner && owner->hasBoardPosition())
            workers.push_back({&worker, owner->boardPosition().Value, emptyTiles-- > 0});
        else
            worker.isDestroyed(true);
    }
    return workers;
}

// One that is on its last way home stays so, also when its home has been moved.
void ControlActivatedWorkersSystem::callBack(const Worker& worker) {
    const ActivatedWorkerComponent& task = worker.entity->activatedWorker();
    const bool isWorking = task.State == WorkerState::Walking || task.State == WorkerState::Activating;
    if (isWorking) {
        // Room only matters for crates: a worker on its way to one turns round when the board
        // fills up.
        if (!isWorthTapping(GetEntityWithBoardPosition(mode(), task.TargetPosition), worker.hasRoom))
            worker.entity->ModifyActivatedWorker(worker.home, WorkerState::Idle);
    } else if (task.TargetPosition != worker.home) {
        // The state is kept and only the target changes. The comparison above spares a worker that
        // already has the right home a replacement in each frame.
        worker.entity->ModifyActivatedWorker(worker.home, task.State);
    }
}

// Every second stack of a kind is a job, since a tap on it brings another one over. Those that are being
// worked on have their partners among the rest.
ControlActivatedWorkersSystem::Jobs ControlActivatedWorkersSystem::openJobs(
    const std::vector<Worker>& workers) const {
    struct Kind {
        std::string_view id;
        std::vector<Vector2Int> free = {};
        std::size_t taken = 0;
    };
    // An idle worker's target is its home and not a job, so it must not make that cell count as
    // taken.
    const auto isTaken = [&](Vector2Int cell) {
        return std::ranges::any_of(workers, [&](const Worker& worker) {
            const ActivatedWorkerComponent& task = worker.entity->activatedWorker();
            return task.State != WorkerState::Idle && task.TargetPosition == cell;
        });
    };
    Jobs jobs;
    std::vector<Kind> kinds;  // as they first appear
    for (const TapToBuildEntity& object : objects_.GetEntities()) {
        const Vector2Int cell = object.boardPosition().Value;
        if (!isAtHand(object) || GridService::IsBoardPositionVine(cell)) continue;
        if (isCrate(object)) {
            if (!isTaken(cell)) jobs.crates.push_back(cell);
        } else if (canGrow(object)) {
            // Kind only borrows this text from the entity, which is fine as long as no object
            // changes while the jobs are collected.
            const std::string_view id = object.objectId().Value;
            const auto known = std::ranges::find(kinds, id, &Kind::id);
            // This reference holds until the next kind is added, as the vector may move then. It
            // is fetched anew for each object.
            Kind& kind = known == kinds.end() ? kinds.emplace_back(id) : *known;
            if (isTaken(cell))
                ++kind.taken;
            else
                kind.free.push_back(cell);
        }
    }
    for (const Kind& kind : kinds) {
        // The start skips the ordered ones, a partner for each taken one and one partner for the
        // first new job. Five free stacks with none taken or ordered give jobs at 1 and 3. With
        // one taken and four free the start is 2, which gives one more job, so again two in all.
        // With one ordered, five free ones give jobs at 2 and 4.
        for (std::size_t i = kind.taken + orderedOf(kind.id) + 1; i < kind.free.size(); i += 2)
            jobs.stacks.push_back(kind.free[i]);
    }
    return jobs;
}

void ControlActivatedWorkersSystem::assign(const std::vector<Worker>& workers) {
    const auto isIdle = [](const Worker& worker) {
        return worker.entity->activatedWorker().State == WorkerState::Idle;
    };
    // Collecting the jobs means going over the whole board, so it is skipped when nobody could
    // take one.
    if (std::ranges::none_of(workers, isIdle)) return;
    const Jobs jobs = openJobs(workers);
    auto stack = jobs.stacks.begin(), crate = jobs.crates.begin();
    for (const Worker& worker : workers) {
        if (!isIdle(worker)) continue;
        // Both iterators only move forward, so no job is given out twice. A worker that gets a
        // stack still holds its share of the room: with one stack, one crate and one empty tile,
        // the first of two workers takes the stack and the second stays idle.
        if (stack != jobs.stacks.end())
            worker.entity->ModifyActivatedWorker(*stack++, WorkerState::Walking);
        else if (crate != jobs.crates.end() && worker.hasRoom)
            worker.entity->ModifyActivatedWorker(*crate++, WorkerState::Walking);
    }
}

}  // namespace TapToBuild
