/*
 * Answers questions about the player's league, its week and the places on the ladder, and opens
 * the matching screens. State is read from the game entity, the config and the preferences; only
 * the table of row positions is kept here, and GetPositions has to fill it before
 * GetRankElementPosition can read it. The end of a week leads either to the league-up screen or to
 * the week-end popup. In the level flow, CreateLeaderBoardRankView either shows the ladder or goes
 * straight on.
 */
#include "features/meta/league/league_service.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/inbox.h"
#include "engine/base/preferences.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/time_helpers.h"
#include "framework/reports/tracking.h"
#include "framework/saving/stored_values.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

static std::vector<Vector2> rowPositions;

// Places run from the top down around y = 0, where the player's row stands. With 7 rows of height
// 100 and spacing 15 the middle is 3, so y goes 345, 230, 115, 0, -115, -230, -345. There are 2 *
// middle + 1 places, so 8 rows give seven as well.
const std::vector<Vector2>& LeaderboardService::GetPositions(std::int32_t rowCount, float rowHeight,
                                                             float spacing) {
    if (!rowPositions.empty()) return rowPositions;
    const std::int32_t middle = GetPlayerIndex(rowCount);
    for (std::int32_t row = 0; row <= 2 * middle; ++row)
        rowPositions.push_back({0, (rowHeight + spacing) * float(middle - row)});
    return rowPositions;
}

// Throws std::out_of_range for an index beyond the table, and so for any index before GetPositions
// has run.
Vector2 LeaderboardService::GetRankElementPosition(std::int32_t index) {
    return rowPositions.at(std::size_t(index));
}

// Shares the middle with GetPositions, so entry i belongs to position i. Rank 2 with 7 rows gives
// -1 to 5: ranks below 1 stay in the list to keep the slots aligned, and the rank view hides them.
std::vector<std::int32_t> LeaderboardService::GetRanks(std::int32_t currentRank, std::int32_t rowCount) {
    const std::int32_t middle = GetPlayerIndex(rowCount);
    std::vector<std::int32_t> ranks;
    for (std::int32_t offset = -middle; offset <= middle; ++offset) ranks.push_back(currentRank + offset);
    return ranks;
}

// --- the player ---

void LeaderboardService::UpdateLeaderboardUnlockStatus() {
    const ScriptableLeaderboardConfig& config = *Configs::Leaderboard;
    if (game().isLeaderboardInitialized() || !config.Enabled) return;
    const auto sessions = OskelnService::Instance().SessionsService;
    // One of the two conditions is enough. Nine completed levels meet an UnlockLevel of 10, and
    // without a sessions service the level alone decides.
    const bool byLevels = LevelService::CompletedLevels() + 1 >= config.UnlockLevel;
    const bool bySessions = sessions && sessions->TotalSessions() >= config.UnlockSession;
    if (!byLevels && !bySessions) return;
    // Whoever has seen the intro joins at once; for the others this just raises the flag that they
    // are ready.
    if (game().isLeaderboardIntroPopupSeen())
        game().isLeaderboardInitialized(true);
    else
        game().isLeaderboardReadyToInitialize(true);
}

LeaderboardLeagueType LeaderboardService::currentLeague() {
    return game().hasLeaderboardCurrentLeague() ? game().leaderboardCurrentLeague().Value
                                                : LeaderboardLeagueType::Bronze;
}

bool LeaderboardService::IsLeagueEndless() {
    return Configs::Leaderboard->attributesOf(currentLeague()).IsEndlessLeague;
}

// A smaller rank is better: 100 still promotes, 101 doesn't. Initialization is tested first, so
// the rank isn't read for a player who hasn't joined.
bool LeaderboardService::isPromotionDue() {
    return game().isLeaderboardInitialized() && game().leaderboardCurrentRank().Value <= PromotionRank &&
           currentLeague() != LeaderboardLeagueType::Diamond;
}

// The first matching entry wins, and the reference points into the config itself. A league without
// an entry throws, so callers must pass one that is configured.
const LeaderboardLeagueSpesification& LeaderboardService::GetLeagueSpecification(
    LeaderboardLeagueType league) {
    for (const LeaderboardLeagueSpesification& look : Configs::Leaderboard->LeagueSpecifications) {
        if (look.LeagueType == league) return look;
    }
    throw std::runtime_error(format("Couldn't find a league with id {0}", nameOf(league)));
}

std::shared_ptr<Sprite> LeaderboardService::playerFlag() {
    return Configs::Leaderboard->FlagGenerator->GetFlagByCountryCode(game().leaderboardPlayerFlagId().Value);
}

std::string LeaderboardService::localizedName(LeaderboardLeagueType league) {
    return Localization::find("League.Name." + nameOf(league));
}

std::string LeaderboardService::heading(LeaderboardLeagueType league) {
    std::string text = Localization::find("League.Heading");
    fillPlaceholder(text, "league", localizedName(league));
    return text;
}

// --- the week ---

bool LeaderboardService::IsRunning() { return game().isLeaderboardInitialized() && !IsEnd(); }
bool LeaderboardService::isWeekOver() { return game().isLeaderboardInitialized() && IsEnd(); }

static DateTime countedStart() {
    return countedFrom(game().leaderboardStartTime().Value, LeaderboardService::StartSeenAheadKey);
}

// Without a stored start there is no week that could end. At exactly seven days the week is
// already over.
bool LeaderboardService::IsEnd() {
    return game().hasLeaderboardStartTime() && countedStart().addDays(7) <= Clock::now();
}

