// The league's keys in the preferences. Whether it runs and whether a promotion is due follow from these.

#include "components/app.h"
#include "engine/base/preferences.h"
#include "features/meta/league/league_feature.h"
#include "features/meta/league/league_service.h"
#include "framework/helpers/text_helpers.h"
#include "framework/saving/stored_values.h"
#include "framework/services/locale_service.h"

namespace {

// These keys carry no game name, unlike some of those in the constructor below. Changing one
// leaves the player's stored value behind under the old key.
constexpr const char *MovesKey = "Leaderboard.MoveAmount", *StartKey = "Leaderboard.StartDateTime",
                     *CoinsKey = "Leaderboard.ClaimedCoins", *PuzzlesKey = "Leaderboard.ClaimedPuzzles",
                     *SkinKey = "Leaderboard.ClaimedSkin", *ClaimedLeagueKey = "Leaderboard.ClaimedLeagues";

void loadRank() {
    // The rank is held between 1, the best, and WorstRank. With nothing stored it is DefaultRank.
    game().ReplaceLeaderboardCurrentRank(storedNumber(
        LeaderboardService::RankKey, LeaderboardService::DefaultRank, 1, LeaderboardService::WorstRank));
    // A loaded rank has no movement to show, so both changes start from zero.
    game().ReplaceLeaderboardRankIncreaseAmount(0);
    game().ReplaceLeaderboardRankDecreaseAmount(0);
}
void storeRank(const GameEntity& holder) {
    Preferences::setInt(LeaderboardService::RankKey, holder.leaderboardCurrentRank().Value);
}

void loadLeague() {
    // The bounds keep the number within the known leagues before it is cast to the enum. A new
    // player starts in league 0.
    game().ReplaceLeaderboardCurrentLeague(
        LeaderboardLeagueType(storedNumber(LeaderboardService::LeagueKey, 0, 0, HighestLeague)));
}
void storeLeague(const GameEntity& holder) {
    Preferences::setInt(LeaderboardService::LeagueKey, std::int32_t(holder.leaderboardCurrentLeague().Value));
}

// The stored moves have all been turned into rank.
void loadMoves() {
    const std::int32_t moves = storedNumber(MovesKey, 0);
    game().ReplaceLeaderboardTotalMoveAmount(moves);
    // Both counts start equal, so the difference is zero: with 40 moves stored, it is 40 - 40, and
    // the next move counts as one.
    game().ReplaceLeaderboardPreviousMoveAmount(moves);
}
void storeMoves(const GameEntity& holder) {
    // Until the league is initialized, a change of the count is not written, so the stored one is
    // not overwritten early.
    if (game().isLeaderboardInitialized())
        Preferences::setInt(MovesKey, holder.leaderboardTotalMoveAmount().Value);
}

void loadStart() {
    // With no usable stored start, the week's start from the service is taken. The separator has
    // to match the one in storeStart.
    game().ReplaceLeaderboardStartTime(
        storedLocalTime(StartKey, ' ').value_or(LeaderboardService::GetWeekStartDateTime()));
}
void storeStart(const GameEntity& holder) {
    storeLocalTime(StartKey, holder.leaderboardStartTime().Value, ' ');
}

void loadClaims() {
    // Coins, puzzle pieces and skin, in the order of the struct's fields. A new player has zero of
    // both numbers.
    const LeaderboardClaimedRewards claimed{storedNumber(CoinsKey, 0), storedNumber(PuzzlesKey, 0),
                                            Preferences::getText(SkinKey)};
    game().ReplaceLeaderboardWeeklyClaimStatus(std::make_shared<LeaderboardClaimedRewards>(claimed),
                                               storedNumber(ClaimedLeagueKey, 0));
}
// One component spread over four keys. A field added here needs its counterpart in loadClaims, or
// it is lost on restart.
void storeClaims(const GameEntity& holder) {
    const auto& status = holder.leaderboardWeeklyClaimStatus();
    Preferences::setInt(CoinsKey, status.ClaimedRewards->CoinAmount);
    Preferences::setInt(PuzzlesKey, status.ClaimedRewards->PuzzlePieces);
    Preferences::setText(SkinKey, status.ClaimedRewards->SkinId);
    Preferences::setInt(ClaimedLeagueKey, status.LastClaimedLeagueReward);
}

}  // namespace

LeaderboardSavesFeature::LeaderboardSavesFeature() {
    // Read once, as the feature is built, so the active game entity must already exist with its
    // name.
    const std::string& name = app().activeGameEntity()->game().GameName;
    Add<StoredValue>(game(), GameMatcher::LeaderboardIntroPopupSeen(), name + ".Leaderboard.IntroPopupSeen");
    Add<StoredValue>(game(), GameMatcher::LeaderboardLifetimeJoins(), "Leaderboard.LifetimeJoins",
                     StoredNumber{.lowest = 0});
    // The default lies in no league's range, so the first look at the leagues draws a figure.
    Add<StoredValue>(game(), GameMatcher::LeaderboardPlayerPercentage(),
                     name + ".Leaderboard.PlayerPercentage", StoredNumber{.fallback = INT32_MAX});
    // A pair of functions is used where loading sets several components or needs its own
    // conversion. The reward popup also writes this key and the league's directly.
    Add<StoredValue>(game(), GameMatcher::LeaderboardCurrentRank(), &loadRank, &storeRank);
    Add<StoredValue>(game(), GameMatcher::LeaderboardCurrentLeague(), &loadLeague, &storeLeague);
    Add<StoredValue>(game(), GameMatcher::LeaderboardPlayerName(), "Leaderboard.Name", "Player");
    Add<StoredValue>(game(), GameMatcher::LeaderboardTotalMoveAmount(), &loadMoves, &storeMoves);
    Add<StoredValue>(game(), GameMatcher::LeaderboardStartTime(), &loadStart, &storeStart);
    Add<StoredValue>(game(), GameMatcher::LeaderboardWeeklyClaimStatus(), &loadClaims, &storeClaims);
    // A game named "abc" uses the key "ABC_LEADERBOARD_FLAG_ID". Until a flag is stored, the
    // region reported when the feature is built serves as the flag.
    Add<StoredValue>(game(), GameMatcher::LeaderboardPlayerFlagId(), upperCase(name) + "_LEADERBOARD_FLAG_ID",
                     LocaleService::Instance().Region());
}
