/*
 * Keeps two readings apart: the phone's kind of network, looked at with each Updated event and
 * tracked when it changes, and a verdict won by asking a host. StartCheckingReachability hands
 * each answer of IsOnline to judge, which acts on a change alone and moves the popup. IsOnline can
 * also be awaited by itself; it leaves the stored verdict as it is.
 */
#include "framework/services/reachability_service.h"

#include "framework/config/framework_configs.h"
#include "framework/helpers/web_request.h"
#include "framework/reports/tracking.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/popups_ui_service.h"

static constexpr double HostPatienceSeconds = 15;
static constexpr int TooManyRequests = 429;  // a busy host is a host

void ReachabilityService::Init() {
    reachability_ = Reachability::None;
    networkStatus_ = Phone::network();
    trackNetworkStatus();
    OskelnService::Instance().Updated += [this] {
        if (std::exchange(networkStatus_, Phone::network()) != networkStatus_) trackNetworkStatus();
    };
}

void ReachabilityService::trackNetworkStatus() {
    // Indexed by the value of PhoneNetwork, so the order of the names has to follow that
    // enumeration.
    static constexpr const char* names[] = {"offline", "data", "wifi"};
    const char* status = names[int(networkStatus_)];
    logDebug("Tracking", format("TrackNetworkStatus Status: {0}", status));
    trackUserProperty("network_status", status);
}

Task<bool> ReachabilityService::IsOnline(Cancellation cancellation) {
    if (Phone::network() == PhoneNetwork::None) co_return false;
    if (Configs::App->ReachabilityHost.empty()) co_return true;
    const double start = Clock::monotonicSeconds();
    const HttpAnswer answer = co_await sendWebRequest(
        {.url = Configs::App->ReachabilityHost, .timeout = HostPatienceSeconds}, cancellation);
    const TimeSpan waited = TimeSpan::ofSeconds(Clock::monotonicSeconds() - start);
    // A refused connection and a silent host give the same outcome; the time waited tells them
    // apart, and only the long wait is logged.
    if (answer.outcome == HttpOutcome::NoConnection && waited.totalSeconds() >= HostPatienceSeconds)
        logWarning("ReachabilityService", format("IsOnline check failed for timeout: {0}", waited));
    co_return answer.isSuccess() || answer.outcome == HttpOutcome::UnreadableData ||
        answer.status == TooManyRequests;
}

Task<> ReachabilityService::StartCheckingReachability() {
    for (;;) {
        const bool isOnline = co_await IsOnline();
        judge(isOnline ? Reachability::Online : Reachability::Offline);
        // The wait begins after the answer: a silent host costs its 15 seconds and the offline
        // interval on top.
        co_await Wait::seconds(isOnline ? Configs::App->ReachabilityOnlineInterval
                                        : Configs::App->ReachabilityOfflineInterval);
    }
}

void ReachabilityService::judge(::Reachability verdict) {
    // The first verdict differs from None, so it is logged too, even when it is "online".
    if (std::exchange(reachability_, verdict) == verdict) return;
    const bool isOnline = verdict == Reachability::Online;
    logInfo("ReachabilityService", isOnline ? "Online" : "Offline");
    const auto popups = OskelnService::Instance().PopupsUI;
    if (!popups || !Configs::App->ReachabilityShowOfflinePopup) return;
    if (isOnline)
        popups->HideReachabilityPopup();
    else
        popups->ShowReachabilityPopup();
}
