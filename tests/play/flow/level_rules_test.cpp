// Rules of which nobody would notice at once that they are gone.
#include "features/flow/level/game_service.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/modes/special_levels/special_levels.h"
#include "features/shared/levels/limits_left.h"
#include "framework/saving/user_data.h"
#include "play/map.h"
#include "play/tapping.h"

using namespace results;

namespace {

// Level 11 is started anew for each kind, then turned into that kind by hand and given three
// lives. After 0.05 seconds the calendar must have kept the lives and the other two kinds must
// have lost them, while the moves are gone from all three.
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
    passExplanations(player);
    // Read before the first snake is freed, so this is the full time. The exact comparison at the
    // end works because a clock that stands still keeps the very same float.
    const float all = secondsLeft();
    ASSERT_NO_FATAL_FAILURE(freeASnake(player));
    player.wait(1);
    EXPECT_LT(secondsLeft(), all);
    // No snake is freed after the second start, so two seconds must pass without an effect on the
    // time. If the first start left its clock running, the value would be lower by then.
    start();
    player.wait(2);
    EXPECT_EQ(secondsLeft(), all);
}

void clockOfTheNextBoss(Player& player) {
    waitForTheFirstMove(player, LevelService::StartBossLevel, [] { return game().bossMovesAndTime().Time; });
}

// A day in the calendar is started by an event entity instead of a call, and its time is read from
// the same component as that of a boss.
void clockOfTheNextDay(Player& player) {
    waitForTheFirstMove(
        player, [] { game().CreateEntity().isMonthlyCalendarStartLevelEvent(true); },
        [] { return game().bossMovesAndTime().Time; });
}

// The row decides what is limited: in the table of limits below, row 0 counts moves, row 1 time
// and row 2 both. This only creates the request, so callers let some time pass before they look at
// the challenge.
void startChallenge(int row) { game().CreateEntity().AddStartChallenge(row, ChallengeDifficulty::Normal); }

void clockOfTheNextTryOfAChallenge(Player& player) {
    waitForTheFirstMove(
        player, [] { startChallenge(2); }, [] { return game().challengeRemainingMovesAndTime().Time; });
}

// The score is the time left, so more is better: the first win leaves 20 seconds, the second only
// 10, and 20 must remain.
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
    // Taken by reference, because the start has to find the changed row. The time is still exactly
    // 7 a second after the start, as nobody has made a move.
    BonusLevelConfig& row = Configs::BonusLevels->Levels.front();
    row.OverrideLevelTime = true;
    row.Seconds = 7;
    LevelService::StartBonusLevel();
    player.wait(1);
    EXPECT_EQ(game().bonusTime().Value, 7);
}

// A round has 300 levels: 250 and 300 lie in round 0, while 301 is the first of round 1 and counts
// as reused.
void firstRoundOfLevels(Player& player) {
    for (const auto [level, round] : {std::pair(250, 0), {300, 0}, {301, 1}}) {
        goTo(player, level);
        EXPECT_EQ(game().isLevelReused(), round > 0) << level;
        EXPECT_EQ(game().currentLevelIteration().Value, round) << level;
    }
}

// One way of counting moves: how to set them, how to read them back, and what a lost level does
// with them. The setter and the getter of a row must use the same component, or the sums in
// movesOfALostLevel mean nothing.
struct CountedMoves {
    const char* kind;
    void (*set)(std::int32_t moves);
    std::int32_t (*left)();
    bool refusesTaps;     // once it is lost without moves
    bool alwaysGivesOne;  // to the revived; the others only where none is left
};

// The order matters, since movesOfALevelThatGemsWin takes the setters of rows 0, 1 and 2 by index.
// Rows that also have a time set it to 50, the number that is compared after a revive.
const CountedMoves KindsWithMoves[] = {
    {LevelKind::Normal,
     [](std::int32_t moves) {
         game().ReplaceLevelMoves(moves);
         game().ReplaceLevelTime(50);
     },
     [] { return game().levelMoves().Value; }, true, true},
    {LevelKind::Adventure, [](std::int32_t moves) { game().ReplaceAdventureLevelMoves(moves); },
     [] { return game().adventureLevelMoves().Value; }, false, true},
    {LevelKind::Challenge, [](std::int32_t moves) { game().ReplaceChallengeRemainingMoves(moves); },
     [] { return game().challengeRemainingMoves().Value; }, true, false},
    {LevelKind::Challenge,
     [](std::int32_t moves) { game().ReplaceChallengeRemainingMovesAndTime(moves, 50); },
     [] { return game().challengeRemainingMovesAndTime().Moves; }, false, false},
    {LevelKind::Boss, [](std::int32_t moves) { game().ReplaceBossMovesAndTime(moves, 50); },
     [] { return game().bossMovesAndTime().Moves; }, false, false},
};

