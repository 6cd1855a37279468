/*
 * Reads level tables from tab-separated text, writes them back and compares the result, including
 * what is left of a table when a line is wrong. It also checks that tables of a numbered level set
 * replace the current ones. FromTsv fills a table anew, while the Override functions change
 * existing rows in order. Configs are shared by the whole program, so the test that sets them
 * removes them again.
 */
#include "engine/content.h"
#include "features/flow/level/table_text.h"
#include "features/modes/challenges/challenge_table_text.h"
#include "features/modes/special_levels/special_table_text.h"
#include "features/shared/settings/coilvane_config.h"

using testing::ElementsAre;

// Writes a row as its moves and one letter, so 14 moves with the last difficulty become "14V". The
// letter is picked by the enum's number, so the string must follow the enum's order.
static std::string rowsOf(const ScriptableLevelMovesConfig& table) {
    std::string text;
    for (const LevelMovesConfig& row : table.LevelMovesConfigs)
        text += std::to_string(row.Moves) + "EMHV"[int(row.Difficulty)] + " ";
    return text;
}

TEST(LevelTables, ComeFromASpreadsheetAndGoBack) {
    ScriptableBaseLevelsConfig names;
    // Lines starting with a hash and blank lines are skipped, so "#7" is no level, and indentation
    // before a name is dropped.
    FromTsv(names, "#LevelID\n\t1\tfirst\n  \n12_3\r\n#7\n40\n");
    EXPECT_EQ(ToTsv(names), "#LevelID\n1\n12_3\n40");
    // The words keep rows one and three, and only the middle row becomes 5.
    OverrideFromTSV(names, "same\n5\nthe same");
    EXPECT_THAT(names.LevelNames, ElementsAre("1", "5", "40"));

    ScriptableLevelLivesCountConfig lives;
    FromTsv(lives, "3\n-1");
    EXPECT_EQ(ToTsv(lives), "#Lives\n3\n-1");

    ScriptableLevelMovesConfig moves;
    FromTsv(moves, "9\tEasy\n14\tVery Hard\n20\tMedium");
    EXPECT_EQ(rowsOf(moves), "9E 14V 20M ");
    // Two lines for three rows: the last row keeps its value. The number is taken from the front
    // of "12 moves", and a negative one is accepted.
    OverrideMovesFromTSV(moves, "12 moves\n-1");
    OverrideDifficultyFromTSV(moves, "Hard\nVery Easy");
    EXPECT_EQ(rowsOf(moves), "12H -1E 20M ");
}

TEST(LevelTables, StopAtTheLineThatIsWrong) {
    using Command = void (*)(ScriptableLevelMovesConfig&, std::string_view);
    // Line numbers in the errors count skipped lines as well. FromTsv has already dropped the old
    // rows when it fails, so only those read before the error remain; an override keeps its
    // earlier changes and leaves later rows alone.
    const std::tuple<Command, const char*, const char*, const char*> cases[] = {
        {FromTsv, "5\tHard\n6", "line 2: \"\" is no difficulty", "5H "},
        {FromTsv, "#Moves\nmany\tHard", "line 2: \"many\tHard\" has no whole number", ""},
        {OverrideMovesFromTSV, "7\nnone", "line 2: \"none\" has no whole number", "7E 2E "},
        {OverrideMovesFromTSV, "7\n8\n9", "line 3: the table has only 2 rows", "7E 8E "},
        {OverrideDifficultyFromTSV, "Tough", "line 1: \"Tough\" is no difficulty", "1E 2E "},
    };
    for (const auto& [command, text, error, rows] : cases) {
        ScriptableLevelMovesConfig table;
        FromTsv(table, "1\tEasy\n2\tEasy");
        try {
            command(table, text);
            // Reached only if the command did not throw.
            ADD_FAILURE() << text;
        } catch (const TableError& thrown) {
            EXPECT_STREQ(thrown.what(), error);
        }
        EXPECT_EQ(rowsOf(table), rows);
    }
}

