/*
 * Parses lines of the form key = text into a map and serves the texts by key. The constructor
 * joins continued lines into one entry and stores its value with the placeholders unfilled. The
 * subscript operator fills them at lookup, so a text may name a key that is written after it.
 * Files arrive through readTable, which is registered with AssetLibrary while static objects are
 * set up.
 */
#include "framework/text/text_table.h"

#include <fstream>
#include <iterator>

#include "engine/core/asset_library.h"
#include "framework/helpers/text_helpers.h"

// The search goes on behind what was put in, so a replacement that contains the searched text
// can't keep this loop running.
static void replaceAll(std::string& text, std::string_view what, std::string_view by) {
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += by.size()) {
        text.replace(at, what.size(), by);
    }
}

void fillPlaceholder(std::string& text, std::string_view name, std::string_view value) {
    replaceAll(text, "${" + std::string(name) + "}", value);
}

// Lines that end with a backslash go on in the next one that says anything.
TextTable::TextTable(std::string_view text) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // some editors' mark for UTF-8
    std::string entry;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
        std::string_view line = text.substr(0, end);
        // After "\r\n" the next round finds an empty line between the two characters and skips it.
        // The min covers a last line without an end.
        text.remove_prefix(std::min(end + 1, text.size()));
        line = TrimStart(line, " ");
        // This also runs between the parts of a continued entry, so a comment there neither joins
        // the entry nor ends it.
        if (isBlank(line) || line.starts_with('#')) continue;

        entry += line;
        if (entry.ends_with('\\')) {
            entry.pop_back();
            continue;
        }
        // Only the first "=" divides: "A = b=c" gives the key "A" and the text "b=c".
        const std::size_t equals = entry.find('=');
        if (equals == std::string::npos) throw std::invalid_argument("\"" + entry + "\" has no \"=\"");
        std::string value(trimmed(std::string_view(entry).substr(equals + 1)));
        replaceAll(value, "\\n", "\n");
        replaceAll(value, "\\t", "\t");
        std::string key(TrimEnd(std::string_view(entry).substr(0, equals), " \t"));
        if (has(key)) logWarning("TextTable", "\"" + key + "\" has two texts, and the later one counts");
        entries_[std::move(key)] = std::move(value);
        entry.clear();
    }
}

std::string TextTable::operator[](std::string_view key) const {
    const auto found = entries_.find(key);
    if (found == entries_.end()) return {};
    std::string text = found->second;
    for (std::size_t at = 0; (at = text.find("${", at)) != std::string::npos;) {
        const std::size_t end = text.find('}', at);
        if (end == std::string::npos) break;
        const auto other = entries_.find(std::string_view(text).substr(at + 2, end - at - 2));
        if (other == entries_.end()) {
            at += 2;
            continue;
        }
        text.replace(at, end + 1 - at, other->second);
        // Going past the inserted text leaves its own placeholders unfilled, and a text that names
        // itself still comes to an end.
        at += other->second.size();
    }
    return text;
}

static std::shared_ptr<Asset> readTable(const std::string& file, std::string_view) {
    std::ifstream stream(file, std::ios::binary);
    return std::make_shared<TextTable>(std::string(std::istreambuf_iterator<char>(stream), {}));
}
static const bool isKnown = (AssetLibrary::add("TextTable", {"texts", {".txt"}, readTable}), true);
