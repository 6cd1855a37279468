// The tables of the map and of the special levels as designers keep them in a spreadsheet; table_text.h tells
// how.
#pragma once

#include "features/flow/level/table_text.h"
#include "features/flow/saga/saga_levels.h"
#include "features/modes/special_levels/special_level_tables.h"

// Each replaces all rows. A node whose kind nobody knows is a normal one.
void FromTsv(ScriptableSagaLevelsConfig& table, std::string_view text);
void FromTsv(ScriptableBonusLevelsConfig& table, std::string_view text);
void FromTsv(ScriptableBossLevelsConfig& table, std::string_view text);
void FromTsv(ScriptablePlexen3DLevelsConfig& table, std::string_view text);

// The first line names the columns.
std::string ToTsv(const ScriptableSagaLevelsConfig& table);
std::string ToTsv(const ScriptableBonusLevelsConfig& table);
std::string ToTsv(const ScriptableBossLevelsConfig& table);
std::string ToTsv(const ScriptablePlexen3DLevelsConfig& table);
