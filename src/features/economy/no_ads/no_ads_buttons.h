// Where the player may ask to be rid of advertisements: a button beside the board, a banner in the menu.
#pragma once

#include "monetization/iap_service.h"
#include "ui/controls/ui_button.h"

// Shows its Root only to those who see advertisements.
class NoAdsEntry : public Behaviour {
public:
    Ref<SceneObject> Root;
    Ref<UiButtonBase> Button;
    FIELDS(Behaviour, Root, Button)

protected:
    void whenCreated() override { Button->AddClickListener({this, &NoAdsEntry::OnClick}); }
    void whenEnabled() override;
    void whenDisabled() override;

    virtual bool isUnlocked() const { return true; }
    virtual void OnClick(UiButtonBase& button) = 0;
    virtual void refresh();

private:
    void OnAdsDisabledChanged(bool) { refresh(); }
};

// While a period without advertisements runs, its icon is that of the period on offer.
class NoAdsButton final : public NoAdsEntry {
public:
    Ref<UiImage> ButtonIcon;
    bool GameUIButton = true;  // off where the screen around it answers the click
    FIELDS(NoAdsEntry, ButtonIcon, GameUIButton)

protected:
    void whenCreated() override;
    void OnClick(UiButtonBase& button) override;
    void refresh() override;

private:
    std::shared_ptr<Sprite> defaultIcon_;
};

// Lets the menu arrive first.
class NoAdsBanner final : public NoAdsEntry {
public:
    Ref<UiGroup> CanvasGroup;
    Ref<UiLabel> Price;
    float ShowDelay = 3;  // seconds
    FIELDS(NoAdsEntry, CanvasGroup, Price, ShowDelay)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
    bool isUnlocked() const override;
    void OnClick(UiButtonBase& button) override;

private:
    Tween showing_;
};
