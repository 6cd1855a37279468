/*
 * Splits two version texts at their dots and compares the pieces as numbers until a pair differs,
 * so 1.9 is older than 1.10.
 */
#include "publisher/compare_versions.h"

#include "engine/base/format.h"

int CompareVersions(std::string_view a, std::string_view b) {
    if (a.empty() || b.empty()) return 0;
    const auto takePiece = [](std::string_view& rest) {
        const std::size_t end = std::min(rest.find('.'), rest.size());
        std::string_view piece = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (piece.ends_with("_internal")) piece.remove_suffix(9);
        return parseInteger(piece).value_or(0);
    };
    // A text that has run out yields 0, so 1.2 equals 1.2.0.
    while (!a.empty() || !b.empty()) {
        const std::int64_t left = takePiece(a), right = takePiece(b);
        if (left != right) return left < right ? -1 : 1;
    }
    return 0;
}
