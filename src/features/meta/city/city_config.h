// The towns and their prices. A town goes by a key: its prices are "CityConfig_KEY", its screen is
// "CityView_KEY".
#pragma once

#include "engine/graphics/sprite.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"

class CityConfig final : public DataAsset, public CheckedContent {
public:
    struct ElementConfig : Record {
        std::vector<std::int32_t> upgradeCosts;  // from each level to the next
        FIELDS(Record, upgradeCosts)
    };

    std::int32_t CityReward = 0;
    std::vector<ElementConfig> ElementConfigs;
    FIELDS(DataAsset, CityReward, ElementConfigs)

    static std::string address(const std::string& key) { return "CityConfig_" + key; }
    static std::string viewAddress(const std::string& key) { return "CityView_" + key; }
    static bool exists(const std::string& key);  // with prices and screen

    // None for an element that the town hasn't.
    std::span<const std::int32_t> costsOf(std::int32_t element) const;
    std::vector<std::string> faults() const override;
};

struct ScriptableCityBuildingConfig : Config, CheckedContent {
    static constexpr const char* ShippedCities = "0;1;2;3;4";

    bool CityBuildingEnabled = true, CityBuildingHistoryEnabled = true, CityBuildingShowOffer = true;
    std::int32_t CityUnlockLevel = 11;  // levels behind the player
    float CityCompleteDelay = 1.2f;     // seconds in which the finished town is seen without the overlay
    float CityMaxButtonAlpha = 0.85f;
    std::string CityViewIndices = ShippedCities;          // the keys, in the order in which they are played
    std::int32_t HistoryMinimumCities = 0;                // where there are fewer, locked ones fill the list
    std::vector<std::shared_ptr<Sprite>> CityThumbnails;  // by position

    FIELDS(Config, CityBuildingEnabled, CityBuildingHistoryEnabled, CityBuildingShowOffer, CityUnlockLevel,
           CityCompleteDelay, CityMaxButtonAlpha, CityViewIndices, HistoryMinimumCities, CityThumbnails)
    const char* remote() const override {
        return "CityBuildingEnabled, CityBuildingHistoryEnabled, CityBuildingShowOffer, CityUnlockLevel, "
               "CityViewIndices";
    }

    // Saves count by position, so a town that isn't there leaves its key empty: the server may list one that
    // only a later version has. The last key always names a town, if need be of the shipped list.
    std::vector<std::string> keys() const;
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCityBuildingConfig> CityBuilding{};
}
