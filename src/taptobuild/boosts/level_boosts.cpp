/*
 * Turns the boosts of the loaded board into entities, prices them, sells them and applies what was
 * bought. Loading a board rebuilds the map from SaveKey to config and one entity for each key; the
 * systems after that look configs up in this map, so map and entities must be renewed together. A
 * boost gets a cost while its config is visible, loses it on payment and becomes active. Becoming
 * active adds its effect and stores the purchase, and the stored mark makes it active again at the
 * next load, so effects are rebuilt and not saved.
 */
#include "taptobuild/boosts/level_boosts.h"

#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/objects/spawn_options.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/balancing.h"
#include "taptobuild/shell/fault_list.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

// A new entity comes back empty, so the caller must put a component on it at once, or later
// lookups won't find it.
static TapToBuildEntity& orNew(TapToBuildEntity* holder) { return holder ? *holder : mode().CreateEntity(); }

// Null is allowed, because a reset also reaches objects for which no boost has set a chance. The
// whole entity goes, so it may hold nothing but the chance.
static void destroy(TapToBuildEntity* holder) {
    if (holder) holder->Destroy();
}

// How a component's chances are reached, and the picture of the boosts that raise them.
template <class Component>
struct ChanceKind {
    // Gives null while no boost has set a chance for the object.
    TapToBuildEntity* (*find)(TapToBuildContext&, const std::string& objectId);
    // For an entity that find has returned, since a new one lacks the component.
    Component& (TapToBuildEntity::*read)() const;
    void (TapToBuildEntity::*replace)(const std::string& objectId, float chance);
    // A pointer to the member and not the text itself, so the effects config is read when a
    // picture is wanted and not while these constants are set up.
    std::string ScriptableTapToBuildEffectsConfig::* picture;
};
// Has no values of its own. Each component needs a specialization, which must stand before the
// explicit instantiations that use it.
template <class Component>
static const ChanceKind<Component> kindOf;
template <>
const ChanceKind<DoubleStackChanceComponent> kindOf<DoubleStackChanceComponent>{
    &GetEntityWithDoubleStackChance, &TapToBuildEntity::doubleStackChance,
    &TapToBuildEntity::ReplaceDoubleStackChance, &ScriptableTapToBuildEffectsConfig::DoubleStackSprite};
template <>
const ChanceKind<FreeDupeChanceComponent> kindOf<FreeDupeChanceComponent>{
    &GetEntityWithFreeDupeChance, &TapToBuildEntity::freeDupeChance, &TapToBuildEntity::ReplaceFreeDupeChance,
    &ScriptableTapToBuildEffectsConfig::FreeDupeSprite};
template <>
const ChanceKind<XpMultiplierChanceComponent> kindOf<XpMultiplierChanceComponent>{
    &GetEntityWithXpMultiplierChance, &TapToBuildEntity::xpMultiplierChance,
    &TapToBuildEntity::ReplaceXpMultiplierChance, &ScriptableTapToBuildEffectsConfig::XpMultiplierSprite};

template <class Component>
std::string ComponentChanceUpgradeConfig<Component>::GetIconPath() const {
    return (*Configs::TapToBuildEffects).*kindOf<Component>.picture;
}

// Adds to what is there: boosts of 0.1 and 0.15 for one object leave a chance of 0.25. Calling it
// twice for one boost would therefore count that boost twice.
template <class Component>
void ComponentChanceUpgradeConfig<Component>::AddComponent() const {
    const auto& [find, read, replace, picture] = kindOf<Component>;
    TapToBuildEntity* held = find(mode(), ObjectId);
    (orNew(held).*replace)(ObjectId, Chance + (held ? (held->*read)().Chance : 0));
}

// Takes away the sum for the object and not just this boost's share. That suits
// ResetTemporaryUpgrades, which takes back every boost of the map; a second boost for the same
// object then finds nothing and does nothing.
template <class Component>
void ComponentChanceUpgradeConfig<Component>::ResetComponent() const {
    destroy(kindOf<Component>.find(mode(), ObjectId));
}

