// The popups that sell the multiplier and its upgrade, and the buttons that open them again.
#pragma once

#include "ecs/listener_entity.h"
#include "engine/render/particles.h"
#include "ui/modal/modal_ui_popup.h"
#include "ui/motions/popup_entrance.h"

// It unfolds, sells one thing, and leaves with a cheer when that is bought. After a purchase that came to
// nothing it is ready for another.
class PurchasePopupView : public ModalUiPopup,
                          public IModalDelegate,
                          public IAnyPurchaseSuccessfulListener,
                          public IAnyPurchaseFailedListener {
public:
    Ref<UiRect> Panel;
    Ref<PopupEntrance> Entrance;
    Ref<UiButton> PurchaseButton;  // says the price
    Ref<ParticleEmitter> Cheer;
    FIELDS(ModalUiPopup, Panel, Entrance, PurchaseButton, Cheer)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override { PurchaseButton->RemoveAllClickListeners(); }
    void OnAnyPurchaseSuccessful(GameEntity& entity) override;
    void OnAnyPurchaseFailed(GameEntity&) override { isBuying_ = false; }

protected:
    virtual std::shared_ptr<ScriptableIapItem> product() const = 0;
    virtual void buy(UiButtonBase& button);

private:
    bool isBuying_ = false;
};

class OfferCoinMultiplierIapPopUpView final : public PurchasePopupView {
public:
    Ref<UiLabel> ContentLabel;
    Ref<TextBox> Factor;
    FIELDS(PurchasePopupView, ContentLabel, Factor)

    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    std::shared_ptr<ScriptableIapItem> product() const override;
    void buy(UiButtonBase& button) override;

private:
    Tween pulse_;
};

class CoinMultiplierUpgradePopupUiView final : public PurchasePopupView {
public:
    std::vector<Ref<TextBox>> Labels;  // of the bar as it would be
    Ref<TextBox> UpgradedLabel;
    Ref<SceneObject> UpgradeIcon, UpgradedPiece;
    Ease UpgradeIconScaleEase;
    float UpgradeIconScaleTime = 2;
    FIELDS(PurchasePopupView, Labels, UpgradedLabel, UpgradeIcon, UpgradedPiece, UpgradeIconScaleEase,
           UpgradeIconScaleTime)

    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    std::shared_ptr<ScriptableIapItem> product() const override;
};

// There from the first offer on, until the multiplier is bought or the time is up.
class CoinMultiplierOfferButton final : public Behaviour,
                                        public IAnyCoinMultiplierEnabledListener,
                                        public IAnyCurrentLevelListener,
                                        public IAnyCoinMultiplierOfferTimeoutListener {
public:
    Ref<UiButtonBase> Button;
    Ref<UiLabel> ButtonLabel, TimeOutLabel;
    FIELDS(Behaviour, Button, ButtonLabel, TimeOutLabel)

    void OnAnyCoinMultiplierEnabled(GameEntity&) override { update(); }
    void OnAnyCurrentLevel(GameEntity&, std::int32_t) override { update(); }
    void OnAnyCoinMultiplierOfferTimeout(GameEntity&, float) override { update(); }

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override { listener_.destroy(); }

private:
    void update();
    ListenerEntity<GameEntity> listener_;
};

// There from the offer on, until the upgrade is bought.
class MultiplierUpgradeOfferButton final : public Behaviour,
                                           public IAnyCoinMultiplierUpgradedListener,
                                           public IAnyCoinMultiplierUpgradeOfferShownListener {
public:
    Ref<UiButtonBase> Button;
    FIELDS(Behaviour, Button)

    void OnAnyCoinMultiplierUpgraded(GameEntity&) override { update(); }
    void OnAnyCoinMultiplierUpgradeOfferShown(GameEntity&) override { update(); }

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override { listener_.destroy(); }

private:
    void update();
    ListenerEntity<GameEntity> listener_;
};
