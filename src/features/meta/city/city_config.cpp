/*
 * Looks up towns and their prices by key and checks the configured data. A key counts as a town
 * only if both its price asset and its screen exist, and keys() and the list's faults() share that
 * test.
 */
#include "features/meta/city/city_config.h"

#include "engine/scene/addressables.h"
#include "engine/scene/template.h"
#include "framework/helpers/text_list.h"

bool CityConfig::exists(const std::string& key) {
    return Addressables::exists<CityConfig>(address(key)) && Addressables::exists<Template>(viewAddress(key));
}

std::span<const std::int32_t> CityConfig::costsOf(std::int32_t element) const {
    if (element < 0 || element >= std::ssize(ElementConfigs)) return {};
    return ElementConfigs[std::size_t(element)].upgradeCosts;
}

std::vector<std::string> CityConfig::faults() const {
    std::vector<std::string> found;
    if (CityReward < 0) found.push_back("the reward is negative");
    if (ElementConfigs.empty()) found.push_back("there is nothing to build");
    for (std::int32_t element = 0; element < std::ssize(ElementConfigs); ++element) {
        const std::span<const std::int32_t> costs = costsOf(element);
        // The empty case is tested first because ranges::min needs at least one value.
        if (costs.empty() || std::ranges::min(costs) <= 0)
            found.push_back(format("element {0} needs prices above 0", element));
    }
    return found;
}

std::vector<std::string> ScriptableCityBuildingConfig::keys() const {
    std::vector<std::string> listed = splitAt(';', CityViewIndices);
    for (std::string& key : listed) {
        // Emptied rather than erased, so later towns keep their positions. If 9 and 7 don't exist,
        // "0;9;1;7" gives "0", "" and "1": the gap stays and only the tail is trimmed.
        if (!CityConfig::exists(key)) key.clear();
    }
    while (!listed.empty() && listed.back().empty()) listed.pop_back();
    if (!listed.empty()) return listed;
    logWarning("City", format("CityViewIndices \"{0}\" names no town", CityViewIndices));
    return splitAt(';', ShippedCities);
}

std::vector<std::string> ScriptableCityBuildingConfig::faults() const {
    std::vector<std::string> found;
    const std::vector<std::string> listed = splitAt(';', CityViewIndices);
    for (const std::string& key : listed) {
        if (!CityConfig::exists(key)) found.push_back(format("town \"{0}\" lacks prices or a screen", key));
    }
    // Missing towns count too, since thumbnails go by position in the list.
    if (CityThumbnails.size() < listed.size()) found.push_back("there are more towns than thumbnails");
    return found;
}
