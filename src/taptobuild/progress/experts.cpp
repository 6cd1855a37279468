#include "taptobuild/progress/experts.h"

#include "framework/helpers/random_service.h"
#include "framework/helpers/sequences.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/daily.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

static const std::string RosterKey = "ExpertRoaster", CollectionKey = "ExpertCollection";
static const std::string ClaimedKey = "RewardedVideo.Experts.ClaimedOffer";
static constexpr StoredDay ClaimedOn("RewardedVideo.Experts.ClaimedOn");

static const ScriptableTapToBuildExpertsConfig& settings() { return *Configs::TapToBuildExperts; }
static Experts& rosterOf(TapToBuildContext& game) { return *game.expertRoaster().Value; }
static Experts& collectionOf(TapToBuildContext& game) { return *game.expertCollection().Value; }

template <class T, class Key>
static const T& findOrEmpty(const std::vector<T>& all, const Key& key, Key T::* field) {
    static const T empty;
    const auto found = std::ranges::find(all, key, field);
    return found == all.end() ? empty : *found;
}

const ExpertDataMapping& ScriptableTapToBuildExpertsConfig::GetExpertDataMapping(
    const std::string& id) const {
    return findOrEmpty(ExpertDataMapping, id, &TapToBuild::ExpertDataMapping::Id);
}

const ExpertSkillDataMapping& ScriptableTapToBuildExpertsConfig::GetExpertSkillDataMapping(
    ExpertSkillType type) const {
    return findOrEmpty(ExpertSkillDataMapping, type, &TapToBuild::ExpertSkillDataMapping::SkillType);
}

ExpertRarityColors ScriptableTapToBuildExpertsConfig::colorsOf(const ExpertRoasterData& expert) const {
    const auto* colors = GetAtIndexClamped(ExpertRarityColorsMapping, int(expert.ExpertSkillData.size()) - 1);
    return colors ? *colors : ExpertRarityColors();
}

// An expert counts for his own condition.
static void updateConditions(const Experts& roster) {
    for (const auto& expert : roster) {
        for (ExpertSkillData& skill : expert->ExpertSkillData) {
            ExpertSkillConditionData& condition = skill.SkillConditionData;
            condition.IsUnlocked =
                condition.Id.empty() ||
                std::ranges::count(roster, condition.Id, &ExpertRoasterData::ExpertId) >= condition.Amount;
        }
    }
}

static void updateTotals(TapToBuildContext& game) {
    using enum ExpertSkillType;
    std::map<ExpertSkillType, float> totals;
    for (const auto& expert : rosterOf(game)) {
        for (const ExpertSkillData& skill : expert->ExpertSkillData) {
            if (skill.SkillConditionData.IsUnlocked) totals[skill.SkillType] += skill.Chance;
        }
    }
    game.ReplaceExpertSoftCurrencyMultiplier(totals[IncreaseGoldProfitFromHouses]);
    game.ReplaceExpertEvolutionXpMultiplier(totals[ChanceToDoubleXpFromMerges]);
    game.ReplaceExpertChanceToDoubleStackItems(totals[ChanceToDoubleStackItemsOnMerge]);
    game.ReplaceExpertChanceToSpawnFreeDupe(totals[ChanceToDuplicateItemsOnMerge]);
    game.ReplaceExpertChanceToSpawnHigherLevelItem(totals[ChanceToSpawnHigherLevelItem]);
    game.ReplaceExpertChanceToInstantStackItems(totals[ChanceToInstantLevelUpItemsOnStack]);
}

static void storeExperts(const std::string& key, const Experts& experts) {
    SavedExperts saved;
    saved.Value = experts;
    storeRecord(key, saved);
}

// The lists are changed in place, so they are announced anew.
static void afterChange(TapToBuildContext& game) {
    updateConditions(rosterOf(game));
    updateTotals(game);
    game.ReplaceExpertRoaster(game.expertRoaster().Value);
    game.ReplaceExpertCollection(game.expertCollection().Value);
    storeExperts(RosterKey, rosterOf(game));
    storeExperts(CollectionKey, collectionOf(game));
}

