/*
 * Counts sessions and seconds of play and keeps them across starts. The constructor reads what was
 * stored, subscribes and begins a session; a return from a pause begins another, and Update adds
 * up the frames between. The IsFirstSession flag in OskelnService ties the parts together:
 * initFirstSession sets it, Update reads it to measure the first session, and the first counted
 * return clears it.
 */
#include "framework/services/sessions_service.h"

#include "framework/saving/player_prefs.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"

static constexpr const char* InstallKey = "Oskeln.App.Install";
static constexpr const char* FirstSessionKey = "Oskeln.Session.FirstSession";
static constexpr const char* LastSessionKey = "Oskeln.Session.LastSession";
static constexpr const char* TotalSessionsKey = "Oskeln.Session.TotalSessions";
static constexpr const char* TotalLengthKey = "Oskeln.Session.TotalLength";
static constexpr const char* FirstLengthKey = "Oskeln.Session.TotalLengthFirstSession";

// Kept as a number of ticks; what no calendar has counts as missing.
static DateTime storedDate(const char* key) {
    // The last day itself is already outside. A stored -5 gives 0 ticks, the same as a missing
    // entry.
    static const std::int64_t end = DateTime(9999, 12, 31).ticks();
    const std::int64_t ticks = PlayerPrefs::GetLong(key);
    return DateTime(ticks > 0 && ticks < end ? ticks : 0, DateKind::Universal);
}

// A damaged or negative length counts as 0.
static double storedLength(const char* key) { return std::max(0.0f, PlayerPrefs::GetFloat(key)); }

void initAppInstall() {
    DateTime install = storedDate(InstallKey);
    // Zero ticks equal the default date, so a missing or impossible entry is replaced by the
    // present time, while a usable one is never overwritten.
    if (install == DateTime()) {
        install = Clock::utcNow();
        PlayerPrefs::SetLong(InstallKey, install.ticks());
    }
    OskelnService::Instance().AppInstall = install;
}

void initFirstSession() {
    // The key has to be looked for before the next line writes it, or no session would be the
    // first. Its presence counts here, not its value.
    OskelnService::Instance().IsFirstSession = !PlayerPrefs::HasKey(FirstSessionKey);
    PlayerPrefs::SetInt(FirstSessionKey, 0);
}

// startTime_ first takes the start of the previous session, which StartSession then moves to
// lastStartTime_. That call is made in here, before others can subscribe to this object's events,
// so they hear of sessions from the next one on.
SessionsService::SessionsService()
    : startTime_(storedDate(LastSessionKey)),
      totalSessions_(storedNumber(TotalSessionsKey, 0)),
      totalLength_(storedLength(TotalLengthKey)),
      firstLength_(storedLength(FirstLengthKey)) {
    OskelnService::Instance().AppPausedService.PauseChanged += {this, &SessionsService::OnPauseChanged};
    OskelnService::Instance().Updating += {this, &SessionsService::Update};
    StartSession();
}

// The subscriptions hold a pointer to this object and mustn't outlive it.
SessionsService::~SessionsService() {
    OskelnService::Instance().AppPausedService.PauseChanged -= {this, &SessionsService::OnPauseChanged};
    OskelnService::Instance().Updating -= {this, &SessionsService::Update};
}

void SessionsService::SessionStartTime(DateTime start) {
    startTime_ = start;
    PlayerPrefs::SetLong(LastSessionKey, start.ticks());
}

void SessionsService::TotalSessions(std::int32_t count) {
    totalSessions_ = count;
    UserData::Instance().SetInt(TotalSessionsKey, count);
    TotalSessionsChanged(count);
}

void SessionsService::TotalSessionLength(double seconds) {
    totalLength_ = seconds;
    UserData::Instance().SetFloat(TotalLengthKey, float(seconds));
}

void SessionsService::TotalSessionLengthFirstSession(double seconds) {
    firstLength_ = seconds;
    PlayerPrefs::SetFloat(FirstLengthKey, float(seconds));
}

void SessionsService::StartSession() {
    // Has to be saved before the next line overwrites it with the present time.
    lastStartTime_ = startTime_;
    SessionStartTime(Clock::utcNow());
    TotalSessions(totalSessions_ + 1);
    OnSessionStart();
}

void SessionsService::OnPauseChanged(bool isPaused) {
    const AppPausedService& away = OskelnService::Instance().AppPausedService;
    // Coming back from an advertisement, a purchase or the permission question continues the
    // running session, and leaves the first session the first.
    if (isPaused || away.IsShowingAd() || away.IsPurchasing || away.IsCheckingNotificationPermissions) return;
    OskelnService::Instance().IsFirstSession = false;
    StartSession();
}

// The sum is stored with each full second.
void SessionsService::Update() {
    // Added up as a double: a float near 1,000,000 moves in steps of 0.0625, in which a frame of
    // 0.016 seconds would be lost.
    const double before = std::exchange(totalLength_, totalLength_ + Clock::delta());
    const bool isFirst = OskelnService::Instance().IsFirstSession;
    // Follows the total during the first session and stays at its last value afterwards.
    if (isFirst) firstLength_ = totalLength_;
    // From 4.99 to 5.01 the whole number changes from 4 to 5, and the sum is stored; from 5.01 to
    // 5.03 it isn't.
    if (std::floor(before) == std::floor(totalLength_)) return;
    TotalSessionLength(totalLength_);
    if (isFirst) TotalSessionLengthFirstSession(firstLength_);
}
