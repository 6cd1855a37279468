// What developers look at while the game runs: its log, facts about it, and switches to pull.
//
// Any room may register facts and options, also for things that are nowhere linked from a screen. F1 opens
// and closes the console.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/log.h"

struct DebugLine {
    LogLevel level = LogLevel::Info;
    std::string source, text;
};

struct DebugFact {
    std::string category, name, value;
};

struct DebugOption {
    std::string category, name;
    std::function<void()> act = {};                      // a button, or
    std::function<std::string()> read = {};              // a value as text,
    std::function<void(const std::string&)> write = {};  // which may be changed
};

class DebugConsole {
public:
    static const std::deque<DebugLine>& lines();  // the latest thousand; taken in with each frame
    static void information(std::string category, std::string name,
                            std::string value);  // replaces one of that name
    static const std::vector<DebugFact>& facts();
    static void option(DebugOption option);  // likewise
    static const std::vector<DebugOption>& options();

    static void start();
    static void step();
};
