// Whether the game can reach the world.
//
// The phone's own word on its network is only reported. The service's verdict comes from asking a known host
// now and then; while it is "offline", a popup may say so. Without a host in the settings the phone's word
// has to do.
#pragma once

#include "engine/core/task.h"
#include "engine/platform/phone.h"
#include "framework/helpers/singleton.h"

enum class Reachability : std::int32_t { None, Online, Offline };  // None: not known yet

class ReachabilityService : public Singleton<ReachabilityService> {
public:
    void Init();
    Task<> StartCheckingReachability();  // never ends

    // Asks right now. A host that is silent for 15 seconds isn't there; who cancels hears no as well.
    Task<bool> IsOnline(Cancellation cancellation = nullptr);

    PhoneNetwork NetworkStatus() const { return networkStatus_; }
    ::Reachability Reachability() const { return reachability_; }

private:
    friend class Singleton<ReachabilityService>;
    ReachabilityService() = default;
    void trackNetworkStatus();
    void judge(::Reachability verdict);

    PhoneNetwork networkStatus_ = PhoneNetwork::None;
    ::Reachability reachability_ = ::Reachability::None;
};
