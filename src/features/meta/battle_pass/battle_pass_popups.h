// The popups of a pass: its introduction, its two offers, the thanks for a purchase, and a skin that was won.
#pragma once

#include "engine/render/particles.h"
#include "engine/scene/template.h"
#include "features/flow/popups/choice_popup.h"
#include "features/meta/battle_pass/battle_pass_widgets.h"
#include "features/meta/wardrobe/skin_presentation.h"

class BattlePassIntroPopup final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiButtonBase> ContinueButton;
    FIELDS(ModalUiPopup, ContinueButton)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override { ContinueButton->RemoveAllClickListeners(); }

private:
    BattlePassEntity* pass_ = nullptr;
};

class BattlePassOfferSkinView : public Behaviour {
public:
    Ref<Picture> Icon;
    FIELDS(Behaviour, Icon)

    void SetData(std::shared_ptr<Sprite> sprite) { Icon->sprite(std::move(sprite)); }
};

class BattlePassOfferItemView final : public BattlePassOfferSkinView {
public:
    Ref<TextBox> Count;
    FIELDS(BattlePassOfferSkinView, Count)

    void SetData(std::shared_ptr<Sprite> sprite, std::string count);
};

// All rewards at once. During the last chance it stands in for the pass's screen.
class BattlePassOfferPopup final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiButton> PurchaseButton;
    Ref<SceneObject> ItemContainer, CountdownPanel, LastChancePanel;
    TemplateOf<BattlePassOfferItemView> ItemTemplate;
    Ref<BattlePassButtonCountdown> Countdown;
    std::shared_ptr<DataAsset> CoinsConfiguration;  // its name is the type of the coin rewards
    Ref<UiLabel> GoldRewardLabel;
    FIELDS(ModalUiPopup, PurchaseButton, ItemContainer, CountdownPanel, LastChancePanel, ItemTemplate,
           Countdown, CoinsConfiguration, GoldRewardLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override { PurchaseButton->RemoveAllClickListeners(); }

private:
    void showLockedRewards();
    void OnClickOnPurchase(UiButtonBase&);

    BattlePassEntity* pass_ = nullptr;
};

class BattlePassTokensBoosterPopup final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiButton> BuyButton;
    Ref<BattlePassTokensBoosterCountdown> Countdown;
    Ref<BattlePassTokensBoosterTag> BoosterTag;
    Ref<UiLabel> Description;  // its text has places for the hours and the multiplier
    FIELDS(ModalUiPopup, BuyButton, Countdown, BoosterTag, Description)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override { BuyButton->RemoveAllClickListeners(); }

private:
    BattlePassEntity* pass_ = nullptr;
};

// Its button and the back key also close the offer beneath it.
class BattlePassIapSuccessPopup final : public ModalZunderView {
public:
    Ref<UiButtonBase> PlayButton;
    Ref<ParticleEmitter> Particles;
    std::vector<Ref<SceneObject>> Elements;  // grow one after the other
    Ease TweenCurve = Ease::OutBack;
    float TweenDelay = 0.5f, TweenElementSpeed = 0.5f;  // seconds
    float TweenElementScaleMulti = 1.5f;
    FIELDS(ModalZunderView, PlayButton, Particles, Elements, TweenCurve, TweenDelay, TweenElementSpeed,
           TweenElementScaleMulti)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;

private:
    void dismiss();
};

// For snakes and sounds alike; claiming puts the skin on.
class BattlePassSkinUnlockedPopup final : public SkinPresentationPopup {
public:
    FIELDS(SkinPresentationPopup)

protected:
    void claim(const std::string& skinId) override;
};
