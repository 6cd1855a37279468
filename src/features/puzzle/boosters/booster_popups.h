// The popup that introduces a booster, and the one that sells more of it.
#pragma once

#include "features/economy/rewards/booster_service.h"
#include "ui/modal/modal_ui_popup.h"

class BoosterPopupView : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiImage> Icon;
    Ref<UiLabel> Title, Description, Amount;
    Ref<UiButton> GetButton;
    FIELDS(ModalUiPopup, Icon, Title, Description, Amount, GetButton)

    void AddListeners() final { GetButton->AddClickListener({this, &BoosterPopupView::OnGet}); }
    void RemoveListeners() final { GetButton->RemoveAllClickListeners(); }

protected:
    void present(BoosterType type, std::int32_t amount);
    virtual void OnGet(UiButtonBase& button) = 0;
    void closeWithBoosters();

    BoosterType type_{};
    std::int32_t amount_ = 0;
};

// Its entity has BoosterParameter. It gives nothing that the player didn't own from the start.
class BoosterUnlockPopupView final : public BoosterPopupView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    FIELDS(BoosterPopupView)

protected:
    void OnGet(UiButtonBase& button) override;
};

// Sells the BoosterPopupTarget as its entity's BoosterCostAndAmount says; without a price, for a video.
class BoosterBuyMorePopupView final : public BoosterPopupView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    FIELDS(BoosterPopupView)

protected:
    void OnGet(UiButtonBase& button) override;

private:
    void buyWithCoins();
    void buyWithVideo();

    std::int32_t cost_ = 0;
};