// The header declares these three as extern, so other sources rely on the members being generated
// here. A further component needs a line in both places.
template struct ComponentChanceUpgradeConfig<DoubleStackChanceComponent>;
template struct ComponentChanceUpgradeConfig<FreeDupeChanceComponent>;
template struct ComponentChanceUpgradeConfig<XpMultiplierChanceComponent>;

std::string IncreasedSpawnChanceUpgradeConfig::GetIconPath() const {
    return Configs::TapToBuildEffects->SpawnChanceSprite;
}
std::string IncreasedSoftCurrencyGainUpgradeConfig::GetIconPath() const {
    return Configs::TapToBuildEffects->CoinMultiplierSprite;
}

void IncreasedSpawnChanceUpgradeConfig::AddComponent() const {
    // Looked up by the crate and not by the object, so boosts for one crate share an entity and
    // their chances add up.
    TapToBuildEntity* held = GetEntityWithSpawnChance(mode(), ResourceNode);
    orNew(held).ReplaceSpawnChance(ResourceNode, ObjectId, Chance + (held ? held->spawnChance().Chance : 0));
}

void IncreasedSpawnChanceUpgradeConfig::ResetComponent() const {
    destroy(GetEntityWithSpawnChance(mode(), ResourceNode));
}

void IncreasedSoftCurrencyGainUpgradeConfig::AddComponent() const {
    // The component holds what is added to the normal gain, so 0 means no change. A Multiplier of
    // 1.5 gives 0.5, and a second one of 1.25 makes it 0.75.
    const float extra = mode().hasSoftCurrencyMultiplier() ? mode().softCurrencyMultiplier().Value : 0;
    mode().ReplaceSoftCurrencyMultiplier(extra + Multiplier - 1);
}

void IncreasedSoftCurrencyGainUpgradeConfig::ResetComponent() const {
    // Set to 0 and not removed. As Initialize calls this too, the component exists from the time
    // the boost's entity is made.
    mode().ReplaceSoftCurrencyMultiplier(0);
}

bool ObjectChanceUpgradeConfig::IsVisible() const { return isObjectToCome(ObjectId); }
bool ChanceToMultiplyXpGainUpgradeConfig::IsVisible() const {
    return ObjectChanceUpgradeConfig::IsVisible() && CanGainXp();
}
bool IncreasedSpawnChanceUpgradeConfig::IsVisible() const { return isCrateToCome(ResourceNode); }
bool IncreasedSoftCurrencyGainUpgradeConfig::IsVisible() const {
    return Configs::TapToBuildBalancingTest->versionInForce() == 0;
}

std::vector<std::string> ObjectChanceUpgradeConfig::faults() const {
    const auto& objects = Configs::TapToBuildBoardObject->BoardObjects;
    FaultList found;
    found.expect(std::ranges::count(objects, ObjectId, &BoardObjectConfig::Id) > 0,
                 SaveKey + ": there is no object " + ObjectId);
    // A share and not a percentage: 0.25 passes, while 25 and 0 are reported.
    found.expect(Chance > 0 && Chance <= 1, SaveKey + ": its Chance must lie above 0, up to 1");
    return found;
}

std::vector<std::string> IncreasedSpawnChanceUpgradeConfig::faults() const {
    const auto& crates = Configs::TapToBuildBoardObject->ResourceNodes;
    // Starts with the faults of the base, so a wrong object and a wrong crate are reported
    // together.
    FaultList found{ObjectChanceUpgradeConfig::faults()};
    found.expect(std::ranges::count(crates, ResourceNode, &ResourceNodeObjectConfig::Id) > 0,
                 SaveKey + ": there is no crate " + ResourceNode);
    return found;
}

