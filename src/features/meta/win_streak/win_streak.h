// A timed event: each normal level that is won adds one to the streak, and giving one up ends it. Chests
// stand at some of its numbers, each to be won once in an event.
//
// No list of the game holds this feature; the debug console starts it.
#pragma once

#include "app/data_manager.h"
#include "engine/scene/checked_content.h"
#include "features/economy/rewards/reward.h"
#include "framework/config/config_catalog.h"

struct WinStreakChest final : Record {
    std::int32_t NodeId = 0;  // the streak that wins it
    RewardSet Rewards;
    std::shared_ptr<Sprite> OpenSprite, ClosedSprite;
    FIELDS(Record, NodeId, Rewards, OpenSprite, ClosedSprite)
};

struct ScriptableWinStreakConfig final : Config, CheckedContent {
    bool Enabled = false;
    std::int32_t UnlockLevel = 10, NodesCount = 20, EventDurationSeconds = 3 * 24 * 3600;
    std::vector<WinStreakChest> Chests;
    FIELDS(Config, Enabled, UnlockLevel, NodesCount, EventDurationSeconds, Chests)
    const char* remote() const override { return "Enabled, UnlockLevel"; }

    const WinStreakChest* chestAt(std::int32_t node) const;  // or none
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableWinStreakConfig> WinStreak{};
}

class WinStreakData final : public PersistentDataBase {
public:
    Event<std::int32_t, std::int32_t> OnCurrentStreakChanged, OnMaxStreakChanged;
    Event<DateTime, DateTime> OnEventStartDateChanged, OnEventEndDateChanged;

    static std::shared_ptr<WinStreakData> current();  // none while the feature doesn't run

    std::string DataId() const override { return "WinStreakData"; }
    void addDerivedValues(Json& stored) const override { stored.set("IsEventActive", IsEventActive()); }

    std::int32_t CurrentStreak() const { return CurrentStreak_; }
    void CurrentStreak(std::int32_t streak) { set(CurrentStreak_, streak, OnCurrentStreakChanged); }
    std::int32_t MaxStreak() const { return MaxStreak_; }
    void MaxStreak(std::int32_t streak) { set(MaxStreak_, streak, OnMaxStreakChanged); }
    DateTime EventStartDate() const { return EventStartDate_; }
    void EventStartDate(DateTime date) { set(EventStartDate_, date, OnEventStartDateChanged); }
    DateTime EventEndDate() const { return EventEndDate_; }
    void EventEndDate(DateTime date) { set(EventEndDate_, date, OnEventEndDateChanged); }

    bool IsEventActive() const { return Clock::utcNow() < EventEndDate_; }
    void StartNewEvent(std::int32_t durationSeconds);
    bool CanCollectChest(std::int32_t node) const;
    void ChestCollected(std::int32_t node);

    FIELDS(PersistentDataBase, CurrentStreak_, MaxStreak_, EventStartDate_, EventEndDate_, _chestsCollected)

private:
    std::int32_t CurrentStreak_ = 0, MaxStreak_ = 0;
    DateTime EventStartDate_, EventEndDate_;
    std::vector<std::int32_t> _chestsCollected;  // stored under this very name
};

class WinStreak final : public Feature {
public:
    WinStreak();
};

// For the debug console: runs the feature from the moment in which it is asked to.
struct WinStreakCheats final : IInitializeSystem,
                               IExecuteSystem,
                               std::enable_shared_from_this<WinStreakCheats> {
    void Initialize() override;
    void Execute() override;

private:
    void start();

    std::unique_ptr<WinStreak> feature_;
};
