#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/config/remote_config.h"

TEST(Settings, TakeNothingFromTheServerThatWouldCheatThePlayer) {
    RemoteConfig::GetInstance().Init(R"({"data": {
        "keys": ["Coilvane_NormalLevelReward", "Coilvane_HardLevelReward", "Coilvane_LevelMovesToRecover",
                 "Coilvane_BaseBonusLevelTime", "LevelLives_RecoverLives"],
        "values": ["-50", "45", "0", "2147483647", "0"]}})");
    ScriptableCoilvaneConfig game;
    ScriptableLevelLivesConfig lives;
    game.Update();
    lives.Update();
    EXPECT_EQ(game.NormalLevelReward, 25);
    EXPECT_EQ(game.HardLevelReward, 45);
    EXPECT_EQ(game.LevelMovesToRecover, 5);
    EXPECT_EQ(game.BaseBonusLevelTime, 30);
    EXPECT_EQ(lives.RecoverLives, 1);
    RemoteConfig::GetInstance().Init("{}");
}
