// Lists that somebody wrote into one text.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// "a, b,,c" has three entries: spaces around each go, and so do the empty ones.
inline std::vector<std::string_view> splitList(std::string_view text, std::string_view separators = ",") {
    std::vector<std::string_view> entries;
    while (!text.empty()) {
        const std::string_view entry = text.substr(0, text.find_first_of(separators));
        text.remove_prefix(std::min(entry.size() + 1, text.size()));
        if (const std::size_t first = entry.find_first_not_of(' '); first != entry.npos)
            entries.push_back(entry.substr(first, entry.find_last_not_of(' ') + 1 - first));
    }
    return entries;
}

// The pieces between the separators as they stand, empty ones too.
std::vector<std::string> splitAt(char separator, std::string_view text);
std::string joined(const std::vector<std::string>& pieces, std::string_view separator);
