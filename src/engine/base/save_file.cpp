#include "engine/base/save_file.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <chrono>
#include <filesystem>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

namespace {

constexpr const char *TableName = "preferences.txt", *PreviousName = "preferences.previous.txt",
                     *JournalName = "preferences.journal.txt";
constexpr std::size_t LongestJournal = 4 << 20;

// Beside the kinds of value: a key that is gone, and the line that closes a table or a frame with its number.
constexpr char Removed = '-', End = '#';

std::string checkSum(std::string_view text) {
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(text.data()), uInt(text.size()));
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08lx", sum);
    return digits;
}

// d3adbeef ["coins","i","120"]
std::string lineOf(const std::string& key, const SaveFile::Value& value, const SaveFile::Keys& removed = {}) {
    Json line = Json::list({key, std::string(1, value.kind), value.text});
    if (!removed.empty()) line.append(Json::List(removed.begin(), removed.end()));
    const std::string content = line.text();
    return checkSum(content) + ' ' + content + '\n';
}

// A table's end names what the one before it still has.
std::string endOf(std::int64_t frame, const SaveFile::Keys& removed = {}) {
    return lineOf("", {End, std::to_string(frame)}, removed);
}

struct Line {
    std::string key;
    SaveFile::Value value;
    SaveFile::Keys removed;

    std::int64_t frame() const { return std::atoll(value.text.c_str()); }
};

// None for one that is damaged.
std::optional<Line> takeLine(std::string_view& rest) {
    const std::string_view line = rest.substr(0, rest.find('\n'));
    rest.remove_prefix(std::min(rest.size(), line.size() + 1));
    const std::string_view content = line.substr(std::min<std::size_t>(line.size(), 9));
    if (line.substr(0, 8) != checkSum(content)) return {};
    try {
        const Json json = Json::parse(content);
        Line result{json[0].asText(), {json[1].asText().c_str()[0], json[2].asText()}};
        for (const Json& key : json[3].items()) result.removed.insert(key.asText());
        return result;
    } catch (const JsonError&) {
        return {};
    }
}

struct Table {
    bool exists = false;
    SaveFile::Values values;
    std::optional<std::int64_t> frame;  // none: its end is missing
    SaveFile::Keys removed;
    int damaged = 0;
};

Table readTable(const char* name) {
    const std::optional<std::string> content = Files::readOrThrow(name);
    Table table{.exists = content.has_value()};
    for (std::string_view rest = content ? std::string_view(*content) : ""; !rest.empty();) {
        const std::optional<Line> line = takeLine(rest);
        if (!line)
            ++table.damaged;
        else if (line->value.kind != End)
            table.values[line->key] = line->value;
        else {
            table.frame = line->frame();
            table.removed = line->removed;
        }
    }
    return table;
}

// Under a name that none has yet, so that a second mishap doesn't cost what the first one left.
void putAside(const std::string& folder) {
    std::string aside;
    for (int number = 1; aside.empty() || std::filesystem::exists(aside); ++number)
        aside = folder + "unreadable save " + std::to_string(number);
    logError("Preferences", "The save can't be read; it is kept in " + aside);
    std::filesystem::create_directory(aside);
    for (const char* name : {TableName, PreviousName, JournalName}) {
        if (Files::exists(name)) std::filesystem::rename(folder + name, aside + '/' + name);
    }
}

double wallSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

SaveFile::SaveFile() : folder_(Files::folder() + "/") { load(); }

SaveFile::~SaveFile() {
    finishWriting();
    if (journal_ >= 0) ::close(journal_);
}

// Half a table would pair new coins with an old level, so one that is cut off gives way to the one before it.
// In one that is merely garbled, only what can't be read is taken from there.
void SaveFile::load() {
    Table newest = readTable(TableName);
    isSavedWhole_ = newest.frame && newest.damaged == 0;
    if (!isSavedWhole_) {
        Table previous = readTable(PreviousName);
        const bool isReadable = !newest.values.empty() || !previous.values.empty() || previous.frame;
        if (!isReadable && newest.damaged + previous.damaged > 0) return putAside(folder_);
        if (newest.damaged > 0)
            logWarning("Preferences", std::to_string(newest.damaged) + " saved values are damaged");
        if (!newest.frame && previous.frame) {
            logWarning("Preferences", "The newest save is not whole; the one before it is taken");
            newest = std::move(previous);
        } else if (newest.damaged > 0) {
            for (const std::string& key : newest.removed) previous.values.erase(key);
            newest.values.merge(previous.values);
            removed_ = std::move(newest.removed);
        }
    }
    table_ = std::move(newest.values);
    frame_ = savedFrame_ = newest.frame.value_or(0);
    replay(Files::readOrThrow(JournalName).value_or(""));
}

