/*
 * Plays the chest popup and its schedule from outside, through taps, debug pulls and level ends.
 * The first case follows coins and skin ownership from one free chest through the ones that take a
 * video; it compares totals, because chance decides which chest holds the skin. The second moves
 * the level and the settings until a chest falls due, then opens it.
 */
#include "engine/canvas/user_input.h"
#include "play/meta/wardrobe.h"

using namespace results;
using namespace wardrobe;

TEST(Chests, OneIsFreeTheOthersTakeAVideoAndExactlyOneHoldsTheSkin) {
    play(Profile(), [](Player& player) {
        Phone::isDebugBuild(true);
        settingsOf("snake_skin_9").UnlockType = SkinUnlockType::Chest;
        Configs::Skin->ChestMinCurrency = 30;
        // With limits of 30 and 31 a coin chest pays exactly 30, so the upper limit is exclusive
        // and the sums below are fixed.
        Configs::Skin->ChestMaxCurrency = 31;
        begin(player);
        const int before = coins();
        pull("OpenWithKeyY");
        UserInput::put({.kind = InputEvent::KeyDown, .position = {}, .key = 'y'});
        player.wait(1);
        player.tap("ContinueButton");
        player.tap("Chest1");
        player.tap("Chest2");
        player.wait(1);
        EXPECT_EQ(coins() - before, owns("snake_skin_9") ? 0 : 30);
        Device::script("rewarded.show", "skip");
        // The first video is skipped and opens nothing, so three rounds open the two chests left:
        // 60 coins in total, from two coin chests of 30.
        for (int video = 0; video < 3; ++video) {
            player.tap("RewardedButton");
            player.wait(8);
        }
        EXPECT_FALSE(player.sees("RewardedButton"));
        EXPECT_EQ(coins() - before, 60);
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_9");
        EXPECT_TRUE(SkinService::find("snake_skin_9")->isSkinSeen());
        EXPECT_EQ(events("skin_unlocked", {"method", "cost"}), "random 0");
    });
}

TEST(Chests, AreDueEverySoManyLevelsAndLeadToThePopupThatPays) {
    play(Profile(), [](Player& player) {
        Phone::isDebugBuild(true);
        // Counting starts at level 3 and repeats after 5, so 3 + 5 = 8 can be due and 7 cannot.
        Configs::Skin->ChestLevelStart = 3;
        Configs::Skin->ChestLevelInterval = 5;
        begin(player);
        const auto isDueAfter = [&](int level) {
            goTo(player, level);
            win(player);
            return game().isChestReady();
        };
        Configs::Skin->ChestWithoutSkinsEnabled = true;
        EXPECT_FALSE(isDueAfter(8)) << "no skin is won from chests";
        pull("EndLevelsWithChests");
        EXPECT_FALSE(isDueAfter(7));
        pull("UnlockAllSkins");
        Configs::Skin->ChestWithoutSkinsEnabled = false;
        EXPECT_FALSE(isDueAfter(8));
        Configs::Skin->ChestWithoutSkinsEnabled = true;
        ASSERT_TRUE(isDueAfter(8));
        EXPECT_FALSE(player.sees("BestReward"));
        player.tap("Chest3");
        player.tap("ContinueButton");
        EXPECT_TRUE(player.seesWithin(2, "Level 8 complete"));
    });
}