TEST(LevelTables, GiveWayToThoseOfAnotherSet) {
    const Content content({
        {"data/Coilvane BaseLevels_3.json",
         R"({"type": "ScriptableBaseLevelsConfig", "LevelNames": ["7_3"]})"},
        {"data/Coilvane BaseLevels_5.json", R"({"type": "ScriptableBaseLevelsConfig", "LevelNames": []})"},
        {"data/LevelLivesCountConfig_3.json", R"({"type": "ScriptableLevelLivesCountConfig", "Lives": [2]})"},
    });
    // Level names change only when the override is enabled, but lives follow the set number even
    // when it is off. Set 4 has no tables, and the empty list of set 5 does not replace the names.
    const std::tuple<bool, std::int32_t, const char*, std::int32_t> cases[] = {
        {true, 3, "7_3", 2}, {false, 3, "1", 2}, {true, 4, "1", 9}, {true, 5, "1", 9}};
    for (const auto& [isEnabled, set, firstLevel, lives] : cases) {
        Configs::BaseLevels->LevelNames = {"1"};
        Configs::LevelLivesCount->Lives = {9};
        Configs::Coilvane->OverrideLevelSetEnabled = isEnabled;
        Configs::Coilvane->OverrideLevelSet = set;
        useLevelSets();
        EXPECT_THAT(Configs::BaseLevels->LevelNames, ElementsAre(firstLevel)) << set;
        EXPECT_THAT(Configs::LevelLivesCount->Lives, ElementsAre(lives)) << set;
        // Drops the tables so that the next case does not start from replaced ones.
        ConfigCatalog::RemoveConfig<ScriptableBaseLevelsConfig>();
        ConfigCatalog::RemoveConfig<ScriptableLevelLivesCountConfig>();
    }
    ConfigCatalog::RemoveConfig<ScriptableCoilvaneConfig>();
    EXPECT_THAT(content.complaints, testing::IsEmpty());
}

TEST(LevelTables, OfTheMapAndOfSpecialLevelsGrowWithTheirText) {
    ScriptableSagaLevelsConfig nodes;
    // A node is given by name or number: 4 is understood, while a lower-case name and an unknown
    // number both become Normal.
    FromTsv(nodes, "#Type\nBoss\tnote\n\n4\nbonus\n9");
    EXPECT_EQ(ToTsv(nodes), "#Type\nBoss\nPlexen3D\nNormal\nNormal");

    ScriptableBonusLevelsConfig bonus;
    // Only the number counts as a set flag here, so "yes" is written back as 0, and a missing type
    // becomes an empty last cell.
    FromTsv(bonus, "1301\t5\t1\t40\tCoins\n\n1302_1\t0\tyes\t0\n");
    EXPECT_EQ(
        ToTsv(bonus),
        "#LevelID\tMinLevel\tOverrideLevelTime\tSeconds\tType\n1301\t5\t1\t40\tCoins\n1302_1\t0\t0\t0\t");

    ScriptableBossLevelsConfig bosses;
    FromTsv(bosses, "1201\t1\t24\t90\t100\tBig");
    EXPECT_EQ(ToTsv(bosses), "#LevelID\tMinLevel\tMoves\tSeconds\tReward\tType\n1201\t1\t24\t90\t100\tBig");
    EXPECT_THROW(FromTsv(bosses, "1201\t1\tmany"), TableError);

    ScriptablePlexen3DLevelsConfig space;
    FromTsv(space, "1601\t\t60");
    EXPECT_EQ(ToTsv(space), "#LevelID\t#Type\t#Reward\n1601\t\t60");
}

TEST(LevelTables, OfChallengesAreReplacedWhollyOrNotAtAll) {
    const std::string text =
        "#LevelID\tMinLevel\tMoves\tCost\tReward\tType\n1001\t20\t13\t30\t50\tMoves\n1002\t23\t0\t35\t60\tTim"
        "e\t45";
    std::vector<ChallengeConfig> rows;
    // Windows line ends, a line of blanks and a surplus last column must leave no trace.
    FromTsv(rows, "1001\t20\t13\t30\t50\tMoves\r\n \t\r\n1002\t23\t0\t35\t60\tTime\t45\ta note\r\n");
    EXPECT_EQ(ToTsv(rows), text);
    // The first text has a good row before the bad one; even that row must not get into the table.
    for (const char* wrong : {"7\t1\t2\t3\t4\tMoves\n8\tx\t2\t3\t4\tMoves", "7\t1\t2\t3\t4"}) {
        EXPECT_THROW(FromTsv(rows, wrong), TableError);
        EXPECT_EQ(ToTsv(rows), text);
    }
}
