/*
 * Rolls experts, keeps them in the roster and the collection, and turns the skills of the roster
 * into totals for the board. Both lists live in components on mode(), which the initialize system
 * must set before anything else here runs. Changes go through ExpertService and end in
 * afterChange, which unlocks skills, sums them, announces both lists and stores them. Chests,
 * discoveries and cheats meet in Create; bought and free chests share tryBuyChest, which rolls,
 * then pays, then creates and presents.
 */
#include "taptobuild/progress/experts.h"

#include "ecs/contexts.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/sequences.h"
#include "framework/saving/stored_day.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

static constexpr const char *RosterKey = "ExpertRoaster", *CollectionKey = "ExpertCollection";
static constexpr const char* ClaimedKey = "RewardedVideo.Experts.ClaimedOffer";
// The stored day decides whether today's chest is gone; the flag on mode() is set from it at start
// and on a new day.
static constexpr StoredDay ClaimedOn("RewardedVideo.Experts.ClaimedOn");

static const ScriptableTapToBuildExpertsConfig& settings() { return *Configs::TapToBuildExperts; }
// Changes made through this reference reach the component's own list, but nobody hears of them
// until afterChange.
static Experts& roster() { return *mode().expertRoaster().Value; }
static Experts& collection() { return *mode().expertCollection().Value; }

template <class T, class Key>
static const T& findOrEmpty(const std::vector<T>& all, const Key& key, Key T::* field) {
    // One empty value per type lives as long as the program, so the returned reference stays valid
    // when nothing is found.
    static const T empty;
    const auto found = std::ranges::find(all, key, field);
    return found == all.end() ? empty : *found;
}

const ExpertDataMapping& ScriptableTapToBuildExpertsConfig::GetExpertDataMapping(
    const std::string& id) const {
    // The member list has the same name as its element type, so the type needs its namespace here.
    return findOrEmpty(ExpertDataMapping, id, &TapToBuild::ExpertDataMapping::Id);
}

const ExpertSkillDataMapping& ScriptableTapToBuildExpertsConfig::GetExpertSkillDataMapping(
    ExpertSkillType type) const {
    return findOrEmpty(ExpertSkillDataMapping, type, &TapToBuild::ExpertSkillDataMapping::SkillType);
}

ExpertRarityColors ScriptableTapToBuildExpertsConfig::colorsOf(const ExpertRoasterData& expert) const {
    // One skill takes the first colours, two the second, three the third. Without any colours in
    // the settings, default ones are returned.
    const auto* colors = GetAtIndexClamped(ExpertRarityColorsMapping, int(expert.ExpertSkillData.size()) - 1);
    return colors ? *colors : ExpertRarityColors();
}

// An expert counts for his own condition.
static void updateConditions(const Experts& roster) {
    for (const auto& expert : roster) {
        for (ExpertSkillData& skill : expert->ExpertSkillData) {
            ExpertSkillConditionData& condition = skill.SkillConditionData;
            // An empty Id means no condition. Otherwise the roster is counted: with an Amount of
            // 2, two slots holding that expert unlock the skill and one doesn't. Free slots have
            // an empty ExpertId and so can't match.
            condition.IsUnlocked =
                condition.Id.empty() ||
                std::ranges::count(roster, condition.Id, &ExpertRoasterData::ExpertId) >= condition.Amount;
        }
    }
}

static void updateTotals() {
    using enum ExpertSkillType;
    // Skills of one type add up, so 0.1 and 0.15 from two experts give 0.25. Locked skills are
    // left out.
    std::map<ExpertSkillType, float> totals;
    for (const auto& expert : roster()) {
        for (const ExpertSkillData& skill : expert->ExpertSkillData) {
            if (skill.SkillConditionData.IsUnlocked) totals[skill.SkillType] += skill.Chance;
        }
    }
    // Reading a missing type from the map yields 0, so a bonus whose last expert has left the
    // roster is reset instead of keeping its old value.
    mode().ReplaceExpertSoftCurrencyMultiplier(totals[IncreaseGoldProfitFromHouses]);
    mode().ReplaceExpertEvolutionXpMultiplier(totals[ChanceToDoubleXpFromMerges]);
    mode().ReplaceExpertChanceToDoubleStackItems(totals[ChanceToDoubleStackItemsOnMerge]);
    mode().ReplaceExpertChanceToSpawnFreeDupe(totals[ChanceToDuplicateItemsOnMerge]);
    mode().ReplaceExpertChanceToSpawnHigherLevelItem(totals[ChanceToSpawnHigherLevelItem]);
    mode().ReplaceExpertChanceToInstantStackItems(totals[ChanceToInstantLevelUpItemsOnStack]);
}

