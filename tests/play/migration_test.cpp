/*
 * Stores preferences under the older keys at the start of a session, waits for the game features
 * to come up after the main scene, and checks that progress, money, the ad setting and skins have
 * moved to their newer homes.
 */
#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/preferences.h"
#include "framework/oskeln_service.h"
#include "framework/wallet.h"
#include "monetization/ad_service.h"
#include "play/player.h"

TEST(Migration, WhatTheOldGameSavedComesAlong) {
    Profile profile;
    play(profile, [](Player& player) {
        Preferences::setInt("LEVEL", 15);
        Preferences::setFloat("Mw_MONEY", 99.9f);
        Preferences::setInt("NoAds", 0);
        Preferences::setInt("SKIN_1A", 0);
        Preferences::setInt("SKIN_3", 1);
        Preferences::setInt("BACKGROUND_7", 1);
        Preferences::setText("SHOP_SELECTED_ACCESORIES", "ACCESORIES_4");
        ASSERT_TRUE(player.waitUntil(
            [] { return Contexts::sharedInstance().coilvane.hasGameFeaturesAfterLoadingMainScene(); }));
        EXPECT_EQ(Preferences::getInt("Coilvane.CompletedLevels"), 14);
        EXPECT_GE(Wallet::Instance().GetBalance("GC"), 99);
        // The stored value is 0 and ads are still off, so having the key is what counts. SKIN_1A,
        // also 0, is absent from the unlocked skins below.
        EXPECT_TRUE(OskelnService::Instance().AdService->AdsDisabled());
        EXPECT_EQ(Preferences::getText("Coilvane.Skin.Unlocked"), "snake_skin_3, environment_7");
        EXPECT_EQ(Preferences::getText("Coilvane.Skin.Selected.Accessory"), "accessory_4");
        for (const char* key :
             {"LEVEL", "Mw_MONEY", "NoAds", "SKIN_1A", "SKIN_3", "SHOP_SELECTED_ACCESORIES"})
            EXPECT_FALSE(Preferences::has(key)) << key;
    });
}
