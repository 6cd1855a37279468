#include "features/game/main_features.h"

#include "app/full_disk_notice.h"
#include "app/new_day.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/multiplier_offers.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/currency_feature.h"
#include "features/economy/coins/level_currency.h"
#include "features/economy/no_ads/no_ads_temp.h"
#include "features/economy/store/store.h"
#include "features/flow/level/game_ui.h"
#include "features/flow/level/level_feature.h"
#include "features/flow/limits/level_limits.h"
#include "features/flow/popups/golden_snake_popup.h"
#include "features/flow/popups/hint_and_skip.h"
#include "features/flow/saga/saga_map_feature.h"
#include "features/game/migration.h"
#include "features/game/tap_to_build_entry.h"
#include "features/meta/battle_pass/battle_pass_feature.h"
#include "features/meta/chests/chests.h"
#include "features/meta/city/city_feature.h"
#include "features/meta/daily_gift/daily_gift.h"
#include "features/meta/daily_race/race_feature.h"
#include "features/meta/grabber/grabber_feature.h"
#include "features/meta/league/league_feature.h"
#include "features/meta/notifications/adventure_notification.h"
#include "features/meta/wardrobe/wardrobe_feature.h"
#include "features/meta/win_streak/win_streak.h"
#include "features/modes/adventure/adventure_feature.h"
#include "features/modes/calendar/calendar_feature.h"
#include "features/modes/challenges/challenge_feature.h"
#include "features/modes/challenges/challenge_purchases.h"
#include "features/modes/special_levels/special_levels_feature.h"
#include "features/puzzle/board/board_camera.h"
#include "features/puzzle/boosters/booster_feature.h"
#include "features/puzzle/obstacles/gems_ui.h"
#include "features/puzzle/obstacles/obstacle_tutorials.h"
#include "features/puzzle/obstacles/obstacles_feature.h"
#include "features/puzzle/snakes/tap_input.h"
#include "features/shared/skins/skin_feature.h"
#include "ui/screens/game_ads.h"

// Each feature sees what those before it have set up, in their first step and in every frame, so the order
// matters: old saves are taken over before anybody reads them, the map knows its node before the first level
// is asked for, and a level is built before the features that add to it.
//
// The pause between interstitials that depends on the level has no system here: it is asked for when one is
// due (Advertising).
GameFeaturesAfterLoadingMainScene::GameFeaturesAfterLoadingMainScene() {
    Add<MigrationFeature>();
    Add<SagaMapFeature>();
    Add<DefaultGameUiFeature>();
    Add<InputFeature>();
    Add<CurrencyFeature>();
    // In the frame of the win: a golden last snake is worth as much.
    Insert<LevelCurrencyFeature>({.in = SystemClass::of<LevelFeature>(),
                                  .after = SystemClass::of<InitializeLevelProviderSystem>(),
                                  .before = SystemClass::of<LevelHintFeature>()});
    Add<LevelFeature>();
    Add<SaveWonLevelSystem>();
    Add<FullDiskNoticeSystem>(Contexts::sharedInstance());
    Add<ChallengeFeature>();
    Add<ChallengeIAPFeature>();
    Add<InteractiveCoinMultiplierFeature>();
    Add<CoinMultiplierUpgradeFeature>();
    Add<CoinMultiplierIapFeature>();
    Add<NoAdsTempFeature>();
    Add<SpecialLevelsFeature>();  // boss, bonus and 3D levels
    Add<AdventureModeFeature>();
    Add<AdventureExpireNotificationSystem>();
    Add<MonthlyCalendarFeature>();
    Add<WardrobeFeature>();  // skins and environments
    Insert<ChestsFeature>(
        {.in = SystemClass::of<SkinFeature>(), .before = SystemClass::of<SkinLevelUnlockSystem>()});
    if (Phone::isDebugBuild()) Add<WinStreakCheats>();
    Add<Grabber::GrabberGameplay>();  // rests until the debug console opens it
    Add<GoldenSnakeFeature>();
    Add<DailyRaceFeature>();
    Add<DailyGiftFeature>();
    Add<StoreFeature>();
    Add<BoosterFeature>();
    Add<ObstacleTutorialPopupSystem>();
    Add<ObstaclesFeature>();
    Add<GemsInitializeSystem>();
    Add<GemsFeature>();
    // Moves, time and lives stand behind the gems: the last move may be the one that wins them.
    Add<LevelLimitsFeature>();
    Add<CityBuildingFeature>();
    Add<TapToBuildIntegrationFeature>();
    Add<CoilvaneAdsFeature>();
    Add<CoilvaneBattlePassFeature>();
    Add<StartLevelClearFlagsSystem>();
    Add<CustomLeaderboardFeature>();
    Add<StoreNewDaySystem>(Contexts::sharedInstance());
    Add<FirstPictureSystem>();
}
