// What players may do about their data. The server lists it each time, one button an entry.
#pragma once

#include "engine/core/task.h"

class VimbelSettings {
public:
    static Task<> ShowSettingsView();
    static Task<> PinRequest();  // a number with which the player asks the publisher for the stored data
};