static void storeExperts(const std::string& key, const Experts& experts) {
    SavedExperts saved;
    saved.Value = experts;
    storeRecord(key, saved);
}

// The lists are changed in place, so they are announced anew.
static void afterChange() {
    // Has to precede updateTotals, which reads IsUnlocked. Just the roster is examined; experts in
    // the collection keep the state they had.
    updateConditions(roster());
    updateTotals();
    // Replacing the component with the same pointer is what wakes the listeners, such as the open
    // expert screens. Both lists are already final by then, so a screen that redraws on the first
    // call sees the new collection too.
    mode().ReplaceExpertRoaster(mode().expertRoaster().Value);
    mode().ReplaceExpertCollection(mode().expertCollection().Value);
    // Both are stored, since an assignment moves experts between them and storing one alone could
    // lose or double an expert.
    storeExperts(RosterKey, roster());
    storeExperts(CollectionKey, collection());
}

static ExpertSkillData rollSkill(bool hasCondition, const std::string& conditionId) {
    Random& random = RandomService::Game;
    ExpertSkillData skill = random.pick(settings().SkillDatas);
    // Drops whatever condition the configured skill carries. The fresh one has no Id and counts as
    // unlocked.
    ExpertSkillConditionData& condition = skill.SkillConditionData = {};
    if (!hasCondition) return skill;
    // Drawn even if conditionId is given, so the number of random draws is the same either way.
    const std::string& drawn = random.pick(settings().ExpertIds);
    condition.Id = conditionId.empty() ? drawn : conditionId;
    // The upper bound is excluded: with the default 1 and 2 the amount is 1.
    condition.Amount = random.integer(settings().MinEquipConditionAmount, settings().MaxEquipConditionAmount);
    // Stays locked until updateConditions finds enough company in the roster.
    condition.IsUnlocked = false;
    return skill;
}

// Must hold before Create is called, which draws from both lists without checking them.
static bool canRoll() { return !settings().ExpertIds.empty() && !settings().SkillDatas.empty(); }

std::shared_ptr<ExpertRoasterData> ExpertService::Create(int skillCount, const std::string& id,
                                                         const std::string& conditionId) {
    const auto expert = std::make_shared<ExpertRoasterData>();
    expert->ExpertId = id.empty() ? RandomService::Game.pick(settings().ExpertIds) : id;
    // Just the last of several skills gets a condition: none for one skill, the second of two, the
    // third of three. Skills are drawn independently, so an expert may have the same type twice.
    for (int i = 0; i < skillCount; ++i)
        expert->ExpertSkillData.push_back(rollSkill(i > 0 && i == skillCount - 1, conditionId));

    // A new expert goes to work at once if there is room. Replacing the pointer in the free slot
    // keeps the roster's length.
    const auto freeSlot = std::ranges::find_if(roster(), &ExpertRoasterData::isEmpty);
    if (freeSlot == roster().end())
        collection().push_back(expert);
    else
        *freeSlot = expert;
    afterChange();
    // This is the object in the list, not a copy, so its conditions are already worked out when
    // the popup shows it.
    return expert;
}

Experts ExpertService::createFromDiscovery(const std::string& objectId) {
    // The object's id must be one of ExpertIds; for other objects the result is empty and nothing
    // is rolled.
    if (!settings().ExpertsEnabled || !canRoll() || !std::ranges::count(settings().ExpertIds, objectId))
        return {};
    // Found experts have a single skill, hence no condition. He is already placed and stored when
    // this returns.
    return {Create(1, objectId)};
}

