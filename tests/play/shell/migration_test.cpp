/*
 * Plants values under the old game's keys and checks what the loading makes of them. They are set
 * before the first wait, since the conversion happens during the start.
 */
#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/preferences.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/skins/skin_game_service.h"
#include "framework/saving/wallet.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "play/player.h"

TEST(Migration, WhatTheOldGameSavedComesAlong) {
    Profile profile;
    play(profile, [](Player& player) {
        // The old number is that of the level to play, so 15 becomes 14 completed levels.
        Preferences::setInt("LEVEL", 15);
        // Only whole coins count, so at least 99 must arrive.
        Preferences::setFloat("Mw_MONEY", 99.9f);
        // A 0 here means that advertisements are off, while for skins and backgrounds it is the 1
        // that unlocks.
        Preferences::setInt("NoAds", 0);
        Preferences::setInt("SKIN_1A", 0);
        Preferences::setInt("SKIN_3", 1);
        Preferences::setInt("BACKGROUND_7", 1);
        Preferences::setText("SHOP_SELECTED_ACCESORIES", "ACCESORIES_4");
        ASSERT_TRUE(player.waitUntil([] { return board().hasGameFeaturesAfterLoadingMainScene(); }));
        EXPECT_EQ(Preferences::getInt("Coilvane.CompletedLevels"), 14);
        EXPECT_GE(Wallet::Instance().GetBalance("GC"), 99);
        EXPECT_TRUE(OskelnService::Instance().AdService->AdsDisabled());
        EXPECT_TRUE(
            Preferences::getText("Coilvane.Skin.Unlocked").starts_with("snake_skin_3, environment_7, "));
        EXPECT_EQ(SkinGameService::GetSelectedAccessory(), AccessoryEnum::Accessory4);
        for (const char* key :
             {"LEVEL", "Mw_MONEY", "NoAds", "SKIN_1A", "SKIN_3", "SHOP_SELECTED_ACCESORIES"})
            EXPECT_FALSE(Preferences::has(key)) << key;
    });
}

TEST(Migration, OldChallengesFindTheirRowsAndABrokenOneHarmsNobody) {
    Profile profile;
    play(profile, [](Player& player) {
        // Entries are "number,state,score", parted by bars. 1001 goes to CN.0 and 1102 to CH.1.
        // 1004 with 12 becomes State 4 with both scores 12. 1002 and 1003 can't be read and leave
        // fresh rows, the state 9 of 1005 falls back to 0, and 77 has no row.
        Preferences::setText("CHALLENGE_LEVELS_V2_1",
                             "1001,3,0|1002,x,4|1003|1004,3,12|77,2,0|1102,2,0|1005,9,0|1006,1,0");
        // A row that took nothing over has an empty text as MetaData; a converted one has null.
        constexpr const char* Fresh =
            R"({"RewardClaimed":false,"ScoreMove":0,"ScoreTime":0,"State":0,"MetaData":""})";
        constexpr const char* Newer =
            R"({"RewardClaimed":true,"ScoreMove":7,"ScoreTime":0,"State":4,"MetaData":null})";
        // Already stored in the new form, so the old entry 1006 must not overwrite it.
        Preferences::setText("Coilvane.CN.5", Newer);
        Configs::Coilvane->ChallengeIAPInitialUnlockedLevels = 0;
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        const std::pair<const char*, const char*> stored[] = {
            {"CN.0", R"({"RewardClaimed":true,"ScoreMove":0,"ScoreTime":0,"State":3,"MetaData":null})"},
            {"CN.1", Fresh},
            {"CN.2", Fresh},
            {"CN.3", R"({"RewardClaimed":true,"ScoreMove":12,"ScoreTime":12,"State":4,"MetaData":null})"},
            {"CH.1", R"({"RewardClaimed":false,"ScoreMove":0,"ScoreTime":0,"State":2,"MetaData":null})"},
            {"CN.4", R"({"RewardClaimed":false,"ScoreMove":0,"ScoreTime":0,"State":0,"MetaData":null})"},
            {"CN.5", Newer}};
        for (const auto& [key, record] : stored)
            EXPECT_EQ(Preferences::getText(std::string("Coilvane.") + key), record) << key;
        EXPECT_FALSE(Preferences::has("CHALLENGE_LEVELS_V2_1"));
    });
}
