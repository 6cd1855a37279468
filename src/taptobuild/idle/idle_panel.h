// The countdown on an idle building, and the bubble in which the end of a chain is upgraded.
#pragma once

#include "taptobuild/ui/context_ui.h"

namespace TapToBuild {

// Holds no building of its own: IdleUiView hands it one with each call and decides when the
// figures change.
class IdleUiUpgradeView final : public IndependentView {
public:
    Ref<UiLabel> LevelLabel, Reward, Cost, Interval;
    std::vector<Ref<UiImage>> Stars;
    // Parts from 0 to 1: 0.92156863 is 235 of 255 and 0.015686275 is 4 of 255.
    Color StarActive{1, 0.92156863f, 0.015686275f}, StarInactive{0.5f, 0.5f, 0.5f};
    Ref<UiImage> Progress;
    Ref<UiButtonBase> UpgradeButton;
    Ref<SceneObject> MaxLevelReachedNode;
    FIELDS(IndependentView, LevelLabel, Reward, Cost, Interval, Stars, StarActive, StarInactive, Progress,
           UpgradeButton, MaxLevelReachedNode)

    void fill(const TapToBuildEntity& building);
    // Call it once the building has its new level, with the level that was shown before.
    void animateUpgrade(const TapToBuildEntity& building, int oldLevel);
};

// Its animator plays "Collect".
class IdleUiView final : public ExpandablePanelView,
                         public IIdleTimerListener,
                         public IFlyingListener,
                         public IFlyingRemovedListener,
                         public IActivatedBoardObjectListener,
                         public IAnimatedActivationListener,
                         public IAnySoftCurrencyMultiplierListener {
public:
    Ref<UiLabel> TimeLabel, CoinAmountText;
    Ref<UiImage> TimeProgress;
    Ref<SceneObject> UpgradeAvailable, SpeedUp;
    Ref<IdleUiUpgradeView> Upgrade;
    FIELDS(ExpandablePanelView, TimeLabel, CoinAmountText, TimeProgress, UpgradeAvailable, SpeedUp, Upgrade)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnIdleTimer(TapToBuildEntity& building, std::int64_t, std::int64_t, std::int32_t level) override;
    void OnFlying(TapToBuildEntity&) override { standInFront(true); }
    // After landing, an open panel stays in front while a closed one goes back.
    void OnFlyingRemoved(TapToBuildEntity&) override { standInFront(Expandable->IsExpanded()); }
    void OnActivatedBoardObject(TapToBuildEntity& building) override;
    void OnAnimatedActivation(TapToBuildEntity& building) override;
    // Nothing else would renew the shown reward before the next upgrade or tap.
    void OnAnySoftCurrencyMultiplier(TapToBuildEntity&, float) override { refill(); }

protected:
    void RemoveListeners() override;
    void eachStep() override;

private:
    void showCountdown();
    void showAffordable();
    void refill();

    // Tells an upgrade from a payment, as both replace the timer.
    int shownLevel_ = 0;
    // The second last drawn, so that eachStep redraws the countdown when the second changes and
    // not at each step.
    std::int64_t shownTime_ = 0;
    std::optional<BigInteger> upgradeCost_;  // none at the last level
    TimerHandle refill_;
};

}  // namespace TapToBuild
