/*
 * Drives the town-building feature from the map: coins go into stages, a finished town pays a
 * reward and moves the city index on, and the history shows other towns. Progress lives in two
 * saved values, so several cases run one profile through more than one start, often killing a run
 * right after a change to see what had already been stored. store plants raw progress for the next
 * start, and arrive then reaches the map.
 */
#include "engine/base/preferences.h"
#include "features/flow/level/level_progress.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_elements.h"
#include "features/meta/city/city_service.h"
#include "features/meta/city/curved_text.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/saving/user_data.h"
#include "play/map.h"

using namespace results;
using City = CityBuildingService;

// These keys must match what the service itself reads, since store writes them raw and one test
// reads the saved text back.
static constexpr const char* ElementsKey = "Coilvane.CityBuilding.ElementsSave";
static constexpr const char* IndexKey = "Coilvane.CityBuilding.CityIndex";

// On the map, as a player who was shown the town and has had its tutorial.
static void arrive(Player& player) {
    Configs::CityBuilding->CityBuildingShowOffer = false;
    saga::goHome(player, 14);
    game().isCityTutorialCompleted(true);
    player.wait(3);  // until the banner has taken its room
}

static void tapAndWait(Player& player, std::string_view what) {
    player.tap(what);
    player.wait(1);
}

static void tapInTown(Player& player, int town, std::string_view what) {
    // Towns in the history share button names, so the button is looked up below its own town and
    // tapped by position.
    player.tap(player.find(format("Town {0}", town))->below(what)->rect()->screenRect().center());
    player.wait(1);
}

// What the next start finds.
static void store(const Profile& profile, int index, const char* elements) {
    play(profile, [&](Player& player) {
        begin(player);
        UserData::Instance().SetInt(IndexKey, index);
        UserData::Instance().SetString(ElementsKey, elements);
    });
}

TEST(City, IsPresentedBeforeLevelTwelveAndGivesTheFirstUpgrade) {
    Profile profile({"SagaMap", "City"});
    play(
        profile,
        [](Player& player) {
            saga::goHome(player, 11);
            EXPECT_FALSE(player.sees("City"));
            saga::playNext(player);
            saga::winAndContinue(player);
            setCoins(0);
            player.tap("StartButton");
            // The run is killed as soon as the gift of 40 arrives. The next start must then find
            // it paid once, beside the level's 25 coins: 65.
            EXPECT_TRUE(player.waitUntil([] { return coins() == 40; }));
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        saga::goHome(player, 12);
        tapAndWait(player, "City");
        EXPECT_EQ(player.text("CityTitle"), "1. Pebble Bay");
        EXPECT_EQ(coins(), 25 + 40) << "the level's coins, and the gift once";

        setCoins(500);
        // Until the town hall is built, these buttons and the back key do nothing. 500 coins would
        // pay for the cafe, so an unchanged balance shows that its tap was ignored.
        for (const char* deaf : {"CafeButton", "CloseButton", "HistoryButton"}) tapAndWait(player, deaf);
        player.pressBack();
        EXPECT_EQ(coins(), 500);
        const UiElement& wayOut = *player.find("CloseButton")->get<UiElement>();
        EXPECT_FALSE(wayOut.IsEnabled()) << "and it looks deaf";
        tapAndWait(player, "TownHallButton");
        EXPECT_TRUE(wayOut.IsEnabled());
        EXPECT_EQ(events("city_started", {"city"}), "1");
        EXPECT_EQ(events("city_upgrade", {"city", "element", "level", "cost"}), "1 1 0 40");
        EXPECT_EQ(reported("currency_spend"), "city pebble bay 40 city_upgrade_1_0");
        EXPECT_FALSE(player.sees("Hand"));

        player.pressBack();
        player.wait(1);
        EXPECT_FALSE(City::IsCityOpen());
        EXPECT_TRUE(player.find("City")->below("Badge")->active());
        // One coin short of the 50 that the cafe's first stage costs, so the badge goes out. With
        // the 460 left before, it was lit.
        setCoins(49);
        player.wait(0.6);
        EXPECT_FALSE(player.find("City")->below("Badge")->active());
    });
}

