// A popup with several ways out, of which the player takes one.
//
// Between the press and the end lie coins in flight, an advertisement or the wish for stars, and all that
// time the buttons stay on the screen. So the first press settles it, and only a way that came to nothing,
// such as a video that wasn't watched, opens the choice again.
#pragma once

#include "ui/modal/modal_ui_popup.h"
#include "ui/motions/popup_entrance.h"
#include "ui/screens/game_ads.h"

class ChoicePopupView : public ModalUiPopup, public IModalDelegate {
public:
    bool EndsWithLevel = true;
    FIELDS(ModalUiPopup, EndsWithLevel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void Resume(Completed whenDone = {}) override;
    void RemoveListeners() final;

protected:
    using Action = std::function<void()>;

    virtual void enter(TweenSequence&) {}  // may add to its PopupEntrance, if it has one

    // For AddListeners. The button is deaf once the choice is settled.
    void on(UiButtonBase& button, Action action);
    void settle() { isSettled_ = true; }
    bool isSettled() const { return isSettled_; }
    // A video that can't be shown opens the choice again as well, unless something else is to happen then.
    void settleForVideo(const AdCallParameters& video, Action onReward, Action onFailure = {});

    // These come to nothing when the popup has closed meanwhile, even if it is in use again.
    Action whileOpen(Action action);
    void later(float realSeconds, Action action);

    // One of the entries of a text such as "Well done!, Great job!".
    static std::string anyOf(std::string_view list);

private:
    void playEntrance();

    std::vector<Ref<UiButtonBase>> buttons_;
    int visit_ = 0;
    bool hasEntered_ = false, isSettled_ = false;
};
