/*
 * Plays short runs of the game through a simulated player and checks which skins are owned, worn,
 * stored and reported. A run is one call of play: settings and stored values are prepared first,
 * then begin starts the game, and checks follow after short waits that let the game react. Where
 * two runs share a Profile, the later one starts from what the earlier one stored, which is how
 * persistence is tested. Owned skins are read from the service or from stored text, worn ones from
 * the snakes and backdrops in the world.
 */
#include "components/coilvane.h"
#include "engine/base/preferences.h"
#include "engine/scene/world.h"
#include "features/economy/rewards/booster_service.h"
#include "features/meta/wardrobe/environments.h"
#include "features/modes/special_levels/special_levels.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "framework/saving/user_data.h"
#include "play/map.h"
#include "play/meta/wardrobe.h"
#include "ui/controls/theme.h"

using namespace results;
using namespace wardrobe;

// Grants the skin whatever its price or lock, then waits a moment so that the board and the stored
// values can follow. The id must exist, since the result of find is dereferenced unchecked.
static void wear(Player& player, const std::string& id) {
    SkinService::grant(*SkinService::find(id), SkinSelectionMethod::Manual);
    player.wait(0.05);
}

// Equal skins collapse in the set, so comparing it with a set of one says that every snake wears
// that skin. An empty board gives an empty set and fails such a comparison.
static std::set<SkinEnum> skinsOnBoard() {
    std::set<SkinEnum> skins;
    for (const SnakeController* snake : World::findAll<SnakeController>()) skins.insert(snake->EquippedSkin);
    return skins;
}

TEST(Skins, ANewPlayerWearsTheFirstOfEachTypeAndKeepsHisChoice) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            begin(player);
            // Compared as raw text, so the leading separator and the order of the ids count too.
            EXPECT_EQ(Preferences::getText("Coilvane.Skin.Unlocked"),
                      ", snake_skin_1, no_accessory, environment_1, sound_snake");
            EXPECT_EQ(Preferences::getText("Coilvane.Skin.Seen"),
                      Preferences::getText("Coilvane.Skin.Unlocked"));
            EXPECT_EQ(Preferences::getText("Coilvane.Skin.Selected.Accessory"), "no_accessory");
            // The joined text is empty just when both lists are: skins given by default are
            // neither reported as unlocked nor as selected.
            EXPECT_EQ(events("skin_unlocked", {"id"}) + events("skin_selected", {"id"}), "");
            // The last act before the run is killed, so the next run finds the choice only if it
            // was stored within the short wait in wear.
            wear(player, "snake_skin_9");
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_EQ(skinsOnBoard(), std::set{SkinEnum::Skin9});
        EXPECT_EQ(events("skin_unlocked", {"id"}), "");
        EXPECT_EQ(events("skin_selected", {"id", "method"}), "SnakeSkin_snake_skin_9 Startup")
            << "not yet reported";
    });
}

TEST(Skins, OlderKeysAreMergedAndDamagedValuesCostOnlyThemselves) {
    play(Profile(), [](Player& player) {
        settingsOf("environment_2").UnlockType = SkinUnlockType::Disabled;
        // The same facts stand under two key prefixes, and some are damaged: "gone" is in both
        // lists, a snake skin is stored as the accessory, the chosen environment is disabled, and
        // "soon" is no time. Each must fall back alone, without spoiling its neighbours.
        const std::pair<const char*, const char*> stored[] = {
            {"Game.Skin.Unlocked", "snake_skin_2,gone"},
            {"Coilvane.Skin.Unlocked", "snake_skin_3, gone"},
            {"Game.Skin.Selected.SnakeSkin", "snake_skin_2"},
            {"Game.Skin.Progress.CurrentSkin", "snake_skin_4"},
            {"Coilvane.Skin.Selected.Accessory", "snake_skin_2"},
            {"Coilvane.Skin.Selected.Environment", "environment_2"},
            {"Coilvane.Skin.Selected.Sound", "sound_duck"},
            {"Coilvane.Skin.UnlockTime.snake_skin_ghost", "soon"}};
        for (const auto& [key, text] : stored) Preferences::setText(key, text);
        Preferences::setInt("Game.Skin.Progress", 40);
        Preferences::setInt("Coilvane.Skin.Progress", 55);
        begin(player);
        // The older list comes first and "gone" is kept once, even though it names no known skin.
        // Comparing just the start leaves room for the default skins after it.
        EXPECT_TRUE(
            Preferences::getText("Coilvane.Skin.Unlocked").starts_with("snake_skin_2, gone, snake_skin_3, "));
        EXPECT_FALSE(Preferences::has("Game.Skin.Unlocked"));
        EXPECT_TRUE(Preferences::has("Game.Skin.Progress.CurrentSkin"))
            << "it moves only with the unlockable list";
        // The value under the Coilvane key counts: neither the 40 of the other key nor the sum of
        // 95.
        EXPECT_EQ(game().skinProgress().Value, 55);
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_2");
        EXPECT_EQ(worn("Accessory"), "no_accessory");
        EXPECT_EQ(worn("Environment"), "environment_1");
        EXPECT_EQ(worn("Sound"), "sound_duck") << "locked, but chosen";
        // A time that can't be read does not hold the skin back.
        EXPECT_TRUE(owns("snake_skin_ghost"));

        // User data that arrives while the game runs is merged too: accessory_5 is added and
        // snake_skin_3 stays.
        UserData::Instance().SetString("Coilvane.Skin.Unlocked", "accessory_5");
        UserData::Instance().Loaded();
        EXPECT_TRUE(owns("accessory_5") && owns("snake_skin_3"));
    });
}

