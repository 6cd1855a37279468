// All rules of the mode, in the order in which they initialize, run and are torn down. The order carries
// rules of its own: workers tap before taps are carried out, and offline earnings are read before stamina.
#include "taptobuild/board/board_loading.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/board/scenery.h"
#include "taptobuild/board/terrain.h"
#include "taptobuild/board/water.h"
#include "taptobuild/boosts/generic_boosts.h"
#include "taptobuild/boosts/level_boosts.h"
#include "taptobuild/boosts/speed_up.h"
#include "taptobuild/boosts/workers_boost.h"
#include "taptobuild/camps/camps.h"
#include "taptobuild/crates/purchased_crates.h"
#include "taptobuild/crates/video_crates.h"
#include "taptobuild/currency/currency_feature.h"
#include "taptobuild/discovery/discovery.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/idle/offline_earnings.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/deletion.h"
#include "taptobuild/objects/dupes.h"
#include "taptobuild/objects/sparkles.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/progress/timed_events.h"
#include "taptobuild/progress/trader.h"
#include "taptobuild/progress/worlds.h"
#include "taptobuild/shell/ads.h"
#include "taptobuild/shell/balancing.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/service.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/free_gems.h"
#include "taptobuild/store/offers.h"
#include "taptobuild/store/store_screen.h"
#include "taptobuild/tutorial/tutorial.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/upgrades/upgrades.h"
#include "taptobuild/workers/permanent_worker.h"

namespace TapToBuild {

// The constructor only puts the features together. The balancing version comes into force later,
// in Initialize, so a feature that reads settings in its own constructor would still see the ones
// from before.
GameFeatures::GameFeatures() {
    // First, because its Initialize installs the settings that later features may read in theirs.
    // It is also torn down first, so the snake game's render settings are back before the other
    // features clean up.
    Add<InitializationFeature>();
    Add<CameraFeature>();
    // Only entities created after this one's Initialize get an EntityId, so a feature whose first
    // entities need one must come later.
    Add<EntityIdFeature>();
    // Sets CurrentTime in Initialize, so the features below find it from their start. It is gone
    // again when they are torn down, and TotalSeconds then reads the device.
    Add<TimeFeature>();
    Add<WorldFeature>();
    Add<BoardFeature>();
    Add<DiscoveryFeature>();
    Add<ActivateWorkersFeature>();
    Add<SpeedUpIdleFeature>();
    Add<BoardObjectFeature>();
    Add<PlayerLevelFeature>();
    Add<ObjectDeletionFeature>();
    Add<SaveFeature>();
    Add<TapToBuildAdsFeature>();
    Add<TutorialFeature>();
    Add<IdleFeature>();
    Add<OfflineEarningsFeature>();
    Add<CurrencyFeature>();
    Add<DupeFeature>();
    Add<IapCrateFeature>();
    Add<BoardUnlockFeature>();
    Add<BeaconOrderFeature>();
    Add<SparkleFeature>();
    Add<RewardedVideoCrateFeature>();
    Add<RewardedVideoHardCurrencyFeature>();
    Add<GenericBoostFeature>();
    Add<StoreFeature>();
    Add<OffersFeature>();
    Add<InputFeature>();
    // Playtime is loaded here and grows here in each frame. Features above can't count on it in
    // their Initialize, and in a frame they see the value of the frame before.
    Add<PlaytimeFeature>();
    Add<UpgradesFeature>();
    Add<TemporaryUpgradesFeature>();
    Add<CampFeature>();
    Add<WaterFeature>();
    Add<TraderFeature>();
    Add<ObscuredAssetFeature>();
    Add<ElevationFeature>();
    Add<PermanentWorkerFeature>();
    Add<TimedEventsFeature>();
    Add<ExpertsFeature>();
    Add<TrackingFeature>();
    Add<AnnouncementsFeature>();
}

}  // namespace TapToBuild
