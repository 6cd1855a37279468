// The state of the daily race, and what the player's choices do to it. All times are local.
#pragma once

#include "engine/base/clock.h"
#include "features/meta/daily_race/race_config.h"

class GameEntity;

enum class DailyRaceStatus : std::int32_t {
    None,             // a race may be offered
    Activated,        // one is running
    RewardReady,      // it is over; its result or its prize waits
    RewardCollected,  // done with, or declined: waiting for the next offer
};

struct DailyRaceService {
    static DailyRaceStatus status();
    static bool isOn() {
        return status() == DailyRaceStatus::Activated || status() == DailyRaceStatus::RewardReady;
    }
    static bool isUnlocked();

    static GameEntity& racer(std::int32_t id);  // 0 is the player
    static std::vector<GameEntity*> racersByPlace();
    static std::int32_t playersPlace();  // from 0
    static std::int32_t levelAt(const GameEntity& rival, DateTime time);

    // These two need a start time.
    static DateTime endTime();
    static bool isTimeUp();
    static std::string timeLeftText();
    static std::string FormatTime(TimeSpan span);

    static void open();  // the offer, the standings or the result
    static void accept();
    static void decline();
    static void finish();  // the player sees the result
    static void collect(Vector2 coinsFrom);
    static void close();  // and is done with it; the next offer may open at once

    static void cancelReminders();
    static void planReminders();
};
