/*
 * Keeps the number of lives in step with the clock, both in play and while the game is away.
 * Leaving notes the time and the seconds left on the timer; loading or returning turns the time
 * since into whole lives and a shortened timer. In between, the timer runs down while the count is
 * below the configured most, and each expiry gives one life. Replacing the Life component sets off
 * the system that stores the count and sets the reminders. Without that component, the count is
 * read from and written to the saved data alone.
 */
#include "features/modes/challenges/lives.h"

#include <cstdio>

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/base/format.h"
#include "engine/base/preferences.h"
#include "features/modes/challenges/challenge_config.h"
#include "framework/helpers/numbers.h"
#include "framework/saving/user_data.h"
#include "framework/services/notification_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

namespace {

AppPausedService& pauses() { return OskelnService::Instance().AppPausedService; }
std::int32_t mostLives() { return Configs::Challenge->mostLives(); }
float recharge() { return float(Configs::Challenge->rechargeSeconds()); }

void stopTimer() {
    if (game().hasLifeTimer()) game().RemoveLifeTimer();
}

// A stored 0 is a real count, so -1 stands for a missing one. Missing and negative counts both
// start the player on a full set, but only a negative one that is really stored is logged.
std::int32_t storedLives() {
    const std::int32_t lives = Preferences::getInt(Lives::LifeKey, -1);
    if (lives >= 0) return lives;
    if (Preferences::has(Lives::LifeKey)) logWarning("Lives", format("{0} holds no count", Lives::LifeKey));
    return mostLives();
}

// --- time away ---

void noteTime() {
    // Below the full count without a timer, a whole period is still to be waited; at the full
    // count there is nothing to wait for.
    const float seconds = game().hasLifeTimer()          ? game().lifeTimer().Value
                          : Lives::count() < mostLives() ? recharge()
                                                         : 0;
    UserData::Instance().SetString(Lives::LifeLastPlayDateKey,
                                   toText(Clock::utcNow(), "MM'/'dd'/'yyyy HH':'mm':'ss"));
    UserData::Instance().SetFloat(Lives::LifeLastKnownSecondsKey, seconds);
}

// All six numbers must be read. One that fits the pattern but not the calendar, such as month 13,
// makes the constructor throw and also counts as no date.
std::optional<DateTime> parseTime(const std::string& text) {
    int month = 0, day = 0, year = 0, hour = 0, minute = 0, second = 0;
    if (std::sscanf(text.c_str(), "%2d/%2d/%4d %2d:%2d:%2d", &month, &day, &year, &hour, &minute, &second) !=
        6)
        return {};
    try {
        return DateTime(year, month, day, hour, minute, second, 0, DateKind::Universal);
    } catch (const std::out_of_range&) {
        return {};
    }
}

// Whole periods become lives; the rest of the time away is taken off the timer as it stood.
void catchUp() {
    UserData& data = UserData::Instance();
    if (!data.HasKey(Lives::LifeLastPlayDateKey)) return;
    const std::optional<DateTime> noted = parseTime(data.GetString(Lives::LifeLastPlayDateKey));
    if (!noted) return logWarning("Lives", format("{0} holds no date", Lives::LifeLastPlayDateKey));
    const double away = (Clock::utcNow() - *noted).totalSeconds();
    // A clock set back earns nothing and leaves count and timer alone.
    if (away < 0) return;

    // Stays a double until the sum is known to be below the most, so that a very long absence
    // can't overflow the conversion to an integer.
    const double earned = std::floor(away / recharge());
    if (Lives::count() + earned >= mostLives()) {
        // A count already above the most, as a gift can make it, is kept.
        Lives::set(std::max(Lives::count(), mostLives()));
        return stopTimer();
    }
    const float lastKnown = Preferences::getFloat(Lives::LifeLastKnownSecondsKey);
    Lives::set(Lives::count() + std::int32_t(earned));
    // With a period of 1800 s, 4000 s away and 600 s left on the timer, 2 lives are earned and the
    // other 400 s leave 200 s. Had only 300 s been left, the timer would stand at -100, and
    // LifeTimerSystem would give one more life for it.
    game().ReplaceLifeTimer((lastKnown <= recharge() ? lastKnown : recharge()) -
                            float(away - earned * recharge()));
}

// The time of an advertisement isn't time away. Quitting and changing to the other game are.
struct LifeAbsenceSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        UserData::Instance().whenLoaded(this, &LifeAbsenceSystem::load);
        pauses().PauseChanged += {this, &LifeAbsenceSystem::OnPauseStateChanged};
    }

    void TearDown() override {
        UserData::Instance().Loaded -= {this, &LifeAbsenceSystem::load};
        pauses().PauseChanged -= {this, &LifeAbsenceSystem::OnPauseStateChanged};
        // When already away, the time was noted at the pause. Noting it again would lose the
        // absence up to now.
        if (!isAway_) noteTime();
    }

