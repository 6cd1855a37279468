#include "features/game_module/main_features.h"

#include "features/boosters/booster_feature.h"
#include "features/coin_multiplier/multiplier_offers.h"
#include "features/coin_multiplier/multiplier_sweep.h"
#include "features/coins/currency_feature.h"
#include "features/coins/level_currency.h"
#include "features/daily_gift/daily_gift.h"
#include "features/game_module/migration.h"
#include "features/level_flow/game_ui.h"
#include "features/level_flow/level_feature.h"
#include "features/level_limits/level_limits.h"
#include "features/level_popups/golden_snake_popup.h"
#include "features/no_ads/no_ads_temp.h"
#include "features/obstacles/gems_ui.h"
#include "features/obstacles/obstacle_tutorials.h"
#include "features/obstacles/obstacles_feature.h"
#include "features/snakes/tap_input.h"
#include "features/store/store.h"
#include "ui/game_ads.h"

// Each feature sees what those before it have set up, so the order is fixed:
//
//   Migration, SagaMap, DefaultGameUi, Input, Currency, Level, LevelCurrency,
//   LevelMoves, LevelTimes, Challenge, ChallengeIAP, InteractiveCoinMultiplier, CoinMultiplierUpgrade,
//   CoinMultiplierIap, NoAdsTemp, BossLevel, BonusLevel, AdventureMode, Plexen3D, MonthlyCalendar, Coin,
//   Skin, Environments, GoldenSnake, DailyRace, DailyGift, Store, Booster, Obstacles, Gems, LevelLives,
//   CityBuilding, TapToBuildIntegration, CoilvaneAds, CoilvaneBattlePass, StartLevelClearFlagsSystem,
//   CustomLeaderboard
//
// Whoever brings a feature adds its line in its place.
GameFeaturesAfterLoadingMainScene::GameFeaturesAfterLoadingMainScene(Contexts& contexts) {
    Add<MigrationFeature>(contexts);
    Add<DefaultGameUiFeature>(contexts);
    Add<InputFeature>(contexts);
    Add<CurrencyFeature>(contexts);
    Add<LevelFeature>(contexts);
    Add<LevelCurrencyFeature>(contexts);  // in the frame of the win: a golden last snake is worth as much
    Add<InteractiveCoinMultiplierFeature>(contexts);
    Add<CoinMultiplierUpgradeFeature>(contexts);
    Add<CoinMultiplierIapFeature>(contexts);
    Add<NoAdsTempFeature>(contexts);
    Add<GoldenSnakeFeature>(contexts);
    Add<DailyGiftFeature>(contexts);
    Add<StoreFeature>(contexts);
    Add<BoosterFeature>(contexts);
    Add<ObstacleTutorialPopupSystem>(contexts);
    Add<ObstaclesFeature>(contexts);
    Add<GemsInitializeSystem>(contexts);
    Add<GemsFeature>(contexts);
    Add<LevelLimitsFeature>(contexts);  // behind the gems: the last move may be the one that wins them
    Add<CoilvaneAdsFeature>();
}
