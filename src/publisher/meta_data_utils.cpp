/*
 * Turns level starts, wins and failures into stored counts and texts, which live_ops.cpp reads for
 * its requests. Wins and failures both end in levelEnded, which records the last level and its
 * outcome. beginSession clears the session's counts and notes the revenue so far, from which
 * sessionAdRevenue takes its difference.
 */
#include "publisher/meta_data_utils.h"

static constexpr const char* LevelIdKey = "vimbel_current_level_id";
static constexpr const char* LastLevelIdKey = "vimbel_last_level_id";
static constexpr const char* LastStateKey = "vimbel_last_level_state";
static constexpr const char* OutcomesKey = "vimbel_last_X_levels_fail_count";
static constexpr const char* DateKey = "vimbel_last_recorded_date";
static constexpr const char* RevenueKey = "ltv_storage_key";  // the advertisements' own sum
static constexpr const char* RevenueBeforeKey = "vimbel_session_start_ltv_storage_key";
static constexpr std::size_t OutcomesKept = 10;

static void levelEnded(int level, std::string_view levelId, bool isWon) {
    MetaDataUtils::LastLevel.set(level);
    Preferences::setText(LastLevelIdKey, levelId);
    Preferences::setText(LastStateKey, isWon ? "SUCCESS" : "FAILED");
    std::string outcomes = Preferences::getText(OutcomesKey) + (isWon ? 'W' : 'F');
    // Drops from the front, so the latest ten remain: "WWFWWFWWFW" and a new failure become
    // "WFWWFWWFWF".
    if (outcomes.size() > OutcomesKept) outcomes.erase(0, outcomes.size() - OutcomesKept);
    Preferences::setText(OutcomesKey, outcomes);
    Preferences::save();
}

void MetaDataUtils::levelStarted(int level, std::string_view levelId) {
    CurrentLevel.set(level);
    LevelStarts.raise();
    SessionLevelStarts.raise();
    Preferences::setText(LevelIdKey, levelId);
    Preferences::save();
}

void MetaDataUtils::levelCompleted(int level, std::string_view levelId) {
    LevelCompletes.raise();
    SessionLevelCompletes.raise();
    levelEnded(level, levelId, true);
}

// Another level's failure neither raises the recurring count nor takes it back: the server knows it so.
void MetaDataUtils::levelFailed(int level, std::string_view levelId) {
    SessionLevelFails.raise();
    // Must run before levelEnded, which overwrites LastLevel. Failing level 5 makes the count 1;
    // failing 7 next leaves it at 1 but makes 7 the last level; failing 7 again makes it 2.
    if (SessionRecurringFails.get() == 0 || LastLevel.get() == level) SessionRecurringFails.raise();
    levelEnded(level, levelId, false);
}

std::string MetaDataUtils::lastLevels() { return Preferences::getText(OutcomesKey); }
std::string MetaDataUtils::LastLevelId() { return Preferences::getText(LastLevelIdKey); }
std::string MetaDataUtils::lastLevelState() { return Preferences::getText(LastStateKey); }

float MetaDataUtils::adRevenue() { return Preferences::getFloat(RevenueKey); }
// If the sum was 1.20 when the session began and is 1.50 now, this gives 0.30.
float MetaDataUtils::sessionAdRevenue() { return adRevenue() - Preferences::getFloat(RevenueBeforeKey); }

void MetaDataUtils::beginSession() {
    for (const StoredCount& count : {SessionLevelStarts, SessionLevelCompletes, SessionLevelFails,
                                     SessionRecurringFails, SessionInterstitials, SessionRewardedAds})
        count.forget();
    Preferences::remove(SessionOffersKey);
    Preferences::setFloat(RevenueBeforeKey, adRevenue());

    const std::string today = toText(Clock::now(), "yyyyMMdd");
    // Another date sets the count to 0, and the raise below makes this session the day's first.
    if (Preferences::getText(DateKey) != today) SessionsToday.set(0);
    Preferences::setText(DateKey, today);
    SessionsToday.raise();
    Sessions.raise();
    Preferences::save();
}
