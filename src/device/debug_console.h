// What developers look at while the game runs: its log, facts about it, and switches to pull.
//
// Any room may register facts and options, also for things that no screen leads to. DebugScreen shows them.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/log.h"

struct DebugLine {
    LogLevel level = LogLevel::Info;
    std::string source, text;
};

struct DebugFact {
    std::string category, name, value;
};

struct DebugOption {
    std::string category, name;
    std::function<void()> act = {};                      // may throw
    std::function<std::string()> read = {};              // a value to show beside the name, if there is one
    std::function<void(const std::string&)> write = {};  // takes what was typed as the new value; may throw
};

class DebugConsole {
public:
    static const std::deque<DebugLine>& lines();  // the latest thousand; taken in with each frame
    static void information(std::string category, std::string name,
                            std::string value);  // replaces one of that name
    static const std::vector<DebugFact>& facts();
    static void option(DebugOption option);  // likewise
    static const std::vector<DebugOption>& options();
    // What was typed for an option, a number from `least` to 2147483646. Refuses anything else.
    static std::int32_t number(const std::string& typed, std::int32_t least = 1);
    // Options that belong together, made anew each time they are shown.
    using Page = std::function<std::vector<DebugOption>()>;
    static void page(std::string title, Page page);  // likewise
    static const std::map<std::string, Page>& pages();

    static void start();
    static void step();
};
