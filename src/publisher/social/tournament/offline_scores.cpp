/*
 * Keeps undelivered scores in the preferences, one list under a key for each run. An index of
 * those keys makes it possible to find the lists again. Both reading and writing a list go through
 * indexedKey, which enters the key in the index, and forget removes list and entry together.
 */
#include "publisher/social/tournament/offline_scores.h"

#include "engine/base/preferences.h"
#include "framework/helpers/text_list.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/stored.h"

namespace VimbelSocial {

// Tournament 7 with schedule 3 gets the key OfflineScores_Tournament_7_3. The index's own key
// doesn't begin with Prefix, so forget can't remove the index by way of a bad entry.
static constexpr std::string_view IndexKey = "OfflineScores_KeyIndex", Prefix = "OfflineScores_Tournament_";
using Keys = std::vector<std::string>;

static Keys readIndex() { return stored<Keys>(IndexKey).value_or(Keys()); }

static void writeIndex(const Keys& keys) {
    store(IndexKey, keys);
    Preferences::save();
}

// Whoever names a run's list enters it in the index, so a damaged index heals with use.
static std::string indexedKey(RunId run) {
    const std::string key = format("{0}{1}_{2}", Prefix, run.tournamentId, run.scheduleId);
    Keys keys = readIndex();
    if (std::ranges::find(keys, key) != keys.end()) return key;
    keys.push_back(key);
    // The index is saved before the list is stored: a break in between leaves an entry without a
    // list, not a list that nobody finds.
    writeIndex(keys);
    return key;
}

static void forget(const std::string& key) {
    if (key.starts_with(Prefix)) Preferences::remove(key);  // a damaged index must not cost others' values
    Keys keys = readIndex();
    std::erase(keys, key);
    writeIndex(keys);
}

// What follows the prefix must be two numbers: "7_3" gives run 7, 3, while "7" or "7_3_1" names no
// run.
static std::optional<RunId> ParseTournamentKey(const std::string& key) {
    if (!key.starts_with(Prefix)) return std::nullopt;
    const Keys ids = splitAt('_', key.substr(Prefix.size()));
    if (ids.size() != 2) return std::nullopt;
    try {
        return RunId{wireAs<std::int32_t>(ids[0]), wireAs<std::int32_t>(ids[1])};
    } catch (const JsonError& fault) {
        VimbelLog::LogError("TOURNAMENT", "Failed to parse tournament key: " + key + " + " + fault.what());
        return std::nullopt;
    }
}

static void writeScores(RunId run, const std::vector<OfflineScore>& scores) {
    // An empty list is not stored; its key and index entry go instead.
    if (scores.empty()) return DeleteOfflineScores(run);
    store(indexedKey(run), scores);
    Preferences::save();
}

void SaveOfflineScore(RunId run, std::int32_t score) {
    std::vector<OfflineScore> scores = GetOfflineScores(run);
    // Appending keeps the oldest score first, which deleteDeliveredScores relies on.
    scores.push_back({score, unixSecondsNow()});
    writeScores(run, scores);
}

std::vector<OfflineScore> GetOfflineScores(RunId run) {
    return stored<std::vector<OfflineScore>>(indexedKey(run)).value_or(std::vector<OfflineScore>());
}

void DeleteOfflineScores(RunId run) { forget(indexedKey(run)); }

void deleteDeliveredScores(RunId run, const std::vector<OfflineScore>& delivered) {
    std::vector<OfflineScore> scores = GetOfflineScores(run);
    // Removes the common beginning of both lists. With A, B, C stored and A, B delivered, the
    // first mismatch is at C, so C stays. If the first entries already differ, nothing is removed.
    scores.erase(scores.begin(), std::ranges::mismatch(scores, delivered).in1);
    writeScores(run, scores);
}

std::vector<RunId> GetAllOfflineScoreTournaments() {
    std::vector<RunId> runs;
    // The loop runs over its own copy of the index, so forget may rewrite the stored one
    // meanwhile.
    for (const std::string& key : readIndex()) {
        if (const std::optional<RunId> run = ParseTournamentKey(key))
            runs.push_back(*run);
        else
            forget(key);
    }
    return runs;
}

void CleanupAllOfflineScores() {
    for (const std::string& key : readIndex()) {
        if (key.starts_with(Prefix)) forget(key);
    }
    VimbelLog::Log("TOURNAMENT", "Cleaned up all offline tournament scores");
}

}  // namespace VimbelSocial
