// The ways to end a level that is neither won nor lost: at once, or after being asked.
#pragma once

#include "features/flow/popups/choice_popup.h"

// Counts the level as failed, reports it as quit, and goes home.
void quitLevel();

class RestartButton final : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    FIELDS(Behaviour, Button)

    std::function<void()> OnInterstitialComplete;

protected:
    void whenEnabled() override { Button->AddClickListener({this, &RestartButton::OnRestart}); }
    void whenDisabled() override { Button->RemoveClickListener({this, &RestartButton::OnRestart}); }

private:
    void OnRestart(UiButtonBase& button);
};

// Opens one of the popups below, and is there only while there is a level to leave.
class LeaveLevelButton final : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    std::string Popup;
    FIELDS(Behaviour, Button, Popup)

protected:
    void whenCreated() override;
    void whenEnabled() override;
};

class CoilvaneLevelRetryPopupView : public ChoicePopupView {
public:
    Ref<UiButtonBase> TryAgainButton;
    FIELDS(ChoicePopupView, TryAgainButton)

    void AddListeners() override;

protected:
    virtual void TryAgain();
    virtual void RestartLevel();
};

class CoilvaneLevelQuitPopupView : public ChoicePopupView {
public:
    Ref<UiButtonBase> QuitButton;
    FIELDS(ChoicePopupView, QuitButton)

    void AddListeners() override;

protected:
    virtual void OnQuit();
    virtual void QuitFromMain();
};
