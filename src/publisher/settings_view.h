// What the player may do about his data. The server lists it each time, one button an entry.
#pragma once

#include "engine/core/task.h"

class VimbelSettings {
public:
    static Task<> ShowSettingsView();
    static Task<> PinRequest();  // a number with which he asks the publisher for his data
};