int ExpertService::GetSkillCount(std::string_view lootEntry) {
    // Looks for the lower-case word anywhere in the id. "rare" is tried first and wins if both
    // occur; an id with neither counts as common.
    if (lootEntry.find("rare") != lootEntry.npos) return 2;
    return lootEntry.find("epic") != lootEntry.npos ? 3 : 1;
}

void ExpertService::AssignExpertToRoasterFromCollection(int collectionIndex, int slot) {
    // Both at() calls throw on a bad index before anything is changed.
    std::swap(roster().at(std::size_t(slot)), collection().at(std::size_t(collectionIndex)));
    // If the slot was free, the swap has put its empty record into the collection, which is
    // removed here. If it was taken, nothing is erased and the collection keeps its length.
    std::erase_if(collection(), std::mem_fn(&ExpertRoasterData::isEmpty));
    afterChange();
}

void ExpertService::UnassignExpertFromRoaster(int slot) {
    std::shared_ptr<ExpertRoasterData>& place = roster().at(std::size_t(slot));
    if (place->isEmpty()) return;
    // A new empty record takes the slot, because code that reads the roster dereferences every
    // entry.
    collection().push_back(std::exchange(place, std::make_shared<ExpertRoasterData>()));
    afterChange();
}

void ExpertService::Present(Experts experts) {
    if (experts.empty()) return;
    CreateModalPopup("ExpertDiscoveryPopup").AddExpertLoot(std::make_shared<Experts>(std::move(experts)));
}

void ExpertService::leaveBoard(const std::string& expertId) {
    for (TapToBuildEntity& found : GetEntitiesWithObjectId(mode(), expertId)) {
        // Objects that are obscured, already destroyed or without a place on the board are left
        // alone.
        if (!found.isObscured() && !found.isDestroyed() && found.hasBoardPosition()) removeWithPoof(found);
    }
}

// The chest is rolled before it is paid for, so an empty one costs nothing.
static bool tryBuyChest(const ShopExpertOptionData& chest) {
    const ResourceNodeLootObjectConfig* loot = findLoot(chest.LootId);
    // Unknown loot gives no entries and ends in the same refusal as an empty roll.
    const std::vector<std::string> entries = loot ? loot->GetLoot() : std::vector<std::string>();
    if (entries.empty() || !canRoll()) {
        logWarning("TapToBuild", "There is no expert in " + chest.LootId);
        return false;
    }
    // The last step that can refuse. Nothing has been created up to here, so a refused payment
    // leaves the lists untouched.
    if (!tryPay({TapToBuildCurrencyType::HardCurrency, chest.Price, "shop", chest.LootId, Refusal::Store}))
        return false;
    Experts experts;
    // Each entry becomes one expert whose rarity is read from its id. Every Create stores the
    // lists, so the experts are kept even if the game ends before the popup is accepted.
    for (const std::string& entry : entries)
        experts.push_back(ExpertService::Create(ExpertService::GetSkillCount(entry)));
    ExpertService::Present(std::move(experts));
    return true;
}

// A video may end after the frame's pass, so the experts come here and are stored with the claim.
void ExpertService::claimFreeChest() {
    const auto& options = Configs::TapToBuildStore->ExpertShopOptions;
    // Checked again since the click, as the chest may have been claimed while the video ran.
    if (mode().isRewardedVideoExpertsOfferClaimed() || options.empty()) return;
    // Goes through tryPay like any chest, with the Price of its option. If it fails the claim
    // isn't recorded, and the chest remains available.
    if (!tryBuyChest(*options.front())) return;
    mode().isRewardedVideoExpertsOfferClaimed(true);
    PlayerPrefs::SetInt(ClaimedKey, 1);
    ClaimedOn.setToday();
}

TimeSpan ExpertService::untilNextFreeChest() { return ClaimedOn.untilTomorrow(); }

