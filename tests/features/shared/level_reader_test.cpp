/*
 * Checks how the text of a level becomes a LevelConfig and what is then worked out from it. Faulty
 * texts must end in a JsonError, good ones in a config whose missing members have defaults. Points
 * are stored as text such as "1.00,2.00,3.00" and become vectors on request, which is why some
 * tests compare strings. The later tests fill a LevelConfig by hand and go round the reader.
 */
#include "features/shared/levels/level_reader.h"

#include "features/shared/levels/config_modifier.h"
#include "features/shared/levels/level_service.h"

// Gives the snake two good points, so that the member under test is the one thing left to complain
// about.
static std::string snakeWith(const std::string& members) {
    return R"({"Snakes": [{"Points": ["0,0,0", "0,0,9"], )" + members + "}]}";
}

TEST(LevelReader, RefusesWhatNoBoardCanHold) {
    const struct {
        const char* what;
        std::string text;
        // An empty complaint is found in any message, so those rows ask for nothing but the type
        // of the error.
        const char* complaint;
    } cases[] = {
        {"empty", "", ""},
        {"cut off", R"({"Snakes": [{"ID": 1, "Points": ["0,0,)", ""},
        {"another kind of text", "[1, 2, 3]", "an object was expected"},
        {"a list that is none", R"({"Snakes": 7})", ""},
        {"a wrong type", snakeWith(R"("Color": [])"), "a whole number was expected"},
        {"a wrong type for a place", R"({"Propellers": [{"Position": {"x": "left"}}]})", "a number"},
        {"a huge number", snakeWith(R"("Size": 1e30)"), "no number for a level"},
        {"no number at all", snakeWith(R"("ID": 99999999999)"), "no number for a level"},
        {"a point far away", R"({"Snakes": [{"Points": ["0,0,0", "0,0,1e9"]}]})", "beyond every board"},
        {"a point that is none", R"({"Snakes": [{"Points": ["0,0,0", "nan,0,1"]}]})", ""},
        {"half a point", R"({"Snakes": [{"Points": ["0,0,0", "3,4"]}]})", "no point"},
        {"a snake without a body", R"({"Snakes": [{"ID": 3}]})", "needs two points"},
        {"an unknown path", snakeWith(R"("SplineType": {"Value": 9})"), "no known kind"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        try {
            readLevel(each.text);
            // This notes the failure without leaving the loop, so the remaining texts are still
            // tried.
            ADD_FAILURE() << "it was accepted";
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(each.complaint));
        }
    }
    const std::string manySnakes = [] {
        std::string text = R"({"Snakes": [)";
        for (int i = 0; i < 5000; ++i) text += "{},";
        return text + "]}";
    }();
    EXPECT_THROW(readLevel(manySnakes), JsonError);
}

TEST(LevelReader, TakesWhatIsWrittenAndKeepsTheRest) {
    // An unknown member such as "Future" is passed over, and a space within a point does no harm.
    // The first snake names no SplineType and must come out as BSpline, the second asks for kind
    // 4, which is Linear.
    const auto level = readLevel(R"({
        "ID": 20261231, "Future": true, "Camera": {"Rotation": "60,0,0"},
        "Snakes": [{"ID": 5, "Size": 0.005, "Color": 3, "Points": ["1.5, 2,-3", "0,0,4"]},
                   {"SplineType": {"Value": 4}, "Points": ["0,0,0", "1,0,0"]}],
        "SnakeLocks": [{"Size": 0.005, "LockSnakesIds": [10005], "Points": ["0,0,0", "1,0,0"]}],
        "Propellers": [{"Position": {"x": 0, "y": 5, "z": 0}}]})");
    const SnakeConfig& snake = level->Snakes.at(0);
    EXPECT_EQ(snake.Color, ColorEnum::Red);
    EXPECT_EQ(snake.GetPoints().at(0), Vector3(1.5f, 2, -3));
    EXPECT_EQ(snake.SplineType.kind(), SplineKind::BSpline);
    // The same written Size of 0.005 counts as a body of 1 for a snake but stays 0.005 for a lock.
    EXPECT_EQ(snake.bodySize(), 1);
    EXPECT_EQ(level->Snakes.at(1).SplineType.kind(), SplineKind::Linear);
    EXPECT_EQ(level->SnakeLocks.at(0).Size, 0.005f);
    EXPECT_EQ(level->SnakeLocks.at(0).KeySnakeId, -1);
    EXPECT_EQ(level->Propellers.at(0).RotationTime, 5);
    // A Camera that gives a Rotation alone does not count as redefined.
    EXPECT_FALSE(level->IsCameraRedefined());
}