static ExpertSkillData rollSkill(bool hasCondition, const std::string& conditionId) {
    Random& random = RandomService::Game;
    ExpertSkillData skill = random.pick(settings().SkillDatas);
    ExpertSkillConditionData& condition = skill.SkillConditionData = {};
    if (!hasCondition) return skill;
    const std::string& drawn = random.pick(settings().ExpertIds);
    condition.Id = conditionId.empty() ? drawn : conditionId;
    condition.Amount = random.integer(settings().MinEquipConditionAmount, settings().MaxEquipConditionAmount);
    condition.IsUnlocked = false;
    return skill;
}

static bool canRoll() { return !settings().ExpertIds.empty() && !settings().SkillDatas.empty(); }

std::shared_ptr<ExpertRoasterData> ExpertService::Create(TapToBuildContext& game, int skillCount,
                                                         const std::string& id,
                                                         const std::string& conditionId) {
    const auto expert = std::make_shared<ExpertRoasterData>();
    expert->ExpertId = id.empty() ? RandomService::Game.pick(settings().ExpertIds) : id;
    for (int i = 0; i < skillCount; ++i)
        expert->ExpertSkillData.push_back(rollSkill(i > 0 && i == skillCount - 1, conditionId));

    const auto freeSlot = std::ranges::find_if(rosterOf(game), &ExpertRoasterData::isEmpty);
    if (freeSlot == rosterOf(game).end())
        collectionOf(game).push_back(expert);
    else
        *freeSlot = expert;
    afterChange(game);
    return expert;
}

Experts ExpertService::CreateFromDiscovery(TapToBuildContext& game, const std::string& objectId) {
    if (!settings().ExpertsEnabled || !canRoll() || !std::ranges::count(settings().ExpertIds, objectId))
        return {};
    return {Create(game, 1, objectId)};
}

int ExpertService::GetSkillCount(std::string_view lootEntry) {
    if (lootEntry.find("rare") != lootEntry.npos) return 2;
    return lootEntry.find("epic") != lootEntry.npos ? 3 : 1;
}

void ExpertService::AssignExpertToRoasterFromCollection(TapToBuildContext& game, int collectionIndex,
                                                        int slot) {
    std::swap(rosterOf(game).at(std::size_t(slot)), collectionOf(game).at(std::size_t(collectionIndex)));
    std::erase_if(collectionOf(game), std::mem_fn(&ExpertRoasterData::isEmpty));
    afterChange(game);
}

void ExpertService::UnassignExpertFromRoaster(TapToBuildContext& game, int slot) {
    std::shared_ptr<ExpertRoasterData>& place = rosterOf(game).at(std::size_t(slot));
    if (place->isEmpty()) return;
    collectionOf(game).push_back(std::exchange(place, std::make_shared<ExpertRoasterData>()));
    afterChange(game);
}

void ExpertService::Present(TapToBuildContext& game, Experts experts) {
    if (experts.empty()) return;
    CreateModalPopup(game, "ExpertDiscoveryPopup")
        .AddExpertLoot(std::make_shared<Experts>(std::move(experts)));
}

void ExpertService::LeaveBoard(TapToBuildContext& game, const std::string& expertId) {
    for (TapToBuildEntity& found : GetEntitiesWithObjectId(game, expertId)) {
        if (!found.isObscured() && !found.isDestroyed() && found.hasBoardPosition())
            removeWithPoof(game, found);
    }
}

// The chest is rolled before it is paid for, so an empty one costs nothing.
static bool tryBuyChest(TapToBuildContext& game, const ShopExpertOptionData& chest) {
    const ResourceNodeLootObjectConfig* loot = findLoot(game, chest.LootId);
    const std::vector<std::string> entries = loot ? loot->GetLoot() : std::vector<std::string>();
    if (entries.empty() || !canRoll()) {
        logWarning("TapToBuild", "There is no expert in " + chest.LootId);
        return false;
    }
    if (!tryPay(game,
                {TapToBuildCurrencyType::HardCurrency, chest.Price, "shop", chest.LootId, Refusal::Store}))
        return false;
    Experts experts;
    for (const std::string& entry : entries)
        experts.push_back(ExpertService::Create(game, ExpertService::GetSkillCount(entry)));
    ExpertService::Present(game, std::move(experts));
    return true;
}

