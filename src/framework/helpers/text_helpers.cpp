/*
 * Changes and searches text byte by byte, without decoding it. The trimming functions return views
 * into the caller's text, which must outlive them, while the others that return text build a new
 * string. Bytes pass through unsigned char before the character functions, which are undefined for
 * negative values.
 */
#include "framework/helpers/text_helpers.h"

#include <cctype>

#include "engine/base/format.h"

std::string Colorize(std::string_view text, Color color) {
    return format("<color={0}>{1}</color>", toHex(color.withAlpha(1)), text);
}

// Each capital gets its own underscore unless it begins the name or follows white space, so
// "HTTPServer" is "h_t_t_p_server". Underscores already there are dropped: "player_level" becomes
// "playerlevel".
std::string CamelCaseToUnderscoreCase(std::string_view text) {
    std::string name;
    for (const unsigned char letter : text) {
        if (letter == '_') continue;
        const bool beginsWord = name.empty() || std::isspace(static_cast<unsigned char>(name.back()));
        if (std::isupper(letter) && !beginsWord) name += '_';
        name += char(std::tolower(letter));
    }
    return name;
}

bool containsIgnoringCase(std::string_view text, std::string_view part) {
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    // An empty part is found even in an empty text, where the search alone would return the end.
    return part.empty() ||
           std::search(text.begin(), text.end(), part.begin(), part.end(), isSame) != text.end();
}

bool isBlank(std::string_view text) { return TrimStart(text, " \t\n\v\f\r").empty(); }

std::string_view TrimStart(std::string_view text, std::string_view letters) {
    // When every letter goes, the search gives npos, and substr() would throw without the cut to
    // the size.
    return text.substr(std::min(text.find_first_not_of(letters), text.size()));
}

std::string_view TrimEnd(std::string_view text, std::string_view letters) {
    // When nothing remains, npos + 1 wraps to 0 and the result is empty.
    return text.substr(0, text.find_last_not_of(letters) + 1);
}

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view Blanks = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(Blanks), text.size()));
    return text.substr(0, text.find_last_not_of(Blanks) + 1);
}

std::string lowerCase(std::string text) {
    for (char& c : text) c = char(std::tolower(static_cast<unsigned char>(c)));
    return text;
}

std::string upperCase(std::string_view text) {
    // Two-byte letters that the shift by 32 would miss or spoil: "÷" stands for itself, as it
    // would otherwise turn into "×".
    constexpr std::pair<std::string_view, std::string_view> Irregular[] = {
        {"ß", "SS"}, {"œ", "Œ"}, {"ÿ", "Ÿ"}, {"÷", "÷"}};
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto letter = static_cast<unsigned char>(text[i]);
        const auto irregular =
            std::ranges::find(Irregular, text.substr(i, 2), [](const auto& pair) { return pair.first; });
        if (irregular != std::end(Irregular)) {
            result += irregular->second;
            ++i;
            continue;
        }
        // "à" to "þ" are 0xC3 and a byte from 0xA0 on, 32 above their capitals like "a" to "z".
        const bool isAccented = i > 0 && text[i - 1] == '\xC3' && letter >= 0xA0;
        result += char(isAccented || (letter >= 'a' && letter <= 'z') ? letter - 32 : letter);
    }
    return result;
}
