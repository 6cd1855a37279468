// The offers that come by themselves while the player builds: the store after every so many evolutions, and
// a game without advertisements after the first of them.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

class OffersFeature final : public Feature {
public:
    OffersFeature();
};

// One that waits for a pause is no news to whoever has found the store himself.
void withdrawStoreOffer();

class StoreOfferPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> OpenButton;
    FIELDS(ModalUiPopup, OpenButton)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

class NoAdsOfferPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> OpenButton;
    Ref<UiLabel> Price;
    FIELDS(ModalUiPopup, OpenButton, Price)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void Unlink() override;

private:
    void OnAdsDisabledChanged(bool isDisabled);
};

class NoAdsButtonView final : public HeadUpButton {
public:
    std::string TrackingTrigger = "shop_menu";
    FIELDS(HeadUpButton, TrackingTrigger)

protected:
    bool isShown() const override;
    void OnClick() override;
};

}  // namespace TapToBuild
