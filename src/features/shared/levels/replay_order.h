// In which order levels come again once all have been played.
//
// A table is played through once as it stands. From then on its rows repeat for ever, without the first few.
// Each round has an order of its own, which depends on nothing but its number, so a restart changes nothing.
// Rows change places only within their group; so every round grows harder towards its end.
#pragma once

#include <cstdint>
#include <vector>

// The order of one round: the rows from `first` to below `count`.
std::vector<std::int32_t> replayOrder(std::int32_t round, std::int32_t first, std::int32_t count,
                                      bool shuffled);

// The row for whoever has played `played` levels of a table with `count` rows.
std::int32_t replayedRow(std::int32_t played, std::int32_t first, std::int32_t count, bool shuffled = true);
