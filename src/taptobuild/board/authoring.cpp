/*
 * Splits comma-separated text into rows of cells once, in the constructor, and answers every
 * lookup by position or by content from those rows.
 */
#include "taptobuild/board/authoring.h"

#include "framework/helpers/text_list.h"

namespace TapToBuild {

CsvObject::CsvObject(std::string_view text) {
    for (std::string& line : splitAt('\n', text)) {
        // With Windows line ends the last cell would otherwise keep a '\r' and match no search.
        if (line.ends_with('\r')) line.pop_back();
        rows_.push_back(splitAt(',', line));
    }
}

std::optional<std::string> CsvObject::Get(int x, int y) const {
    if (!HasCell(x, y)) return std::nullopt;
    return rows_[std::size_t(y)][std::size_t(x)];
}

std::optional<Vector2Int> CsvObject::TryFind(std::string_view match) const {
    for (int y = 0; const std::vector<std::string>& row : rows_) {
        if (const auto cell = std::ranges::find(row, match); cell != row.end())
            return Vector2Int{int(cell - row.begin()), y};
        ++y;
    }
    return std::nullopt;
}

std::optional<std::string> CsvObject::GetSingleFieldValue(std::string_view key) const {
    // A key in the last column of its line gives nullopt too, but without the warning.
    if (const auto cell = TryFind(key)) return Get(cell->x + 1, cell->y);
    logWarning("CsvObject", "Couldn't find key " + std::string(key));
    return std::nullopt;
}

std::string CsvObject::ToString() const {
    std::string text;
    for (const std::vector<std::string>& row : rows_) {
        for (const std::string& cell : row) text += cell + ",";
        // The comma after the last cell becomes the line end: "a,b," turns into "a,b\n".
        text.back() = '\n';
    }
    return text;
}

}  // namespace TapToBuild