// Returns the start as stored, without the adjustment through countedFrom. The rank view seeds its
// rivals with this day, so a different value would change all of them.
DateTime LeaderboardService::startOfWeek() {
    return game().hasLeaderboardStartTime() ? game().leaderboardStartTime().Value : GetWeekStartDateTime();
}

DateTime LeaderboardService::GetWeekStartDateTime() {
    constexpr int Saturday = 6;
    return GetLastDateForDay(Clock::now().date(), Saturday) + TimeSpan::ofHours(3);
}

DateTime LeaderboardService::GetLastDateForDay(DateTime startDate, int desiredDay) {
    // Adding 7 keeps the left side of % from going negative. For Saturday (6), a Wednesday (3)
    // gives 4 days back, a Sunday (0) gives 1, and a Saturday gives 0, which is the same day.
    return startDate.addDays(-((startDate.dayOfWeek() - desiredDay + 7) % 7));
}

// Of the present week, until the player has joined one.
TimeSpan LeaderboardService::timeLeft() {
    // The result turns negative once the time is up; formatTimeLeft shows that as zeros.
    const DateTime start = game().isLeaderboardInitialized() ? countedStart() : GetWeekStartDateTime();
    return start.addDays(Configs::Leaderboard->LeaderboardDurationDays) - Clock::now();
}

std::string LeaderboardService::formatTimeLeft(TimeSpan left) {
    if (left <= TimeSpan{}) return formatTime("{0:00}h {1:00}m", 0, 0);
    if (left.days() < 1) return formatTime("{0}h {1}m", left.hours(), left.minutes());
    return formatTime("{0}d {1}h", left.days(), left.hours());
}

// A window that was open when the game ended comes again, but each step of a week counts once.
void LeaderboardService::report(std::string step) {
    // Weeks are numbered by joins: after two of them this is week 3. The number is stored under a
    // key for each step, so a repeated step returns early until the join count changes.
    const std::int32_t week = game().leaderboardLifetimeJoins().Value + 1;
    const std::string key = "Leaderboard.Reported." + step;
    if (Preferences::getInt(key) == week) return;
    Preferences::setInt(key, week);
    trackGeneric("feature_funnel", 1, "dozazav_league", std::move(step), {toText(week)});
}

// --- screens ---

GameEntity& LeaderboardService::CreateLeaderboardRankScreenPopup() {
    return CreateGamePopup(game(), "LeaderboardRankView");
}

GameEntity& LeaderboardService::CreateLeaderboardLeagueScreenPopup() {
    return CreateGamePopup(game(), "LeaderboardLeaguesScreen");
}

GameEntity& LeaderboardService::openRewardScreen() {
    return CreateGameScreen(game(), "LeaderboardRewardPopup");
}

// The new week forgets a promotion that is still due, so that comes first, and the end after it.
void LeaderboardService::openWeekEnd() {
    // With a promotion due, this call shows just the league-up screen: the week-end popup and its
    // report are left out. The flag is raised before the screen is created.
    if (isPromotionDue()) {
        game().isLeaderboardReadyToLeagueUp(true);
        return ShowLeagueUpScreen([] {});
    }
    CreateGamePopup(game(), "LeaderboardWeekEndPopup");
    report("dozazav_end");
}

void LeaderboardService::ShowLeagueUpScreen(std::function<void()> onClose) {
    GameEntity& screen = CreateGameScreen(game(), "LeaderboardLeagueUpScreen");
    // The callback runs directly while the screen's entity is being destroyed, not a frame later
    // as in CreateLeaderBoardRankView.
    screen.OnDestroyEntity += [onClose = std::move(onClose)](Entity&) { onClose(); };
}

// --- the level flow ---

bool DozAzavService::IsUnlockLevelReached() {
    // Goes by the highest level, while UpdateLeaderboardUnlockStatus goes by completed levels or
    // sessions.
    return LevelService::HighestLevel() + 1 >= Configs::Leaderboard->UnlockLevel;
}

bool DozAzavService::IsAnyLeaderBoardActive() {
    // An entity that is marked as destroyed can still exist until the cleanup, so it is left out
    // here.
    const auto open = GameMatcher::AllOf(GameMatcher::LeaderboardPopup()).NoneOf(GameMatcher::Destroyed());
    return game().GetGroup(open).count() > 0;
}

LeaderboardLeagueType DozAzavService::GetNextLeaderboardLeagueType() {
    const std::int32_t next = std::int32_t(LeaderboardService::currentLeague()) + 1;
    // In the highest league the clamp returns that league again instead of a value beyond the
    // enum.
    return LeaderboardLeagueType(std::clamp(next, 0, HighestLeague));
}

void DozAzavService::CreateLeaderBoardRankView(std::function<void()> onContinue) {
    if (!Configs::DozAzav->ShowOnLevelComplete || !IsFeatureEnabled() || !IsUnlockLevelReached())
        return onContinue();
    // Has to be set before the popup is created, because the view's Link reads it once and clears
    // it. Without it the ladder would open without the climb.
    game().showLeaderboardRank(true);
    GameEntity& view = LeaderboardService::CreateLeaderboardRankScreenPopup();
    view.isLeaderboardPopup(true);
    // Entities are destroyed during the cleanup, which would wipe the one-frame requests of whoever goes on.
    // An entity whose view can't be loaded is destroyed as well.
    view.OnDestroyEntity += [onContinue = std::move(onContinue)](Entity&) { Inbox::post(onContinue); };
}