// A picture in a text brings room of its own.
static void dropSpacesAround(std::string& text, const std::string& placeholder) {
    // Looks at the first occurrence alone and takes at most one space from each side: "a ${crate}
    // b" becomes "a${crate}b".
    const std::size_t start = text.find(placeholder);
    if (start == std::string::npos) return;
    // The space behind goes first, because erasing the one in front would move the placeholder and
    // make start wrong.
    if (text.substr(start + placeholder.size()).starts_with(' ')) text.erase(start + placeholder.size(), 1);
    if (start > 0 && text[start - 1] == ' ') text.erase(start - 1, 1);
}

// The kinds are tested one after the other and not as alternatives. A spawn chance boost is also
// an object chance boost, so it fills its crate, its share and its object.
std::string describe(const TemporaryUpgradeConfig& boost) {
    std::string text = Localization::find(boost.Description);
    const auto fillShare = [&](float share) { fillPlaceholder(text, "percent", toDecimal(share * 100)); };
    const auto fillPicture = [&](const char* place, const std::string& objectId) {
        const BoardObjectConfig* object = findObject(objectId);
        const std::shared_ptr<Sprite> picture = object ? object->sprite() : nullptr;
        // The format yields the placeholder itself, such as ${crate}. This must happen before the
        // filling, which takes away the mark by which the spaces are found. Without a picture the
        // id is written as a word and keeps its spaces.
        if (picture) dropSpacesAround(text, format("${{{0}}}", place));
        fillPlaceholder(text, place,
                        picture ? format("<voffset=-0.15em><size=210%><sprite name=\"{0}\"></size></voffset>",
                                         picture->address())
                                : objectId);
    };
    if (const auto* coins = dynamic_cast<const IncreasedSoftCurrencyGainUpgradeConfig*>(&boost))
        fillShare(coins->Multiplier - 1);
    if (const auto* spawn = dynamic_cast<const IncreasedSpawnChanceUpgradeConfig*>(&boost))
        fillPicture("crate", spawn->ResourceNode);
    if (const auto* chance = dynamic_cast<const ObjectChanceUpgradeConfig*>(&boost)) {
        fillShare(chance->Chance);
        fillPicture("object", chance->ObjectId);
    }
    return text;
}

void ResetTemporaryUpgrades() {
    if (mode().hasTemporaryUpgradeConfigMap()) {
        // Goes through the old map, since its configs know which components they have set. The map
        // shares ownership of them, so they are still there when another board has taken the place
        // of theirs.
        for (const auto& [key, config] : *mode().temporaryUpgradeConfigMap().Value) config->ResetComponent();
    }
    for (TapToBuildEntity& boost : mode().GetEntities(M::TemporaryUpgrade())) boost.Destroy();
    const auto byKey = std::make_shared<std::map<std::string, std::shared_ptr<TemporaryUpgradeConfig>>>();
    if (mode().hasLoadedBoard()) {
        for (const auto& config : loadedBoard().Boosts) {
            // The first config with a key stays in the map and a later one is merely logged. Empty
            // entries are passed over.
            if (config && !byKey->emplace(config->SaveKey, config).second)
                logWarning("TapToBuild", "Two boosts are stored as " + config->SaveKey);
        }
    }
    // Set even without a board, then as an empty map.
    mode().ReplaceTemporaryUpgradeConfigMap(byKey);
}

namespace {

struct RefreshTemporaryUpgradesSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    RefreshTemporaryUpgradesSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Trigger() override {
        ResetTemporaryUpgrades();
        if (!mode().hasLoadedBoard()) return;
        for (const auto& config : loadedBoard().Boosts) {
            // The lookup keeps a repeated SaveKey from getting a second entity, which would add
            // the effect of the first config twice.
            if (config && !GetEntityWithTemporaryUpgrade(mode(), config->SaveKey)) create(*config);
        }
    }

private:
    void create(const TemporaryUpgradeConfig& config) {
        // Initialize may reset a component, which is harmless here: the effects of this load are
        // added later, by ActivateTemporaryUpgradesSystem.
        config.Initialize();
        TapToBuildEntity& boost = mode().CreateEntity();
        boost.AddTemporaryUpgrade(config.SaveKey);
        // A stored purchase takes the same way from here as a new one, through the Active trigger.
        // Any other boost waits for a price.
        boost.isActive(PlayerPrefs::GetInt(config.boughtKey()) != 0);
    }
};

