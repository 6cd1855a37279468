// Everything that the mode tells analytics.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

// What happened during one visit.
struct TrackingData {
    float StartTime = 0;  // of the playtime
    int CratesSpawned = 0, ObjectsSpawned = 0, ObjectsMerged = 0, ObjectsEvolved = 0;
};

int CurrentBoardIndex();  // from 1, in its world or among the events
// Soft currency is reported by its number of digits.
std::int64_t CurrencyToLong(TapToBuildCurrencyType type, const BigInteger& amount);

void TrackPlayerState(const std::string& trigger);
void TrackEvolutionDiscovery(const std::string& itemType, int itemLevel);
void TrackCurrencyReceived(TapToBuildCurrencyType type, const std::string& location,
                           const std::string& details, const BigInteger& amount, const BigInteger& balance);
void TrackCurrencySpent(TapToBuildCurrencyType type, const std::string& location, const std::string& details,
                        const BigInteger& amount, const BigInteger& balance);
void TrackCurrencyBalance(TapToBuildCurrencyType type, const BigInteger& balance);
void TrackBoardStart();
// Indexes and levels count from 0 here.
void TrackBoardComplete(int index);
void TrackBuildingUpgrade(const std::string& type, int level);
void TrackTierUpgrade(const std::string& type, int level);
void TrackBoostUpgrade(const std::string& boost);
void TrackRewardedVideoFunnel(const std::string& location, const std::string& details);

class TrackingFeature final : public Feature {
public:
    TrackingFeature();
};

}  // namespace TapToBuild
