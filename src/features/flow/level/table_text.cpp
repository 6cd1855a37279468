/*
 * Reads the tables of levels from tab-separated text and writes some of them back. linesOf() drops
 * the lines that say nothing and numbers the rest; then replaceRows() builds a table anew, or
 * overrideRows() goes over the rows that are there. Both take a small function that turns one line
 * into a row or a part of it, and TableLine does the parsing for these.
 */
#include "features/flow/level/table_text.h"

#include <sstream>

#include "engine/base/format.h"

TableError::TableError(int line, const std::string& problem)
    : std::runtime_error(format("line {0}: {1}", line, problem)) {}

// Reads cell after cell up to the one asked for, counted from 0: in a line of "12" and "Hard",
// cell 1 is "Hard" and cell 2 is empty.
std::string TableLine::cell(int column) const {
    std::istringstream cells(text);
    std::string found;
    for (int i = 0; i <= column; ++i) {
        if (!std::getline(cells, found, '\t')) return {};
    }
    return found;
}

std::int32_t TableLine::integer(const std::string& digits) const {
    const std::optional<std::int64_t> value = parseInteger(digits);
    // 3000000000 fits 64 bits but not the 32 of a row, so it is refused and not cut short.
    if (!value || !std::in_range<std::int32_t>(*value))
        throw TableError(number, "\"" + text + "\" has no whole number");
    return std::int32_t(*value);
}

LevelDifficulty TableLine::difficulty(std::string name) const {
    // The names to match have no spaces, so "Very Hard" must become "VeryHard" first.
    std::erase(name, ' ');
    const std::optional<std::int64_t> value = enumValue(enumNames(LevelDifficulty{}), name);
    if (!value) throw TableError(number, "\"" + name + "\" is no difficulty");
    return LevelDifficulty(*value);
}

std::vector<TableLine> linesOf(std::string_view text) {
    constexpr const char* Margin = "\t\r";  // some spreadsheets end their lines with a return
    std::vector<TableLine> lines;
    std::istringstream stream{std::string(text)};
    int number = 0;
    for (std::string line; std::getline(stream, line);) {
        // Skipped lines count too, so that an error gives the line's place in the whole text.
        ++number;
        // Tabs at the front go as well, so where the first cell is empty, the next filled one
        // becomes cell 0.
        line.erase(line.find_last_not_of(Margin) + 1).erase(0, line.find_first_not_of(Margin));
        if (line.find_first_not_of(" \t") != line.npos && line.front() != '#')
            lines.push_back({number, line});
    }
    return lines;
}

template <class Row, class Read>
static void overrideRows(std::vector<Row>& rows, std::string_view text, Read read) {
    // Each line takes the next row. In a table of 2 rows a third line throws, while a single line
    // leaves the second row as it was.
    auto row = rows.begin();
    for (const TableLine& line : linesOf(text)) {
        if (row == rows.end())
            throw TableError(line.number, format("the table has only {0} rows", int(rows.size())));
        read(*row++, line);
    }
}

template <class Cell>
static std::string columnText(std::string header, const std::vector<Cell>& cells) {
    // The headers passed in begin with "#", so linesOf() skips them when the text is read back.
    for (const Cell& cell : cells) header += '\n' + toText(cell);
    return header;
}

void FromTsv(ScriptableBaseLevelsConfig& table, std::string_view text) {
    replaceRows(table.LevelNames, text,
                [](std::string& name, const TableLine& line) { name = line.cell(0); });
}

void FromTsv(ScriptableLevelMovesConfig& table, std::string_view text) {
    replaceRows(table.LevelMovesConfigs, text, [](LevelMovesConfig& row, const TableLine& line) {
        row.Moves = line.integer(line.cell(0));
        row.Difficulty = line.difficulty(line.cell(1));
    });
}

void FromTsv(ScriptableLevelTimesConfig& table, std::string_view text) {
    replaceRows(table.LevelTimeConfigs, text, [](LevelTimesConfig& row, const TableLine& line) {
        row.Time = line.integer(line.cell(0));
        row.Difficulty = line.difficulty(line.cell(1));
    });
}

void FromTsv(ScriptableLevelLivesCountConfig& table, std::string_view text) {
    replaceRows(table.Lives, text,
                [](std::int32_t& lives, const TableLine& line) { lives = line.integer(line.cell(0)); });
}

std::string ToTsv(const ScriptableBaseLevelsConfig& table) {
    return columnText("#LevelID", table.LevelNames);
}
std::string ToTsv(const ScriptableLevelLivesCountConfig& table) { return columnText("#Lives", table.Lives); }

void OverrideFromTSV(ScriptableBaseLevelsConfig& table, std::string_view text) {
    overrideRows(table.LevelNames, text, [](std::string& name, const TableLine& line) {
        // A line with "same" still uses up its row, which keeps the later lines beside theirs.
        if (line.cell(0).find("same") == std::string::npos) name = line.cell(0);
    });
}

// Without its sign, "no limit" would become a single move.
void OverrideMovesFromTSV(ScriptableLevelMovesConfig& table, std::string_view text) {
    overrideRows(table.LevelMovesConfigs, text, [](LevelMovesConfig& row, const TableLine& line) {
        std::string digits = line.text;
        // The digits of the whole line are joined, not just those of its first cell: "25 moves"
        // gives 25.
        if (parseInteger(digits) != -1) std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        row.Moves = line.integer(digits);
    });
}

void OverrideDifficultyFromTSV(ScriptableLevelMovesConfig& table, std::string_view text) {
    overrideRows(table.LevelMovesConfigs, text, [](LevelMovesConfig& row, const TableLine& line) {
        std::string name = line.text;
        std::erase(name, ' ');
        // LevelDifficulty has nothing below Easy, so this name is caught before difficulty() looks
        // it up.
        row.Difficulty = name == "VeryEasy" ? LevelDifficulty::Easy : line.difficulty(name);
    });
}
