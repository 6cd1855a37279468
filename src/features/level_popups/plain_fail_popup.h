// The popup of a lost level where neither moves nor time are counted: begin anew, or go on for a video or for
// coins. Its template says what it offers.
#pragma once

#include "engine/text_box.h"
#include "ui/modal_ui_popup.h"
#include "ui/presentation.h"

enum class LevelFailOffer : std::int32_t { Revive, Moves, Lives };
inline const char* enumNames(LevelFailOffer) { return "Revive, Moves, Lives"; }

class LevelFailPopupView : public ModalUiPopup, public IModalDelegate {
public:
    LevelFailOffer Offer = LevelFailOffer::Revive;
    Ref<UiLabel> Title;
    Ref<SceneObject> Offers;  // what holds the two buttons that sell something
    Ref<UiButtonBase> ContinueButton;
    Ref<UiButton> RvButton, CoinsButton;
    Ref<UiSequentialShowAnimationView> Entrance;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override;

    FIELDS(ModalUiPopup, Offer, Title, Offers, ContinueButton, RvButton, CoinsButton, Entrance)

private:
    void OnContinue(UiButtonBase& button);
    void OnVideo(UiButtonBase& button);
    void OnCoins(UiButtonBase& button);
    void grant(std::int32_t amount);

    bool isDone_ = false;  // one way out of it, taken once
};

// What going on costs now: more with every time in the same level, up to the last price of the list.
std::int32_t priceOfGoingOn();
