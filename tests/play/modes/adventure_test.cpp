/*
 * Plays the adventure mode through its screens: the offer at node 38, the themed map with its
 * levels, the rewards, the expiry and the way back to the game outside. run() starts a session on
 * a profile and adjusts the live configuration before handing over to the test. A Profile given to
 * several runs carries the stored progress from one to the next, which is how restarts and kills
 * are tested. The helpers follow the player's path: acceptOffer opens the adventure map, playLevel
 * enters a level from it and collectAndGoOn leaves a won level. Results are read from labels,
 * reports, preferences and service state.
 */
#include "device/notification_center.h"
#include "engine/base/preferences.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "features/flow/level/table_text.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/meta/notifications/notifications_config.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/modes/adventure/adventure_snake_view.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/skins/skin_service.h"
#include "framework/services/notification_service.h"
#include "play/console.h"
#include "play/map.h"
#include "play/modes/dates.h"
#include "play/tapping.h"

using namespace results;

namespace {

// The offer first appears at this node; at FirstNode - 1 there is no StartButton yet. Tests that
// need an undisturbed home screen begin one node earlier.
constexpr int FirstNode = 38;

// A reference to the live configuration, so what a test changes here is what the running game
// reads.
ScriptableAdventureModeConfig& config() { return *Configs::AdventureMode; }
std::string environment() { return SkinService::worn(SkinType::Environment)->skinId().Value; }

// The first adventure is cut to so many levels.
void run(const Profile& profile, std::size_t levels, const std::function<void(Player&)>& session,
         EndOfRun end = EndOfRun::Quit) {
    // The settings are applied inside the session and again in each run, so a profile that returns
    // after a kill meets the same shortened adventure.
    play(
        profile,
        [&](Player& player) {
            Configs::Level->MinLevelForAds = 1000;
            Configs::Coilvane->GoldenSnakeEnabled = false;
            // Only the adventure at index 0 is resized. The others keep their length, which is why
            // later tests expect labels such as 4/15 although run() was given 2.
            config().Adventures[0]->AdventureLevels.resize(levels);
            session(player);
        },
        end);
}

// Starts from the home screen at the unlocking node, where the offer opens by itself, and ends on
// the adventure map. The wait gives the map time to open before LevelButton is looked for.
void acceptOffer(Player& player) {
    saga::goHome(player, FirstNode);
    player.tap("StartButton");
    player.wait(2);
}

void playLevel(Player& player) {
    player.tap("LevelButton");
    passExplanations(player);
}

// A failed ASSERT leaves only this function, not the test that called it. Callers therefore wrap
// the call in ASSERT_NO_FATAL_FAILURE, or they would go on tapping on the wrong screen.
void collectAndGoOn(Player& player) {
    ASSERT_TRUE(player.seesWithin(8, "PlainContinueButton"));
    player.wait(1.5);
    player.tap("PlainContinueButton");
    player.wait(5);
}

void spendMoves(Player& player, int moves) {
    // Each new entity flagged as a moved snake is counted as one move, so moves are used up while
    // the snakes on the board stay where they are. Two of them make adventureCurrentMoves 2.
    for (int i = 0; i < moves; ++i) game().CreateEntity().isSnakeMoved(true);
    player.wait(0.1);
}

// Gives the time of the waiting notification with id 1000, the same id that the expiry test asks
// NotificationService about. With none waiting the text is empty, so a comparison fails with a
// readable message instead of reading past the end.
std::string timeOfReminder() {
    const std::vector<PhoneNotification> waiting = NotificationCenter::waiting();
    const auto found = std::ranges::find(waiting, 1000, &PhoneNotification::id);
    return found == waiting.end() ? "" : toText(found->time, "MM-dd HH:mm");
}

}  // namespace