TEST(City, WithoutTheMapItIsPresentedAsTheNextLevelStarts) {
    play(Profile({"City"}), [](Player& player) {
        Configs::CityBuilding->CityUnlockLevel = 0;
        begin(player);
        goTo(player, 12);
        // The first win has an explanation of keys to show, and the town gives way to it; the
        // presentation comes with the following start, once passExplanations has cleared the way.
        for (const bool explainsKeys : {true, false}) {
            win(player);
            EXPECT_FALSE(player.sees("CityBuildingPresentationPopup"));
            LevelService::StartNextLevel();
            EXPECT_EQ(player.seesWithin(2, "CityBuildingPresentationPopup"), !explainsKeys);
            passExplanations(player);
        }
    });
}

TEST(City, UpgradesCostTheirPricesAndOutliveAKill) {
    Profile profile({"SagaMap", "City"});
    play(
        profile,
        [](Player& player) {
            arrive(player);
            // Exactly the cafe's three prices: 50 + 120 + 220 = 390, which leaves 0.
            setCoins(390);
            tapAndWait(player, "City");
            // Elsewhere in the town there is something to see for the first two levels only.
            SceneObject &scaffold = SceneObject::create("Scaffold"),
                        &terrace = SceneObject::create("Terrace");
            player.find("Cafe")->get<GenericCityElement>()->ExtraStages = {&scaffold, &terrace};
            std::string elsewhere;
            for (const char* price : {"50", "120", "220"}) {
                EXPECT_EQ(player.text("CafeButton"), price);
                player.tap("CafeButton");
                player.wait(0.1);
                // Each pair is scaffold, then terrace. Extra stages are indexed by level: level 1
                // shows only the terrace (01), and levels 2 and 3 lie past the two entries and
                // show neither (00).
                elsewhere += format("{0}{1} ", int(scaffold.active()), int(terrace.active()));
            }
            EXPECT_EQ(elsewhere, "01 00 00 ");
            EXPECT_EQ(coins(), 0);
            EXPECT_EQ(player.text("CafeButton"), "MAX");

            Configs::Coilvane->StoreEnabled = false;
            tapAndWait(player, "PierButton");
            tapAndWait(player, "ContinueButton");
            EXPECT_FALSE(City::IsCityOpen());
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        arrive(player);
        tapAndWait(player, "City");
        for (const SceneObject* stage : player.find("Cafe")->children())
            EXPECT_EQ(stage->active(), stage->name() == "Third") << stage->name();
        tapAndWait(player, "HistoryButton");
        // Three of the town's 15 stages, five buildings with three each, are built: 3 / 15 = 20%.
        EXPECT_TRUE(player.sees("20%"));
    });
}

TEST(City, TheRewardIsStoredWithTheStepToTheNextTown) {
    Profile profile({"SagaMap", "City"});
    // 14 of 15 stages are built, so the pier's last one, for 300 coins, completes the town.
    store(profile, 0, R"({"Indices":[0,1,2,3,4],"Levels":[3,3,3,3,2]})");
    play(
        profile,
        [](Player& player) {
            arrive(player);
            setCoins(300);
            tapAndWait(player, "City");
            player.tap("PierButton");
            // The new index, the emptied progress and the reward must be stored together, because
            // the kill follows at once; otherwise the 400 coins could be lost or paid twice. The
            // screen still shows the finished town, hence the pier's MAX.
            ASSERT_TRUE(player.waitUntil([] { return City::CityIndex() == 1; }));
            EXPECT_EQ(Preferences::getText(ElementsKey), R"({"Indices":[],"Levels":[]})");
            EXPECT_EQ(reported("currency_receive"), "city pebble bay 400 ");
            EXPECT_EQ(player.text("PierButton"), "MAX");
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        arrive(player);
        tapAndWait(player, "City");
        EXPECT_EQ(player.text("CityTitle"), "2. Snowy Peak");
        EXPECT_EQ(coins(), 400);
    });
}

