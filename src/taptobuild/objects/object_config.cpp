/*
 * Answers questions about objects from the settings. RefreshConfigMap copies the lists into maps
 * on the mode's context, and the find functions, grownTo and configOf read only those, so it has
 * to run before them. Loot and building levels are worked out from the records themselves.
 */
#include "taptobuild/objects/object_config.h"

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "engine/graphics/sprite.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/sequences.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

std::shared_ptr<Sprite> BoardObjectConfig::sprite() const {
    const std::string& address = SpriteAssetReference.address();
    return address.empty() ? nullptr : AssetLibrary::load<Sprite>(address);
}

// Shared by GetLoot, which writes the entry, and hardCurrencyOf, which reads it back, so that the
// two can't drift apart.
static constexpr std::string_view HardCurrencyLoot = "HardCurrency:";

std::int64_t hardCurrencyOf(std::string_view lootItem) {
    if (!lootItem.starts_with(HardCurrencyLoot)) return 0;
    // "HardCurrency:5" gives 5; a remainder that is no number gives 0, like any other item.
    return parseInteger(lootItem.substr(HardCurrencyLoot.size())).value_or(0);
}

std::vector<std::string> ResourceNodeLootObjectConfig::GetLoot() const {
    std::vector<std::string> loot;
    const auto add = [&](const GuaranteedLootObjectConfig& part) {
        // An amount of 3 becomes three entries with the same id; 0 or less adds none.
        for (int i = 0; i < part.ContainedObjectAmount; ++i) loot.push_back(part.ContainedObjectId);
    };
    for (const GuaranteedLootObjectConfig& part : GuaranteedLootObjects) add(part);
    for (const ChanceLootObjectConfig& part : ChanceLootObjects) {
        // One draw decides on the whole part, so its full amount drops or nothing does.
        if (RandomService::Game.chance(part.ContainedObjectDropChance)) add(part.GuaranteedLoot);
    }
    if (HardCurrency) loot.push_back(std::string(HardCurrencyLoot) + toText(*HardCurrency));
    return loot;
}

const IdleObjectLevelConfig& IdleObjectConfig::GetLevel(int level) const {
    // Static because a reference to it is returned. It stands in for a building without levels,
    // which would have no element to clamp to.
    static const IdleObjectLevelConfig earnsNothing;
    return Levels.empty() ? earnsNothing : *GetAtIndexClamped(Levels, level);
}

int IdleObjectConfig::StarLevelsFilled(int level) const {
    if (Levels.empty()) return 0;
    // The end of the range is the address just behind the clamped level, so the level itself is
    // counted. This holds only while GetLevel returns an element of Levels, which is why an empty
    // list must leave earlier.
    return int(std::count_if(Levels.data(), &GetLevel(level) + 1, [](auto& each) { return each.Star; }));
}

float IdleObjectConfig::GetProgress(int level) const {
    // Also guarantees that a next level exists, so the divisor below is at least 1.
    if (isLast(level)) return 1;
    // Searches back from the level itself but forward from the one after it, so a level with a
    // star starts again at 0. With stars on 1 and 4, level 2 gives (2 - 1) / (4 - 1), a third.
    // Where no star is found, the first or the last level takes its place.
    int previous = level, next = level + 1;
    while (previous > 0 && !GetLevel(previous).Star) --previous;
    while (!isLast(next) && !GetLevel(next).Star) ++next;
    return float(level - previous) / float(next - previous);
}

std::string GetBoardObjectSpritePath(const std::string& name) {
    return Configs::TapToBuildBoard->SpritesFolderPath + name;
}

std::string GetBoardObjectPrefabPath(const std::string& name) {
    return Configs::TapToBuildBoard->ObjectsFolderPath + name;
}

// The map has copies, because the settings go before the mode's last views do.
template <class T, class Key>
static auto mapped(const std::vector<T>& records, Key T::* key) {
    auto map = std::make_shared<std::map<Key, std::shared_ptr<T>>>();
    for (const T& record : records) (*map)[record.*key] = std::make_shared<T>(record);
    return map;
}

void RefreshConfigMap() {
    using Ids = std::unordered_set<std::string>;
    const ScriptableTapToBuildBoardObjectConfig& config = *Configs::TapToBuildBoardObject;
    const auto& barrenTypes = Configs::TapToBuild->IapCrates().TypesThatDoNotSpawnIapCrates;
    auto inJournal = std::make_shared<Ids>();
    for (const DisplayedMergeChainConfig& chain : config.DisplayedMergeChains)
        inJournal->insert(chain.ObjectIds.begin(), chain.ObjectIds.end());
    // Blank entries of a chain must not count as an object in the journal.
    inJournal->erase("");

    mode().ReplaceConfigMap(mapped(config.BoardObjects, &BoardObjectConfig::Id),
                            mapped(config.TileObjects, &TileObjectConfig::Id),
                            mapped(config.ResourceNodes, &ResourceNodeObjectConfig::Id),
                            mapped(config.Merges, &MergeConfig::SourceId),
                            mapped(Configs::TapToBuildLoot->Loot, &ResourceNodeLootObjectConfig::Id),
                            std::make_shared<Ids>(barrenTypes.begin(), barrenTypes.end()), inJournal,
                            mapped(config.Evolutions, &EvolutionRewardConfig::Level));
}

template <class Map>
static auto* found(const Map& map, const std::string& id) {
    // Uses find, so an unknown id adds nothing to the map. The result belongs to the map and
    // shouldn't be kept across a RefreshConfigMap.
    const auto entry = map->find(id);
    return entry == map->end() ? nullptr : entry->second.get();
}

const BoardObjectConfig* findObject(const std::string& objectId) {
    return found(mode().configMap().BoardObjectConfigs, objectId);
}

const MergeConfig* findMerge(const std::string& objectId) {
    return found(mode().configMap().MergeConfigs, objectId);
}

const ResourceNodeObjectConfig* findResourceNode(const std::string& objectId) {
    return found(mode().configMap().ResourceNodeObjectConfigs, objectId);
}

const ResourceNodeLootObjectConfig* findLoot(const std::string& lootId) {
    return found(mode().configMap().ResourceNodeObjectLootConfigs, lootId);
}

// Follows the merges upward until the level is reached. The object itself is returned if it has
// that level already; a lower level than its own gives none.
const BoardObjectConfig* grownTo(const BoardObjectConfig& object, int level) {
    const BoardObjectConfig* grown = &object;
    while (grown && grown->Level < level) {
        const MergeConfig* merge = findMerge(grown->Id);
        const BoardObjectConfig* next = merge ? findObject(merge->EvolutionId) : nullptr;
        // Each step must raise the level, or a chain that leads back into itself would never end.
        grown = next && next->Level > grown->Level ? next : nullptr;
    }
    // A chain may skip a level: from 2 straight to 4 the walk stops at 4, and asking for 3 gives
    // none.
    return grown && grown->Level == level ? grown : nullptr;
}

const BoardObjectConfig& configOf(const TapToBuildEntity& object) {
    // Throws for an id without a record, where findObject would return none.
    return *mode().configMap().BoardObjectConfigs->at(object.objectId().Value);
}

}  // namespace TapToBuild
