// The season pass: won levels earn tokens, tokens climb a track of free and premium rewards, and the season
// ends. The game runs one, the Easter pass.
#pragma once

#include "ecs/systems.h"

class CoilvaneBattlePassFeature final : public Feature {
public:
    CoilvaneBattlePassFeature();
};

// The rules for all passes that exist when it initializes.
class BattlePassFeature final : public Feature {
public:
    using StartCondition = std::function<bool(const BattlePassEntity&)>;

    // A season starts only when all conditions hold.
    explicit BattlePassFeature(std::vector<StartCondition> conditions);
};
