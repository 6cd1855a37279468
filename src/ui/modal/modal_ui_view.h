// What popups and screens share: they come and go with a motion, answer only while they stand, and can be
// left by a button and by the back key.
#pragma once

#include "engine/canvas/ui_group.h"
#include "ui/controls/ui_button.h"
#include "ui/modal/modal_zunder_view.h"

class ModalUiView : public ModalZunderView {
public:
    RefOrNone<UiButtonBase> BackButton;  // closes it

    void Show(Completed whenDone = {}) override;
    void Hide(Completed whenDone = {}) override;
    void Suspend(Completed whenDone = {}) override;
    void Resume(Completed whenDone = {}) override;

    bool CanGoBack() const;
    bool hasArrived() const { return isListening_; }  // and hasn't begun to leave

    FIELDS(ModalZunderView, BackButton)

protected:
    // How it gets from where it is to where it has to be.
    virtual TweenSequence motionTo(ModalState state) = 0;
    // What the back key does when the view can't be left; nothing leaves the key to whoever lies beneath.
    virtual Delegate<> withoutWayBack() { return {}; }
    virtual void OnBackButtonClicked(UiButtonBase&) { Close(); }

    Tween& motion() { return motion_; }  // the last one
    UiGroup& group();
    void beginToLeave();

private:
    void arrive(ModalState state, Completed whenDone);
    void takeBackKey();
    void goBack();
    void returnBackKey();

    Tween motion_;
    Delegate<> backAction_;
    bool isListening_ = false;
};
