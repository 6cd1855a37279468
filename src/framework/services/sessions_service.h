// When the player plays: since which day, in how many sessions, and for how long.
//
// A session begins with the start, and again with each return to the game, unless it was the game that sent
// the player away: to an advertisement, a purchase, or the question about notifications. The first session
// ends with the first such return.
#pragma once

#include "engine/base/clock.h"
#include "engine/core/event.h"

class SessionsService {
public:
    SessionsService();  // begins a session
    ~SessionsService();
    SessionsService(const SessionsService&) = delete;

    Event<> OnSessionStart;
    Event<std::int32_t> TotalSessionsChanged;

    // What is set is stored, and counts on from there.
    DateTime SessionStartTime() const { return startTime_; }  // universal
    void SessionStartTime(DateTime start);
    DateTime LastSessionStartTime() const { return lastStartTime_; }  // year 1 when there was none before
    std::int32_t TotalSessions() const { return totalSessions_; }
    void TotalSessions(std::int32_t count);
    // Seconds of play.
    float TotalSessionLength() const { return float(totalLength_); }
    void TotalSessionLength(double seconds);
    float TotalSessionLengthFirstSession() const { return float(firstLength_); }
    void TotalSessionLengthFirstSession(double seconds);

private:
    void StartSession();
    void OnPauseChanged(bool isPaused);
    void Update();

    DateTime startTime_, lastStartTime_;
    std::int32_t totalSessions_;
    double totalLength_, firstLength_;
};

// Tell OskelnService when the game was first started on this device, and whether that is now.
void initAppInstall();
void initFirstSession();