TEST(Skins, PricesRiseWithWhatIsOwnedAndNeverPay) {
    struct Case {
        std::vector<std::int32_t> listed;
        std::int32_t increase, owned, price;
    };
    // Without a list the price is 500 plus the increase for each skin owned beyond the first:
    // three owned give 500 + 2 * 250 = 1000, none gives 500 - 250 = 250, and 500 - 900 is raised
    // to 0. With a list, the number owned picks the entry, the second for two owned; none takes
    // the first entry and five stay at the last.
    const Case cases[] = {{{}, 250, 1, 500},
                          {{}, 250, 3, 1000},
                          {{}, 250, 0, 250},
                          {{}, 900, 0, 0},
                          {{100, 200, 300}, 1, 0, 100},
                          {{100, 200, 300}, 1, 2, 200},
                          {{100, 200, 300}, 1, 5, 300}};
    for (const Case& each : cases) {
        PrefabSkinConfig config;
        config.BaseThemeCost = 500;
        config.ThemeCostIncrease = each.increase;
        config.SpecificThemeCost = each.listed;
        EXPECT_EQ(config.priceWith(each.owned), each.price);
    }
}

TEST(Skins, OneComesAnHourAfterTheFirstStart) {
    Profile profile;
    // Each call is one more start on the same profile, with the clock moved on by the given
    // minutes.
    const auto after = [&](double minutes, bool isOwned) {
        play(profile, [=](Player& player) {
            settingsOf("snake_skin_ghost").UnlockOrder = 3600;
            Clock::source(std::make_shared<SteppedClock>(Clock::utcNow() + TimeSpan::ofMinutes(minutes)));
            begin(player);
            EXPECT_FALSE(owns("snake_skin_ghost"));
            open(player);
            // With about 12 seconds left the hint has no "m"; with an hour left it has one.
            EXPECT_EQ(cell(player, "snake_skin_ghost").below("Hint")->getBelow<TextBox>()->text().find('m') !=
                          std::string::npos,
                      !isOwned);
            player.wait(12);
            EXPECT_EQ(owns("snake_skin_ghost"), isOwned);
        });
    };
    // The first start is 60 days ahead. If its deadline were kept, the skin would stay locked for
    // those days, so the second start has to set a new one. The third begins 59.8 minutes later,
    // and its wait of 12 seconds, or 0.2 minutes, completes the hour.
    after(60 * 24 * 60, false);  // on a clock that was far ahead
    after(0, false);
    after(59.8, true);
}

TEST(Skins, TheFirstIsWonOnTheMapWhereTheWardrobeAppears) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 6);
        EXPECT_FALSE(player.sees("Wardrobe"));
        saga::goHome(player, 7);
        EXPECT_FALSE(owns("snake_skin_1b") || player.sees("NotificationBubble"));
        saga::playNext(player);
        win(player);
        player.tap("ContinueButton");
        ASSERT_TRUE(player.seesWithin(6, "NotificationBubble"));
        player.wait(2);
        player.tap("Wardrobe");
        player.wait(0.6);
        EXPECT_TRUE(player.sees("NEW"));
        // Choosing the new skin clears its mark, and with it the bubble on the map.
        tapCell(player, "snake_skin_1b");
        EXPECT_FALSE(player.sees("NEW"));
        close(player);
        EXPECT_FALSE(player.sees("NotificationBubble"));
        saga::playNext(player);
        EXPECT_EQ(skinsOnBoard(), std::set{SkinEnum::Skin1B});
    });
}

