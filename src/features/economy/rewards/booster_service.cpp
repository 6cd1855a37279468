/*
 * Keeps count of the player's boosters and builds the names under which their texts and tutorial
 * marks are found. Counts live on one entity for each kind, which Inventory looks up and the other
 * counting methods go through. Tutorial marks go straight to the user data.
 */
#include "features/economy/rewards/booster_service.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/economy/coins/currency.h"
#include "features/shared/levels/level_kind.h"
#include "framework/helpers/numbers.h"
#include "framework/saving/user_data.h"

// A negative time stands for the rest of the level.
std::vector<std::string> ScriptableBoostersConfig::faults() const {
    // With a travel time of 1, a freeze of -2 passes because the sum is -1, while 0.5, 0 and -1.5
    // are reported.
    if (TimeToFreeze >= 1 || TimeToFreeze + SnowBallTravelTime <= -1) return {};
    return {"A frozen clock goes on at once"};
}

CoilvaneEntity& BoosterService::Inventory(BoosterType type) {
    CoilvaneEntity* entity = GetEntityWithBoosterType(board(), type);
    if (!entity) throw std::logic_error("There are no boosters before the main features have started");
    return *entity;
}

void BoosterService::ConsumeBooster(BoosterType type) {
    AddBoosters(type, -1);
    CoilvaneEntity& kind = Inventory(type);
    kind.ReplaceBoosterLevelUses(kind.hasBoosterLevelUses() ? kind.boosterLevelUses().Value + 1 : 1);
    // Count is read after the subtraction, so the report carries what is left. Outside a level
    // with a type it says Normal.
    reportCurrencySpent(Name(type), game().hasLevelType() ? game().levelType().Value : LevelKind::Normal, 1,
                        "", "Booster", Count(type));
}

void BoosterService::AddBoosters(BoosterType type, std::int32_t amount) {
    // Added in 64 bits, so that a large amount can't overflow before it is narrowed. Owning 2 and
    // adding -5 gives -3, which is stored as 0.
    const std::int32_t sum = saturated(std::int64_t(Count(type)) + amount);
    Inventory(type).ReplaceBoosterCount(std::max(sum, 0));
}

std::string BoosterService::Name(BoosterType type) {
    return std::string(enumName(enumNames(type), std::int64_t(type)));
}

std::shared_ptr<Sprite> BoosterService::Icon(BoosterType type) {
    // A kind without an entry in the icon list throws std::out_of_range here.
    return Configs::Boosters->BoosterIcons.at(std::size_t(type));
}

std::string BoosterService::GetBoosterNameKey(BoosterType type) { return "Booster." + Name(type) + ".Name"; }
std::string BoosterService::GetBoosterDescriptionKey(BoosterType type) {
    return "Booster." + Name(type) + ".Description";
}
std::string BoosterService::GetBoosterShortDescriptionKey(BoosterType type) {
    return "Booster." + Name(type) + ".ShortDescription";
}

static std::string tutorialKey(BoosterType type) { return "BoosterTutorial." + BoosterService::Name(type); }

bool BoosterService::IsTutorialShown(BoosterType type) {
    // The key alone counts, not its value, so storing 0 would not undo a tutorial.
    return UserData::Instance().HasKey(tutorialKey(type));
}
void BoosterService::SetTutorialShown(BoosterType type) { UserData::Instance().SetInt(tutorialKey(type), 1); }
