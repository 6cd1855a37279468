// Chests after every so many won levels. The game's own level provider never opens them; one that is built on
// AbstractDefaultSkinLevelProvider does, and so does the debug console.
#pragma once

#include "ecs/systems.h"
#include "features/flow/level/level_provider.h"

class ChestsFeature final : public Feature {
public:
    ChestsFeature();
};

// Ends a won normal level with the chests when they are due, or else with the skin that is being filled.
class AbstractDefaultSkinLevelProvider : public CustomLevelProvider {
public:
    void OnLevelComplete() override;

protected:
    void OpenDefaultCompletePopup(std::string popup);
};