TEST(Adventure, IsTravelledByTappingAndLeadsToTheNextTheme) {
    run(Profile({"SagaMap", "Adventure"}), 2, [](Player& player) {
        saga::goHome(player, FirstNode - 1);
        EXPECT_FALSE(player.sees("StartButton"));
        // Remembered because the adventure puts on its own environment while it lasts; the last
        // checks expect this one to be worn again.
        const std::string own = environment();
        acceptOffer(player);
        ASSERT_TRUE(player.sees("The Jungle"));
        const int before = coins();
        playLevel(player);
        EXPECT_EQ(environment(), "environment_jungle");
        EXPECT_EQ(lastReport("level_start")["progression"].asText(), "LevelType.Adventure_1");
        EXPECT_EQ(lastReport("level_start")["trait"].asText(), R"({"map":1})");
        for (const char* title : {"Adventure 1", "Adventure 2"}) {
            passExplanations(player);
            ASSERT_TRUE(player.sees(title));
            game().ReplaceAdventureLevelMoves(snakesLeft());  // the last move is the one that wins
            ASSERT_NO_FATAL_FAILURE(freeAllBut(player, 0));
            ASSERT_NO_FATAL_FAILURE(collectAndGoOn(player));
        }
        EXPECT_EQ(player.text("CompletedLevels"), "2/2");
        EXPECT_TRUE(player.sees("HatImage"));
        EXPECT_TRUE(SkinService::find("accessory_jungle")->isSkinUnlocked());
        EXPECT_TRUE(SkinService::find("environment_jungle")->isSkinUnlocked());
        // Reports count adventures from one, while CurrentAdventureIndex counts from zero: the
        // first adventure is 1 here and 0 there.
        EXPECT_EQ(lastReport("complete_adventure")["adventure"].asInteger(), 1);

        player.tap("StartButton");
        player.tap("HomeButton");
        player.wait(3);
        // Two levels at 25 each and 400 for the finished adventure make 450. The sum is compared
        // only after the map has been left, when all of it has been paid.
        EXPECT_EQ(coins(), before + 25 + 25 + 400);
        player.tap("StartButton");
        player.wait(1);
        EXPECT_TRUE(player.sees("Outer Space"));
        EXPECT_EQ(player.text("LevelButton"), "Level 1");
        player.pressBack();
        player.wait(1);
        EXPECT_TRUE(player.sees("PlayLevelButton"));
        EXPECT_EQ(environment(), own);
        // CurrentLevel counts from zero, so 37 + 1 is node 38: levels won in the adventure do not
        // advance the saga map.
        EXPECT_EQ(SagaMapService::CurrentLevel() + 1, FirstNode);
    });
}

TEST(Adventure, PromisesItsTreasuresOnlyToThoseWhoLackThem) {
    run(Profile({"SagaMap", "Adventure"}), 1, [](Player& player) {
        config().OverrideSets = "1";  // the same theme comes next
        saga::goHome(player, FirstNode);
        EXPECT_TRUE(player.sees("Rewards"));
        player.tap("StartButton");
        player.wait(2);
        playLevel(player);
        ASSERT_NO_FATAL_FAILURE(freeAllBut(player, 0));
        ASSERT_NO_FATAL_FAILURE(collectAndGoOn(player));
        player.tap("Next adventure");
        ASSERT_TRUE(player.seesWithin(5, "A new adventure!"));
        player.wait(1);
        // The first round unlocked this theme's skins, and OverrideSets brings the same theme
        // again, so there is nothing new left to promise.
        EXPECT_FALSE(player.sees("Rewards"));
    });
}

// The first run wins and is killed, the next two see the finished adventure and are killed as
// well, and the last finds it settled. The screen has to return until it is left by HomeButton,
// and the prize has to be paid exactly once.
TEST(Adventure, AKillAfterTheLastWinLosesNothingAndSkipsNothing) {
    Profile profile({"SagaMap", "Adventure"});
    run(
        profile, 1,
        [](Player& player) {
            saga::goHome(player, FirstNode);
            // A skin chosen by hand before the adventure, so the later runs can tell whether the
            // player's own choice comes back rather than a default.
            SkinService::grant(*SkinService::find("environment_3"), SkinSelectionMethod::Manual);
            acceptOffer(player);
            playLevel(player);
            // Kept in the profile's preferences because the balance is compared three runs later,
            // where a local variable of this session no longer exists.
            Preferences::setInt("CoinsBefore", coins());
            // Sets the win directly instead of freeing the snakes. The kill follows 0.1 seconds
            // later, before anything has been tapped to collect, so only what the win itself
            // stored can survive.
            game().isLevelComplete(true);
            player.wait(0.1);
        },
        EndOfRun::Killed);
    // The first pass only looks at the screen and is killed; the second finds the same screen and
    // taps HomeButton just before its kill.
    for (const bool takesCoins : {false, true}) {
        run(
            profile, 1,
            [&](Player& player) {
                ASSERT_TRUE(player.seesWithin(10, "CompletedLevels"));
                player.wait(2);
                EXPECT_EQ(player.text("CompletedLevels"), "1/1");
                EXPECT_TRUE(player.sees("HatImage"));
                // The stored index already points to the next adventure while the screen still
                // shows 1/1 of the finished one. The locked accessory_space below shows that the
                // next one has not been completed along with it.
                EXPECT_EQ(LevelService::CurrentAdventureIndex(), 1);
                EXPECT_FALSE(SkinService::find("accessory_space")->isSkinUnlocked());
                EXPECT_EQ(environment(), "environment_3");
                // Only the first session after the win has to put environment_3 back on and report
                // it. In the second it is worn from the start, so no id is expected.
                EXPECT_EQ(lastReport("skin_selected")["skinId"].asText(), takesCoins ? "" : "environment_3");
                if (takesCoins) player.tap("HomeButton");
            },
            EndOfRun::Killed);
    }
    run(profile, 1, [](Player& player) {
        EXPECT_FALSE(player.seesWithin(6, "CompletedLevels"));
        EXPECT_EQ(coins(), Preferences::getInt("CoinsBefore") + 25 + 400);
    });
}

