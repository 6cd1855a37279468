/*
 * Checks which row of the level table is played once a player has gone beyond its end. Further
 * rounds leave out the first rows, and a shuffled round mixes rows within groups whose number
 * comes from the settings.
 */
#include "features/shared/levels/replay_order.h"

#include "features/shared/settings/level_settings.h"

// Nothing here puts the former settings back, so each test begins by setting the number it needs.
static void setGroups(std::int32_t groups) {
    auto config = std::make_shared<PrefabLevelConfig>();
    config->ShuffleGroups = groups;
    ConfigCatalog::OverrideConfig(std::move(config));
}

TEST(ReplayOrder, PlaysTheTableOnceAndThenWithoutItsFirstRows) {
    setGroups(4);
    EXPECT_EQ(replayedRow(-3, 20, 100), 0);
    EXPECT_EQ(replayedRow(99, 20, 100), 99);
    EXPECT_EQ(replayedRow(100, 20, 100, false), 20);
    // 185 - 100 = 85 steps past the table, 85 mod 80 = 5 among the rows that come back, and 20 + 5
    // = 25.
    EXPECT_EQ(replayedRow(185, 20, 100, false), 25);
    EXPECT_EQ(replayedRow(10, 10, 10, false), 0) << "When no row would come back, all do";
    EXPECT_EQ(replayedRow(3, 0, 0), 0);
}

TEST(ReplayOrder, ShufflesEachRoundWithinItsGroups) {
    setGroups(2);
    std::set<std::vector<std::int32_t>> rounds;
    for (std::int32_t round = 1; round <= 5; ++round) {
        const std::vector<std::int32_t> order = replayOrder(round, 4, 24, true);
        EXPECT_EQ(order, replayOrder(round, 4, 24, true)) << "It depends on nothing but the round";
        rounds.insert(order);
        EXPECT_EQ(std::set(order.begin(), order.end()).size(), 20);
        // Rows 4 to 23 make two groups of ten, so rows below 14 must fill the first ten places in
        // whatever order.
        for (std::size_t i = 0; i < order.size(); ++i) EXPECT_EQ(order[i] < 14, i < 10);
    }
    EXPECT_GT(rounds.size(), 1);
}
