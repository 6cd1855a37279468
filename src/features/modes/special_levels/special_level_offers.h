// "Boss level!": the player is asked before a special level, and may have to pay for it with a video.
#pragma once

#include "features/flow/popups/choice_popup.h"
#include "features/modes/special_levels/special_level_kind.h"

// Between normal levels, where there is no map. The normal one waits beneath it.
class SpecialLevelOfferPopupView : public ChoicePopupView {
public:
    std::string Kind;
    Ref<UiButtonBase> PlayButton, SkipButton;
    Ref<UiLabel> Reward;
    Ref<SceneObject> RewardContainer, AdIcon;
    FIELDS(ChoicePopupView, Kind, PlayButton, SkipButton, Reward, RewardContainer, AdIcon)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Resume(Completed whenDone = {}) override;
    void AddListeners() override;

protected:
    virtual void Skip() {}
    bool hasOutcome() const { return hasOutcome_; }

private:
    const SpecialLevelKind& kind() const { return SpecialLevelKind::of(Kind); }
    void refresh();
    void play();
    void answer(bool isAccepted);

    bool hasOutcome_ = false;
};

// For a node of the map, which is passed when the player declines. Nothing waits beneath it, so closing it
// in any other way leads home.
class SagaOfferPopupView final : public SpecialLevelOfferPopupView {
public:
    FIELDS(SpecialLevelOfferPopupView)

    void OnDestroyed(GameEntity& entity) override;

protected:
    void Skip() override;
};