private:
    void load() {
        // The component has to be there first, as catchUp counts on from it.
        game().ReplaceLife(storedLives());
        catchUp();
    }

    void OnPauseStateChanged(bool isPaused) {
        // Looks at isAway_ before it is set anew: it tells whether the pause now ending was a real
        // absence or an advertisement.
        if (!isPaused && isAway_) catchUp();
        isAway_ = isPaused && !pauses().IsShowingAd();
        if (isAway_) noteTime();
    }

    bool isAway_ = false;
};

// --- time in the game ---

struct LifeTimerSystem final : IExecuteSystem {
    void Execute() override {
        if (!game().hasLife()) return;
        if (Lives::count() < mostLives() && game().hasLifeTimer() && game().lifeTimer().Value <= 0) {
            Lives::set(Lives::count() + 1);
            // Removing the spent timer lets the lines below start a full period in the same step
            // if lives are still missing.
            stopTimer();
        }
        if (Lives::count() >= mostLives()) return stopTimer();
        game().ReplaceLifeTimer(
            game().hasLifeTimer() ? std::max(game().lifeTimer().Value - Clock::delta(), 0.0f) : recharge());
    }
};

// Stores the count with the time, and sets the reminders anew. When the next life is also the last one, one
// of them is enough.
struct LifeChangedSystem final : ReactiveSystem<GameEntity> {
    LifeChangedSystem() : ReactiveSystem(game(), {GameMatcher::Life().Added()}) {}

    void Execute(Entities) override {
        constexpr std::int32_t NextLife = 140, AllLives = 145;
        UserData::Instance().SetInt(Lives::LifeKey, Lives::count());
        noteTime();
        // Both go first, so that none is left over once the count is full.
        NotificationService::Instance().CancelNotification(NextLife);
        NotificationService::Instance().CancelNotification(AllLives);
        const std::int32_t missing = mostLives() - Lives::count();
        // With 2 lives missing and a period of 1800 s, this one is due in 3600 s, and the one for
        // the next life when the timer runs out.
        if (missing > 0) remind(AllLives, "all_lives_ready", "Life.Full", double(recharge()) * missing);
        if (missing > 1) remind(NextLife, "life_ready", "Life.Restored", game().lifeTimer().Value);
    }

private:
    static void remind(std::int32_t id, const char* trackingId, const std::string& texts, double seconds) {
        NotificationService::Instance().ScheduleNotification(
            {.Id = id,
             .Title = Localization::find(texts + ".Notification.Title"),
             .Body = Localization::find(texts + ".Notification.Description"),
             .TrackingId = trackingId,
             .DeliveryTime = Clock::now() + TimeSpan::ofSeconds(seconds)});
    }
};

}  // namespace

std::int32_t Lives::count() { return game().hasLife() ? game().life().Value : storedLives(); }

void Lives::set(std::int32_t lives) {
    UserData::Instance().SetInt(LifeKey, lives);
    if (game().hasLife()) game().ReplaceLife(lives);
}

// The sum is made in 64 bits, so that a large count can't overflow before it is narrowed.
void Lives::give(std::int32_t lives) {
    set(saturated(std::int64_t(count()) + lives));
    if (count() >= FullSet) stopTimer();
}

void Lives::openStore() { CreateGamePopup(game(), "LifeStorePopupView", true); }

LifeFeature::LifeFeature() {
    // The timer's system stands before LifeChangedSystem, which reads the timer for its reminder
    // and needs it started by then.
    Add<LifeAbsenceSystem>();
    Add<LifeTimerSystem>();
    Add<LifeChangedSystem>();
}
