// The boosts that belong to one board. Bought once in the store, they count whenever that board is loaded.
// One that can't help the player any more isn't sold.
//
// They only set components, which objects/chances.cpp reads. A description is the key of a text with places
// for ${percent} and for the pictures ${object} and ${crate}; each kind has one of its own.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/systems.h"
#include "engine/scene/checked_content.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

class TemporaryUpgradesFeature final : public Feature {
public:
    TemporaryUpgradesFeature();
};

// Takes all their effects back and forgets which are bought, until a board is loaded.
void ResetTemporaryUpgrades();
std::string describe(const TemporaryUpgradeConfig& boost);

// Those that concern one kind of object.
struct ObjectChanceUpgradeConfig : TemporaryUpgradeConfig, CheckedContent {
    std::string ObjectId;
    float Chance = 0;
    FIELDS(TemporaryUpgradeConfig, ObjectId, Chance)

    std::vector<std::string> faults() const override;
    bool IsVisible() const override;
};

// Those whose chance stands in a component of its own, on an entity for each object. Several add up.
template <class Component>
struct ComponentChanceUpgradeConfig : ObjectChanceUpgradeConfig {
    std::string GetIconPath() const final;
    void AddComponent() const final;
    void ResetComponent() const final;
};
extern template struct ComponentChanceUpgradeConfig<DoubleStackChanceComponent>;
extern template struct ComponentChanceUpgradeConfig<FreeDupeChanceComponent>;
extern template struct ComponentChanceUpgradeConfig<XpMultiplierChanceComponent>;

// A merge may add one more item.
struct ChanceToDoubleStackUpgradeConfig final : ComponentChanceUpgradeConfig<DoubleStackChanceComponent> {
    ChanceToDoubleStackUpgradeConfig() { Description = "TapToBuild.Boost.DoubleStack"; }
    FIELDS(ObjectChanceUpgradeConfig)
};

// An evolution may leave a free copy.
struct ChanceToGetFreeDupeUpgradeConfig final : ComponentChanceUpgradeConfig<FreeDupeChanceComponent> {
    ChanceToGetFreeDupeUpgradeConfig() { Description = "TapToBuild.Boost.FreeDupe"; }
    FIELDS(ObjectChanceUpgradeConfig)
};

struct ChanceToMultiplyXpGainUpgradeConfig final : ComponentChanceUpgradeConfig<XpMultiplierChanceComponent> {
    ChanceToMultiplyXpGainUpgradeConfig() { Description = "TapToBuild.Boost.MultiplyXp"; }
    FIELDS(ObjectChanceUpgradeConfig)

    bool IsVisible() const override;
};

// A crate may give that object in the place of its next item.
struct IncreasedSpawnChanceUpgradeConfig final : ObjectChanceUpgradeConfig {
    IncreasedSpawnChanceUpgradeConfig() { Description = "TapToBuild.Boost.SpawnChance"; }
    std::string ResourceNode;
    FIELDS(ObjectChanceUpgradeConfig, ResourceNode)

    std::vector<std::string> faults() const override;
    std::string GetIconPath() const override;
    void AddComponent() const override;
    void ResetComponent() const override;
    bool IsVisible() const override;
};

// Buildings earn more. Offered in the first balancing version only.
struct IncreasedSoftCurrencyGainUpgradeConfig final : TemporaryUpgradeConfig {
    IncreasedSoftCurrencyGainUpgradeConfig() { Description = "TapToBuild.Boost.MoreCoins"; }
    float Multiplier = 1;
    FIELDS(TemporaryUpgradeConfig, Multiplier)

    std::string GetIconPath() const override;
    void Initialize() const override { ResetComponent(); }
    void AddComponent() const override;
    void ResetComponent() const override;
    bool IsVisible() const override;
};

}  // namespace TapToBuild
