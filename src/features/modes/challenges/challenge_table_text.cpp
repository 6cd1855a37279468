/*
 * Turns the rows into tab-separated text and back, with the same order of columns both ways.
 */
#include "features/modes/challenges/challenge_table_text.h"

#include "engine/base/format.h"

void FromTsv(std::vector<ChallengeConfig>& rows, std::string_view text) {
    std::vector<ChallengeConfig> read;
    // Lines are read into a list of their own, so an error thrown halfway leaves the caller's rows
    // as they were.
    replaceRows(read, text, [](ChallengeConfig& row, const TableLine& line) {
        row.LevelName = line.cell(0);
        row.MinLevel = line.integer(line.cell(1));
        row.Moves = line.integer(line.cell(2));
        row.Cost = line.integer(line.cell(3));
        row.Reward = line.integer(line.cell(4));
        row.Type = line.cell(5);
        if (row.Type.empty()) throw TableError(line.number, "\"" + line.text + "\" has no type");
        // Without an integer here the row keeps its default seconds.
        if (parseInteger(line.cell(6))) row.Seconds = line.integer(line.cell(6));
    });
    rows = std::move(read);
}

std::string ToTsv(const std::vector<ChallengeConfig>& rows) {
    std::string text = "#LevelID\tMinLevel\tMoves\tCost\tReward\tType\n";
    for (const ChallengeConfig& row : rows) {
        // Puts line breaks between rows only, so the text doesn't end with one.
        if (&row != &rows.front()) text += '\n';
        text += format("{0}\t{1}\t{2}\t{3}\t{4}\t{5}", row.LevelName, row.MinLevel, row.Moves, row.Cost,
                       row.Reward, row.Type);
        if (row.Seconds > 0) text += format("\t{0}", row.Seconds);
    }
    return text;
}
