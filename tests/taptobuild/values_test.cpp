/*
 * Pins down the arithmetic and lookups behind boards and progress: products of amounts, settings
 * held within their lists, grid cells, drawn boards and CSV tables. The tests need no scene. Each
 * builds its input from literals.
 */
#include "taptobuild/board/authoring.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

TEST(BuildingAmounts, AreMultipliedInFixedPoint) {
    const struct {
        const char* value;
        double factor;
        const char* product;
    } cases[] = {{"10", 0.5, "4"},
                 {"10", 1.5, "14"},
                 {"1000", 1.5, "1499"},
                 {"7", 1, "7"},
                 {"junk", 3, "0"},
                 {"100000000000000000000000", 2, "200000000000000000000000"},
                 {"3", 0x1p40, "3298534883328"}};
    // With a fractional factor these products come out one low, as 10 * 1.5 gives 14, while the
    // whole factors are exact. Unreadable text counts as 0.
    for (const auto& [value, factor, product] : cases)
        EXPECT_EQ(Multiply(AsBigInt(value), factor).text(), product);
    EXPECT_EQ(Divide(10, 4).text(), "2");
    EXPECT_EQ(AsInt(AsBigInt("3000000000")), 2147483647);
}

TEST(BuildingSettings, StayWithinTheirLists) {
    ScriptableTapToBuildConfig config;
    EXPECT_EQ(config.GetXpRequiredToLevelUp(1), 0);
    config.LevelXpThresholds = {10, 20, 30};
    // Levels count from 1, so level 3 reads the third threshold; 0 and 7 are held to the nearest
    // end.
    for (const auto& [level, xp] : {std::pair{0, 10}, {1, 10}, {3, 30}, {7, 30}})
        EXPECT_EQ(config.GetXpRequiredToLevelUp(level), xp);
    EXPECT_FALSE(config.IsMaxLevel(2));
    EXPECT_TRUE(config.IsMaxLevel(3));

    config.DupeConfigs.emplace_back().Limit = 7;
    config.DupeConfigVersion = -4;
    EXPECT_EQ(config.Dupes().Limit, 7);
}

TEST(BuildingGrid, RoundsHalvesToTheEvenCell) {
    // A cell is 5.12 wide: 2.56 is half a cell and goes to 0, while 7.68 is one and a half and
    // goes to 2.
    EXPECT_EQ(GridService::WorldToGrid({2.56f, -2.56f, 7}), (Vector2Int{0, 0}));
    EXPECT_EQ(GridService::WorldToGrid({7.68f, 0, 0}), (Vector2Int{2, 0}));
    // The negative width reaches back from x = 3, over cells 1 and 2.
    EXPECT_EQ(cellsOf({3, 0, -2, 1}), (std::vector<Vector2Int>{{1, 0}, {2, 0}}));
}

TEST(BuildingBoards, AreDrawnWithRowZeroLast) {
    const auto read = [](const char* text) { return OnCells<BoardObjectData>::fromJson(Json::parse(text)); };
    // The last row is y = 0, so the w of the first row lands at (0, 1); dots stay empty.
    const auto objects = read(R"({"Legend": {"w": {"ObjectId": "wood_1"}}, "Rows": ["w..", "..w"]})");
    ASSERT_EQ(objects.size(), 2u);
    EXPECT_TRUE(objects.find({2, 0}) && objects.find({0, 1}));
    EXPECT_THROW(read(R"({"Legend": {}, "Rows": ["x"]})"), JsonError);
}

TEST(BuildingTables, AreSearchedCellByCell) {
    const CsvObject table("a,b\r\nc");
    EXPECT_EQ(table.Rows(), 2);
    EXPECT_EQ(table.GetSingleFieldValue("a"), "b");
    // The value is the cell to the right, and b is the last in its row.
    EXPECT_EQ(table.GetSingleFieldValue("b"), std::nullopt);
    EXPECT_EQ(table.TryFind("c"), (Vector2Int{0, 1}));
    EXPECT_EQ(table.ToString(), "a,b\nc\n");
}

}  // namespace TapToBuild
