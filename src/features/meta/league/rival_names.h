// The names of rivals who don't exist. The league's go by given names and handles, the race's by given names.
#pragma once

#include "engine/scene/checked_content.h"
#include "engine/scene/data_asset.h"
#include "framework/helpers/random_service.h"

struct RivalNames final : DataAsset, CheckedContent {
    std::vector<std::string> Female, Male, Handles;  // what stands twice is drawn twice as often
    std::int32_t MaleHandles = 0;                    // so many of the first ones are also taken by men
    FIELDS(DataAsset, Female, Male, Handles, MaleHandles)

    std::vector<std::string> faults() const override;
};

// An odd gender is male.
struct LeaderboardNameGenerator {
    static std::string GetName(Random& random = RandomService::Game);
    static std::string GetName(std::int32_t gender, Random& random = RandomService::Game);
};

struct NameGenerator {
    static std::string GetName();
    static std::string GetName(std::int32_t gender);
};
