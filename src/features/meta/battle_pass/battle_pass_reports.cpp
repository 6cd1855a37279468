/*
 * Turns what happens in a season into analytics events, without changing the pass. The public
 * functions gather values from the pass, its configuration and the service. Season, reward and
 * token events then go through report(), which writes them to the debug log and sends them; coins
 * and screen views take ways of their own. Levels are counted from 0 inside the game, but rewards
 * are reported as milestones counted from 1.
 */
#include "features/meta/battle_pass/battle_pass_reports.h"

#include "features/economy/coins/currency.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/reports/tracking.h"

static void report(std::string line, const char* event, Telemetry::Parameters parameters) {
    for (const auto& [name, value] : parameters)
        line += format("\n({0}, {1})", name, value.isText() ? value.asText() : value.text());
    logDebug("Tracking", line);
    // Comes last because the parameters are moved away here, after the log line has been built
    // from them.
    track(event, 1, std::move(parameters));
}

// Start and end share one event and differ in the status. Hours are whole, as the integer division
// drops the rest: 5400 seconds count as 1.
static void reportSeason(const BattlePassEntity& pass, std::int64_t start, std::int64_t seconds,
                         std::int64_t end, const char* status) {
    report("TrackBattlePassMain", "battle_pass_main",
           {{"event_id", idOf(pass)},
            {"event_start_ts", start},
            {"total_hours", seconds / 3600},
            {"event_complete_ts", end},
            {"total_pp_levels", configOf(pass).levelCount()},
            {"event_status", status},
            {"is_premium", toText(pass.isBattlePassGetAllRewardsIapPurchased())}});
}

void trackBattlePassStart(const BattlePassEntity& pass) {
    // The start is taken from the clock and not from the pass. An end of -1 says that the season
    // isn't over.
    reportSeason(pass, std::int64_t(Clock::utcNow().unixSeconds()), configOf(pass).seasonSeconds(), -1,
                 "start");
}

// Who has reached the last level counts as having completed the season, passed or not.
void trackBattlePassEnd(const BattlePassEntity& pass) {
    const IBattlePassConfig& config = configOf(pass);
    const std::int64_t start = pass.battlePassPlayerStartDate().Value;
    std::int64_t end = pass.battlePassPlayerEndDate().Value;
    // The last chance lengthens the season only if it is enabled and some reward is still
    // uncollected. Seven days with one more day of last chance are then reported as 192 hours
    // instead of 168.
    if (config.LastChanceEnabled && !BattlePassService::AreAllRewardsCollected(pass))
        end += config.LastChanceDurationSeconds;
    // With 10 levels, a player at level 8 is incomplete and one at level 9 is complete.
    reportSeason(pass, start, end - start, end,
                 levelOf(pass) + 1 < config.levelCount() ? "incomplete" : "complete");
}

static Telemetry::Parameters describe(const BattlePassEntity& reward, const std::string& name,
                                      bool isClaimedAll) {
    // Both reward events share these fields. The name comes from the caller, since a claimed
    // random reward is named differently from one that has merely been unlocked.
    const BattlePassEntity& pass = passOf(reward);
    // The index from 0 is what costOf expects; only the milestone is shifted by one.
    const std::int32_t level = reward.battlePassRewardLevel().Value;
    return {{"event_name", idOf(pass)},
            {"reward_name", name},
            {"milestone_index", level + 1},
            {"currency", BattlePassService::GetBattlePassTokenID(pass)},
            {"cost", configOf(pass).costOf(level)},
            {"is_claimed_all", toText(isClaimedAll)},
            {"is_premium", toText(isPremium(reward))}};
}

void TrackBattlePassRewardCollect(const BattlePassEntity& reward, bool isClaimedAll) {
    // A container of random rewards is asked for the name that goes with this reward entity; other
    // contents have one name for all.
    const auto* lot = dynamic_cast<const IRandomRewardsContainer*>(contentOf(reward));
    const std::string name = lot ? lot->GetRewardName(reward) : contentOf(reward)->RewardName();
    report("TrackBattlePassRewardCollect", "reward_claim", describe(reward, name, isClaimedAll));
}

void TrackRewardStageOnNewLevelUnlock(const BattlePassEntity& pass, std::int32_t level, bool isClaimedAll) {
    for (const BattlePassEntity* reward : BattlePassService::GetBattlePassNonEmptyRewards(idOf(pass))) {
        // Empty slots aren't in this list, so a level sends two events, one or none, depending on
        // how many of its tracks hold something.
        if (reward->battlePassRewardLevel().Value != level) continue;
        report("TrackRewardStageOnNewLevelUnlock", "reward_stage",
               describe(*reward, contentOf(*reward)->RewardName(), isClaimedAll));
    }
}

void TrackBattlePassTokensReceived(const BattlePassEntity& pass, const std::string& source,
                                   std::int32_t tokens) {
    // The warning doesn't end the function; the event still goes out with the amount as it came.
    if (tokens < 1) {
        logWarning(
            "Tracking",
            format("TrackBattlePassTokensReceived received an incorrect token value of {0} which is <= 0.",
                   tokens));
    }
    const IBattlePassConfig& config = configOf(pass);
    // A level equal to levelCount means that the track is finished and has no next step. costOf is
    // therefore asked only below it, and -1 is sent at the top: with 10 levels, level 9 has a cost
    // and level 10 has none.
    const std::int32_t level = std::min(levelOf(pass), config.levelCount());
    const std::string token = BattlePassService::GetBattlePassTokenID(pass);
    Telemetry::Parameters parameters{
        {"currency_type", token},
        {"level", toText(level)},
        {"level_tokens", toText(level < config.levelCount() ? config.costOf(level) : -1)},
        {"currency", token},
        {"location", source},
        {"amount", tokens}};
    // The field is left out altogether while no booster is there.
    if (pass.hasBattlePassTokensBooster()) parameters.emplace_back("boosters", "token_multiplier_iap");
    report("TrackBattlePassTokensReceived", "currency_receive", std::move(parameters));
}

// The balance is asked for with the coins counted in, which is why this has to come before they
// are paid out. The suffix keeps the two tracks apart in the source.
void TrackBattlePassCurrencyReceived(const BattlePassEntity& pass, std::int32_t coins, bool isPremium) {
    reportCurrencyReceived("battlepass", idOf(pass) + (isPremium ? "_premium" : "_free"), coins, "",
                           BattlePassService::GetBattlePassTokenID(pass), balanceWith(coins));
}

void TrackBattlePassRewardsScreenView(const std::string& location) {
    constexpr const char* Screen = "battle_pass_rewards_screen";
    logDebug("Tracking", format("TrackScreenView(ScreenName: {0}, details: {1})", Screen, location));
    track("screen_view", 1, {{"screen_name", Screen}, {"details", location}});
}
