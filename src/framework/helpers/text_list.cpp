/*
 * Joins pieces into one text and splits a text at a separator.
 */
#include "framework/helpers/text_list.h"

std::string joined(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string text;
    // The first piece is known by its address, so a later one with equal text still gets its
    // separator.
    for (const std::string& piece : pieces)
        text.append(&piece == pieces.data() ? "" : separator).append(piece);
    return text;
}

std::vector<std::string> splitAt(char separator, std::string_view text) {
    // Starting with one piece makes an empty text give one empty piece.
    std::vector<std::string> pieces(1);
    for (const char c : text) {
        if (c == separator)
            pieces.emplace_back();
        else
            pieces.back() += c;
    }
    return pieces;
}
