/*
 * Swaps the tables of levels and limits in use for those of another set, building each name from a
 * pattern and the set's number. A table that isn't there is passed over, so a set may bring just
 * some of them.
 */
#include "features/flow/level/level_tables.h"

#include "engine/base/format.h"
#include "engine/core/asset_library.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/settings/coilvane_config.h"

template <class Table>
static std::shared_ptr<Table> tableOf(std::string_view address, std::int32_t set) {
    const std::string name = format(address, set);
    return AssetLibrary::exists("DataAsset", name) ? AssetLibrary::load<Table>(name) : nullptr;
}

template <class Table>
static void useTable(std::string_view address, std::int32_t set) {
    useTable<Table>(format(address, set));
}

void useLevelSets() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::int32_t set = config.OverrideLevelSet;
    if (config.OverrideLevelSetEnabled) {
        const auto levels = tableOf<ScriptableBaseLevelsConfig>("Coilvane BaseLevels_{0}", set);
        // A table without names would leave no level to look up, so it doesn't replace the present
        // one.
        if (levels && !levels->LevelNames.empty()) ConfigCatalog::OverrideConfig(levels);
    }
    useTable<ScriptableLevelMovesConfig>("LevelMovesConfig_{0}", set);
    useTable<ScriptableLevelTimesConfig>("LevelTimesConfig_{0}", set);
    useTable<ScriptableLevelLivesCountConfig>("LevelLivesCountConfig_{0}", set);
    // Challenge levels have a set number of their own; 0 or less keeps their table as it is.
    if (config.ChallengeLevelSetIndex > 0)
        useTable<ScriptableChallengeLevelsConfig>("Coilvane ChallengeLevels_{0}",
                                                  config.ChallengeLevelSetIndex);
}
