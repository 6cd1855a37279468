// Settings that defend themselves: a value from the server that adds to their faults is refused, and the last
// good one stays. Their faults() may read no other settings, since it is asked while they load.
#pragma once

#include "engine/scene/checked_content.h"

struct GuardedConfig : CheckedContent {
protected:
    ~GuardedConfig() = default;
};
