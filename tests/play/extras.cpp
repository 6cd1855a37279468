/*
 * Keeps one table that pairs the name of each extra with the configuration flags that turn it off.
 * The names come from this table alone, so a new row is at once known to all() and to
 * switchOffAllBut. The flags are written only when a row's function is called, which needs the
 * configurations to be loaded by then.
 */
#include "play/extras.h"

#include "features/meta/battle_pass/battle_pass_config.h"
#include "features/meta/city/city_config.h"
#include "features/meta/daily_race/race_config.h"
#include "features/meta/league/league_config.h"
#include "features/modes/adventure/adventure_config.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "features/shared/settings/saga_map_config.h"
#include "features/shared/skins/skin_config.h"

namespace {

struct Extra {
    const char* name;
    void (*switchOff)();
};

// clang-format off
constexpr Extra All[] = {
    {"Adventure", [] { Configs::AdventureMode->IsAdventureModeEnabled = false; }},
    {"DailyGift", [] { Configs::Coilvane->DailyGiftEnabled = false; }},
    {"City", [] { Configs::CityBuilding->CityBuildingEnabled = false; }},
    {"DailyRace", [] { Configs::DailyRace->EnableDailyRace = false; }},
    {"League", [] { Configs::Leaderboard->Enabled = false; }},
    {"SeasonPass", [] { Configs::EasterBattlePass->BattlePassEnabled = false; }},
    {"SagaMap", [] { Configs::SagaMap->SagaMapEnabled = false; }},
    {"SpecialLevels", [] { Configs::Coilvane->BonusLevelsEnabled = Configs::Coilvane->BossLevelsEnabled = Configs::Plexen3D->Plexen3DEnabled = false; }},
    {"BuildReminder", [] { Configs::Coilvane->IsTapToBuildReminderEnabled = false; }},
    {"ChallengeOffer", [] { Configs::Coilvane->ChallengePopupEnabled = false; }},
    {"SkinOffers", [] { Configs::Skin->AllowRewardedPopUpSkins = false; }},
};
// clang-format on

}  // namespace

Extras::Names Extras::all() {
    Names names;
    for (const Extra& extra : All) names.insert(extra.name);
    return names;
}

// Only ever switches off: a wanted extra keeps whatever its configuration says. {"SagaMap",
// "League"} turns off the other nine of eleven, and an empty set turns off all. A misspelt name
// fails the test but does not stop it.
void Extras::switchOffAllBut(const Names& wanted) {
    for (const std::string& name : wanted) EXPECT_TRUE(all().contains(name)) << "No extra is named " << name;
    for (const Extra& extra : All) {
        if (!wanted.contains(extra.name)) extra.switchOff();
    }
}
