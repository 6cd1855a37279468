// What tiles can be beside plain ground: water that takes platforms, and raised land.
#pragma once

#include "engine/core/fields.h"
#include "engine/scene/checked_content.h"
#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

struct TilePlatformLinkConfig : Record {
    std::string TileId, PlatformId;
    FIELDS(Record, TileId, PlatformId)
};

struct PlatformConfig : Record {
    std::string Id;
    std::string BuildableAsset, Asset;  // the templates of the offer and of what is built
    PlatformType Type = PlatformType::Single;
    FIELDS(Record, Id, BuildableAsset, Asset, Type)
};

struct WaterConfig : Record, CheckedContent {
    std::vector<std::string> WaterTiles;
    std::vector<TilePlatformLinkConfig> TilePlatformLinks;
    std::vector<PlatformConfig> PlatformConfigs;
    FIELDS(Record, WaterTiles, TilePlatformLinks, PlatformConfigs)

    bool isWater(const std::string& tileId) const;
    // None where there is no such kind.
    const PlatformConfig* platform(const std::string& id) const;
    const PlatformConfig* platformOn(const std::string& tileId) const;
    std::vector<std::string> faults() const override;
};

struct ElevatedTileConfig : Record {
    float Offset = 0;        // world units
    std::int32_t Level = 0;  // a large object stands on cells of one level
    std::string Id, Asset;
    FIELDS(Record, Offset, Level, Id, Asset)
};

}  // namespace TapToBuild
