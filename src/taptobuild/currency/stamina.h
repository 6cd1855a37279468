// Stamina pays for crates on the boards of events. It comes back by itself up to a limit, also while the game
// is closed; a refill may pass that limit.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

class StaminaFeature final : public Feature {
public:
    StaminaFeature();
};

class StaminaRefillPopup final : public ModalUiPopup {
public:
    Ref<UiButtonBase> RewardedVideoButton, PurchaseButton, TicketButton;
    Ref<UiLabel> RewardAmount, CostAmount, TicketAmount;
    FIELDS(ModalUiPopup, RewardedVideoButton, PurchaseButton, TicketButton, RewardAmount, CostAmount,
           TicketAmount)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

private:
    void request(bool usesAd);
    void purchase();
    void useTicket();
};

}  // namespace TapToBuild
