// How the table of preferences gets to the disk and back: as lines with check sums, in three files.
//
// What a frame has changed is appended to a journal. That is quick, and outlives the process however it ends.
// Now and then another thread writes the whole table, which replaces the saved one only when it is on the
// disk; so a power cut costs the last second at most. The table before it is kept, for a disk that garbles
// the newest. A save of which nothing can be read is put aside, and the game begins anew.
#pragma once

#include <cstdint>
#include <future>
#include <map>
#include <optional>
#include <set>
#include <string>

class SaveFile {
public:
    struct Value {
        char kind;
        std::string text;
    };
    using Values = std::map<std::string, Value>;
    using Changes = std::map<std::string, std::optional<Value>>;  // none: removed
    using Keys = std::set<std::string>;

    // In the game's folder. Throws where a file is there and can't be read: that player is not a new one.
    SaveFile();
    ~SaveFile();

    const Values& loaded() const { return table_; }  // until something is written

    // All of them outlive the process, or none.
    void append(const Changes& changes);
    // Begins to write the table if it lacks something, and its last writing began that long ago.
    void writeSoon(double pauseSeconds);
    bool writeNow();  // false: the disk refused
    bool isRefused() const { return isRefused_; }

private:
    void load();
    void replay(std::string_view journal);
    void change(const Changes& changes);
    void finishWriting();
    void hearResult(bool isWritten);
    void takeChanges();
    bool writeTable(std::int64_t frame);

    const std::string folder_;
    int journal_ = -1;
    std::size_t journalSize_ = 0;
    Changes unwritten_;
    // Frames with changes are numbered: the last one, the last one in the table on the disk, and in the one
    // on its way.
    std::int64_t frame_ = 0, savedFrame_ = 0, writingFrame_ = 0;
    double lastWriting_ = 0;
    bool isRefused_ = false;

    // These belong to the other thread while it writes.
    Values table_;
    Keys removed_;  // since the table to fall back on
    bool isSavedWhole_ = false;
    std::future<bool> writing_;
};
