// The mode's options in the debug console. They are refused unless a board is on the screen.
#pragma once

#include "components/tap_to_build.h"
#include "device/debug_console.h"
#include "ecs/contexts.h"

namespace TapToBuild {

inline void addCheat(const std::string& topic, std::string name, std::function<void()> act) {
    DebugConsole::option({"TapToBuild " + topic, std::move(name), [act = std::move(act)] {
                              if (!mode().hasLoadedBoard() || mode().isTapToBuildQuitting())
                                  throw std::logic_error("The building mode must be open for that");
                              act();
                          }});
}

}  // namespace TapToBuild
