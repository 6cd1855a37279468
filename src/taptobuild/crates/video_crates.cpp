/*
 * Turns a press of the spawn button into a premium crate when a counter has run down. IsRvSpawn
 * gives the answer, and AdjustSpawn takes it together with the spawned object: it either marks the
 * object as a crate and draws a new count, or takes one off. Tap then offers a video or a ticket,
 * which ends in opening the crate or in letting its time run on.
 */
#include "taptobuild/crates/video_crates.h"

#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "monetization/ad_service.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

static constexpr const char* VideoFeature = "ts_ttb_premium_crate";

static const SpawnChestsConfig& settings() {
    return Configs::TapToBuildRewardedVideos->GetCurrentSpawnChestConfig();
}

RewardedVideoCrateFeature::RewardedVideoCrateFeature() {
    Add<LevelOfferSystem>("VideoCrates", [](int level) {
        // Below the unlocking level no counter is made, and without one IsRvSpawn stays false and
        // AdjustSpawn has nothing to lower.
        if (!Configs::TapToBuildRewardedVideos->ArePremiumChestsUnlocked(level)) return false;
        mode().ReplacePremiumCrateCounter(settings().InitialRangeToPremium.Random());
        return true;
    });
    Add<ExpiringCratesSystem>(TapToBuildMatcher::PremiumCrate(), "PremiumCrateUi");
    addCheat("Crates", "VideoCrateNext", [] { mode().ReplacePremiumCrateCounter(0); });
}

bool RvCrateService::IsRvSpawn() {
    if (OskelnService::Instance().AdService->RewardedVideosDisabled()) return false;
    // Below 0 is due as well: the counter goes on falling while videos are disabled or the board
    // has no room.
    if (!mode().hasPremiumCrateCounter() || mode().premiumCrateCounter().Value > 0) return false;
    return hasRoomForSpecialCrate(mode().currentSpawnChestOptions().Rv, settings().Prefix);
}

// From a counter of 2, two ordinary spawns lead to 1 and 0, and the third press can bring the
// crate.
void RvCrateService::AdjustSpawn(TapToBuildEntity& spawned, bool isRvCrate) {
    if (isRvCrate) {
        spawned.AddPremiumCrate(TotalSeconds() + settings().PremiumCrateDuration);
        mode().ReplacePremiumCrateCounter(settings().StandardRangeToPremium.Random());
        TrackRewardedVideoFunnel(VideoFeature, "opportunity");
    } else if (mode().hasPremiumCrateCounter()) {
        mode().ReplacePremiumCrateCounter(mode().premiumCrateCounter().Value - 1);
    }
}

void RvCrateService::Tap(TapToBuildEntity& crate) {
    if (crate.CannotExpire()) return;
    crate.CannotExpire(true);
    // A handle, not a reference, because the callbacks run later and the crate may be gone by
    // then.
    const EntityHandle tapped(crate);
    const auto open = [tapped] {
        if (!tapped) return;
        unlockCrate(*tapped);
        tapped->isActivatedBoardObject(true);  // the first thing jumps out
    };
    // The mode's clock stands still while a video has the screen.
    const auto letTimeRunOn = [tapped, since = CalculateTotalSeconds()] {
        // Clearing the flag below makes a second call return here, so the wait isn't added twice.
        if (!tapped || !tapped->CannotExpire()) return;
        // The end moves by the time since the tap: an end of 500 becomes 530 after a wait of 30
        // seconds, which leaves the crate as much time as it had.
        tapped->ReplacePremiumCrate(tapped->premiumCrate().ExpirationTime + CalculateTotalSeconds() - since);
        tapped->CannotExpire(false);
    };
    offerVideoOrTicket({.feature = VideoFeature, .location = "ttb_" + crate.objectId().Value}, open,
                       letTimeRunOn);
}

int PremiumCrateUiView::totalSeconds() const { return settings().PremiumCrateDuration; }
std::string PremiumCrateUiView::textOf(std::int64_t seconds) const {
    return format(Localization::find("TapToBuild.VideoCrate.SecondsLeft"), seconds);
}

}  // namespace TapToBuild
