/*
 * Finds a comma-separated list among the advertisement parameters.
 */
#include "publisher/records.h"

#include "framework/helpers/text_list.h"

std::vector<std::string> AdConfig::GetList(std::string_view key, std::vector<std::string> fallback) const {
    for (const MirrorData& each : parameters) {
        // An empty value is passed over, so a later entry with the same key can still count.
        if (each.key == key && !each.value.empty()) return splitAt(',', each.value);
    }
    return fallback;
}
