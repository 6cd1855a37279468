// What designers keep beside the boards in order to make them from spreadsheets. The game reads none of it.
#pragma once

#include "framework/config/config_catalog.h"

namespace TapToBuild {

// Lines of cells between commas, without quoting. A position is (column, line).
class CsvObject {
public:
    explicit CsvObject(std::string_view text);

    int Rows() const { return int(rows_.size()); }
    int Columns(int row) const { return int(rows_.at(std::size_t(row)).size()); }
    bool HasCell(int x, int y) const { return y >= 0 && y < Rows() && x >= 0 && x < Columns(y); }
    std::optional<std::string> Get(int x, int y) const;
    std::optional<Vector2Int> TryFind(std::string_view match) const;
    std::optional<std::string> GetSingleFieldValue(std::string_view key) const;  // the cell right of the key
    std::string ToString() const;

private:
    std::vector<std::vector<std::string>> rows_;
};

struct BeaconLockedAreaLink : Record {
    std::string BeaconId, LockedAreaId;
    FIELDS(Record, BeaconId, LockedAreaId)
};

struct ScriptableTapToBuildBoardImportConfig : Config {
    std::vector<BeaconLockedAreaLink> BeaconLockedAreaLinks;
    std::string DefaultLockedArea, DefaultVineArea, BeaconCommonDenominator;
    std::string TraderPrimaryDelimiter, TraderSecondaryDelimiter, SavePath;
    std::vector<std::string> AssetsToProcess;
    FIELDS(Config, BeaconLockedAreaLinks, DefaultLockedArea, DefaultVineArea, BeaconCommonDenominator,
           TraderPrimaryDelimiter, TraderSecondaryDelimiter, SavePath, AssetsToProcess)
};

struct ScriptableTapToBuildConfigImportConfig : Config {
    std::string IdleUpgradeCsv;
    FIELDS(Config, IdleUpgradeCsv)
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBoardImportConfig> TapToBuildBoardImport{};
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildConfigImportConfig> TapToBuildImport{};
}  // namespace Configs
