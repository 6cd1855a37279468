// What the application has to say beside the game: no connection, a purchase's end, a version too old.
#pragma once

#include "ui/modal/generic_popup.h"

// Whoever opened it waits for its button, to try again.
class NoInternetPopupView final : public GenericPopupView {
public:
    FIELDS(GenericPopupView)

protected:
    void OnOkButton(UiButtonBase& button) override;
};

// Stays until the connection is back. Its button shows that the game is trying, which it does anyway.
class ReachabilityPopupView final : public GenericPopupView {
public:
    void OnDestroyed(GameEntity& entity) override;
    FIELDS(GenericPopupView)

protected:
    void OnOkButton(UiButtonBase& button) override;

private:
    Tween trying_;
};

class NoAdsAvailablePopupView final : public GenericPopupView {
public:
    FIELDS(GenericPopupView)
};

// There is no way past it: whoever waits for its answer waits for good.
class BlockedRegionPopup final : public ModalUiPopup {
public:
    FIELDS(ModalUiPopup)
};

class IapSuccessView final : public GenericPopupView {
public:
    FIELDS(GenericPopupView)
};

class IapFailedView final : public GenericPopupView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;  // one at a time is enough
    FIELDS(GenericPopupView)
};

// May be skipped while the installed version is still good enough.
class ForceUpdatePopupView final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiLabel> Title;
    Ref<UiButton> UpdateButton;
    Ref<UiButtonBase> SkipButton;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override;

    // "1.2" is older than "1.2.0". Without a readable minimum every version will do.
    static bool isNewEnough(std::string_view installed, std::string_view minimum);

    FIELDS(ModalUiPopup, Title, UpdateButton, SkipButton)

private:
    void UpdateApp(UiButtonBase&);
    void Skip(UiButtonBase&);
};
