// Which objects of the journal's chains the player has ever made or uncovered. The set only grows: neither a
// new board nor a new world touches it.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

struct DiscoveredObjectsSaveData : Record {
    std::vector<std::string> Data;
    FIELDS(Record, Data)
};

class DiscoveryFeature final : public Feature {
public:
    DiscoveryFeature();
};

// True the first time. While the board isn't saved, as in the tutorial, there is neither reward nor popup.
bool TryDiscovery(const std::string& objectId);

}  // namespace TapToBuild
