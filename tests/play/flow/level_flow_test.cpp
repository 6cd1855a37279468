// Which level comes when, what is kept of it, and what analytics learns.
#include "components/game.h"
#include "components/game_state.h"
#include "device/telemetry.h"
#include "ecs/contexts.h"
#include "engine/base/log.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_tables.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_settings.h"
#include "framework/saving/user_data.h"
#include "monetization/ltv_service.h"
#include "play/player.h"
#include "ui/modal/modal_service.h"

namespace {

// The ASSERT leaves only this helper when the wait runs out. The test that called it goes on and
// fails at its own expectations.
void arrive(Player& player) {
    ASSERT_TRUE(player.waitUntil([] { return game().hasLastShownLevel(); }));
}

// The index counts from 0, while the number that the player and analytics see is one higher:
// goTo(player, 1) is reported as level 2. The short wait gives the game some frames to begin the
// level.
void goTo(Player& player, std::int32_t index) {
    LevelService::StartLevel(index);
    player.wait(0.1);
}

// The values of one parameter in all events of that name so far.
std::string reported(std::string_view event, std::string_view parameter) {
    std::string values;
    for (const Report& report : Telemetry::log()) {
        if (report.to != Vendor::Analytics || report.name != event) continue;
        for (const auto& [name, value] : report.parameters) {
            // A space follows each value, the last one too, so two events with 1 and 2 give "1 2
            // ". An event that lacks the parameter adds nothing.
            if (name == parameter) values += (value.isText() ? value.asText() : value.text()) + " ";
        }
    }
    return values;
}

}  // namespace

TEST(LevelFlow, AWinBringsConfettiAndThenItsPopupUnlessAnotherLevelBegins) {
    Profile profile;
    play(profile, [](Player& player) {
        Configs::Level->WinParticlesDelay = 0.5f;
        Configs::Level->WinAnimationDuration = 1.2f;
        const auto hasPopup = [] { return ModalService::Instance().HasAnyModalUi(); };
        arrive(player);
        game().isLevelComplete(true);
        player.wait(0.3);
        // The next level begins 0.3 seconds after the win, before the confetti is due at 0.5. Both
        // the confetti and the popup are still to come then, and neither may turn up in the new
        // level.
        LevelService::StartNextLevel();
        EXPECT_FALSE(player.waitUntil([&] { return hasPopup() || player.sees("Confetti"); }, 2));

        game().isLevelComplete(true);
        // The confetti is due 0.5 seconds after the win, hence nothing at 0.45 and something by
        // 0.55. The popup is due at 1.2 seconds, also counted from the win. Counted from the
        // confetti it would come at 1.7, too late for the last wait.
        EXPECT_FALSE(player.seesWithin(0.45, "Confetti"));
        EXPECT_TRUE(player.seesWithin(0.1, "Confetti"));
        EXPECT_FALSE(player.waitUntil(hasPopup, 0.6));
        EXPECT_TRUE(player.waitUntil(hasPopup, 0.15));
    });
}

TEST(LevelFlow, LevelsComeAgainInAnOrderThatOutlastsARestart) {
    Profile profile;
    const auto expectReplay = [](Player& player) {
        EXPECT_TRUE(player.seesWithin(1, "Level 101"));
        EXPECT_TRUE(game().isLevelReused());
        // Of the 100 rows the lowest 0.2, which is 20, don't come again. The other 80 make 4
        // groups of 20, so the first level to be replayed lies in the rows 20 to 39. The number
        // shown still counts on to 101, and the highest row stays 99.
        EXPECT_THAT(LevelService::CurrentLevel(), testing::AllOf(testing::Ge(20), testing::Le(39)));
        EXPECT_EQ(LevelService::HighestLevel(), 99);
    };
    // Each session calls this before it waits for the level, because the row to be replayed is
    // worked out from these settings and the three sessions must agree on everything but the
    // shuffling.
    const auto settle = [](bool isShuffled) {
        Configs::BaseLevels->LevelNames.assign(100, "2");
        Configs::Level->RemovedLowerLevels = 0.2f;
        Configs::Level->ShuffleGroups = 4;
        Configs::Level->ShuffleEnabled = isShuffled;
    };
    play(profile, [&](Player& player) {
        settle(true);
        arrive(player);
        goTo(player, 99);
        game().isLevelComplete(true);
        player.wait(0.1);
        EXPECT_EQ(reported("level_all_complete", "completed_levels"), "100 ");
        LevelService::StartNextLevel();
        player.wait(0.1);
        expectReplay(player);
        // Kept in the profile, so that the second session can tell whether the restart has led to
        // the same row and not just to another one of the group.
        UserData::Instance().SetInt("FirstReplayedRow", LevelService::CurrentLevel());
        // A challenge takes the place of the replayed level and so makes it report its end. The
        // three values belong to the level of the start, to row 99 and to the replayed row, which
        // alone is reused.
        game().CreateEntity().AddStartChallenge(0, ChallengeDifficulty::Normal);
        player.wait(0.1);
        EXPECT_EQ(reported("level_end", "reused"), "False False True ");
    });
    play(profile, [&](Player& player) {
        settle(true);
        arrive(player);
        expectReplay(player);
        EXPECT_EQ(LevelService::CurrentLevel(), UserData::Instance().GetInt("FirstReplayedRow"));
    });
    play(profile, [&](Player& player) {
        settle(false);
        arrive(player);
        // Without shuffling the replay begins at the first row that is left, right after the 20
        // removed ones.
        EXPECT_EQ(LevelService::CurrentLevel(), 20);
    });
}

