// Tournament scores that the server has not got yet: a stored list for each run, and an index of the lists.
#pragma once

#include "publisher/social/tournament/tournament_records.h"

namespace VimbelSocial {

struct OfflineScore : Record {
    OfflineScore(std::int32_t score = 0, std::int64_t timestamp = 0) : Score(score), Timestamp(timestamp) {}
    bool operator==(const OfflineScore& other) const { return toWire(*this) == toWire(other); }

    std::int32_t Score;
    std::int64_t Timestamp;  // seconds since 1970, by the device's clock
    FIELDS(Record, Score, Timestamp)
};

void SaveOfflineScore(RunId run, std::int32_t score);
std::vector<OfflineScore> GetOfflineScores(RunId run);  // the oldest first
void DeleteOfflineScores(RunId run);
// Those that were stored while these were under way stay.
void deleteDeliveredScores(RunId run, const std::vector<OfflineScore>& delivered);
// Entries of the index that name no run are thrown out on the way.
std::vector<RunId> GetAllOfflineScoreTournaments();
void CleanupAllOfflineScores();

}  // namespace VimbelSocial
