/*
 * Replaces the level tables in use with those of another set, finding each by its class name and
 * the set's number.
 */
#include "features/level_flow/level_tables.h"

#include "engine/asset_library.h"

template <class Table>
static void useTable(std::int32_t set) {
    const std::string name = std::string(className<Table>()) + "_" + std::to_string(set);
    // A set may bring just some of the four tables; for the others, the one in use stays.
    if (!AssetLibrary::exists("DataAsset", name)) return;
    if (auto table = AssetLibrary::load<Table>(name)) ConfigCatalog::OverrideConfig(std::move(table));
}

void useLevelSet(std::int32_t set) {
    useTable<ScriptableBaseLevelsConfig>(set);
    useTable<ScriptableLevelMovesConfig>(set);
    useTable<ScriptableLevelTimesConfig>(set);
    useTable<ScriptableLevelLivesCountConfig>(set);
}
