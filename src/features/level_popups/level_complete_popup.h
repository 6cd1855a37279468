// "Well done!": what a won level pays, and the way to the next one.
//
// The coins fly to the purse when the player goes on, so nobody misses them. After the first levels a video
// doubles them; going on without it is then the smaller of two buttons.
#pragma once

#include "features/coins/currency_ui_view.h"
#include "ui/game_ads.h"
#include "ui/modal_ui_popup.h"
#include "ui/presentation.h"

// What lies between a won level and what comes after it: the wish for a few stars now and then, or else an
// advertisement.
struct LevelCompleteHelper {
    static void Continue(Contexts& contexts, UiButtonBase& button, std::function<void()> onContinue);
};

class CoilvaneLevelCompletePopupView : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiLabel> Title, Subtitle;
    Ref<TextBox> CurrencyReward;
    Ref<CurrencyUiView> Coins;
    Ref<UiButtonBase> ContinueButton, PlainContinueButton;  // as the only one, and beside the video
    Ref<UiButton> X2Button;
    Ref<UiSequentialShowAnimationView> Entrance;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override;

    FIELDS(ModalUiPopup, Title, Subtitle, CurrencyReward, Coins, ContinueButton, PlainContinueButton,
           X2Button, Entrance)

protected:
    virtual std::int32_t GetReward() const;
    virtual std::string GetTrackingSubLocation() const { return "main"; }
    virtual void Continue();

private:
    void OnContinue(UiButtonBase& button);
    void OnX2(UiButtonBase& button);
    void pay(UiButtonBase& button, std::int32_t amount);

    std::int32_t reward_ = 0;
    bool isPaid_ = false;  // one of the buttons, once
};
