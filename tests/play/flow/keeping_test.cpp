// What the player has stays his, however a run ends and whatever happens to the save.
#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/rewards/booster_service.h"
#include "features/meta/city/city_config.h"
#include "framework/saving/user_data.h"
#include "play/kept.h"
#include "play/map.h"
#include "play/whole/sight.h"

using namespace results;

// Each session first checks what the one before has left and then makes a new win, after which the
// run is killed. The sixth win is therefore checked by the extra session after the loop, which
// expects level 6 and 100 + 50 * 6 = 400 coins.
TEST(Keeping, AWinAndItsCoinsAreKeptOnceWheneverTheGameIsKilled) {
    Profile profile;
    int level = 0;
    bool isTold = true;  // of the last win's coins
    const auto check = [&](Player& player) {
        begin(player);
        EXPECT_EQ(reported("currency_receive"), isTold ? "" : "level_end  50 ");
        game().isCoinMultiplierEnabled(true);
        EXPECT_EQ(LevelService::CompletedLevels(), level);
        EXPECT_EQ(coins(), 100 + 50 * level);
    };
    // Seconds after the win, and frames after the tap on the popup's button.
    for (const auto [seconds, frames] :
         {std::pair{0.02, -1}, {0.6, -1}, {3, -1}, {3, 0}, {3, 30}, {3, 200}}) {
        const auto winAndLeave = [&](Player& player) {
            check(player);
            game().isLevelComplete(true);
            player.wait(seconds);
            // With -1 nobody taps Continue, and the run is killed during the win or its popup.
            if (frames < 0) return;
            player.tap("Continue");
            player.wait(frames / 60.0);
        };
        play(profile, winAndLeave, EndOfRun::Killed);
        ++level;
        // Coins that nobody has tapped away are not yet reported when the run dies, so the next
        // session must report them as it starts. After a tap, even with 0 frames left, the next
        // session must stay silent, or analytics would count the coins twice.
        isTold = frames >= 0;
    }
    play(profile, check);
}

TEST(Keeping, AWinThatADelayedCallDecidesIsKeptWithItsCoins) {
    play(Profile(), [](Player& player) {
        begin(player);
        const auto states = [&](double seconds) {
            return keptWithin(player, seconds, [](const Kept& kept) {
                return kept.text(LevelService::CompletedLevelsKey) + " " + kept.coins();
            });
        };
        callLater(nullptr, 0.5f, [] { game().isLevelComplete(true); });
        // These two entries must be the whole list. A save with level 1 and still 100 coins would
        // appear between them, and a kill at that moment would cost the player his 25 coins.
        EXPECT_THAT(states(4), testing::ElementsAre("0 100", "1 125"));
        player.tap("Continue");
        // The coins went into the save with the win, so Continue must change neither figure.
        EXPECT_THAT(states(4), testing::ElementsAre("1 125"));
    });
}

TEST(Keeping, WhatCoinsBuyIsThereInTheFrameThatTakesThem) {
    const struct {
        const char *entry, *button, *goods;
    } purchases[] = {{"Challenges", "UnlockButton", "Coilvane.CN.0"},
                     {"City", "CafeButton", "Coilvane.CityBuilding.ElementsSave"},
                     {"Wardrobe", "snake_skin_4", "Coilvane.Skin.Unlocked"}};
    for (const auto& each : purchases) {
        SCOPED_TRACE(each.entry);
        play(Profile({"SagaMap", "City"}), [&](Player& player) {
            Configs::CityBuilding->CityBuildingShowOffer = false;
            Configs::Coilvane->ChallengeIAPInitialUnlockedLevels = 0;
            saga::goHome(player, 21);
            game().isCityTutorialCompleted(true);
            CurrencyService::AddGoldCurrency(5000);
            player.wait(3);
            player.tap(each.entry);
            player.wait(1.5);
            // Taken after the entry has opened and right before the purchase, so that only the
            // purchase can make a difference.
            const Kept before;
            player.tap(each.button);
            const auto states = keptWithin(player, 3, [&](const Kept& kept) {
                return format("{0} {1}", kept.coins() != before.coins(),
                              kept.text(each.goods) != before.text(each.goods));
            });
            // A save in which the coins are gone and the goods are missing would add "True False"
            // to the list, and goods without payment "False True". Either one fails the test.
            EXPECT_THAT(states, testing::ElementsAre("True True"));
        });
    }
}

TEST(Keeping, ProgressThatIsLoadedLateIsTakenOver) {
    play(Profile(Extras::all()), [](Player& player) {
        begin(player);
        const sight::NoErrors watching;
        // Written past BoosterService, as progress that arrives after the start would be. Loaded
        // then has to make the service take 7 in place of the count it had.
        Preferences::setInt("BoosterCountWingsKey", 7);
        UserData::Instance().Loaded();
        EXPECT_EQ(BoosterService::Count(BoosterType::Wings), 7);
    });
}

TEST(Keeping, DamagedCountsAreMended) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        goTo(player, 26);
        // The damage is written after goTo, so that the move to level 26 can't replace it. In the
        // next session the unreadable count must not cost the player his level, and -40 coins must
        // come back as 0, neither as a debt nor as the 100 of a new player.
        Preferences::setText(LevelService::CompletedLevelsKey, "lost");
        Preferences::setInt("Game.Currency.GC", -40);
    });
    play(profile, [](Player& player) {
        EXPECT_TRUE(player.seesWithin(10, "Level 26"));
        EXPECT_EQ(coins(), 0);
    });
}

TEST(Keeping, APlayerHearsOnceThatNothingIsSaved) {
    play(Profile(), [](Player& player) {
        begin(player);
        EXPECT_FALSE(player.sees("FullDiskPopup"));
        EXPECT_TRUE(Preferences::saveNow());  // so that no writing is under way
        // This makes preferences.txt.new a directory with something in it, so a save can't put its
        // own file there and fails. The changed value below gives it something to write.
        Files::write("preferences.txt.new/in the way", "");
        Preferences::setInt("Test.Value", 1);
        EXPECT_FALSE(Preferences::saveNow());
        goTo(player, 6);
        ASSERT_TRUE(player.sees("No room left"));
        player.tap("All right");
        player.wait(1);
        goTo(player, 7);
        EXPECT_FALSE(player.sees("FullDiskPopup"));
    });
}

TEST(Keeping, LevelsLeaveNoEntitiesBehind) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        std::vector<std::size_t> counts;
        for (int round = 0; round < 4; ++round) {
            goTo(player, 6);
            win(player);
            player.tap("Continue");
            player.wait(6);
            counts.push_back(std::size_t(game().count()));
        }
        // The first round is left out, since things that are created once and then stay may still
        // be added in it. A single entity left behind by each level would make counts[3] larger
        // than counts[1] by 2.
        EXPECT_EQ(counts[3], counts[1]);
    });
}
