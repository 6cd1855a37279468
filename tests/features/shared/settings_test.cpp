/*
 * Feeds the settings a server's answer in which one value is reasonable and the others would spoil
 * the game. Keys and values belong together by position, so "45" is meant for
 * Coilvane_HardLevelReward. The check is made value by value: a refused neighbour does not keep
 * the 45 out.
 */
#include "features/economy/coins/level_currency.h"
#include "features/economy/rewards/booster_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/config/remote_config.h"

TEST(Settings, TakeNothingFromTheServerThatWouldCheatThePlayer) {
    RemoteConfig::GetInstance().Init(R"({"data": {
        "keys": ["Coilvane_NormalLevelReward", "Coilvane_HardLevelReward", "Coilvane_LevelMovesToRecover",
                 "Coilvane_BaseBonusLevelTime", "LevelLives_RecoverLives", "Coilvane_CoinMultiplierFactor",
                 "Coilvane_DynamicCameraPadding",
                 "LevelCurrency_CurrencyFromLevelCompleteMin", "Boosters_TimeToFreeze"],
        "values": ["-50", "45", "0", "2147483647", "0", "1", "-20", "-20", "0"]}})");
    ScriptableCoilvaneConfig game;
    ScriptableLevelLivesConfig lives;
    PrefabLevelCurrencyConfig coins;
    ScriptableBoostersConfig boosters;
    for (Config* settings : std::initializer_list<Config*>{&game, &lives, &coins, &boosters})
        settings->Update();
    EXPECT_EQ(game.NormalLevelReward, 25);
    EXPECT_EQ(game.HardLevelReward, 45);
    EXPECT_EQ(game.LevelMovesToRecover, 5);
    EXPECT_EQ(game.BaseBonusLevelTime, 30);
    EXPECT_EQ(game.DynamicCameraPadding, 36) << "snakes would lie beyond the screen";
    EXPECT_EQ(lives.RecoverLives, 1);
    EXPECT_EQ(game.CoinMultiplierFactor, 2);
    EXPECT_EQ(coins.CurrencyFromLevelCompleteMin, 20);
    EXPECT_EQ(boosters.TimeToFreeze, 15);
    // A freeze time of 0 is refused above, but -2 has a meaning of its own and must not be listed
    // as a fault.
    boosters.TimeToFreeze = -2;
    EXPECT_THAT(boosters.faults(), testing::IsEmpty()) << "that is for the rest of the level";
    // RemoteConfig is shared by the whole program, so an empty answer takes the place of these
    // values before other tests run.
    RemoteConfig::GetInstance().Init("{}");
}
