// The debug console, as developers use it.
#pragma once

#include "device/debug_console.h"

// Uses the option of that name, or types a new value for it.
inline void pull(std::string_view name, const std::string& typed = {}) {
    const std::vector<DebugOption>& all = DebugConsole::options();
    const auto found = std::ranges::find(all, name, &DebugOption::name);
    ASSERT_NE(found, all.end()) << name;
    const DebugOption option = *found;  // a copy, since using it may add others
    if (typed.empty())
        option.act();
    else
        option.write(typed);
}
