#include "features/meta/daily_race/race_service.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/preferences.h"
#include "features/economy/coins/currency.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/time_helpers.h"
#include "framework/reports/tracking.h"
#include "framework/saving/stored_values.h"
#include "framework/services/notification_service.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

namespace {

constexpr std::int32_t Rivals = ScriptableDailyRaceConfig::Racers - 1;
// A result whose prize wasn't collected is shown again, but it counts once.
constexpr const char* ResultSeenKey = "DailyRace.ResultSeen";

DateTime startTime() { return countedFrom(game().dailyRaceStartTime().Value, "DailyRace.StartSeenAhead"); }

float raceTimeAt(DateTime time) {
    return float((time - startTime()).totalSeconds()) /
           (float(Configs::DailyRace->DailyRaceDurationMinutes) * 60);
}

void waitForNextOffer() {
    game().ReplaceDailyRaceStatus(DailyRaceStatus::RewardCollected);
    game().ReplaceDailyRaceInterval(0);
}

void TrackDailyRacePopup(bool accepted) {
    const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
    logDebug("Tracking", format("TrackDailyRacePopup: {0}", accepted));
    track("daily_race_popup", 1,
          {{"result", accepted ? "accept" : "reject"},
           {"start_method", config.EnableDailyRaceEntryRv ? "rewarded" : "free"},
           {"level_goals", config.DailyRaceGoalLevels},
           {"timer_goals", format("{0} hours", config.DailyRaceDurationMinutes / 60)},
           {"nr_npc", Rivals}});
}

void TrackDailyRaceEnd(std::int32_t rank, bool expired, std::int32_t previousRank) {
    logDebug("Tracking", format("TrackDailyRaceEnd:{0}:{1}:{2}", rank, expired, previousRank));
    track("daily_race_end", 1,
          {{"final_rank", rank},
           {"level_goals", Configs::DailyRace->DailyRaceGoalLevels},
           {"nr_npc", Rivals},
           {"timer_expired", toText(expired)},
           {"previous_rank", previousRank}});
}

}  // namespace

DailyRaceStatus DailyRaceService::status() {
    return game().hasDailyRaceStatus() ? game().dailyRaceStatus().Value : DailyRaceStatus::None;
}

bool DailyRaceService::isUnlocked() {
    const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
    return config.EnableDailyRace && LevelService::CompletedLevels() + 1 >= config.DailyRaceUnlockLevel;
}

GameEntity& DailyRaceService::racer(std::int32_t id) { return *GetEntityWithDailyRacePlayerId(game(), id); }

std::vector<GameEntity*> DailyRaceService::racersByPlace() {
    std::vector<GameEntity*> racers;
    for (std::int32_t id = 0; id <= Rivals; ++id) racers.push_back(&racer(id));
    std::ranges::stable_sort(racers, {}, [](GameEntity* each) { return each->dailyRaceRank().Value; });
    return racers;
}

std::int32_t DailyRaceService::playersPlace() { return racer(0).dailyRaceRank().Value; }

std::int32_t DailyRaceService::levelAt(const GameEntity& rival, DateTime time) {
    return Configs::DailyRace->levelOf(rival.dailyRacePlayerId().Value, rival.dailyRaceNpcIndex().Value,
                                       clamp01(raceTimeAt(time)));
}

// --- time ---

DateTime DailyRaceService::endTime() {
    return startTime() + TimeSpan::ofMinutes(Configs::DailyRace->DailyRaceDurationMinutes);
}

bool DailyRaceService::isTimeUp() { return raceTimeAt(Clock::now()) >= 1; }

std::string DailyRaceService::timeLeftText() {
    if (status() == DailyRaceStatus::None)
        return FormatTime(TimeSpan::ofMinutes(Configs::DailyRace->DailyRaceDurationMinutes - 1));
    const TimeSpan left = endTime() - Clock::now();
    return left > TimeSpan{} ? FormatTime(left) : formatTime("{0:00}h {1:00}m", 0, 0);
}

std::string DailyRaceService::FormatTime(TimeSpan span) {
    return formatTime("{0}h {1}m", std::int32_t(span.totalHours()), span.minutes());
}

// --- the player's choices ---

void DailyRaceService::open() {
    constexpr const char* Popups[] = {"DailyRaceStartPopup", "DailyRaceDetailPopup", "DailyRaceEndPopup",
                                      "DailyRaceDetailPopup"};
    CreateGamePopup(game(), Popups[std::size_t(status())]);
}

void DailyRaceService::accept() {
    Preferences::remove(ResultSeenKey);
    game().isDailyRaceResetPlayers(true);
    game().ReplaceDailyRaceStartTime(Clock::now());
    game().ReplaceDailyRaceStatus(DailyRaceStatus::Activated);
    game().ReplaceDailyRaceInterval(0);
    TrackDailyRacePopup(true);
}

