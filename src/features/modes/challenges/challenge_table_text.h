// A list of challenges as designers keep it in a spreadsheet; table_text.h tells how. The seventh column, the
// seconds, may be missing.
#pragma once

#include "features/flow/level/table_text.h"
#include "features/shared/levels/challenge_records.h"

// Replaces all rows, or none when a line can't be used.
void FromTsv(std::vector<ChallengeConfig>& rows, std::string_view text);
std::string ToTsv(const std::vector<ChallengeConfig>& rows);
