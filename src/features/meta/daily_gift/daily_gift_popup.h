// A closed box, and a button that opens it. The multiplier bar pays what is inside, and only then the gift
// counts as taken.
#pragma once

#include "engine/animation/animator.h"
#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/economy/coins/currency_ui_view.h"
#include "ui/modal/modal_ui_popup.h"

class DailyGiftPopupUiView final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiGroup> GiftContainer, Reward, ClaimGroup;
    Ref<StateAnimator> GiftAnimator;
    Ref<UiLabel> RewardLabel;
    Ref<UiButtonBase> ClaimButton;
    Ref<CurrencyUiView> Coins;
    Ref<InteractiveCoinMultiplierView> Multiplier;
    FIELDS(ModalUiPopup, GiftContainer, Reward, ClaimGroup, GiftAnimator, RewardLabel, ClaimButton, Coins,
           Multiplier)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override { ClaimButton->RemoveAllClickListeners(); }

private:
    void OnClaimButton(UiButtonBase& button);
    void fillBox();
    void openBox();
    void RewardGiven();

    bool isClaimed_ = false;
};
