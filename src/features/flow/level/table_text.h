// The tables of the levels as designers keep them in a spreadsheet: a line a row, tabs between its cells.
// Empty lines and those that begin with "#" say nothing.
//
// A line that can't be used throws TableError; the rows before it are written by then.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "features/flow/level/level_tables.h"

struct TableError : std::runtime_error {
    TableError(int line, const std::string& problem);
};

struct TableLine {
    int number = 0;
    std::string text;

    std::string cell(int column) const;  // empty beyond the last one
    std::int32_t integer(const std::string& digits) const;
    LevelDifficulty difficulty(std::string name) const;
};
std::vector<TableLine> linesOf(std::string_view text);

template <class Row, class Read>
void replaceRows(std::vector<Row>& rows, std::string_view text, Read read) {
    rows.clear();
    for (const TableLine& line : linesOf(text)) {
        Row row{};
        read(row, line);
        rows.push_back(std::move(row));
    }
}

// Each replaces all rows.
void FromTsv(ScriptableBaseLevelsConfig& table, std::string_view text);       // name
void FromTsv(ScriptableLevelMovesConfig& table, std::string_view text);       // moves, difficulty
void FromTsv(ScriptableLevelTimesConfig& table, std::string_view text);       // seconds, difficulty
void FromTsv(ScriptableLevelLivesCountConfig& table, std::string_view text);  // lives

std::string ToTsv(const ScriptableBaseLevelsConfig& table);
std::string ToTsv(const ScriptableLevelLivesCountConfig& table);

// Each writes one column over the first rows of a table.
void OverrideFromTSV(ScriptableBaseLevelsConfig& table, std::string_view text);       // "same" keeps a name
void OverrideMovesFromTSV(ScriptableLevelMovesConfig& table, std::string_view text);  // only digits count
void OverrideDifficultyFromTSV(ScriptableLevelMovesConfig& table, std::string_view text);
