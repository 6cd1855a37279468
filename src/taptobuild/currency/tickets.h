// A ticket stands in for a video. The first ones are a gift; more come from the store and from one special
// offer.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/product_grants.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

class TicketFeature final : public Feature {
public:
    TicketFeature();
};

// For the popups of boosts: opens the gift when the player should have had it by now.
void offerFirstTicketsIfDue();

class TicketOneTimeOfferIapProduct final : public ModeProduct {
public:
    FIELDS(ModeProduct)
    void give() const override;
};

// However it is closed, the tickets are the player's.
class FreeSkipTicketsPopup final : public ModalUiPopup {
public:
    Ref<UiButtonBase> ConfirmButton;
    Ref<UiLabel> RewardAmount;
    FIELDS(ModalUiPopup, ConfirmButton, RewardAmount)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
};

class TicketOneTimeOfferPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> BuyButton;
    Ref<UiLabel> PriceLabel, TicketAmount, HardCurrencyAmount;
    FIELDS(ModalUiPopup, BuyButton, PriceLabel, TicketAmount, HardCurrencyAmount)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

private:
    Task<> buy();
};

class TicketOneTimeOfferButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

// Ticket or video? Its entity's callback hears one answer, also when the popup is closed without one.
class ConsumeTicketConfirmationPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> TicketButton, AdButton;
    Ref<UiLabel> RemainingTicketLabel;
    FIELDS(ModalUiPopup, TicketButton, AdButton, RemainingTicketLabel)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

private:
    void answer(TicketConfirmationPopupResult result);

    Delegate<TicketConfirmationPopupResult> callback_;
};

}  // namespace TapToBuild