// As far as the frames are whole and follow each other. What lies behind that is cut off by the next one
// appended.
void SaveFile::replay(std::string_view journal) {
    Changes changes;
    for (std::string_view rest = journal; !rest.empty();) {
        const std::optional<Line> line = takeLine(rest);
        if (!line) return;
        if (line->value.kind != End) {
            changes[line->key] = line->value.kind == Removed ? std::nullopt : std::optional(line->value);
            continue;
        }
        if (line->frame() > frame_ + 1 || journal[journal.size() - rest.size() - 1] != '\n') return;
        if (line->frame() == frame_ + 1) {
            change(changes);
            ++frame_;
        }
        changes.clear();
        journalSize_ = journal.size() - rest.size();
    }
}

void SaveFile::change(const Changes& changes) {
    for (const auto& [key, value] : changes) {
        if (value) {
            table_[key] = *value;
            removed_.erase(key);
        } else if (table_.erase(key) > 0) {
            removed_.insert(key);
        }
    }
}

// A disk that refuses the journal is found out and reported when the table is written.
void SaveFile::append(const Changes& changes) {
    std::string lines;
    for (const auto& [key, value] : changes) {
        lines += lineOf(key, value.value_or(Value{Removed, {}}));
        unwritten_[key] = value;
    }
    const bool isOpening = journal_ < 0;
    if (isOpening) {
        std::error_code ignored;
        std::filesystem::create_directories(folder_, ignored);
        journal_ = ::open((folder_ + JournalName).c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    }
    const bool isOutdated = savedFrame_ == frame_ && journalSize_ > 0;
    if (isOutdated) journalSize_ = 0;
    lines += endOf(++frame_);
    if ((isOpening || isOutdated) && ::ftruncate(journal_, off_t(journalSize_)) != 0) return;
    if (::pwrite(journal_, lines.data(), lines.size(), off_t(journalSize_)) == ssize_t(lines.size()))
        journalSize_ += lines.size();
}

void SaveFile::writeSoon(double pauseSeconds) {
    if (writing_.valid() && writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    finishWriting();
    if (savedFrame_ == frame_ || wallSeconds() - lastWriting_ < pauseSeconds) return;
    // Where every frame changes something, the table never catches up with the journal unless the game waits.
    if (journalSize_ > LongestJournal) return void(writeNow());
    takeChanges();
    writing_ = std::async(std::launch::async, [this, frame = frame_] { return writeTable(frame); });
}

bool SaveFile::writeNow() {
    finishWriting();
    if (savedFrame_ == frame_ && isSavedWhole_) return true;
    takeChanges();
    hearResult(writeTable(frame_));
    return !isRefused_;
}

void SaveFile::finishWriting() {
    if (writing_.valid()) hearResult(writing_.get());
}

void SaveFile::hearResult(bool isWritten) {
    isRefused_ = !isWritten;
    if (isWritten) savedFrame_ = writingFrame_;
}

void SaveFile::takeChanges() {
    change(std::exchange(unwritten_, {}));
    writingFrame_ = frame_;
    lastWriting_ = wallSeconds();
}

// A damaged table never becomes the one to fall back on.
bool SaveFile::writeTable(std::int64_t frame) {
    std::string content;
    for (const auto& [key, value] : table_) content += lineOf(key, value);
    content += endOf(frame, removed_);
    if (!Files::replace(folder_ + TableName, content, Files::Care::Durable,
                        isSavedWhole_ ? folder_ + PreviousName : ""))
        return false;
    removed_.clear();
    isSavedWhole_ = true;
    return true;
}