TEST(City, AWholeTownLeadsToTheNextAndCanBeVisited) {
    play(Profile({"SagaMap", "City"}), [](Player& player) {
        Configs::CityBuilding->HistoryMinimumCities = 8;
        arrive(player);
        // 2170 is the price of the whole town, so the 400 coins seen afterwards are the reward
        // alone.
        setCoins(2170);
        tapAndWait(player, "City");
        for (const char* name : {"Lighthouse", "TownHall", "Cafe", "Fairground", "Pier"}) {
            for (int level = 0; level < 3; ++level) player.tap(std::string(name) + "Button");
        }
        player.wait(2.5);
        EXPECT_EQ(coins(), 400);
        EXPECT_EQ(player.text("GoldRewardLabel"), "+400 coins");
        tapAndWait(player, "NextCityButton");
        EXPECT_TRUE(player.sees("8. Space Port"));
        tapInTown(player, 2, "EnterButton");
        tapAndWait(player, "LodgeButton");
        EXPECT_EQ(coins(), 400 - 100);

        player.tap("HistoryButton");  // twice, and still one history opens
        tapAndWait(player, "HistoryButton");
        tapInTown(player, 1, "ViewButton");
        EXPECT_EQ(player.text("CityTitle"), "1. Pebble Bay");
        EXPECT_FALSE(player.sees("Plot"));
        // Viewing the first town leaves the current one alone: the progress is still that of town
        // 2, with the lodge as its one stage of 15.
        EXPECT_FLOAT_EQ(City::GetCurrentCityProgress(), 1 / 15.0f);
        tapAndWait(player, "CloseButton");
        player.pressBack();
        player.wait(1);
        EXPECT_EQ(player.text("CityTitle"), "2. Snowy Peak");
        EXPECT_EQ(City::CityIndex(), 1);
    });
}

TEST(City, TheLastTownEndsInTheHistoryOrAPromise) {
    Profile profile({"SagaMap", "City"});
    // The unknown building 9 and the level 8, above the three stages there are, must not keep the
    // last town from counting as complete.
    store(profile, 4, R"({"Indices":[0,1,2,3,4,9],"Levels":[3,3,3,3,8,1]})");
    play(profile, [](Player& player) {
        // The sixth entry names no known town, so the player stands behind the fifth with nothing
        // to enter. The history and the promise each report that as city 6.
        Configs::CityBuilding->CityViewIndices = "0;1;2;3;4;of a later version";
        arrive(player);
        tapAndWait(player, "City");
        player.wait(2);
        EXPECT_TRUE(player.sees("ContentCompletedLabel"));
        tapAndWait(player, "NextCityButton");
        tapAndWait(player, "City");
        EXPECT_TRUE(player.sees("CompletedContainer"));
        EXPECT_FALSE(player.sees("LockedContainer"));
        tapAndWait(player, "CloseButton");
        EXPECT_FALSE(City::IsCityOpen());
        Configs::CityBuilding->CityBuildingHistoryEnabled = false;
        tapAndWait(player, "City");
        EXPECT_TRUE(player.sees("More is coming"));
        EXPECT_EQ(events("city_no_content", {"city"}), "6; 6");
    });
}

TEST(City, ATownThatIsMissingIsPassedOverAndWaitsForWhoHasNotBuiltBeyondIt) {
    Profile profile({"SagaMap", "City"});
    store(profile, 1, "");
    constexpr const char *Missing = "0;of a later version;;3;4", *There = "0;1;;3;4";
    // The visits share one profile and their order matters. With index 1 unknown and 2 empty the
    // player lands on index 3, the fourth town. When index 1 exists again he returns to it, unless
    // he has built in the fourth town meanwhile, as in the third visit; then he stays there.
    const std::tuple<const char*, const char*, bool> visits[] = {{Missing, "4. Mossy Wood", false},
                                                                 {There, "2. Snowy Peak", false},
                                                                 {Missing, "4. Mossy Wood", true},
                                                                 {There, "4. Mossy Wood", false}};
    for (const auto& [list, title, builds] : visits) {
        SCOPED_TRACE(list);
        play(profile, [&, list = list, title = title, builds = builds](Player& player) {
            Configs::CityBuilding->CityViewIndices = list;
            arrive(player);
            setCoins(1000);
            tapAndWait(player, "City");
            EXPECT_EQ(player.text("CityTitle"), title);
            if (builds) tapAndWait(player, "TreehouseButton");
            tapAndWait(player, "HistoryButton");
            EXPECT_EQ(player.sees("Town 2"), list == There);
            EXPECT_FALSE(player.sees("Town 3"));
        });
    }
}

