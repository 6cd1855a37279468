// The offers to play without advertisements: for good, or for some days. Both close as the purchase begins.
#pragma once

#include "features/economy/no_ads/no_ads_temp.h"
#include "ui/modal/modal_ui_popup.h"

class NoAdsOfferPopupView : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiButton> PurchaseButton;
    FIELDS(ModalUiPopup, PurchaseButton)

    void AddListeners() final { PurchaseButton->AddClickListener({this, &NoAdsOfferPopupView::OnPurchase}); }
    void RemoveListeners() final { PurchaseButton->RemoveAllClickListeners(); }

protected:
    void offer(std::shared_ptr<ScriptableIapItem> product);

private:
    void OnPurchase(UiButtonBase& button);

    std::shared_ptr<ScriptableIapItem> product_;
};

// Goes by itself when there are no advertisements any more.
class NoAdsInformativePopupUiView final : public NoAdsOfferPopupView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    FIELDS(NoAdsOfferPopupView)

protected:
    void eachStep() override;
};

// While a period runs, it tells how long that is yet.
class NoAdsTempPopUpView final : public NoAdsOfferPopupView {
public:
    Ref<UiImage> ImageIcon, BackgroundGradient;
    Ref<UiLabel> OfferLabel, TimerLabel;
    Ref<SceneObject> TimerParent;

    void Link(Contexts& contexts, GameEntity& entity) override;

    FIELDS(NoAdsOfferPopupView, ImageIcon, BackgroundGradient, OfferLabel, TimerLabel, TimerParent)

protected:
    void eachStep() override;
};
