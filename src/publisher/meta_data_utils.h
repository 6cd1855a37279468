// What the publisher counts about the player, kept between runs. The session's own counts begin anew with
// each session.
#pragma once

#include "engine/base/preferences.h"

// Counts are kept in Preferences, and a StoredCount is just the key to one of them. Copies
// therefore share one number, which is why beginSession may go through a list of copies, and why
// changing a count is const. The methods do not call Preferences::save, so whoever changes a count
// sees to that.
class StoredCount {
public:
    constexpr explicit StoredCount(const char* key) : key_(key) {}
    int get() const { return Preferences::getInt(key_); }
    void set(int value) const { Preferences::setInt(key_, value); }
    void raise() const { set(get() + 1); }
    void forget() const { Preferences::remove(key_); }

private:
    // Not owned: the text must outlive the count, as the literals below do.
    const char* key_;
};

struct MetaDataUtils {
    // Set when a level starts, while LastLevel changes only when one ends, so the two differ
    // during a new level.
    static constexpr StoredCount CurrentLevel{"vimbel_current_level"};
    static constexpr StoredCount LevelStarts{"vimbel_level_start_count"};
    static constexpr StoredCount LevelCompletes{"vimbel_level_complete_count"};
    static constexpr StoredCount LastLevel{"vimbel_last_level"};  // the last one completed or failed
    static constexpr StoredCount Sessions{"vimbel_total_session_count"};
    static constexpr StoredCount SessionsToday{"vimbel_daily_session_count"};
    static constexpr StoredCount Interstitials{"vimbel_Kovr_Interstitial_watch_Counter"};
    static constexpr StoredCount RewardedAds{"vimbel_Kovr_rewarded_watch_Counter"};

    // beginSession names the session counts one by one. A new one must be added there too, or it
    // would carry over into the next session.
    static constexpr StoredCount SessionLevelStarts{"vimbel_session_level_start_count"};
    static constexpr StoredCount SessionLevelCompletes{"vimbel_session_level_complete_count"};
    static constexpr StoredCount SessionLevelFails{"vimbel_session_level_fail_count"};
    static constexpr StoredCount SessionRecurringFails{"vimbel_session_level_recurring_fail_count"};
    static constexpr StoredCount SessionInterstitials{"vimbel_session_Kovr_Interstitial_watch_Counter"};
    static constexpr StoredCount SessionRewardedAds{"vimbel_session_Kovr_rewarded_watch_Counter"};
    // Public because live_ops.cpp keeps the list under this key, while beginSession removes it.
    static constexpr const char* SessionOffersKey = "vimbel_session_last_X_offers";

    static void levelStarted(int level, std::string_view levelId);
    static void levelCompleted(int level, std::string_view levelId);
    static void levelFailed(int level, std::string_view levelId);
    static std::string lastLevels();  // "WWF": won or failed, the last ten, the oldest first
    static std::string LastLevelId();
    static std::string lastLevelState();  // "SUCCESS" or "FAILED"
    static float adRevenue();
    static float sessionAdRevenue();

    static void beginSession();
};
