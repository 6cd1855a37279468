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

GameFeatures::GameFeatures(Contexts& contexts) {
    Add<InitializationFeature>(contexts);
    Add<CameraFeature>(contexts);
    Add<EntityIdFeature>(contexts);
    Add<TimeFeature>(contexts);
    Add<WorldFeature>(contexts);
    Add<BoardFeature>(contexts);
    Add<DiscoveryFeature>(contexts);
    Add<ActivateWorkersFeature>(contexts);
    Add<SpeedUpIdleFeature>(contexts);
    Add<BoardObjectFeature>(contexts);
    Add<PlayerLevelFeature>(contexts);
    Add<ObjectDeletionFeature>(contexts);
    Add<SaveFeature>(contexts);
    Add<TapToBuildAdsFeature>(contexts);
    Add<TutorialFeature>(contexts);
    Add<IdleFeature>(contexts);
    Add<OfflineEarningsFeature>(contexts);
    Add<CurrencyFeature>(contexts);
    Add<DupeFeature>(contexts);
    Add<IapCrateFeature>(contexts);
    Add<BoardUnlockFeature>(contexts);
    Add<BeaconOrderFeature>(contexts);
    Add<SparkleFeature>(contexts);
    Add<RewardedVideoCrateFeature>(contexts);
    Add<RewardedVideoHardCurrencyFeature>(contexts);
    Add<GenericBoostFeature>(contexts);
    Add<StoreFeature>(contexts);
    Add<OffersFeature>(contexts);
    Add<InputFeature>(contexts);
    Add<PlaytimeFeature>(contexts);
    Add<UpgradesFeature>(contexts);
    Add<TemporaryUpgradesFeature>(contexts);
    Add<CampFeature>(contexts);
    Add<WaterFeature>(contexts);
    Add<TraderFeature>(contexts);
    Add<ObscuredAssetFeature>(contexts);
    Add<ElevationFeature>(contexts);
    Add<PermanentWorkerFeature>(contexts);
    Add<TimedEventsFeature>(contexts);
    Add<ExpertsFeature>(contexts);
    Add<TrackingFeature>(contexts);
    Add<AnnouncementsFeature>(contexts);
}

}  // namespace TapToBuild
