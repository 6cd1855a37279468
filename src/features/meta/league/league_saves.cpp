// The league's keys in the preferences. Whether it runs and whether a promotion is due follow from these.

#include "components/app.h"
#include "ecs/reactive_system.h"
#include "engine/base/preferences.h"
#include "features/meta/league/league_feature.h"
#include "features/meta/league/league_service.h"
#include "framework/helpers/text_helpers.h"
#include "framework/saving/stored_values.h"
#include "framework/services/locale_service.h"

namespace {

constexpr const char *NameKey = "Leaderboard.Name", *MovesKey = "Leaderboard.MoveAmount",
                     *JoinsKey = "Leaderboard.LifetimeJoins", *StartKey = "Leaderboard.StartDateTime",
                     *CoinsKey = "Leaderboard.ClaimedCoins", *PuzzlesKey = "Leaderboard.ClaimedPuzzles",
                     *SkinKey = "Leaderboard.ClaimedSkin", *ClaimedLeagueKey = "Leaderboard.ClaimedLeagues";

std::string gameName() { return app().activeGameEntity()->game().GameName; }
std::string introKey() { return gameName() + ".Leaderboard.IntroPopupSeen"; }
std::string percentageKey() { return gameName() + ".Leaderboard.PlayerPercentage"; }
std::string flagKey() { return upperCase(gameName()) + "_LEADERBOARD_FLAG_ID"; }

struct LeaderboardIntroPopupSeenUserDataSystem final : UnfilteredReactiveSystem<GameEntity>,
                                                       IInitializeSystem {
    LeaderboardIntroPopupSeenUserDataSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardIntroPopupSeen().AddedOrRemoved()}) {}

    void Initialize() override { game().isLeaderboardIntroPopupSeen(Preferences::getInt(introKey()) == 1); }

    void Trigger() override {
        if (game().isLeaderboardIntroPopupSeen())
            Preferences::setInt(introKey(), 1);
        else
            Preferences::remove(introKey());
    }
};

void loadRank() {
    constexpr std::int32_t Worst = 99'999;
    game().ReplaceLeaderboardCurrentRank(
        storedNumber(LeaderboardService::RankKey, LeaderboardService::DefaultRank, 1, Worst));
    game().ReplaceLeaderboardRankIncreaseAmount(0);
    game().ReplaceLeaderboardRankDecreaseAmount(0);
}

// The stored moves have all been turned into rank.
void loadMoves() {
    const std::int32_t moves = storedNumber(MovesKey, 0);
    game().ReplaceLeaderboardTotalMoveAmount(moves);
    game().ReplaceLeaderboardPreviousMoveAmount(moves);
}

void loadClaims() {
    const LeaderboardClaimedRewards claimed{storedNumber(CoinsKey, 0), storedNumber(PuzzlesKey, 0),
                                            Preferences::getText(SkinKey)};
    game().ReplaceLeaderboardWeeklyClaimStatus(std::make_shared<LeaderboardClaimedRewards>(claimed),
                                               storedNumber(ClaimedLeagueKey, 0));
}

void saveClaims(GameEntity& holder) {
    const auto& status = holder.leaderboardWeeklyClaimStatus();
    Preferences::setInt(CoinsKey, status.ClaimedRewards->CoinAmount);
    Preferences::setInt(PuzzlesKey, status.ClaimedRewards->PuzzlePieces);
    Preferences::setText(SkinKey, status.ClaimedRewards->SkinId);
    Preferences::setInt(ClaimedLeagueKey, status.LastClaimedLeagueReward);
}

struct LeaderboardUserDataSystem final : StoredValues {
    LeaderboardUserDataSystem();
};

LeaderboardUserDataSystem::LeaderboardUserDataSystem() : StoredValues(game()) {
    keep(
        GameMatcher::LeaderboardLifetimeJoins(),
        [] { game().ReplaceLeaderboardLifetimeJoins(storedNumber(JoinsKey, 0)); },
        [](GameEntity& holder) { Preferences::setInt(JoinsKey, holder.leaderboardLifetimeJoins().Value); });
    // The default lies in no league's range, so the first look at the leagues draws a figure.
    keep(
        GameMatcher::LeaderboardPlayerPercentage(),
        [] { game().ReplaceLeaderboardPlayerPercentage(Preferences::getInt(percentageKey(), INT32_MAX)); },
        [](GameEntity& holder) {
            Preferences::setInt(percentageKey(), holder.leaderboardPlayerPercentage().Value);
        });
    keep(GameMatcher::LeaderboardCurrentRank(), loadRank, [](GameEntity& holder) {
        Preferences::setInt(LeaderboardService::RankKey, holder.leaderboardCurrentRank().Value);
    });
    keep(
        GameMatcher::LeaderboardCurrentLeague(),
        [] {
            game().ReplaceLeaderboardCurrentLeague(
                LeaderboardLeagueType(storedNumber(LeaderboardService::LeagueKey, 0, 0, HighestLeague)));
        },
        [](GameEntity& holder) {
            Preferences::setInt(LeaderboardService::LeagueKey,
                                std::int32_t(holder.leaderboardCurrentLeague().Value));
        });
    keep(
        GameMatcher::LeaderboardPlayerName(),
        [] { game().ReplaceLeaderboardPlayerName(Preferences::getText(NameKey, "Player")); },
        [](GameEntity& holder) { Preferences::setText(NameKey, holder.leaderboardPlayerName().Value); });
    keep(GameMatcher::LeaderboardTotalMoveAmount(), loadMoves, [](GameEntity& holder) {
        if (game().isLeaderboardInitialized())
            Preferences::setInt(MovesKey, holder.leaderboardTotalMoveAmount().Value);
    });
    keep(
        GameMatcher::LeaderboardStartTime(),
        [] {
            game().ReplaceLeaderboardStartTime(
                storedLocalTime(StartKey, ' ').value_or(LeaderboardService::GetWeekStartDateTime()));
        },
        [](GameEntity& holder) { storeLocalTime(StartKey, holder.leaderboardStartTime().Value, ' '); });
    keep(GameMatcher::LeaderboardWeeklyClaimStatus(), loadClaims, saveClaims);
    keep(
        GameMatcher::LeaderboardPlayerFlagId(),
        [] {
            game().ReplaceLeaderboardPlayerFlagId(
                Preferences::getText(flagKey(), LocaleService::Instance().Region()));
        },
        [](GameEntity& holder) { Preferences::setText(flagKey(), holder.leaderboardPlayerFlagId().Value); });
}

}  // namespace

LeaderboardSavesFeature::LeaderboardSavesFeature() {
    Add<LeaderboardIntroPopupSeenUserDataSystem>();
    Add<LeaderboardUserDataSystem>();
}