// Speaks to the first remaining snake directly and so needs no place on the screen. A tap counts
// as taken if the number of used moves has grown. There must be a snake left, as the front of an
// empty list is undefined.
bool takesATap() {
    const std::int32_t before = game().movesUsed().Value;
    SnakeService::GetRemainingSnakesGroup().GetEntities().front().snake().SnakeController->TryMovingForward(
        true);
    return game().movesUsed().Value > before;
}

// A normal level revived with 2 moves goes on with 3, a boss with 2 stays at 2, and both get 1
// when they had 0.
void movesOfALostLevel(Player& player) {
    for (const CountedMoves& moves : KindsWithMoves) {
        SCOPED_TRACE(moves.kind);
        goTo(player, 11);
        game().ReplaceLevelType(moves.kind);
        for (const std::int32_t left : {2, 0}) {
            moves.set(left);
            // The loss is declared by hand, because with two moves left the limit itself wouldn't
            // cause it.
            game().isLevelFailed(true);
            if (left == 0) EXPECT_EQ(takesATap(), !moves.refusesTaps);
            GameService::Revive();
            EXPECT_EQ(moves.left(), left + (left == 0 || moves.alwaysGivesOne ? 1 : 0));
            // Kinds without a time return no value here, and the fallback of 50 lets them pass.
            EXPECT_EQ(secondsLeft().value_or(50), 50) << "only the moves have changed";
        }
    }
}

// One limit with the start of a level that has it. Where it waits, a level whose last snake still
// slides is lost only after that snake has come to rest; otherwise it is lost at once.
struct Limit {
    const char* name;
    void (*start)();
    void (*set)(float left);  // a part of a move is one
    bool waits;               // for the last snake while it slides
};

// Rounds up, so the 0.05 that stands for "nearly over" becomes one move, while 9 stays 9.
std::int32_t wholeMoves(float left) { return std::int32_t(std::ceil(left)); }

// Where moves and time are set together, the other half stays high, at 50 seconds or 9 moves, so
// that only the half under test can run out.
const Limit Limits[] = {
    {"moves", [] { LevelService::StartLevel(10); },
     [](float left) { game().ReplaceLevelMoves(wholeMoves(left)); }, true},
    {"time", [] { LevelService::StartLevel(10); }, [](float left) { game().ReplaceLevelTime(left); }, true},
    {"an adventure's moves", [] { LevelService::StartAdventureLevel(0); },
     [](float left) { game().ReplaceAdventureLevelMoves(wholeMoves(left)); }, false},
    {"a challenge's moves", [] { startChallenge(0); },
     [](float left) { game().ReplaceChallengeRemainingMoves(wholeMoves(left)); }, true},
    {"a challenge's time", [] { startChallenge(1); },
     [](float left) { game().ReplaceChallengeRemainingTime(left); }, false},
    {"a challenge's moves beside its time", [] { startChallenge(2); },
     [](float left) { game().ReplaceChallengeRemainingMovesAndTime(wholeMoves(left), 50); }, true},
    {"a challenge's time beside its moves", [] { startChallenge(2); },
     [](float left) { game().ReplaceChallengeRemainingMovesAndTime(9, left); }, true},
    {"a boss's moves", LevelService::StartBossLevel,
     [](float left) { game().ReplaceBossMovesAndTime(wholeMoves(left), 50); }, false},
    {"a boss's time", LevelService::StartBossLevel,
     [](float left) { game().ReplaceBossMovesAndTime(9, left); }, true},
    {"a bonus level's time", LevelService::StartBonusLevel, [](float left) { game().ReplaceBonusTime(left); },
     true},
};

