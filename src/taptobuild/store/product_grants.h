// What the building game sells for real money.
//
// The store may deliver at any time, also while the mode is closed. What can't be given then waits in the
// preferences, where it arrives in one write with the note that it was delivered, and is given when a board
// is loaded the next time.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "monetization/iap_service.h"

namespace TapToBuild {

class ModeProduct : public ScriptableIapItem {
public:
    FIELDS(ScriptableIapItem)

    void Grant() final;
    bool IsItemGranted() const override { return false; }
    // Inside the running mode, with a board loaded. Stores what it gives before it returns.
    virtual void give() const = 0;
};

struct DeliverWaitingProductsSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    DeliverWaitingProductsSystem();

    void Trigger() override;
};

}  // namespace TapToBuild
