/*
 * Checks that special levels take their limits from the rows of their config tables, both when
 * created and when restarted. Each test waits for the first level to be on screen, rewrites a
 * table, sets the level type and calls the creating function directly, without any map or offer.
 * The outcome is then read from the components of the game context. One test also covers how a
 * drag turns the camera in space.
 */
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"
#include "features/flow/level/game_service.h"
#include "features/modes/adventure/adventure_config.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/calendar/calendar_feature.h"
#include "features/modes/challenges/challenge_levels.h"
#include "features/modes/special_levels/special_level_creation.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/settings/coilvane_config.h"
#include "play/player.h"

namespace {

// Appends an otherwise default row, so a test names just the limit it cares about. The reference
// holds until the next row is added to the same table, since the vector may then move its rows.
template <class Row>
Row& addRow(std::vector<Row>& table, const char* name) {
    table.emplace_back().LevelName = name;
    return table.back();
}

}  // namespace

TEST(SpecialLevels, ComeWithTheLimitsOfTheirRows) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        game().ReplaceLevelType("Challenge");
        // Levels are counted from zero here, so 1 means the second hard row.
        CreateChallenge(1, ChallengeDifficulty::Hard);
        EXPECT_EQ(std::to_string(game().currentLevelID().Value),
                  Configs::ChallengeLevels->HardLevels[1].LevelName);

        Configs::BossLevels->Levels.clear();
        addRow(Configs::BossLevels->Levels, "1201").Seconds = 90;
        // The second row names a level that can't be loaded. Creating it has to return false and
        // leave the ID and time of the first boss in place, which is why both are checked after
        // the failure.
        addRow(Configs::BossLevels->Levels, "no such file");
        game().ReplaceLevelType("Boss");
        EXPECT_TRUE(CreateBossLevel(0));
        EXPECT_FALSE(CreateBossLevel(1));
        EXPECT_EQ(game().currentLevelID().Value, 1201);
        EXPECT_EQ(game().bossMovesAndTime().Time, 90);

        Configs::BonusLevels->Levels.clear();
        // The 7 seconds differ from the base time on purpose: the level is expected to start with
        // the base time all the same.
        addRow(Configs::BonusLevels->Levels, "1301").Seconds = 7;
        game().ReplaceLevelType("Bonus");
        CreateBonusLevel(0);
        EXPECT_EQ(game().bonusTime().Value, Configs::Coilvane->BaseBonusLevelTime)
            << "the row doesn't insist";

        Configs::AdventureMode->Adventures[1]->AdventureLevels.clear();
        addRow(Configs::AdventureMode->Adventures[1]->AdventureLevels, "1401").Moves = 12;
        // A level time is planted beforehand, so the check below shows that creating an adventure
        // level removes it.
        game().ReplaceLevelTime(5);
        game().ReplaceLevelType("Adventure");
        CreateAdventureLevel(0, 1);
        EXPECT_EQ(game().adventureLevelMoves().Value, 12);
        EXPECT_EQ(game().currentLevelVariant().Value, 1);
        EXPECT_FALSE(game().hasLevelTime());

        // All twelve months get the same row, so the test passes whatever the current month is.
        Configs::CoilvaneMonthlyCalendar->Months.assign(12, {});
        for (auto& month : Configs::CoilvaneMonthlyCalendar->Months) addRow(month.Levels, "1501").Lives = 3;
        game().ReplaceLevelType("MonthlyCalendar");
        CreateMonthlyCalendarLevel(0);
        EXPECT_EQ(game().levelLives().Value, 3);
        // The row sets only Lives, and a calendar level without a number of moves starts with
        // 10,000.
        EXPECT_EQ(game().bossMovesAndTime().Moves, 10'000);
    });
}

TEST(SpecialLevels, ADragTakesTheCameraAroundOneInSpaceAndTapsNobody) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        Configs::Plexen3DLevels->Levels.clear();
        addRow(Configs::Plexen3DLevels->Levels, "1601");
        game().ReplaceLevelType("Plexen3D");
        CreatePlexen3DLevel(0);
        player.wait(1);
        const ViewCamera& camera = *game().camera().Value;
        // This has to be a copy, because camera is a reference to the live object that the drag
        // moves.
        const Vector3 before = camera.object().position();
        player.drag({400, 900}, {700, 1000});
        EXPECT_GT(distance(camera.object().position(), before), 50);
        // The world's origin still lies in the middle of the view, so the camera has gone around
        // it and not merely slid sideways.
        EXPECT_LT(distance(camera.worldToViewport({}).xy(), Vector2(0.5f, 0.5f)), 0.001f);

        const Vector3 turned = camera.object().position();
        player.drag(player.find("CancelButton")->rect()->screenRect().center(), {540, 960});
        EXPECT_EQ(camera.object().position(), turned) << "that press was the button's";
        // Neither drag may count as a tap on a snake, which would have used a move.
        EXPECT_EQ(game().movesUsed().Value, 0);
    });
}

TEST(SpecialLevels, BeginAnewWithFullLimits) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        Configs::BossLevels->Levels.clear();
        addRow(Configs::BossLevels->Levels, "1201").Moves = 30;
        game().ReplaceLevelType("Boss");
        CreateBossLevel(0);
        // Emptied limits and the failed flag stand for a lost boss; the restart has to clear the
        // flag and fetch the 30 moves from the row again.
        game().ReplaceBossMovesAndTime(0, 0);
        game().isLevelFailed(true);
        GameService::RestartBoss();
        EXPECT_FALSE(game().isLevelFailed());
        EXPECT_EQ(game().bossMovesAndTime().Moves, 30);

        // The challenge's limit comes from its own entity, not from a table row. With 12 written
        // there and 0 moves remaining, only a refill from that entity gives 12.
        GetEntityWithChallengeLevel(game(), 0, ChallengeDifficulty::Hard)->ReplaceChallengeMoves(12);
        game().ReplaceCurrentChallengeDifficulty(ChallengeDifficulty::Hard);
        game().ReplaceChallengeRemainingMoves(0);
        GameService::RestartChallenge();
        EXPECT_EQ(game().challengeRemainingMoves().Value, 12);
        EXPECT_EQ(std::to_string(game().currentLevelID().Value),
                  Configs::ChallengeLevels->HardLevels[0].LevelName);
    });
}