// One that the store doesn't list has no price, and so no marker promises it.
struct PriceTemporaryUpgradesSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    PriceTemporaryUpgradesSystem()
        : UnfilteredReactiveSystem(
              mode(), {M::LoadedBoard().Added(), M::PlayerLevel().Added(), M::BeaconOrder().Added()}) {}

    void Trigger() override {
        if (!mode().hasLoadedBoard()) return;
        // Bought boosts are left out, or they would be put on sale again.
        for (TapToBuildEntity& boost : mode().GetEntities(M::TemporaryUpgrade().NoneOf(M::Active()))) {
            const auto& config = mode().temporaryUpgradeConfigMap().Value->at(boost.temporaryUpgrade().Value);
            const bool isForSale = config->IsVisible();
            // Acts on a change alone, so a cost that has been set stays as it is while the boost
            // remains visible.
            if (isForSale == boost.hasUpgradeCost()) continue;
            if (isForSale) {
                boost.AddUpgradeCost(config->Currency, config->GetCost());
            } else {
                boost.RemoveUpgradeCost();
                boost.isAffordable(false);
            }
        }
    }
};

struct PurchaseTemporaryUpgradesSystem final : ReactiveSystem<TapToBuildEntity> {
    PurchaseTemporaryUpgradesSystem() : ReactiveSystem(mode(), {M::RequestStoreBoostPurchase().Added()}) {}

    // The cost is the sign that a boost is for sale. A request for one that is bought or hidden
    // ends here, before any payment.
    bool Filter(TapToBuildEntity& boost) override {
        return boost.hasTemporaryUpgrade() && boost.hasUpgradeCost();
    }
    void Execute(Entities wanted) override {
        for (TapToBuildEntity& boost : wanted) {
            const std::string key = boost.temporaryUpgrade().Value;
            // A refused payment leaves the boost priced and inactive, so it can be asked for
            // again.
            if (!tryPay({boost.upgradeCost().Type, boost.upgradeCost().Value, "level_boosts", key})) continue;
            boost.isActive(true);
            boost.RemoveUpgradeCost();
            boost.isAffordable(false);
            TrackBoostUpgrade(key);
        }
    }
};

struct ActivateTemporaryUpgradesSystem final : ReactiveSystem<TapToBuildEntity> {
    ActivateTemporaryUpgradesSystem() : ReactiveSystem(mode(), {M::Active().Added()}) {}

    bool Filter(TapToBuildEntity& boost) override { return boost.hasTemporaryUpgrade() && boost.isActive(); }
    void Execute(Entities bought) override {
        for (const TapToBuildEntity& boost : bought) {
            const auto& config = mode().temporaryUpgradeConfigMap().Value->at(boost.temporaryUpgrade().Value);
            // Reached by purchases and by restored boosts alike. It has to run once for each boost
            // and load, as the effects add up.
            config->AddComponent();
            PlayerPrefs::SetInt(config->boughtKey(), 1);
        }
    }
};

}  // namespace

// A purchase is activated and stored in the pass in which it is paid.
TemporaryUpgradesFeature::TemporaryUpgradesFeature() {
    // Comes first, because the others look configs up in the map that it builds. Pricing follows
    // it and so already sees which boosts are bought.
    Add<RefreshTemporaryUpgradesSystem>();
    Add<PriceTemporaryUpgradesSystem>();
    Add<PurchaseTemporaryUpgradesSystem>();
    Add<ActivateTemporaryUpgradesSystem>();
}

}  // namespace TapToBuild