TEST(Adventure, ExpiresAtAStartAndPaysForTheLevelsWon) {
    Profile profile({"SagaMap", "Adventure"});
    run(profile, 2, [](Player& player) {
        // Index 4 is the fifth and last shipped adventure, and four of its levels count as won.
        // Both are written before the offer is accepted, so the map opens with them.
        Preferences::setInt(AdventureKeys::Adventure, 4);
        Preferences::setInt(AdventureKeys::Level, 4);
        acceptOffer(player);
        // An adventure lasts five days, and the moments since its start have already taken the
        // display below 5d.
        EXPECT_EQ(player.text("Timer"), "4d 23h 59m");
        // Minimising the game sets the reminder or withdraws it by the current setting. The three
        // passes cover setting it, taking back one that was set, and setting it again, which
        // leaves it waiting for the next run.
        for (const bool isAllowed : {true, false, true}) {
            Configs::Notifications->AllowAdventureNotifications = isAllowed;
            player.minimise(1);
            EXPECT_EQ(NotificationService::Instance().IsEventScheduled(1000), isAllowed);
        }
    });
    // Nothing is collected in the first pass, so the second has to show the same result again but
    // must not report the expiry a second time.
    for (const bool isFirstSight : {true, false}) {
        run(profile, 2, [&](Player& player) {
            // Read before the clock is moved. The reminder is a day ahead of the end, so the
            // adventure ends on 7 March at 09:00 and 8 March lies past it.
            if (isFirstSight) EXPECT_EQ(timeOfReminder(), "03-06 09:00") << "a day before the end";
            setClock(DateTime(2026, 3, 8));
            ASSERT_TRUE(player.seesWithin(10, "CompletedLevels"));
            player.wait(2);
            // An expired adventure pays 10 for each level won: four levels give 40, and the two of
            // the next test give 20.
            EXPECT_EQ(player.text("CompletedLevels") + " " + player.text("RewardLabel"), "4/15 + 40");
            EXPECT_FALSE(player.sees("HatImage"));
            // Past the last of the five adventures the index wraps round to the first.
            EXPECT_EQ(LevelService::CurrentAdventureIndex(), 0);
            EXPECT_EQ(lastReport("expire_adventure")["adventure"].asInteger(), isFirstSight ? 5 : 0);
            EXPECT_FALSE(SkinService::find("accessory_vegas")->isSkinUnlocked());
        });
    }
}

// Under these keys it has always been stored.
TEST(Adventure, GoesOnFromWhatAnEarlierVersionStored) {
    Profile profile({"SagaMap", "Adventure"});
    run(profile, 2, [](Player& player) {
        saga::goHome(player, FirstNode);
        // The keys are written out instead of taken from AdventureKeys, so that a changed constant
        // fails here rather than silently dropping the progress of existing players.
        Preferences::setInt("AdventuresCompletedKey", 2);
        Preferences::setInt("AdventureLevelsCompletedKey", 3);
        Preferences::setText("AdventureStartTimeKey", toText(DateTime(2026, 3, 1, 8).unixSeconds()));
        Preferences::setInt("IsAdventureCompletedKey", 0);
        // The record holds two things at once: an expired adventure with two levels still to be
        // paid, and a running one at index 2 with three levels won. Showing the first must not
        // disturb the second.
        Preferences::setInt("IsAdventureExpiredKey", 1);
        Preferences::setInt("AdventureLevelsCompletedWhenExpired", 2);
    });
    run(profile, 2, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "CompletedLevels"));
        player.wait(2);
        EXPECT_EQ(player.text("CompletedLevels") + " " + player.text("RewardLabel"), "2/15 + 20");
        player.tap("HomeButton");
        player.wait(4);
        player.tap("StartButton");
        player.wait(2);
        EXPECT_TRUE(player.sees("The Far North"));
        EXPECT_EQ(player.text("LevelButton"), "Level 4");
        // Five days from 1 March 08:00 end on 6 March 08:00. With the session's clock just past 2
        // March 09:00, that leaves 3 days, 22 hours and 59 minutes.
        EXPECT_EQ(player.text("Timer"), "3d 22h 59m");
    });
}