namespace {

// A stored roster keeps its length, and its skills stay locked or unlocked as they were.
struct InitializeExpertsSystem final : IInitializeSystem {
    void Initialize() override {
        const auto roster = load(RosterKey), collection = load(CollectionKey);
        // A first start makes MaxSlots null entries, none if the setting is negative, and the loop
        // below turns them into free slots. A later change of MaxSlots doesn't touch a stored
        // roster.
        if (roster->empty()) roster->resize(std::size_t(std::max(settings().MaxSlots, 0)));
        for (auto& slot : *roster) {
            if (!slot || slot->isEmpty()) slot = std::make_shared<ExpertRoasterData>();
        }
        // The collection has no slots to keep, so null and empty entries are removed rather than
        // replaced.
        std::erase_if(*collection, [](const auto& expert) { return !expert || expert->isEmpty(); });
        mode().ReplaceExpertRoaster(roster);
        mode().ReplaceExpertCollection(collection);
        // The totals aren't stored, so they are summed again from the loaded roster.
        updateTotals();
        mode().isRewardedVideoExpertsOfferClaimed(ClaimedOn.isToday());
    }

private:
    static std::shared_ptr<Experts> load(const std::string& key) {
        return std::make_shared<Experts>(loadRecord<SavedExperts>(key).value_or(SavedExperts()).Value);
    }
};

struct RefillFreeChestSystem final : NewDaySystem {
    // Asks the stored day instead of clearing the flag outright, so a chest claimed on the new day
    // stays claimed.
    void Trigger() override { mode().isRewardedVideoExpertsOfferClaimed(ClaimedOn.isToday()); }
};

// For those whom a game that ended too early left standing.
struct ExpertsLeaveLoadedBoardSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    // Runs whenever a board is reported as loaded.
    ExpertsLeaveLoadedBoardSystem()
        : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::LoadedBoard().Added()}) {}

    void Trigger() override {
        for (const Experts* experts : {&roster(), &collection()}) {
            for (const auto& expert : *experts) {
                if (!expert->isEmpty()) ExpertService::leaveBoard(expert->ExpertId);
            }
        }
    }
};

struct ResolveExpertOfferPurchaseSystem final : ReactiveSystem<TapToBuildEntity> {
    ResolveExpertOfferPurchaseSystem()
        : ReactiveSystem(mode(), {TapToBuildMatcher::RequestExpertOfferPurchase().Added()}) {}

    void Execute(Entities requests) override {
        // Each request is paid for on its own, so two clicks caught in one pass are two purchases.
        for (const TapToBuildEntity& request : requests)
            tryBuyChest(*request.requestExpertOfferPurchase().Value);
    }
};

}  // namespace

static void addExpertCheats() {
    struct Roll {
        const char* name;
        int skills;
        bool isFirstExpert = false, needsFirstExpert = false;
    };
    // The flags choose where the first of ExpertIds goes: isFirstExpert makes him the expert
    // rolled, needsFirstExpert makes him the condition. An empty string lets Create draw instead.
    constexpr Roll Rolls[] = {{"RollNewCommonExpert", 1},
                              {"RollNewRareExpert", 2},
                              {"RollNewEpicExpert", 3},
                              {"RollRandomRareWhichRequiresLumberjackTom", 2, false, true},
                              {"RollRandomEpicWhichRequiresLumberjackTom", 3, false, true},
                              {"RollLumberjackTom", 1, true}};
    for (const Roll& roll : Rolls) {
        addCheat("Experts", roll.name, [roll] {
            // Also makes sure that ExpertIds has a front to read.
            if (!canRoll()) return;
            const std::string& first = settings().ExpertIds.front();
            ExpertService::Present({ExpertService::Create(roll.skills, roll.isFirstExpert ? first : "",
                                                          roll.needsFirstExpert ? first : "")});
        });
    }
}

ExpertsFeature::ExpertsFeature() {
    // Sets up the roster and collection components that the other systems, the screens and the
    // cheats read.
    Add<InitializeExpertsSystem>();
    Add<RefillFreeChestSystem>();
    Add<ExpertsLeaveLoadedBoardSystem>();
    Add<ResolveExpertOfferPurchaseSystem>();
    addExpertCheats();
}

}  // namespace TapToBuild
