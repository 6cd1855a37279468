/*
 * Converts four level tables to tab-separated text and back. Each reader hands replaceRows a
 * function that fills one row from the cells of one line; each writer puts out a heading and then
 * a line for each row. Cells are matched by their position alone, so a column that is added or
 * moved must change in the reader, the heading and the format string together.
 */
#include "features/modes/special_levels/special_table_text.h"

#include "engine/base/format.h"

void FromTsv(ScriptableSagaLevelsConfig& table, std::string_view text) {
    replaceRows(table.Levels, text, [](SagaLevelConfig& row, const TableLine& line) {
        // A cell may hold the name of a kind or its number. The loop counts from 0 to Plexen3D, so
        // a kind added behind that one would not be recognised until the bound moves. Without a
        // match row.Type stays untouched.
        for (std::int32_t kind = 0; kind <= std::int32_t(LevelTypeEnum::Plexen3D); ++kind) {
            if (line.cell(0) == enumName(enumNames(row.Type), kind) || parseInteger(line.cell(0)) == kind)
                row.Type = LevelTypeEnum(kind);
        }
    });
}

void FromTsv(ScriptableBonusLevelsConfig& table, std::string_view text) {
    replaceRows(table.Levels, text, [](BonusLevelConfig& row, const TableLine& line) {
        row.LevelName = line.cell(0);
        row.MinLevel = line.integer(line.cell(1));
        // Nothing but the exact text "1" counts as true; "true" or "yes" reads as false.
        row.OverrideLevelTime = line.cell(2) == "1";
        row.Seconds = line.integer(line.cell(3));
        row.Type = line.cell(4);
    });
}

void FromTsv(ScriptableBossLevelsConfig& table, std::string_view text) {
    replaceRows(table.Levels, text, [](BossLevelConfig& row, const TableLine& line) {
        row.LevelName = line.cell(0);
        row.MinLevel = line.integer(line.cell(1));
        row.Moves = line.integer(line.cell(2));
        row.Seconds = line.integer(line.cell(3));
        row.Reward = line.integer(line.cell(4));
        row.Type = line.cell(5);
    });
}

void FromTsv(ScriptablePlexen3DLevelsConfig& table, std::string_view text) {
    replaceRows(table.Levels, text, [](Plexen3DLevelConfig& row, const TableLine& line) {
        row.LevelName = line.cell(0);
        // Here the type stands before the reward, while the boss table has them the other way
        // round.
        row.Type = line.cell(1);
        row.Reward = line.integer(line.cell(2));
    });
}

std::string ToTsv(const ScriptableSagaLevelsConfig& table) {
    // Each row brings its line break in front, so the text ends without one and an empty table
    // gives the heading alone.
    std::string text = "#Type";
    for (const SagaLevelConfig& row : table.Levels)
        text += format("\n{0}", enumName(enumNames(row.Type), std::int32_t(row.Type)));
    return text;
}

std::string ToTsv(const ScriptableBonusLevelsConfig& table) {
    std::string text = "#LevelID\tMinLevel\tOverrideLevelTime\tSeconds\tType";
    // The flag goes out as 0 or 1, which is what the reader compares with.
    for (const BonusLevelConfig& row : table.Levels)
        text += format("\n{0}\t{1}\t{2}\t{3}\t{4}", row.LevelName, row.MinLevel, int(row.OverrideLevelTime),
                       row.Seconds, row.Type);
    return text;
}

std::string ToTsv(const ScriptableBossLevelsConfig& table) {
    std::string text = "#LevelID\tMinLevel\tMoves\tSeconds\tReward\tType";
    for (const BossLevelConfig& row : table.Levels)
        text += format("\n{0}\t{1}\t{2}\t{3}\t{4}\t{5}", row.LevelName, row.MinLevel, row.Moves, row.Seconds,
                       row.Reward, row.Type);
    return text;
}

std::string ToTsv(const ScriptablePlexen3DLevelsConfig& table) {
    std::string text = "#LevelID\t#Type\t#Reward";
    for (const Plexen3DLevelConfig& row : table.Levels)
        text += format("\n{0}\t{1}\t{2}", row.LevelName, row.Type, row.Reward);
    return text;
}