// He stays on the last level before the unlock for six days, and then never plays an adventure.
TEST(Adventure, NobodyIsToldOfTheEndOfWhatHeNeverBegan) {
    Profile profile({"SagaMap", "Adventure"});
    // The visits are six days apart, longer than the five days an adventure lasts. By day 14 the
    // untouched Jungle has run out and Outer Space has taken its place, without any result screen
    // for the one never played.
    const std::tuple<int, int, const char*> visits[] = {
        {2, FirstNode - 1, ""}, {8, FirstNode, "The Jungle"}, {14, FirstNode, "Outer Space"}};
    for (const auto& [day, node, adventure] : visits) {
        SCOPED_TRACE(day);
        // The name is copied into a std::string so that empty() can tell the visit before the
        // unlock from the others.
        run(profile, 2, [&, day = day, node = node, adventure = std::string(adventure)](Player& player) {
            setClock(DateTime(2026, 3, day, 9));
            EXPECT_FALSE(player.seesWithin(5, "CompletedLevels"));
            EXPECT_FALSE(player.sees("StartButton"));
            saga::goHome(player, node);
            // The offer may or may not open at home; when it does it is declined, so that the
            // adventure is reached through its own button below.
            if (player.sees("StartButton")) player.tap("HomeButton");
            player.wait(1);
            EXPECT_EQ(player.sees("Adventure"), !adventure.empty());
            // Leaves an expired mark behind on the first visit. The next one must not show
            // CompletedLevels because of it, as no adventure had been begun.
            if (adventure.empty())  // an earlier version had noted it
                return Preferences::setInt("IsAdventureExpiredKey", 1);
            player.tap("Adventure");
            player.wait(1);
            EXPECT_TRUE(player.sees(adventure));
            EXPECT_EQ(player.text("Timer"), "4d 23h 59m");
        });
    }
}

// Another popup greets him at the unlock.
TEST(Adventure, IsNotOfferedToWhoeverWentThereByHimself) {
    run(Profile({"SagaMap", "Adventure"}), 2, [](Player& player) {
        Phone::isDebugBuild(true);
        saga::goHome(player, FirstNode - 1);
        // Before the unlock the debug command throws instead of expiring anything; isDebugBuild is
        // set first so that the refusal is not due to the kind of build.
        EXPECT_THROW(pull("ExpireAdventureTime"), std::logic_error);
        // Stands in for the other popup. With it marked as shown, skipLevel reaches node 38
        // without the offer, and the player taps Adventure himself.
        game().isFirstPopUpShown(true);
        SagaMapService::skipLevel();
        player.wait(1);
        player.tap("Adventure");
        player.wait(1);
        EXPECT_EQ(player.text("Timer"), "4d 23h 59m");
        playLevel(player);
        player.tap("BackButton");
        player.wait(1);
        EXPECT_EQ(lastReport("level_end")["result"].asText(), "quit");
        EXPECT_EQ(lastReport("level_end")["progression"].asText(), "LevelType.Adventure_1");
        player.tap("HomeButton");
        // He has already been on the adventure map, so coming home does not bring up the offer any
        // more.
        EXPECT_FALSE(player.seesWithin(2, "StartButton"));
    });
}

