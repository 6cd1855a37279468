// Experts are collected for good. Those in the roster (its stored name is "Roaster") lend their skills to
// every board; the others wait in the collection.
//
// An expert has one to three skills, which is his rarity. The last skill of a rare or epic one needs company
// in the roster. The skills' totals stand in unique components, which the rules of the board read.
#pragma once

#include "ecs/systems.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"

namespace TapToBuild {

enum class ExpertSkillType : std::int32_t {
    IncreaseGoldProfitFromHouses,
    ChanceToDoubleXpFromMerges,
    ChanceToDoubleStackItemsOnMerge,
    ChanceToDuplicateItemsOnMerge,
    ChanceToSpawnHigherLevelItem,
    ChanceToInstantLevelUpItemsOnStack
};
inline const char* enumNames(ExpertSkillType) {
    return "IncreaseGoldProfitFromHouses, ChanceToDoubleXpFromMerges, ChanceToDoubleStackItemsOnMerge, "
           "ChanceToDuplicateItemsOnMerge, ChanceToSpawnHigherLevelItem, ChanceToInstantLevelUpItemsOnStack";
}

// So many experts of that id must be in the roster; without an id there is no condition.
struct ExpertSkillConditionData : Record {
    std::string Id;
    std::int32_t Amount = 0;
    bool IsUnlocked = true;
    FIELDS(Record, Id, Amount, IsUnlocked)
};

struct ExpertSkillData : Record {
    ExpertSkillType SkillType = ExpertSkillType::IncreaseGoldProfitFromHouses;
    ExpertSkillConditionData SkillConditionData;
    float Chance = 0;  // 0.1 is 10 %
    FIELDS(Record, SkillType, SkillConditionData, Chance)
};

struct ExpertRoasterData : Record {
    std::string ExpertId;  // none: a free slot
    std::vector<TapToBuild::ExpertSkillData> ExpertSkillData;
    FIELDS(Record, ExpertId, ExpertSkillData)

    bool isEmpty() const { return ExpertId.empty(); }
};

using Experts = std::vector<std::shared_ptr<ExpertRoasterData>>;

struct SavedExperts : Record {
    Experts Value;
    FIELDS(Record, Value)
};

struct ExpertDataMapping : Record {
    std::string Id;
    std::string Name;  // a text's key
    std::shared_ptr<::Sprite> Sprite;
    FIELDS(Record, Id, Name, Sprite)
};

struct ExpertSkillDataMapping : Record {
    ExpertSkillType SkillType = ExpertSkillType::IncreaseGoldProfitFromHouses;
    std::string Description;  // the key of a text with ${chance}
    FIELDS(Record, SkillType, Description)
};

struct ExpertRarityColors : Record {
    Color RarityColor, NameHolderColor;
    FIELDS(Record, RarityColor, NameHolderColor)
};

struct ScriptableTapToBuildExpertsConfig : Config, CheckedContent {
    bool ExpertsEnabled = false;  // off, no new ones come; those that the player has still work
    std::int32_t MaxSlots = 3;
    std::int32_t MinEquipConditionAmount = 1, MaxEquipConditionAmount = 2;  // from, to below
    std::vector<std::string> ExpertIds;  // also of their objects on the boards
    std::vector<ExpertSkillData> SkillDatas;
    std::vector<ExpertRarityColors> ExpertRarityColorsMapping;  // by the number of skills
    std::vector<TapToBuild::ExpertDataMapping> ExpertDataMapping;
    std::vector<TapToBuild::ExpertSkillDataMapping> ExpertSkillDataMapping;
    FIELDS(Config, ExpertsEnabled, MaxSlots, MinEquipConditionAmount, MaxEquipConditionAmount, ExpertIds,
           SkillDatas, ExpertRarityColorsMapping, ExpertDataMapping, ExpertSkillDataMapping)
    const char* remote() const override { return "ExpertsEnabled"; }

    // Empty ones for what a stored expert names and the settings no longer know.
    const TapToBuild::ExpertDataMapping& GetExpertDataMapping(const std::string& id) const;
    const TapToBuild::ExpertSkillDataMapping& GetExpertSkillDataMapping(ExpertSkillType type) const;
    ExpertRarityColors colorsOf(const ExpertRoasterData& expert) const;
    std::vector<std::string> faults() const override;
};

// Every change is stored at once. A new expert takes the first free slot, or else joins the collection.
struct ExpertService {
    // The expert that a discovered object stands for, if it does and experts are on.
    static Experts createFromDiscovery(const std::string& objectId);
    // Ids are drawn unless they are given.
    static std::shared_ptr<ExpertRoasterData> Create(int skillCount, const std::string& id = {},
                                                     const std::string& conditionId = {});
    static int GetSkillCount(std::string_view lootEntry);

    // One who is in that slot takes the other's place in the collection.
    static void AssignExpertToRoasterFromCollection(int collectionIndex, int slot);
    static void UnassignExpertFromRoaster(int slot);

    static void Present(Experts experts);  // in a popup, the last one first
    // One who has joined the player no longer stands on the board as what he was found as.
    static void leaveBoard(const std::string& expertId);
    static void claimFreeChest();  // once a day
    static TimeSpan untilNextFreeChest();
};

class ExpertsFeature final : public Feature {
public:
    ExpertsFeature();
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildExpertsConfig> TapToBuildExperts{};
}
