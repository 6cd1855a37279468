/*
 * Looks up water tiles and platforms in the configured lists by linear search; the first match
 * counts, and the pointers returned lead into the lists themselves.
 */
#include "taptobuild/board/terrain_config.h"

namespace TapToBuild {

bool WaterConfig::isWater(const std::string& tileId) const { return std::ranges::count(WaterTiles, tileId); }

const PlatformConfig* WaterConfig::platform(const std::string& id) const {
    const auto found = std::ranges::find(PlatformConfigs, id, &PlatformConfig::Id);
    return found == PlatformConfigs.end() ? nullptr : &*found;
}

// None, too, when the link names a platform that isn't listed.
const PlatformConfig* WaterConfig::platformOn(const std::string& tileId) const {
    const auto link = std::ranges::find(TilePlatformLinks, tileId, &TilePlatformLinkConfig::TileId);
    return link == TilePlatformLinks.end() ? nullptr : platform(link->PlatformId);
}

}  // namespace TapToBuild
