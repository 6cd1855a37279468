/*
 * Keeps the panel over an idle building up to date and fills the bubble in which it is upgraded.
 * Link subscribes to the building and fills everything once; after that a changed timer redraws
 * the countdown and, on a new level, plays the upgrade and refills shortly after. The clock and
 * the balance are polled at each step, the balance against a cost that refill caches. A click on
 * the upgrade button only sets a request on the building, and its result comes back as a changed
 * timer.
 */
#include "taptobuild/idle/idle_panel.h"

#include "components/tap_to_build.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/sequences.h"
#include "framework/text/localization.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

void IdleUiUpgradeView::fill(const TapToBuildEntity& building) {
    const IdleObjectConfig& idle = idleOf(building);
    // Held to the last row, so with 5 levels a timer at level 7 shows as level 5; the label counts
    // from 1.
    const int level = std::min(building.idleTimer().Level, int(idle.Levels.size()) - 1);
    LevelLabel->Text(format(Localization::find("TapToBuild.Idle.Level"), level + 1));
    Reward->Text(ToAA(idleReward(building)));
    Cost->Text(ToAA(idleUpgradeCost(building)));
    Interval->Text(ToSecondsTimer(idle.GetLevel(level).Interval));
    for (int i = 0; const Ref<UiImage>& star : Stars)
        star->color(i++ < idle.StarLevelsFilled(level) ? StarActive : StarInactive);
    Progress->fill(idle.GetProgress(level));
    UpgradeButton->object().active(!idle.isLast(level));
    MaxLevelReachedNode->active(idle.isLast(level));
}

void IdleUiUpgradeView::animateUpgrade(const TapToBuildEntity& building, int oldLevel) {
    const auto punch = [](SceneObject& object, float strength) {
        // A bounce still running is finished first, so that the next one doesn't start from a
        // half-grown scale.
        Tween::completeAll(object);
        Tween::punchScale(object, One * strength, 0.6f, 4);
    };
    const IdleObjectConfig& idle = idleOf(building);
    const int level = building.idleTimer().Level;
    if (idle.GetLevel(level).Interval != idle.GetLevel(oldLevel).Interval) punch(Interval->object(), 0.5f);
    // The newest star is the last one filled, so two filled give index 1.
    const Ref<UiImage>* star = tryGetAtIndex(Stars, idle.StarLevelsFilled(level) - 1);
    if (star && idle.GetLevel(level).Star) punch((*star)->object(), 1.5f);
}

void IdleUiView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ExpandablePanelView::Link(contexts, entity);
    entity.AddIdleTimerListener(*this);
    entity.AddFlyingListener(*this);
    entity.AddFlyingRemovedListener(*this);
    entity.AddActivatedBoardObjectListener(*this);
    entity.AddAnimatedActivationListener(*this);
    entity.AddAnySoftCurrencyMultiplierListener(*this);
    Upgrade->UpgradeButton->AddClickListener([this](UiButtonBase&) {
        if (LinkedEntity()) LinkedEntity()->isRequestIdleUpgrade(true);
    });
    // Set here so that the first payment isn't taken for an upgrade.
    shownLevel_ = entity.idleTimer().Level;
    refill();
    showCountdown();
}

void IdleUiView::RemoveListeners() {
    // Has to run while the building is still linked, as it is used unchecked, and has to undo each
    // listener that Link adds.
    TapToBuildEntity& building = *LinkedEntity();
    building.RemoveIdleTimerListener(*this);
    building.RemoveFlyingListener(*this);
    building.RemoveFlyingRemovedListener(*this);
    building.RemoveActivatedBoardObjectListener(*this);
    building.RemoveAnimatedActivationListener(*this);
    building.RemoveAnySoftCurrencyMultiplierListener(*this);
    if (Upgrade) Upgrade->UpgradeButton->RemoveAllClickListeners();
    refill_.kill();
}

void IdleUiView::refill() {
    const TapToBuildEntity* building = LinkedEntity();
    if (!building || !isModeRunning()) return;
    Upgrade->fill(*building);
    // At the last level the cost stays empty, which disables the button and spares eachStep the
    // look at the balance.
    upgradeCost_.reset();
    if (!idleOf(*building).isLast(building->idleTimer().Level)) upgradeCost_ = idleUpgradeCost(*building);
    showAffordable();
}

// The balance may be the wallet's or the mode's own; asking for it covers both.
void IdleUiView::eachStep() {
    ExpandablePanelView::eachStep();
    if (!LinkedEntity() || !isModeRunning()) return;
    if (shownTime_ != TotalSeconds()) showCountdown();
    if (upgradeCost_) showAffordable();
}

void IdleUiView::showCountdown() {
    const IdleTimerComponent& timer = LinkedEntity()->idleTimer();
    shownTime_ = TotalSeconds();
    // A payment that is due but not made yet shows as 0 and not as negative time.
    const std::int64_t left = std::max<std::int64_t>(timer.NextCollectable - shownTime_, 0);
    TimeLabel->Text(ToSecondsTimer(left));
    // Started at 100 and due at 110, at 104 there are 6 of 10 seconds left and the bar is filled
    // to 0.4. The length comes from the timer, so a speed-up is included.
    TimeProgress->fill(1 - ::Divide(float(left), float(timer.NextCollectable - timer.Value)));
    if (SpeedUp->active() != mode().hasActivateIdleSpeedBoost()) SpeedUp->active(!SpeedUp->active());
}

void IdleUiView::showAffordable() {
    const bool canUpgrade = upgradeCost_ && CanAfford(TapToBuildCurrencyType::SoftCurrency, *upgradeCost_);
    // This runs at each step, so the views are touched only on a change.
    if (UpgradeAvailable->active() != canUpgrade) UpgradeAvailable->active(canUpgrade);
    if (Upgrade->UpgradeButton->IsEnabled() != canUpgrade) Upgrade->UpgradeButton->IsEnabled(canUpgrade);
}

void IdleUiView::OnIdleTimer(TapToBuildEntity& building, std::int64_t, std::int64_t, std::int32_t level) {
    if (!isModeRunning()) return;
    showCountdown();
    // A payment restarts the timer at the same level and needs no more than the countdown.
    if (level == shownLevel_) return;
    Upgrade->animateUpgrade(building, std::exchange(shownLevel_, level));
    // The new figures appear while the bounce, which takes 0.6 seconds, is under way.
    refill_ = callLater(this, 0.2f, [this] { refill(); });
}

// A tap on a building that can still merge does that.
void IdleUiView::OnActivatedBoardObject(TapToBuildEntity& building) {
    // The test for a merge has to come before Expand, which opens the panel in the act of being
    // asked.
    if (!isModeRunning() || findMerge(building.objectId().Value) || !Expandable->Expand()) return;
    refill();
    playSound(Configs::TapToBuildEffects->IdleUiOpenAudio);
}

// A building also bounces when another is merged into it, and has earned nothing then.
void IdleUiView::OnAnimatedActivation(TapToBuildEntity& building) {
    if (!isModeRunning() || building.isActivatedBoardObject() || building.isDestroyed()) return;
    CoinAmountText->Text("+" + ToAA(idleReward(building)));
    // A town pays every other second, whatever its builder is doing.
    playSound(GetCurrencyConfig(TapToBuildCurrencyType::SoftCurrency).GainAudio, 0.25f);
    announce(*this, "Collect");
}

}  // namespace TapToBuild