void endsOfLimits(Player& player) {
    for (const Limit& limit : Limits) {
        SCOPED_TRACE(limit.name);
        limit.start();
        passExplanations(player);
        // Leaves 0.05 seconds or one move. The wait is longer than that time, and the event
        // reports a moved snake so that the last move is accounted for.
        const auto runOut = [&] {
            limit.set(0.05f);
            game().CreateEntity().isSnakeMoved(true);
            player.wait(0.3);
        };
        game().isIgnoreNoMovesLeft(true);
        runOut();
        EXPECT_FALSE(game().isLevelFailed()) << "the last gem is on its way";
        game().isIgnoreNoMovesLeft(false);

        // The list is taken before the flags change, because its first snake comes back below as
        // the last one on the board.
        const auto snakes = SnakeService::GetRemainingSnakesGroup().GetEntities();
        for (CoilvaneEntity& snake : snakes) snake.isSnakeLeavingScreen(true);
        runOut();
        EXPECT_FALSE(game().isLevelFailed()) << "nobody is left";

        // The limit was used up in the step before. It is filled again before the snake returns,
        // or the level could be lost before the slide is tested.
        limit.set(9);
        CoilvaneEntity& last = snakes.front();
        last.isSnakeLeavingScreen(false);
        last.isSnakeMoving(true);
        player.wait(0.1);
        runOut();
        // Both answers are checked: a limit that waits hasn't lost the level yet, and one that
        // doesn't wait has.
        EXPECT_EQ(game().isLevelFailed(), !limit.waits);
        last.isSnakeMoving(false);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 1));
    }
}

// The last gem may be on its way when the moves run out.
void movesOfALevelThatGemsWin(Player& player) {
    const std::pair<std::function<void()>, void (*)(std::int32_t)> levels[] = {
        {[] { LevelService::StartLevel(10); }, KindsWithMoves[0].set},
        {[] { LevelService::StartAdventureLevel(0); }, KindsWithMoves[1].set},
        {[] { startChallenge(0); }, KindsWithMoves[2].set},
    };
    for (const auto& [start, setMoves] : levels) {
        start();
        passExplanations(player);
        SCOPED_TRACE(LevelService::CurrentLevelType());
        // The freed snake uses this single move, so from then on only the flag stands between the
        // level and its loss.
        setMoves(1);
        game().isIgnoreNoMovesLeft(true);
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        player.wait(2);
        EXPECT_FALSE(game().isLevelFailed());
        game().isIgnoreNoMovesLeft(false);
        // With the flag gone, another report of a moved snake has the moves judged again. The loss
        // that follows shows that the flag alone had prevented it.
        game().CreateEntity().isSnakeMoved(true);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 1));
    }
}

// Level 18 is played until it sets the flag by itself. If the flag outlived the change to level
// 19, using up the only move there wouldn't lose the level.
void movesAfterALevelWonByGems(Player& player) {
    goTo(player, 18);
    while (!game().isIgnoreNoMovesLeft()) ASSERT_NO_FATAL_FAILURE(freeASnake(player));
    goTo(player, 19);
    game().ReplaceLevelMoves(1);
    ASSERT_NO_FATAL_FAILURE(freeASnake(player));
    EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 2));
}

}  // namespace

// Each rule gets a new profile and a run of its own, so no progress of one reaches the next. The
// trace names the rule, as the checks are plain functions without a test name.
TEST(LevelRules, HoldFromOneLevelToTheNext) {
    constexpr std::pair<const char*, void (*)(Player&)> Rules[] = {
        {"Lives hold in the calendar, and moves in no other kind of level", limitsOfOtherKinds},
        {"A boss's clock waits for its own first move", clockOfTheNextBoss},
        {"So does that of a day in the calendar", clockOfTheNextDay},
        {"So does that of a challenge's next try", clockOfTheNextTryOfAChallenge},
        {"A slower win leaves a challenge's best time", bestTimeOfAChallenge},
        {"A bonus level's own time counts", timeOfABonusLevel},
        {"No level comes turned before all have been played", firstRoundOfLevels},
        {"A lost level's moves decide about taps and what a revive gives", movesOfALostLevel},
        {"A limit that runs out loses the level once nobody can win it", endsOfLimits},
        {"A level that its gems win isn't lost by moves", movesOfALevelThatGemsWin},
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
        saga::goHome(player, 38);
        // Saved by hand as the state of an adventure that has ended but isn't paid. The next run
        // must still show it at 15/15 and keep index 1, instead of moving on to another adventure.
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
