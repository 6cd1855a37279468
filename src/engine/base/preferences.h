// Small values that outlast a run: one table of whole numbers, floats and texts for everyone.
//
// A write is seen by every reader at once. With the next step(), when the game's rules have run, it is safe
// from the end of the process, together with all others since the last one. It is safe from a power cut
// within a second, sooner after save(), and before saveNow() returns. Reading creates nothing. A value is
// read back as the kind that was written; asked for as another kind it is absent, so the fallback holds.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Preferences {
public:
    static bool has(std::string_view key);
    static std::int32_t getInt(std::string_view key, std::int32_t fallback = 0);
    static float getFloat(std::string_view key, float fallback = 0);
    static std::string getText(std::string_view key, std::string_view fallback = {});
    struct Entry {
        std::string key;
        enum Kind { Integer, Float, Text } kind;
        std::string text;  // the value, whatever its kind
    };
    static std::vector<Entry> all();  // in the order of their keys

    static void setInt(std::string_view key, std::int32_t value);
    static void setFloat(std::string_view key, float value);
    static void setText(std::string_view key, std::string_view value);
    static void remove(std::string_view key);
    static void removeAll();

    static void save();
    static bool saveNow();    // false: the disk refused; the values stay in memory and are tried again
    static bool isRefused();  // when it was written to last

    static void load();   // replaces the table by what the disk holds; throws where that can't be read
    static void step();   // in each frame
    static void close();  // saves, and leaves the disk alone until the next load
};
