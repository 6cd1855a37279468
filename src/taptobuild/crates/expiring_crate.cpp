/*
 * Handles crates that vanish unless they are unlocked in time. The lock component holds the
 * expiry, and its presence steers everything: ExpiringCratesSystem gives such crates a panel or
 * removes them, and CrateCountdownView fades out once unlockCrate has taken the component away.
 */
#include "taptobuild/crates/expiring_crate.h"

#include "framework/helpers/numbers.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

std::optional<std::int64_t> expiryOf(const TapToBuildEntity& crate) {
    if (crate.hasIapCrate()) return crate.iapCrate().ExpirationTime;
    if (crate.hasPremiumCrate()) return crate.premiumCrate().ExpirationTime;
    return {};
}

bool hasRoomForSpecialCrate(const std::string& crateId, const std::string& prefix) {
    if (crateId.empty()) return false;
    // Obscured objects don't count, so one of them doesn't keep a new crate away.
    for (const TapToBuildEntity& object : mode().GetEntities(TapToBuildMatcher::ObjectId())) {
        if (!object.isObscured() && object.objectId().Value.starts_with(prefix)) return false;
    }
    return GridService::IsEnoughTilesEmptyForPremiumUnlockable(
        Configs::TapToBuild->MinRequiredEmptyTileAmountForCrateSpawn);
}

void unlockCrate(TapToBuildEntity& crate) {
    if (crate.hasIapCrate()) crate.RemoveIapCrate();
    if (crate.hasPremiumCrate()) crate.RemovePremiumCrate();
    crate.CannotExpire(false);
    crate.isUnsavedObject(false);
    crate.showSparkle(true);
}

ExpiringCratesSystem::ExpiringCratesSystem(const Matcher<TapToBuildEntity>& lock, std::string panel)
    : crates_(mode().GetGroup(lock)), panel_(std::move(panel)) {}

void ExpiringCratesSystem::Execute() {
    for (TapToBuildEntity& crate : crates_.GetEntities()) {
        if (crate.isDestroyed()) continue;
        // CannotExpire only holds the removal back: once it is cleared, an overdue crate goes on
        // the next pass. Reading the expiry unchecked requires that the matcher given as lock
        // selects crates with one of the two lock components.
        if (!crate.CannotExpire() && *expiryOf(crate) <= TotalSeconds())
            removeWithPoof(crate);
        else if (!showsContextUi(crate, panel_))
            CreateContextUi(panel_, crate);
    }
}

void CrateCountdownView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    BaseContextUiView::Link(contexts, entity);
    // Resets what an earlier use of the view may have left. With -1 the first step is sure to
    // write bar and text before the fade begins.
    shownSeconds_ = -1;
    isLeaving_ = false;
    eachStep();
    fade_ = Tween::fade(CanvasGroup, 1, FadeSeconds).from(0.);
}

void CrateCountdownView::eachStep() {
    if (!isModeRunning() || !LinkedEntity() || isLeaving_) return;
    const auto expiry = expiryOf(*LinkedEntity());
    // The lock is gone, so the panel leaves; isLeaving_ keeps later steps from starting the fade
    // anew.
    if (!expiry) {
        isLeaving_ = true;
        fade_ = Tween::fade(CanvasGroup, 0, FadeSeconds).whenCompleted([this] { OnRemoved(); });
        return;
    }
    // An overdue crate that is held back shows 0, not a negative time. With 30 of 120 seconds left
    // the bar is a quarter full.
    const std::int64_t left = std::max<std::int64_t>(*expiry - TotalSeconds(), 0);
    if (std::exchange(shownSeconds_, left) == left) return;
    ProgressBar->fill(::Divide(float(left), float(totalSeconds())));
    Label->Text(textOf(left));
}

}  // namespace TapToBuild
