/*
 * Runs a callback at once while open, or queues it until IsBlocked(false).
 */
#include "monetization/event_blocker.h"

void TrackingEventBlocker::TrySendBlockableEvent(std::function<void()> onUnblocked) {
    if (isBlocked_)
        held_.push_back(std::move(onUnblocked));
    else
        onUnblocked();
}

// The queue is taken first, because an event that goes out may send further ones.
void TrackingEventBlocker::IsBlocked(bool isBlocked) {
    // The flag changes before the queue runs, so events sent by a release pass straight through.
    isBlocked_ = isBlocked;
    if (isBlocked) return;
    for (const auto& release : std::exchange(held_, {})) guarded("TrackingEventBlocker", release);
}

void whenUnblocked(const EventBlockers& blockers, std::function<void()> send) {
    if (blockers.empty()) return send();
    // With two blockers, one open, the count drops from 2 to 1 immediately; the other's release
    // makes it 0 and sends.
    const auto remaining = std::make_shared<std::size_t>(blockers.size());
    for (const auto& blocker : blockers) {
        blocker->TrySendBlockableEvent([remaining, send] {
            if (--*remaining == 0) send();
        });
    }
}
