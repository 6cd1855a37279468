// Texts by key, as people write them down: content/texts/NAME.txt.
//
//     # A comment
//     Life.Amount = You have ${amount} lives.
//     Level.FailPopup.Text = A long text \
//         goes on in the next line.
//
// \n and \t in a text are a line's end and a tab. A placeholder that bears the name of a key of the same
// table stands for that key's text; the others wait for whoever shows the text.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/asset.h"

class TextTable final : public Asset {
public:
    TextTable() = default;
    explicit TextTable(std::string_view text);  // throws when an entry has no "="
    explicit TextTable(std::map<std::string, std::string, std::less<>> entries)
        : entries_(std::move(entries)) {}

    bool has(std::string_view key) const { return entries_.contains(key); }
    std::string operator[](std::string_view key) const;  // with the placeholders that this table fills
    const std::map<std::string, std::string, std::less<>>& entries() const { return entries_; }

    FIELDS(Asset)

private:
    std::map<std::string, std::string, std::less<>> entries_;  // as written
};

// Puts a value wherever the text says ${name}.
void fillPlaceholder(std::string& text, std::string_view name, std::string_view value);
