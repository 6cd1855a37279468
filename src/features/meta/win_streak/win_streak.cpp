/*
 * Counts wins of normal levels during a timed event and pays out the chests that stand on the way.
 * Initialization registers WinStreakData with the data manager, and the reactive systems then
 * change it: giving up clears the streak, a completed level raises it, and a new current level may
 * open a new event. They read the data through WinStreakData::current() without a null test, so
 * initialization has to come first. The cheats at the end build and drive the whole feature on
 * request.
 */
#include "features/meta/win_streak/win_streak.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "features/flow/level/level_cheats.h"
#include "features/meta/win_streak/win_streak_screen.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/scene_helpers.h"

// Gives the first chest with this node number. The pointer leads into Chests, so it holds only
// until that vector is changed.
const WinStreakChest* ScriptableWinStreakConfig::chestAt(std::int32_t node) const {
    const auto found = std::ranges::find(Chests, node, &WinStreakChest::NodeId);
    return found == Chests.end() ? nullptr : &*found;
}

// The last node is the top of the path, and shows no chest.
std::vector<std::string> ScriptableWinStreakConfig::faults() const {
    std::vector<std::string> found;
    if (EventDurationSeconds < 1) found.emplace_back("the event has no time");
    for (const WinStreakChest& chest : Chests) {
        // With 20 nodes a chest may stand at 1 to 19. The address test finds duplicates: if two
        // chests name node 5, chestAt(5) gives the first, so the second is reported.
        if (chest.NodeId < 1 || chest.NodeId >= NodesCount || chestAt(chest.NodeId) != &chest)
            found.push_back(format("a chest at node {0} would never be seen", chest.NodeId));
    }
    return found;
}

std::shared_ptr<WinStreakData> WinStreakData::current() {
    if (!app().hasDataManager()) return nullptr;
    return PersistentDataService::GetData<WinStreakData>();
}

// The end is counted from the start just stored: 259200 seconds give an event of three days. The
// streaks and the chest list are changed without set(), hence the explicit IsDirty.
void WinStreakData::StartNewEvent(std::int32_t durationSeconds) {
    CurrentStreak_ = MaxStreak_ = 0;
    EventStartDate(Clock::utcNow());
    EventEndDate(EventStartDate_ + TimeSpan::ofSeconds(durationSeconds));
    _chestsCollected.clear();
    IsDirty = true;
}

bool WinStreakData::CanCollectChest(std::int32_t node) const {
    return std::ranges::find(_chestsCollected, node) == _chestsCollected.end();
}

// A repeated call adds no second entry for the node.
void WinStreakData::ChestCollected(std::int32_t node) {
    if (CanCollectChest(node)) _chestsCollected.push_back(node);
    IsDirty = true;
}

namespace {

// An active event keeps its dates, streak and collected chests; StartNewEvent would wipe them all.
void startEventUnlessActive() {
    WinStreakData& data = *WinStreakData::current();
    if (!data.IsEventActive()) data.StartNewEvent(Configs::WinStreak->EventDurationSeconds);
}

// The kind of level is asked first, so other kinds never touch the streak data.
bool doesLevelCount() {
    return LevelService::CurrentLevelType() == LevelKind::Normal && WinStreakData::current()->IsEventActive();
}

struct InitializeWinStreakSystem final : IInitializeSystem {
    void Initialize() override {
        // Must come before the first use of current() below, which is dereferenced at once.
        app().dataManager().Value->AddDataToTrack(std::make_shared<WinStreakData>());
        WinStreakData& data = *WinStreakData::current();
        // 0 and 1,000,000 are still accepted; -1 or 1,000,001 is set back to 0. MaxStreak is left
        // alone.
        if (data.CurrentStreak() < 0 || data.CurrentStreak() > 1'000'000) {
            logWarning("WinStreak", "The stored streak makes no sense");
            data.CurrentStreak(0);
        }
        startEventUnlessActive();
    }
};

struct BreakWinStreakSystem final : ReactiveSystem<GameEntity> {
    BreakWinStreakSystem() : ReactiveSystem(game(), {GameMatcher::GiveUp().Added()}) {}

    void Execute(Entities) override {
        // MaxStreak stays, so the best run of the event outlives the broken one.
        if (doesLevelCount()) WinStreakData::current()->CurrentStreak(0);
    }
};

struct UpdateWinStreakSystem final : ReactiveSystem<GameEntity> {
    UpdateWinStreakSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) override {
        if (!doesLevelCount()) return;
        WinStreakData& data = *WinStreakData::current();
        const std::int32_t streak = data.CurrentStreak() + 1;
        data.CurrentStreak(streak);
        data.MaxStreak(std::max(data.MaxStreak(), streak));

        // A chest is won on reaching its exact number: going from 4 to 5 looks for one at node 5.
        // If the streak breaks and climbs to 5 again, CanCollectChest refuses and nothing is paid
        // twice.
        const WinStreakChest* chest = Configs::WinStreak->chestAt(streak);
        if (!chest || !data.CanCollectChest(streak)) return;
        // Entered as collected before the rewards are given, so anything that Collect sets off
        // already finds the chest taken.
        data.ChestCollected(streak);
        chest->Rewards.Collect(screenSize() / 2, 1);
    }
};

// When an event is over, the next level begins a new one.
struct StartFirstWinStreakEvent final : ReactiveSystem<GameEntity> {
    StartFirstWinStreakEvent() : ReactiveSystem(game(), {GameMatcher::CurrentLevel().Added()}) {}

    void Execute(Entities) override {
        const ScriptableWinStreakConfig& config = *Configs::WinStreak;
        // The unlock level itself counts: with 10, level 10 can open an event and level 9 can't.
        if (config.Enabled && LevelService::CurrentLevel() >= config.UnlockLevel) startEventUnlessActive();
    }
};

}  // namespace

// --- for the debug console ---

void WinStreakCheats::start() {
    // Existing data means that the feature already runs, so asking again changes nothing.
    if (WinStreakData::current()) return;
    Configs::WinStreak->Enabled = true;
    feature_ = std::make_unique<WinStreak>();
    // Initialize registers the data, and the button needs both that and Enabled to show itself;
    // the nudge to it therefore comes last.
    feature_->CommitChanges().Initialize();
    game().ReplaceCompletedLevels(LevelService::CompletedLevels());  // so that the button looks again
}

void WinStreakCheats::Initialize() {
    // The option holds a weak pointer, so the console doesn't keep this object alive, and does
    // nothing once it is gone. weak_from_this needs the object to be owned by a shared_ptr.
    addSnakeGameOption({"Win streak", "StartWinStreak", [self = weak_from_this()] {
                            if (const auto cheats = self.lock()) cheats->start();
                        }});
    addSnakeGameOption({"Win streak", "OpenWinStreak", [self = weak_from_this()] {
                            const auto cheats = self.lock();
                            if (!cheats) return;
                            // The screen reads the streak data without a null test, so the feature
                            // has to run before it opens.
                            cheats->start();
                            WinStreakScreen::open();
                        }});
}

void WinStreakCheats::Execute() {
    if (feature_) feature_->Execute();
}

WinStreak::WinStreak() {
    Add<InitializeWinStreakSystem>();
    Add<BreakWinStreakSystem>();
    Add<UpdateWinStreakSystem>();
    Add<StartFirstWinStreakEvent>();
}