TEST(City, DamagedProgressAndSenselessListsCostOnlyThemselves) {
    // The number is how many stages survive. Text cut short gives 0. Lists of unequal length are
    // read as far as both reach: 1 + 3 = 4. For a repeated building the first entry counts, and a
    // negative level counts as none: 1 + 0 = 1.
    const std::pair<const char*, int> cases[] = {
        {"{\"Indices\":[2,", 0},
        {R"({"Indices":[2,0,1],"Levels":[1,3]})", 4},
        {R"({"Indices":[2,2,0],"Levels":[1,3,-1]})", 1},
    };
    for (const auto& [text, built] : cases) {
        Profile profile;
        store(profile, -7, text);
        play(profile, [built](Player& player) {
            // A list without any names falls back to five built-in towns, and the stored index -7
            // becomes 0.
            Configs::CityBuilding->CityViewIndices = ";";
            begin(player);
            EXPECT_EQ(City::CityKeys().size(), 5u);
            EXPECT_EQ(City::CityIndex(), 0);
            EXPECT_FLOAT_EQ(City::GetCurrentCityProgress(), float(built) / 15);
        });
    }
}

TEST(City, StandsBehindAMenuWithoutARoad) {
    play(Profile({"SagaMap", "City"}), [](Player& player) {
        Configs::SagaMap->SagaMapAlternativeView = true;
        arrive(player);
        const SceneObject* town = player.find("CityView_0");
        ASSERT_TRUE(town);
        EXPECT_FALSE(player.sees("CafeButton"));
        EXPECT_TRUE(player.sees("City 1"));
        tapAndWait(player, "CityPlay");
        EXPECT_TRUE(player.sees("CafeButton"));
        EXPECT_FALSE(player.sees("PlayLevelButton"));
        tapAndWait(player, "CloseButton");
        EXPECT_EQ(player.find("CityView_0"), town);
        saga::playNext(player);
        EXPECT_FALSE(player.sees("CityView_0"));
    });
}

TEST(City, AGlyphInTheMiddleOfTheArchRisesUpright) {
    play(Profile(), [](Player& player) {
        begin(player);
        SceneObject& title = SceneObject::create("Title");
        title.add<UiRect>();
        GlyphText& text = title.add<GlyphText>();
        text.text("H");
        const auto corners = [&] {
            text.painted();
            const std::vector<PaintVertex>& all = text.painting().vertices();
            return std::pair(all.front().position.y, all[3].position.y);
        };
        const float straight = corners().first;
        CurveWarpText& warp = title.add<CurveWarpText>();
        // Warping twice must give the same height, 25 above the straight text, so the passes may
        // not add up. Equal heights for two corners mean that the letter is lifted without being
        // turned.
        for (int again = 0; again < 2; ++again) {
            warp.WarpText();
            EXPECT_NEAR(corners().first, straight + 25, 0.5);
            EXPECT_NEAR(corners().second, straight + 25, 0.5);
        }
        warp.enabled(false);
        EXPECT_EQ(corners().first, straight);
    });
}

TEST(City, EachQuickTapBuildsAStageWhileTheCoinsLast) {
    play(Profile({"SagaMap", "City"}), [](Player& player) {
        arrive(player);
        setCoins(40 + 100 + 10);
        tapAndWait(player, "City");
        const Vector2 finger = player.find("TownHallButton")->rect()->screenRect().center();
        // The first two taps spend 40 and 100. The other two cannot be paid with the 10 left and
        // are swallowed; a tap after a pause of a second does open the store.
        for (int taps = 0; taps < 4; ++taps) {
            player.tapBlindly(finger);
            player.wait(0.2);
        }
        EXPECT_EQ(coins(), 10);
        EXPECT_FALSE(player.sees("StoreMainScreen")) << "nobody asks for it in haste";
        player.wait(1);
        player.tapBlindly(finger);
        EXPECT_TRUE(player.seesWithin(1, "StoreMainScreen"));
    });
}