TEST(Adventure, ALevelOutOfMovesIsBoughtBackOrLeftForTheMap) {
    run(Profile({"SagaMap", "Adventure"}), 3, [](Player& player) {
        acceptOffer(player);
        CurrencyService::AddGoldCurrency(1000);
        playLevel(player);
        spendMoves(player, 2);
        EXPECT_EQ(game().adventureCurrentMoves().Value, 2);
        for (const auto& [lastButton, result] :
             {std::pair("TryAgainButton", "retry"), {"CloseButton", "fail"}}) {
            // Far more moves than the level has left, so it fails whatever its exact limit is.
            spendMoves(player, 99);
            EXPECT_TRUE(game().isLevelFailed());
            player.wait(3);
            // Two windows are closed before the choice that ends the attempt. TryAgainButton
            // restarts the level and reports retry, which lets the loop fail it once more;
            // CloseButton reports fail and leads to the map.
            for (const char* button : {"CloseButton", "CloseButton", lastButton}) {
                player.tap(button);
                player.wait(1);
            }
            EXPECT_EQ(lastReport("level_end")["result"].asText(), result);
        }
        ASSERT_TRUE(player.sees("LevelButton"));

        switchLimitsOff();
        playLevel(player);
        spendMoves(player, 99);
        player.wait(4);
        player.tap("CoinsButton");
        player.wait(1);
        EXPECT_EQ(game().adventureLevelMoves().Value, snakesLeft()) << "enough to win";
        EXPECT_EQ(game().revivesUsed().Value, 1);
        spendMoves(player, 99);
        player.wait(4);
        player.tap("ContinueButton");
        player.wait(2);
        EXPECT_EQ(lastReport("level_end")["result"].asText(), "retry");
        // A retry starts from the configured moves again; the moves bought in the last attempt are
        // not carried over.
        EXPECT_EQ(game().adventureLevelMoves().Value, config().Adventures[0]->AdventureLevels[0].Moves);
    });
}

TEST(Adventure, TheMapIsLaidOutAndFollowsTheFinger) {
    run(Profile({"SagaMap", "Adventure"}), 5, [](Player& player) {
        // Three levels won make nodes 0 to 2 completed, node 3 the next one and node 4 idle, since
        // nodes count from zero.
        Preferences::setInt(AdventureKeys::Level, 3);
        acceptOffer(player);
        const auto stateOf = [](int node) {
            return GetEntityWithAdventureNode(game(), node)->adventureNodeState().Value;
        };
        EXPECT_EQ(stateOf(2), NodeState::Completed);
        EXPECT_EQ(stateOf(3), NodeState::Next);
        EXPECT_EQ(stateOf(4), NodeState::Idle);
        const Vector3 node = GetEntityWithAdventureNode(game(), 3)->position3().Value;
        EXPECT_LT(distance(node, {593.6f, 0, 25.6f}), 0.01f);
        EXPECT_LT(distance(AdventureModeService::snakeView()->headPosition(), node - Right * 4.2f), 0.1f);

        EXPECT_EQ(game().GetGroup(GameMatcher::PathDecorator()).count(), 6 + 5 + 5);
        const SoundSource& music =
            *game().ambientMusicClipEntity()->view().Value->object().get<SoundSource>();
        EXPECT_TRUE(music.isPlaying());
        EXPECT_FLOAT_EQ(music.volume(), config().Volume);

        const SceneObject& camera = game().camera().Value->object();
        const float followed = camera.position().z;
        player.drag({540, 500}, {540, 1300});
        player.wait(3);
        // The camera rested at node 3, and nodes are 6.4 apart along z, so the way back to node 0
        // is 19.2.
        EXPECT_NEAR(followed - camera.position().z, 3 * 6.4, 0.3) << "as far as the first node";
        player.tap("HomeButton");
        player.wait(1);
        EXPECT_FLOAT_EQ(music.volume(), 0);
        player.tap("Adventure");
        player.wait(3);
        // Opening the map again brings the camera back to the next level, not to where the finger
        // had left it.
        EXPECT_NEAR(camera.position().z, followed, 0.2);
    });
}

