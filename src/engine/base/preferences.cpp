/*
 * Keeps typed values in one table in memory and passes their changes on to a SaveFile. Setters and
 * removals touch only the table and note the key; step() and saveNow() first append the noted keys
 * to the journal, then have the whole table written. Nothing reaches the disk before load() or
 * after close(), though values can be read and set all the same.
 */
#include "engine/base/preferences.h"

#include <charconv>
#include <map>
#include <set>
#include <variant>

#include "engine/base/log.h"
#include "engine/base/save_file.h"

namespace {

constexpr double UsualPause = 1, ShortPause = 0.2;  // seconds between two writings of the table

using Value = std::variant<std::int32_t, float, std::string>;
// A float has index 1 and is saved as 'f'. valueOf() compares with these letters, so other ones
// would misread the saves already on a disk.
constexpr std::string_view Kinds = "ift";  // in the order of the variant

struct Table {
    std::map<std::string, Value, std::less<>> values;
    std::set<std::string> changed;   // in this frame
    std::set<std::string> mistaken;  // were asked for as another kind, which the log has been told
    bool isMarked = false;           // someone asked for a save
    std::unique_ptr<SaveFile> file;  // none before the first load: nothing is saved then
};

Table& table() {
    // Never destroyed, so other statics can still use it while the process ends. The SaveFile
    // therefore goes only through close() or load().
    static Table& instance = *new Table;
    return instance;
}

template <class T>
const T* find(std::string_view key) {
    const auto found = table().values.find(key);
    if (found == table().values.end()) return nullptr;
    const T* value = std::get_if<T>(&found->second);
    // Once for each key, as some are read in every frame.
    if (!value && table().mistaken.insert(found->first).second)
        logWarning("Preferences", "A value of the wrong kind is passed over: " + found->first);
    return value;
}

void put(std::string_view key, Value value) {
    auto& values = table().values;
    const auto found = values.find(key);
    // An equal value is not noted, so setting the same one in each frame writes nothing. The kind
    // counts too: 1 over 1.0f is a change.
    if (found != values.end() && found->second == value) return;
    if (found == values.end())
        values.emplace(key, std::move(value));
    else
        found->second = std::move(value);
    table().changed.emplace(key);
}

// Numbers keep their shortest exact digits, and floats what JSON has no words for: "inf", "nan".
std::string textOf(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    char digits[32];
    const auto end = value.index() == 0
                         ? std::to_chars(digits, digits + sizeof digits, std::get<std::int32_t>(value)).ptr
                         : std::to_chars(digits, digits + sizeof digits, std::get<float>(value)).ptr;
    return std::string(digits, end);
}

template <class Number>
std::optional<Value> numberIn(std::string_view text) {
    Number number{};
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    // The number must fill the whole text: "12x" stops at the x and gives none.
    if (end != text.data() + text.size()) return {};
    return number;
}

std::optional<Value> valueOf(const SaveFile::Value& saved) {
    if (saved.kind == 'i') return numberIn<std::int32_t>(saved.text);
    if (saved.kind == 'f') return numberIn<float>(saved.text);
    return saved.text;
}

void journalChanges() {
    SaveFile::Changes changes;
    // Each key is looked up as it stands now: 5 and then 7 in one frame give a single line with 7.
    // Set and then removed, it keeps an empty entry, which means removed.
    for (const std::string& key : std::exchange(table().changed, {})) {
        std::optional<SaveFile::Value>& change = changes[key];
        if (const auto found = table().values.find(key); found != table().values.end())
            change = {Kinds[found->second.index()], textOf(found->second)};
    }
    // Even an empty append would number a new frame, and so cause the table to be written.
    if (!changes.empty()) table().file->append(changes);
}

}  // namespace

bool Preferences::has(std::string_view key) { return table().values.contains(key); }

std::int32_t Preferences::getInt(std::string_view key, std::int32_t fallback) {
    const auto* value = find<std::int32_t>(key);
    return value ? *value : fallback;
}
float Preferences::getFloat(std::string_view key, float fallback) {
    const auto* value = find<float>(key);
    return value ? *value : fallback;
}
std::string Preferences::getText(std::string_view key, std::string_view fallback) {
    const auto* value = find<std::string>(key);
    return value ? *value : std::string(fallback);
}

std::vector<Preferences::Entry> Preferences::all() {
    std::vector<Entry> entries;
    for (const auto& [key, value] : table().values)
        entries.push_back({key, Entry::Kind(value.index()), textOf(value)});
    return entries;
}

void Preferences::setInt(std::string_view key, std::int32_t value) { put(key, value); }
void Preferences::setFloat(std::string_view key, float value) { put(key, value); }
void Preferences::setText(std::string_view key, std::string_view value) { put(key, std::string(value)); }

void Preferences::remove(std::string_view key) {
    const auto found = table().values.find(key);
    if (found == table().values.end()) return;
    table().changed.emplace(key);
    table().values.erase(found);
}

void Preferences::removeAll() {
    for (const auto& [key, value] : std::exchange(table().values, {})) table().changed.insert(key);
}

void Preferences::save() { table().isMarked = true; }

bool Preferences::saveNow() {
    if (!table().file) return false;
    // The table on the disk is made from what was appended, so changes still in the set would be
    // left out.
    journalChanges();
    return table().file->writeNow();
}

bool Preferences::isRefused() { return table().file && table().file->isRefused(); }

void Preferences::step() {
    if (!table().file) return;
    journalChanges();
    table().file->writeSoon(std::exchange(table().isMarked, false) ? ShortPause : UsualPause);
}

void Preferences::load() {
    // Destroys the old SaveFile first, which waits for a running write and closes the journal
    // before the new one reads the same files. If the new one throws, the table is empty and has
    // no file, so nothing is overwritten.
    table() = {};
    table().file = std::make_unique<SaveFile>();
    for (const auto& [key, saved] : table().file->loaded()) {
        if (const std::optional<Value> value = valueOf(saved))
            table().values.emplace(key, *value);
        else
            logWarning("Preferences", "A damaged value is lost: " + key);
    }
}

void Preferences::close() {
    saveNow();
    // Later changes stay in memory only, and the next load() drops them.
    table().file = nullptr;
}