void DailyRaceService::decline() {
    game().ReplaceDailyRaceStartTime(Clock::now().date());
    waitForNextOffer();
    TrackDailyRacePopup(false);
}

void DailyRaceService::finish() {
    const std::int32_t place = playersPlace();
    if (!Preferences::has(ResultSeenKey)) {
        Preferences::setInt(ResultSeenKey, 1);
        TrackDailyRaceEnd(place + 1, isTimeUp(), game().dailyRacePreviousRank().Value);
        game().ReplaceDailyRacePreviousRank(place + 1);
    }
    if (place >= ScriptableDailyRaceConfig::PaidPlaces)
        game().ReplaceDailyRaceStatus(DailyRaceStatus::RewardCollected);
}

void DailyRaceService::collect(Vector2 coinsFrom) {
    if (status() != DailyRaceStatus::RewardReady) return;
    const std::int32_t place = playersPlace(), coins = Configs::DailyRace->rewardOf(place).value_or(0);
    payAndReport(coins, coinsFrom, "daily_race", "", format("rank_{0}", place + 1));
    waitForNextOffer();
}

// From here on the start time only tells on which day the last race began.
void DailyRaceService::close() {
    waitForNextOffer();
    const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
    const DateTime today = Clock::now().date();
    const bool beganToday = startTime().date() == today;
    if (config.EnableDailyRace && config.DailyRaceIntervalLevel == 0 &&
        !(beganToday && config.DailyRaceOnceDaily)) {
        game().ReplaceDailyRaceStatus(DailyRaceStatus::None);
        game().ReplaceDailyRaceStartTime(Clock::now());
        CreateGamePopup(game(), "DailyRaceStartPopup");
    } else {
        game().ReplaceDailyRaceStartTime(today < startTime() ? today : today.addDays(-1));
    }
}

// --- reminders ---

namespace {

constexpr std::int32_t EarlyReminder = 1551, LateReminder = 1552;
constexpr const char* ReminderTrackingId = "DailyRaceNotification";

struct Leader {
    std::string name;
    std::int32_t lead = INT32_MIN;  // in levels, over the player as he stands now
};

Leader leadingRivalAt(DateTime time) {
    const std::int32_t playersLevel = DailyRaceService::racer(0).dailyRaceLevelAmount().Value;
    Leader leader;
    for (std::int32_t id = 1; id <= Rivals; ++id) {
        const GameEntity& rival = DailyRaceService::racer(id);
        const std::int32_t lead = DailyRaceService::levelAt(rival, time) - playersLevel;
        if (lead > leader.lead) leader = {rival.dailyRacePlayerName().Value, lead};
    }
    return leader;
}

NotificationData stillInFront(const Leader& rival) {
    const std::string goal = toText(Configs::DailyRace->DailyRaceGoalLevels);
    return {.Id = EarlyReminder,
            .Title = Localization::DailyRaceNotificationNumberOneTitle(),
            .Body = Localization::DailyRaceNotificationNumberOneDesc(rival.name, goal)};
}

NotificationData earlyReminder(const Leader& rival) {
    if (rival.lead <= 0) return stillInFront(rival);
    return {.Id = EarlyReminder,
            .Title = Localization::DailyRaceNotificationAheadTitle(),
            .Body = Localization::DailyRaceNotificationAheadDesc(toText(rival.lead)),
            .TrackingId = ReminderTrackingId};
}

NotificationData lateReminder(const Leader& rival) {
    if (rival.lead > 0) {
        return {.Id = LateReminder,
                .Title = Localization::DailyRaceNotificationLeftTitle(rival.name),
                .Body = Localization::DailyRaceNotificationLeftDesc()};
    }
    NotificationData reminder = stillInFront(rival);
    reminder.TrackingId = ReminderTrackingId;
    return reminder;
}

void remindAt(DateTime time, NotificationData (*compose)(const Leader&)) {
    NotificationData reminder = compose(leadingRivalAt(time));
    reminder.DeliveryTime = time;
    NotificationService::Instance().ScheduleNotification(std::move(reminder));
}

}  // namespace

void DailyRaceService::cancelReminders() {
    for (const std::int32_t id : {EarlyReminder, LateReminder})
        NotificationService::Instance().CancelNotification(id);
}

// Two hours from now and two hours before the end, each only with half an hour to spare.
void DailyRaceService::planReminders() {
    cancelReminders();
    const TimeSpan twoHours = TimeSpan::ofHours(2), spare = TimeSpan::ofMinutes(30);
    const DateTime early = Clock::now() + twoHours, late = endTime() - twoHours;
    if (early + spare < late) remindAt(early, earlyReminder);
    if (Clock::now() + spare < late) remindAt(late, lateReminder);
}