TEST(Adventure, ItsMapAndTheRoadAnswerASwipeAlikeOnEveryPhoneAndStayWhereAFingerLetsThemRest) {
    run(Profile({"SagaMap", "Adventure"}), 15, [](Player& player) {
        struct Swipe {
            double frame = 1.0 / 60, rest = 0;
            bool isThumbOnMap = false;
        };
        // How far the map is pulled, and how far it then goes by itself.
        const auto swipe = [&](const std::function<float()>& place, Swipe how) {
            // Each event is followed by one frame of the chosen length, so the frame time sets how
            // often the finger is sampled.
            const auto put = [&](InputEvent::Kind kind, float y, int finger = 0) {
                UserInput::put({.kind = kind, .pointer = finger, .position = {540, y}});
                Engine::frame(how.frame);
            };
            // The finger travels 600 pixels a second at any frame rate: about 10 a frame at 60
            // frames and 30 at 20. Only the sampling differs between the compared swipes, not
            // their speed.
            const float start = place(), step = 600 * float(how.frame);
            float finger = 1200;
            put(InputEvent::PointerDown, finger);
            while (finger > 1100) put(InputEvent::PointerMove, finger -= step);
            // A second finger lands in the middle of the swipe and stays still at 1500. The map
            // must keep following the first finger, without a jump to the second.
            if (how.isThumbOnMap) put(InputEvent::PointerDown, 1500, 1);
            while (finger > 900) put(InputEvent::PointerMove, finger -= step);
            // The finger is still down here, so a rest lets its speed die away before the release;
            // after 0.3 seconds the map must hardly glide.
            player.wait(how.rest);
            const float left = place();
            if (how.isThumbOnMap) put(InputEvent::PointerUp, 1500, 1);
            put(InputEvent::PointerUp, finger);
            player.wait(1);
            return std::pair(std::abs(left - start), std::abs(place() - left));
        };
        const auto check = [&](const std::function<float()>& place) {
            const auto [pulled, glided] = swipe(place, {});
            EXPECT_GT(glided, 1);
            EXPECT_NEAR(swipe(place, {.frame = 1.0 / 20}).second, glided, glided / 4);
            EXPECT_LT(swipe(place, {.rest = 0.3}).second, 0.1f);
            EXPECT_NEAR(swipe(place, {.isThumbOnMap = true}).first, pulled, 0.1f);
        };
        // The road is tried one node early, where no offer opens over it. The same checks then run
        // on the adventure map, with the camera's z as its place.
        saga::goHome(player, FirstNode - 1);
        check([] { return game().sagaNodeParentMovement().Position; });
        acceptOffer(player);
        check([] { return game().camera().Value->object().position().z; });
    });
}

TEST(Adventure, TheServerNamesTheAdventuresAndASpreadsheetTheirLevels) {
    play(Profile(), [](Player&) {
        // Copies the list, but the copied pointers still lead to the same adventures. It is put
        // back before each case because applyOverrideSets changes the list.
        const auto shipped = config().Adventures;
        // An empty text keeps the five shipped adventures. No shipped adventure is called 9: in
        // "4;9" it stands second and the shipped second, 2, takes its place, while in the long
        // list it stands sixth, where none is shipped, and drops out.
        const std::pair<const char*, const char*> cases[] = {
            {"", "12345"}, {"4;9", "42"}, {"5;4;3;2;1;9;2", "543212"}};
        for (const auto& [sets, expected] : cases) {
            config().Adventures = shipped;
            config().OverrideSets = sets;
            config().applyOverrideSets();
            std::string names;
            for (int i = 0; i < std::ssize(config().Adventures); ++i) names += config().nameOf(i);
            EXPECT_EQ(names, expected);
        }

        std::vector<AdventureLevelConfig> levels;
        const std::string text = "#LevelID\t#Moves\t#LevelReward\t#Difficulty\t#Time\n7_1\t12\t25\tHard\t60";
        AdventureData::FromTsv(levels, text);
        EXPECT_EQ(AdventureData::ToTsv(levels), text);
        EXPECT_THROW(AdventureData::FromTsv(levels, "7\t12\t25\tEasy\t60"), TableError);
        EXPECT_THROW(shipped[0]->HardLevelsFromTsv(), std::invalid_argument) << "the clipboard is empty";
        // An import that throws must leave the existing levels in place rather than an emptied
        // list.
        EXPECT_FALSE(shipped[0]->AdventureLevels.empty());
    });
}

TEST(Adventure, WithoutTheMapItIsOfferedInALevelAndCanRunOnTime) {
    run(Profile({"Adventure"}), 3, [](Player& player) {
        begin(player);
        // With this on, a level is limited by its time and gets no moves at all, hence the missing
        // AdventureLevelMoves below.
        config().AdventureLevelTime = true;
        const std::string own = environment();
        goTo(player, FirstNode);
        player.tap("StartButton");
        player.wait(2);
        // The adventure map replaces the level that was open, so no snakes are left on the board
        // until an adventure level begins.
        EXPECT_EQ(snakesLeft(), 0);
        playLevel(player);
        EXPECT_FALSE(game().hasAdventureLevelMoves());
        game().ReplaceLevelTime(0.5f);
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        ASSERT_TRUE(player.seesWithin(5, "Time Out!"));
        AdventureModeService::openMap();
        player.wait(1);
        player.tap("HomeButton");
        player.wait(1);
        // Without the saga map, leaving the adventure returns to level 38 itself, with the
        // player's own environment back on.
        EXPECT_TRUE(player.sees("Level 38"));
        EXPECT_EQ(environment(), own);
    });
}
