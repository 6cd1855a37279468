// A panel for a result popup: the level's coins, and now and then several times as many for a video. What
// wasn't claimed so is paid as it is when the panel goes. Until it is set up it pays nothing.
#pragma once

#include "engine/canvas/layouts.h"
#include "engine/scene/tween.h"
#include "ui/controls/ui_button.h"

class BonusCurrencyView final : public Behaviour {
public:
    Ref<LayoutItem> Room;
    Ref<SceneObject> Prize;  // shown for a won level
    Ref<UiGroup> Offer;
    Ref<UiButtonBase> BonusButton;
    Ref<TextBox> BonusCurrency, MultiplierLabel, BonusCurrencyWithRewarded;
    FIELDS(Behaviour, Room, Prize, Offer, BonusButton, BonusCurrency, MultiplierLabel,
           BonusCurrencyWithRewarded)

    void Setup();
    void ShowAnimation();

protected:
    void whenCreated() override { BonusButton->AddClickListener({this, &BonusCurrencyView::OnBonus}); }
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void OnBonus(UiButtonBase& button);
    std::int32_t bonus() const;

    std::int32_t owed_ = 0;
    bool hasOffer_ = false;
    Tween pulse_;
};