TEST(LevelReader, WritesPointsWithTwoDecimals) {
    SnakeConfig snake;
    snake.SetPoints({{1, 2, 3}});
    EXPECT_EQ(snake.Points.at(0), "1.00,2.00,3.00");
}

TEST(LevelService, SplitsNamesAndMeasuresBoards) {
    const struct {
        const char* name;
        // "12" and "12_0" both mean variant 0, and a part that is no number counts as 0, as the
        // "x" in "x_2" does.
        int level, variant;
    } names[] = {{"12", 12, 0}, {"12_0", 12, 0}, {"12_3", 12, 3}, {"x_2", 0, 2}, {"", 0, 0}};
    for (const auto& each : names) {
        const auto [level, variant] = LevelService::SplitLevelName(each.name);
        EXPECT_EQ(level, each.level) << each.name;
        EXPECT_EQ(variant, each.variant) << each.name;
    }
    LevelConfig level;
    EXPECT_EQ(LevelService::CalculateLevelSize(level), Box());
    level.Propellers.emplace_back().Position = Vector3(0, 5, 0);
    const Box box = LevelService::CalculateLevelSize(level);
    // The height of 5 is dropped, and along x and z the box reaches from 2 below the propeller's
    // place to 6 above it.
    EXPECT_EQ(box.min(), Vector3(-2, 0, -2));
    EXPECT_EQ(box.max(), Vector3(6, 0, 6));
    EXPECT_EQ(LevelService::GetFadeoutDistance({4, -10, 2}), 17.5f);
}

// The iteration is applied to the colours as they were written, not to the result of the pass
// before. Eight passes take Turquoise to Base and a single one takes Base to Green, yet nine give
// Turquoise again, so a pass cannot be had by adding one to its forerunner.
TEST(ConfigModifier, ColoursComeRoundEveryNinthPass) {
    const struct {
        int iteration;
        ColorEnum before, after;
    } cases[] = {{0, ColorEnum::Green, ColorEnum::Green},
                 {1, ColorEnum::Green, ColorEnum::Turquoise},
                 {1, ColorEnum::Base, ColorEnum::Green},
                 {8, ColorEnum::Turquoise, ColorEnum::Base},
                 {9, ColorEnum::Turquoise, ColorEnum::Turquoise}};
    for (const auto& each : cases) {
        auto level = std::make_shared<LevelConfig>();
        level->Snakes.emplace_back().Color = each.before;
        level->Carnivores.emplace_back().Color = each.before;
        ConfigModifier::Modify(level, each.iteration);
        EXPECT_EQ(level->Snakes[0].Color, each.after);
        // Carnivores keep their colour in each of these passes.
        EXPECT_EQ(level->Carnivores[0].Color, each.before);
    }
    LevelConfig level;
    level.Snakes.emplace_back().Points = {"1.5,0,-2"};
    ConfigModifier::ModifyPoints(level, ConfigModifier::GetModificationMatrix(2));
    // Matrix 2 turns the signs of x and z, and the points are written back with two decimals:
    // "1.5,0,-2" becomes "-1.50,0.00,2.00".
    EXPECT_EQ(level.Snakes[0].Points[0], "-1.50,0.00,2.00");
}