// A video may end after the frame's pass, so the experts come here and are stored with the claim.
void ExpertService::ClaimFreeChest(TapToBuildContext& game) {
    const auto& options = Configs::TapToBuildStore->ExpertShopOptions;
    if (game.isRewardedVideoExpertsOfferClaimed() || options.empty()) return;
    if (!tryBuyChest(game, *options.front())) return;
    game.isRewardedVideoExpertsOfferClaimed(true);
    PlayerPrefs::SetInt(ClaimedKey, 1);
    ClaimedOn.setToday();
}

// A stored roster keeps its length, and its skills stay locked or unlocked as they were.
class InitializeExpertsSystem final : public IInitializeSystem {
public:
    explicit InitializeExpertsSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        const auto roster = load(RosterKey), collection = load(CollectionKey);
        if (roster->empty()) roster->resize(std::size_t(std::max(settings().MaxSlots, 0)));
        for (auto& slot : *roster) {
            if (!slot || slot->isEmpty()) slot = std::make_shared<ExpertRoasterData>();
        }
        std::erase_if(*collection, [](const auto& expert) { return !expert || expert->isEmpty(); });
        game_.ReplaceExpertRoaster(roster);
        game_.ReplaceExpertCollection(collection);
        updateTotals(game_);
        game_.isRewardedVideoExpertsOfferClaimed(ClaimedOn.isToday());
    }

private:
    static std::shared_ptr<Experts> load(const std::string& key) {
        return std::make_shared<Experts>(loadRecord<SavedExperts>(key).value_or(SavedExperts()).Value);
    }

    TapToBuildContext& game_;
};

// For those whom a game that ended too early left standing.
class ExpertsLeaveLoadedBoardSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit ExpertsLeaveLoadedBoardSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::LoadedBoard().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        for (const Experts* experts : {&rosterOf(game_), &collectionOf(game_)}) {
            for (const auto& expert : *experts) {
                if (!expert->isEmpty()) ExpertService::LeaveBoard(game_, expert->ExpertId);
            }
        }
    }

private:
    TapToBuildContext& game_;
};

class ResolveExpertOfferPurchaseSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit ResolveExpertOfferPurchaseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::RequestExpertOfferPurchase().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    bool Filter(TapToBuildEntity& request) override { return request.hasRequestExpertOfferPurchase(); }
    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests)
            tryBuyChest(game_, *request.requestExpertOfferPurchase().Value);
    }

private:
    TapToBuildContext& game_;
};

static void addExpertCheats() {
    struct Roll {
        const char* name;
        int skills;
        bool isFirstExpert = false, needsFirstExpert = false;
    };
    constexpr Roll Rolls[] = {{"RollNewCommonExpert", 1},
                              {"RollNewRareExpert", 2},
                              {"RollNewEpicExpert", 3},
                              {"RollRandomRareWhichRequiresLumberjackTom", 2, false, true},
                              {"RollRandomEpicWhichRequiresLumberjackTom", 3, false, true},
                              {"RollLumberjackTom", 1, true}};
    for (const Roll& roll : Rolls) {
        addCheat("Experts", roll.name, [roll](TapToBuildContext& game) {
            if (!canRoll()) return;
            const std::string& first = settings().ExpertIds.front();
            ExpertService::Present(game,
                                   {ExpertService::Create(game, roll.skills, roll.isFirstExpert ? first : "",
                                                          roll.needsFirstExpert ? first : "")});
        });
    }
}

ExpertsFeature::ExpertsFeature(Contexts& contexts) {
    Add<InitializeExpertsSystem>(contexts);
    Add<ExpertsLeaveLoadedBoardSystem>(contexts);
    Add<ResolveExpertOfferPurchaseSystem>(contexts);
    addExpertCheats();
}

}  // namespace TapToBuild