TEST(Skins, SnakesChangeAtOnceUnlessTheyAreTreasure) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 9);
        wear(player, "accessory_2");
        EXPECT_TRUE(World::findObject("TopHatWear"));
        wear(player, "no_accessory");
        EXPECT_FALSE(World::findObject("TopHatWear"));

        const auto golden = [] { return board().GetGroup(CoilvaneMatcher::GoldenSnake()).count(); };
        wear(player, "snake_skin_gold");
        EXPECT_EQ(skinsOnBoard(), std::set{SkinEnum::SkinGold});
        EXPECT_EQ(golden(), 0) << "worn gold pays nothing";
        // One snake turns golden while the rest merely wear a skin, so the next change must pass
        // it by and leave its hint in place.
        World::find<SnakeController>()->turnGolden();
        World::find<SnakeController>()->ShowMoveHint(Configs::Boosters->BoosterHintPrefab.instantiate());
        wear(player, "snake_skin_5");
        EXPECT_TRUE(World::findObject("SnakeHint"));
        EXPECT_EQ(skinsOnBoard(), (std::set{SkinEnum::Skin5, SkinEnum::SkinGold}));
        EXPECT_EQ(golden(), 1);

        LevelService::StartBonusLevel();
        player.wait(1);
        // In the bonus level the choice has no effect on the board, where all snakes stay golden.
        wear(player, "snake_skin_6");
        EXPECT_EQ(skinsOnBoard(), std::set{SkinEnum::SkinGold});
    });
}

TEST(Skins, OwningThemAllIsReportedOnce) {
    play(Profile(), [](Player& player) {
        Phone::isDebugBuild(true);
        begin(player);
        wear(player, "snake_skin_2");
        EXPECT_EQ(events("progression_funnel", {"All_Skins_Unlocked"}), "");
        pull("UnlockAllSkins");
        player.wait(0.1);
        EXPECT_EQ(events("progression_funnel", {"All_Skins_Unlocked"}), "end_of_content");
        pull("LockAllSkins");
        player.wait(0.1);
        // Locking empties even the list of default skins, yet the worn skin stays on.
        EXPECT_EQ(Preferences::getText("Coilvane.Skin.Unlocked"), "");
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_2");
    });
}

TEST(Skins, TheContentCheckNamesSettingsThatContradictEachOther) {
    play(Profile(), [](Player&) {
        PrefabSkinConfig& rules = *Configs::Skin;
        // The minimum has to lie below the maximum, so equal values are a fault.
        rules.MinProgress = rules.MaxProgress;
        rules.SkinUnlockOrder = "snake_skin_2, snake_skin_4";
        EXPECT_EQ(rules.faults().size(), 3u) << "the steps, the blank and the price";
        settingsOf("snake_skin_2").UnlockType = SkinUnlockType::Goal;
        settingsOf("sound_snake").UnlockedByDefault = false;
        EXPECT_EQ(Configs::CoilvaneSkins->faults(),
                  (std::vector<std::string>{"the skin \"snake_skin_2\" is on no page",
                                            "no skin of the type Sound is unlocked by default"}));
    });
}

TEST(Environments, TheBackdropChangesAtOnceAndTheThemeAMomentLater) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 8);
        saga::playNext(player);
        // Game time stands still, so neither change may depend on it. The theme is still the old
        // one after the 0.05 seconds in wear and must have followed 0.1 seconds later.
        Clock::timeScale(0);
        wear(player, "environment_3");
        ASSERT_EQ(World::findAll<BaseEnvironmentView>(true).size(), 1u);
        // Held by reference through the trips to the map and back: the same object is hidden and
        // shown again, not rebuilt.
        const SceneObject& backdrop = World::find<BaseEnvironmentView>()->object();
        EXPECT_EQ(backdrop.name(), "EnvironmentView_Sand");
        EXPECT_EQ(backdrop.position().y, -1);
        EXPECT_EQ(Configs::Theme->Id, "Default");
        player.wait(0.1);
        EXPECT_EQ(Configs::Theme->Id, "Sand");
        Clock::timeScale(1);
        saga::goHome(player, 9);
        EXPECT_FALSE(backdrop.active());
        saga::playNext(player);
        EXPECT_TRUE(backdrop.active());
        LevelService::StartPlexen3DLevel();
        player.wait(1);
        EXPECT_FALSE(backdrop.active());
    });
}

TEST(Environments, LoadedAsScenesTheyFollowAChoiceMadeMeanwhile) {
    play(Profile(), [](Player& player) {
        begin(player);
        EnvironmentSelectedSystem::TryToLoadEnvironment();
        // Chosen while the first load is still under way. The newer choice has to win, and the
        // loading flag must be cleared at the end.
        wear(player, "environment_8");
        player.wait(0.2);
        EXPECT_EQ(board().loadedEnvironment().Value->name(), "Environment8");
        EXPECT_EQ(World::activeScene().name(), "Environment8");
        EXPECT_FALSE(board().isLoadingEnvironment());
    });
}
