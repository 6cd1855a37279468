// The debug console, as developers use it.
#pragma once

#include "device/debug_console.h"

// By its name; one that takes a value has that typed over its own.
inline void pull(std::string_view name, const std::string& typed = {}) {
    const std::vector<DebugOption>& all = DebugConsole::options();
    const auto found = std::ranges::find(all, name, &DebugOption::name);
    ASSERT_NE(found, all.end()) << name;
    const DebugOption option = *found;  // it may add others
    if (typed.empty())
        option.act();
    else
        option.write(typed);
}
