// Holds events back until they may go out, and then lets them through in the order in which they came.
#pragma once

#include <functional>
#include <memory>
#include <vector>

class TrackingEventBlocker {
public:
    void TrySendBlockableEvent(std::function<void()> onUnblocked);
    bool IsBlocked() const { return isBlocked_; }

protected:
    explicit TrackingEventBlocker(bool isBlocked) : isBlocked_(isBlocked) {}
    void IsBlocked(bool isBlocked);

private:
    bool isBlocked_;
    std::vector<std::function<void()>> held_;
};

// Holds them from the player's refusal on, until the player agrees.
class GdprTrackingEventBlocker final : public TrackingEventBlocker {
public:
    GdprTrackingEventBlocker() : TrackingEventBlocker(false) {}
    void SetGdprConsent(bool consent) { IsBlocked(!consent); }
};

// Holds them until a service has come up.
class SdkTrackingEventBlocker final : public TrackingEventBlocker {
public:
    SdkTrackingEventBlocker() : TrackingEventBlocker(true) {}
    void OnSdkInitializationFinished() { IsBlocked(false); }
};

using EventBlockers = std::vector<std::shared_ptr<TrackingEventBlocker>>;

// Once, when each of them has let it through; at once when there are none.
void whenUnblocked(const EventBlockers& blockers, std::function<void()> send);
