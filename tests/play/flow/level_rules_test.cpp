// Rules of which nobody would notice at once that they are gone.
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/modes/special_levels/special_levels.h"
#include "framework/saving/user_data.h"
#include "play/tapping.h"

using namespace results;

namespace {

void limitsOfOtherKinds(Player& player) {
    for (const char* kind : {LevelKind::MonthlyCalendar, LevelKind::Adventure, LevelKind::Boss}) {
        goTo(player, 11);
        game().ReplaceLevelLives(3);
        game().ReplaceLevelType(kind);
        player.wait(0.05);
        EXPECT_FALSE(game().hasLevelMoves()) << kind;
        EXPECT_EQ(game().hasLevelLives(), std::string_view(kind) == LevelKind::MonthlyCalendar) << kind;
    }
}

// The clock of the second start stands still although that of the first one ran.
void waitForTheFirstMove(Player& player, const std::function<void()>& start, float (*secondsLeft)()) {
    start();
    player.wait(2);
    passExplanations(player);
    const float all = secondsLeft();
    ASSERT_NO_FATAL_FAILURE(freeASnake(player));
    player.wait(1);
    EXPECT_LT(secondsLeft(), all);
    start();
    player.wait(2);
    EXPECT_EQ(secondsLeft(), all);
}

void clockOfTheNextBoss(Player& player) {
    waitForTheFirstMove(player, LevelService::StartBossLevel, [] { return game().bossMovesAndTime().Time; });
}

void startChallenge(int row) { game().CreateEntity().AddStartChallenge(row, ChallengeDifficulty::Normal); }

void clockOfTheNextTryOfAChallenge(Player& player) {
    waitForTheFirstMove(
        player, [] { startChallenge(2); }, [] { return game().challengeRemainingMovesAndTime().Time; });
}

void bestTimeOfAChallenge(Player& player) {
    for (const float secondsLeft : {20.0f, 10.0f}) {
        startChallenge(1);
        player.wait(1);
        game().ReplaceChallengeRemainingTime(secondsLeft);
        game().isLevelComplete(true);
        player.wait(0.1);
    }
    EXPECT_EQ(ChallengesService::find(1, ChallengeDifficulty::Normal)->challengeScore().Value, 20);
}

void timeOfABonusLevel(Player& player) {
    BonusLevelConfig& row = Configs::BonusLevels->Levels.front();
    row.OverrideLevelTime = true;
    row.Seconds = 7;
    LevelService::StartBonusLevel();
    player.wait(1);
    EXPECT_EQ(game().bonusTime().Value, 7);
}

void firstRoundOfLevels(Player& player) {
    for (const auto [level, round] : {std::pair(250, 0), {300, 0}, {301, 1}}) {
        goTo(player, level);
        EXPECT_EQ(game().isLevelReused(), round > 0) << level;
        EXPECT_EQ(game().currentLevelIteration().Value, round) << level;
    }
}

void movesAfterALevelWonByGems(Player& player) {
    goTo(player, 18);
    while (!game().isIgnoreNoMovesLeft()) ASSERT_NO_FATAL_FAILURE(freeASnake(player));
    goTo(player, 19);
    game().ReplaceLevelMoves(1);
    ASSERT_NO_FATAL_FAILURE(freeASnake(player));
    EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 2));
}

}  // namespace

TEST(LevelRules, HoldFromOneLevelToTheNext) {
    constexpr std::pair<const char*, void (*)(Player&)> Rules[] = {
        {"Lives hold in the calendar, and moves in no other kind of level", limitsOfOtherKinds},
        {"A boss's clock waits for its own first move", clockOfTheNextBoss},
        {"So does that of a challenge's next try", clockOfTheNextTryOfAChallenge},
        {"A slower win leaves a challenge's best time", bestTimeOfAChallenge},
        {"A bonus level's own time counts", timeOfABonusLevel},
        {"No level comes turned before all have been played", firstRoundOfLevels},
        {"Moves count again after a level that its gems have won", movesAfterALevelWonByGems},
    };
    for (const auto& [rule, check] : Rules) {
        SCOPED_TRACE(rule);
        play(Profile(), [&](Player& player) {
            begin(player);
            check(player);
        });
    }
}

// It ended while the player was away, and so did the next one.
TEST(LevelRules, AnUnpaidAdventureIsNotOverwrittenByTheNextOnesEnd) {
    const Profile profile({"SagaMap", "Adventure"});
    play(profile, [](Player& player) {
        begin(player);
        UserData::Instance().SetInt(AdventureKeys::Adventure, 1);
        UserData::Instance().SetInt(AdventureKeys::IsCompleted, 1);
        UserData::Instance().SetString(AdventureKeys::StartTime, "-1");
    });
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "CompletedLevels"));
        EXPECT_EQ(player.text("CompletedLevels"), "15/15");
        EXPECT_EQ(LevelService::CurrentAdventureIndex(), 1);
    });
}
