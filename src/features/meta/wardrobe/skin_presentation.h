// A popup in which a skin steps out of the dark, to be claimed and cheered.
#pragma once

#include "engine/render/particles.h"
#include "features/flow/popups/choice_popup.h"

class SkinPresentationPopup : public ChoicePopupView, public IRewardedSkinEntityListener {
public:
    Ref<Picture> Icon, GlowImage;
    Ref<UiGroup> TitleGroup, Explanation;
    Ref<UiButtonBase> ClaimButton;
    Ref<ParticleEmitter> ConfettiParticles;
    Ease IconEase = Ease::OutBack;
    FIELDS(ChoicePopupView, Icon, GlowImage, TitleGroup, Explanation, ClaimButton, ConfettiParticles,
           IconEase)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnRewardedSkinEntity(GameEntity&, GameEntity* skin) override;
    void AddListeners() override;

protected:
    void enter(TweenSequence& entrance) override;
    virtual void claim(const std::string& skinId) = 0;
    void rejoice();  // and close

private:
    std::string skinId_;
    Tween entrance_;
};
