#include "engine/base/preferences.h"

#include <zlib.h>

#include <charconv>
#include <map>
#include <variant>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

namespace {

constexpr std::string_view FileName = "preferences.txt";
constexpr double LongestWait = 1;  // seconds until a write that nobody marked is saved

using Value = std::variant<std::int32_t, float, std::string>;
constexpr std::string_view Kinds = "ift";  // in the order of the variant

struct Table {
    std::map<std::string, Value, std::less<>> values;
    bool isChanged = false;
    bool isMarked = false;  // someone asked for a save
    double changedFor = 0;
};

Table& table() {
    static Table& instance = *new Table;
    return instance;
}

template <class T>
const T* find(std::string_view key) {
    const auto found = table().values.find(key);
    return found == table().values.end() ? nullptr : std::get_if<T>(&found->second);
}

void put(std::string_view key, Value value) {
    auto& values = table().values;
    const auto found = values.find(key);
    if (found != values.end() && found->second == value) return;
    if (found == values.end())
        values.emplace(key, std::move(value));
    else
        found->second = std::move(value);
    table().isChanged = true;
}

std::string checkSum(std::string_view line) {
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(line.data()), uInt(line.size()));
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08lx", sum);
    return digits;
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
Value numberIn(std::string_view text) {
    Number number{};
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    if (end != text.data() + text.size()) throw JsonError("not a number");
    return number;
}

// d3adbeef ["coins","i","120"]
std::string lineOf(const std::string& key, const Value& value) {
    const std::string content = Json::list({key, std::string(1, Kinds[value.index()]), textOf(value)}).text();
    return checkSum(content) + ' ' + content + '\n';
}

void readLine(std::string_view line) {
    const std::string_view content = line.substr(std::min<std::size_t>(line.size(), 9));
    if (line.substr(0, 8) != checkSum(content)) throw JsonError("the check sum differs");
    const Json json = Json::parse(content);
    const std::string &key = json[0].asText(), &kind = json[1].asText(), &text = json[2].asText();
    if (kind == "i")
        table().values[key] = numberIn<std::int32_t>(text);
    else if (kind == "f")
        table().values[key] = numberIn<float>(text);
    else
        table().values[key] = text;
}

bool writeTable(Files::Care care) {
    std::string content;
    for (const auto& [key, value] : table().values) content += lineOf(key, value);
    const bool isWritten = Files::write(FileName, content, care);
    table().isChanged = !isWritten;
    table().isMarked = false;
    table().changedFor = 0;
    return isWritten;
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
    table().values.erase(found);
    table().isChanged = true;
}

void Preferences::removeAll() {
    table().isChanged |= !table().values.empty();
    table().values.clear();
}

void Preferences::save() { table().isMarked = true; }

bool Preferences::saveNow() { return writeTable(Files::Care::Durable); }

void Preferences::step(double seconds) {
    if (!table().isChanged) return void(table().isMarked = false);
    table().changedFor += seconds;
    if (table().isMarked || table().changedFor >= LongestWait) writeTable(Files::Care::Quick);
}

void Preferences::load() {
    table() = {};
    const std::string content = Files::read(FileName).value_or("");
    std::string_view rest = content;
    while (!rest.empty()) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
        try {
            readLine(line);
        } catch (const JsonError& fault) {
            logWarning("Preferences", std::string("A damaged value is lost: ") + fault.what());
        }
    }
}