// Winning row 3 makes 4 levels complete. It must stay at 4 whether or not Continue was tapped: a 5
// would mean that the win was counted again on leaving or at the next start. A challenge is no
// step on the way, so its win leaves the count at 3.
TEST(LevelFlow, WhoLeavesOnAWonLevelFindsWhatContinueWouldBring) {
    const std::tuple<const char*, bool, std::int32_t> cases[] = {
        {"Normal", false, 4}, {"Normal", true, 4}, {"Boss", false, 4}, {"Challenge", false, 3}};
    for (const auto& each : cases) {
        Profile profile;
        play(profile, [&](Player& player) {
            const auto& [type, hasContinued, due] = each;
            arrive(player);
            goTo(player, 3);
            // The type is replaced once the level runs and before it is won, so that the win is
            // handled as one of that type.
            game().ReplaceLevelType(type);
            game().isLevelComplete(true);
            player.wait(0.1);
            if (hasContinued) LevelService::StartNextLevel();
        });
        play(profile, [&](Player& player) {
            arrive(player);
            EXPECT_EQ(LevelService::CompletedLevels(), std::get<2>(each)) << std::get<0>(each);
            EXPECT_EQ(LevelService::CurrentLevel(), std::get<2>(each)) << std::get<0>(each);
        });
    }
}

TEST(LevelFlow, TriesAreCountedAndReported) {
    Profile profile;
    play(profile, [](Player& player) {
        arrive(player);
        goTo(player, 1);
        player.wait(4);
        game().ReplaceCurrentLevelLivesCount(3);
        // One life more than the level began with. Lives used, taken as 3 - 4, would be -1, and
        // the report must say 0 instead.
        game().ReplaceLevelLives(4);  // after a revive
        game().isLevelFailed(true);
        player.wait(0.1);
        // The figures of the other kind must not get mixed up with those of the level:
        // StartCurrentLevel has to come back to level 2, and the next session still has to find
        // its one failure.
        LevelService::InitializeMetaData(0, "Boss");  // another kind of level in between
        LevelService::StartCurrentLevel();
        player.wait(0.1);
        EXPECT_EQ(reported("level_start", "level"), "1 2 2 ");
        EXPECT_EQ(reported("level_start", "previous_result"), "app_start quit fail ");
        EXPECT_EQ(reported("level_end", "result"), "quit fail ");
        EXPECT_EQ(reported("level_end", "level"), "1 2 ");
        EXPECT_THAT(reported("level_end", "mechanics"), testing::EndsWith("\"LivesUsed\":0,\"Lives\":3} "));
    });
    play(profile, [](Player& player) {
        arrive(player);
        const LevelMetaData& data = *game().currentLevelMetaData().Data;
        EXPECT_EQ(data.Fails, 1);
        // The first try lasts 0.1 seconds in goTo, 4 in the wait and 0.1 after the loss, together
        // 4.2. The tolerance takes in the short second try.
        EXPECT_NEAR(data.Duration, 4.2, 0.3);
        const LtvService& worth = LtvService::Instance();
        // Three starts in the first session and one in this one make 4. Two of them begin a level
        // that was tried before: the start after the loss and the one of this session. The highest
        // level is the index 1, where the events say 2.
        EXPECT_EQ(worth.RetrieveValue(LtvParam::LevelStarts, -1), 4);
        EXPECT_EQ(worth.RetrieveValue(LtvParam::Retries, -1), 2);
        EXPECT_EQ(worth.RetrieveValue(LtvParam::MaxLevel, -1), 1);
    });
}

TEST(LevelFlow, AnotherLevelStandsInForOneThatCannotBeRead) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            std::vector<std::string> errors;
            addLogSink([&](LogLevel level, std::string_view, std::string_view text) {
                if (level == LogLevel::Error) errors.emplace_back(text);
            });
            Configs::BaseLevels->LevelNames = {"77777", "2", "88888", "4"};
            Configs::Coilvane->LevelMovesMinimumLevel = 1;
            arrive(player);
            // Row 0 has no file, and the board of level 2 takes its place. The same happens for
            // row 2 below, while row 3 can be read and gets its own board and its limit on moves.
            EXPECT_EQ(LevelService::CurrentLevelID(), 2);
            goTo(player, 2);
            EXPECT_EQ(LevelService::CurrentLevelID(), 2);
            EXPECT_FALSE(game().hasLevelMoves()) << "They were counted for another board";
            LevelService::StartNextLevel();
            EXPECT_TRUE(player.seesWithin(1, "Level 4"));
            EXPECT_TRUE(game().hasLevelMoves());
            // Other errors may be logged as well. What counts is that both missing files are
            // named.
            EXPECT_THAT(errors, testing::IsSupersetOf(
                                    {"There is no levels/77777.json", "There is no levels/88888.json"}));
        },
        EndOfRun::Killed);
}

TEST(LevelFlow, AChallengeGoesOnWithTheFiguresOfItsRecord) {
    Profile profile;
    play(profile, [](Player& player) {
        arrive(player);
        const std::pair<const char*, std::int32_t> cases[] = {{R"({"Level": 2, "Data": {"Fails": 7}})", 7},
                                                              {R"({"Level": 1, "Data": {"Fails": 7}})", 0},
                                                              {R"({"Level": 2, "Da)", 0}};
        // Each round writes its record under the same key and loads it again. The 7 failures are
        // taken over only from the record with the matching level. One of another level and one
        // that breaks off in the middle both give a fresh start with 0, and the broken one must
        // not stop the challenge.
        for (const auto& [figures, fails] : cases) {
            PlayerChallengeSave save;
            save.MetaData = figures;
            UserData::Instance().SetObject("Coilvane.CH.2", save);
            LevelService::InitializeChallengeMetaData(2, ChallengeDifficulty::Hard);
            EXPECT_EQ(game().currentLevelMetaData().Data->Fails, fails) << figures;
        }
    });
}
