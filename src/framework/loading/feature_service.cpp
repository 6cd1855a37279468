/*
 * Holds one feature list, made at first use and never destroyed.
 */
#include "framework/loading/feature_service.h"

std::vector<std::unique_ptr<IFeature>>& FeatureService::GetFeatures() {
    static auto& features = *new std::vector<std::unique_ptr<IFeature>>;
    return features;
}
