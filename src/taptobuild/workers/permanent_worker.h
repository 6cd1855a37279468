// The worker that is bought once, for real money. It has a home beside every board and needs no boost.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/store/product_grants.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

class PermanentWorkerFeature final : public Feature {
public:
    PermanentWorkerFeature();
};

class PermanentWorkerIapProduct final : public ModeProduct {
public:
    FIELDS(ModeProduct)
    void give() const override;
};

// Its home.
class PermanentWorkerView final : public ZunderView {
public:
    FIELDS(ZunderView)
    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

class PermanentWorkerButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

class PermanentWorkerPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> BuyButton;
    Ref<UiLabel> PriceLabel;
    FIELDS(ModalUiPopup, BuyButton, PriceLabel)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

}  // namespace TapToBuild
