// The way of tokens, all within one frame: a won level, a receipt, a grant, levels passed, rewards opened.

#include "components/game.h"
#include "features/meta/battle_pass/battle_pass_reports.h"
#include "features/meta/battle_pass/battle_pass_saves.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "features/meta/battle_pass/battle_pass_systems.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/numbers.h"

namespace {

using Season = IBattlePassConfig;

// Ties a kind of level to the season's switch and amount for it. These are pointers to members, so
// one table serves the settings of every pass.
struct TokenSource {
    std::string_view levelKind;
    bool Season::* isOn;
    std::int32_t Season::* tokens;
    const char* name;  // as it is reported
};

// clang-format off
constexpr TokenSource TokenSources[] = {
    {LevelKind::Normal, &Season::ReceiveTokensFromLevelComplete, &Season::TokenFromLevelComplete, "NormalLevelComplete"},
    {LevelKind::Adventure, &Season::ReceiveTokensFromAdventureLevelComplete, &Season::TokenFromAdventureLevelComplete, "AdventureLevelComplete"},
    {LevelKind::Bonus, &Season::ReceiveTokensFromBonusLevelComplete, &Season::TokenFromBonusLevelComplete, "BonusLevelComplete"},
    {LevelKind::Plexen3D, &Season::ReceiveTokensFromPlexen3DLevelComplete, &Season::TokenFromPlexen3DLevelComplete, "Plexen3DLevelComplete"},
    {LevelKind::Boss, &Season::ReceiveTokensFromBossLevelComplete, &Season::TokenFromBossLevelComplete, "BossLevelComplete"},
};
// clang-format on

// Tokens by the id of their pass, in the order in which the ids came.
struct TokenSums {
    std::vector<std::pair<std::string, std::int32_t>> all;

    void add(const std::string& id, std::int64_t tokens) {
        auto sum = std::ranges::find(all, id, &std::pair<std::string, std::int32_t>::first);
        if (sum == all.end()) sum = all.emplace(all.end(), id, 0);
        // Added up in 64 bits, before `saturated` narrows the sum to the 32 bits of the entry.
        sum->second = saturated(sum->second + tokens);
    }
};

// Tokens beyond the last level are dropped.
void climb(BattlePassEntity& pass, std::int32_t granted) {
    const IBattlePassConfig& config = configOf(pass);
    const std::int32_t top = config.levelCount();
    // `from` is where the bar starts to count, while the sum below builds on the current amount.
    // Both are stored as the same number at the end of a climb.
    std::int32_t level = levelOf(pass), from = pass.battlePassPreviousTokenAmount().Value;
    std::int32_t tokens = saturated(std::int64_t(pass.battlePassTokenAmount().Value) + granted);
    const auto steps = std::make_shared<BattlePassAwardSteps>();
    // One step for each level passed, then one for the rest. Say the levels cost 10, 20 and 30,
    // and a pass at level 0 with 4 tokens is granted 30. The 34 tokens give the steps 4 to 10 and
    // 0 to 20, and the 4 that remain give a last step from 0 to 4 at level 2. Only the first step
    // starts at `from`; the exchange sets it to zero for the others.
    for (; level < top && tokens >= config.costOf(level); ++level) {
        TrackRewardStageOnNewLevelUnlock(pass, level, false);
        steps->push_back({std::exchange(from, 0), config.costOf(level), level, level + 1, top});
        tokens -= config.costOf(level);
    }
    if (level < top)
        steps->push_back({from, tokens, level, level, top});
    else
        tokens = 0;

    // The award is an entity of its own that names its pass by id. The token screen listens for it
    // and plays the steps, so the pass itself can take its final numbers at once.
    BattlePassEntity& award = battlePass().CreateEntity();
    award.AddBattlePassId(idOf(pass));
    award.AddBattlePassTokensAwarded(steps, granted);
    pass.ReplaceBattlePassTokenAmount(tokens);
    pass.ReplaceBattlePassPreviousTokenAmount(tokens);
    // Replaced only when it has changed, so a grant within one level doesn't wake what reacts to a
    // new level.
    if (level != levelOf(pass)) pass.ReplaceBattlePassLevel(level);
}

}  // namespace

AwardTokensOnLevelCompleteSystem::AwardTokensOnLevelCompleteSystem()
    : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

// The entities are ignored, as the kind of level comes from `LevelService`. Several completions in
// one run therefore count once, and a kind that isn't in the table earns nothing.
void AwardTokensOnLevelCompleteSystem::Execute(Entities) {
    const std::string kind = LevelService::CurrentLevelType();
    const auto source = std::ranges::find(TokenSources, std::string_view(kind), &TokenSource::levelKind);
    if (source == std::end(TokenSources)) return;
    const BattlePassEntity* pass = BattlePassService::findPass([&](const BattlePassEntity& each) {
        // `->` binds tighter than `.*`, so this reads the setting to which the row's `isOn`
        // points.
        return each.isBattlePassActive() && configOf(each).*source->isOn;
    });
    // The plain amount goes into the receipt. A booster is applied later, in
    // `UpdateTokensAmountSystem`, and applying it here as well would count it twice.
    if (pass && BattlePassService::IsBattlePassActiveAndNeedMoreTokens(*pass))
        BattlePassService::CreateTokensReceivedEntity(*pass, configOf(*pass).*source->tokens, source->name);
}

// The date of the purchase decides in every frame, so a clock that is put right gives back what it took.
void BattlePassTokensBoosterSystem::Execute() {
    for (BattlePassEntity& pass : BattlePassService::GetAllBattlePasses()) {
        const double left = BattlePassService::CalculateMultiplierBoosterRemainingTime(pass);
        const bool isRunning = pass.hasBattlePassTokensBooster();
        // The setting is asked only when a booster starts. One that runs goes on until its time is
        // up, even if the setting is turned off, and keeps the multiplier with which it began.
        if (left > 0 && (isRunning || configOf(pass).TokensBoosterEnabled)) {
            if (!isRunning) pass.AddBattlePassTokensBooster(configOf(pass).boosterMultiplier());
            pass.ReplaceBattlePassTokensBoosterCountdown(left);
        } else if (isRunning) {
            pass.RemoveBattlePassTokensBooster();
            pass.RemoveBattlePassTokensBoosterCountdown();
        }
    }
}

// A receipt is multiplied in place: replacing it would bring it here again.
void UpdateTokensAmountSystem::Execute(Entities receipts) {
    TokenSums sums;
    for (BattlePassEntity& receipt : receipts) {
        // A reference into the component, so the multiplied amount is also what
        // `BattlePassCurrencyReceivedSystem` reports when it runs afterwards.
        std::int32_t& tokens = receipt.tokensReceived().ReceivedTokens;
        const BattlePassEntity* pass = BattlePassService::GetBattlePassById(idOf(receipt));
        if (pass && pass->hasBattlePassTokensBooster())
            tokens = saturated(std::int64_t(tokens) * pass->battlePassTokensBooster().Value);
        sums.add(idOf(receipt), tokens);
    }
    // One grant for each id: receipts of 5 and 7 under a booster of 2 become 10 and 14, and are
    // granted as 24.
    for (const auto& [id, tokens] : sums.all) BattlePassService::grantTokens(id, tokens);
}

void BattlePassLevelUpSystem::Execute(Entities grants) {
    TokenSums sums;
    // Grants are added up again, so that each pass climbs once in a run and makes a single award
    // for the bar.
    for (const BattlePassEntity& grant : grants) sums.add(idOf(grant), grant.battlePassGrantTokens().Value);
    for (const auto& [id, tokens] : sums.all) {
        BattlePassEntity* pass = BattlePassService::GetBattlePassById(id);
        // Grants that come to zero or less, that name an unknown pass or that reach a pass with
        // all rewards collected end here without an award.
        if (pass && tokens > 0 && !BattlePassService::AreAllRewardsCollected(*pass)) climb(*pass, tokens);
    }
}

void BattlePassCurrencyReceivedSystem::Execute(Entities receipts) {
    for (BattlePassEntity& receipt : receipts) {
        const TokensReceivedComponent& received = receipt.tokensReceived();
        if (const BattlePassEntity* pass = BattlePassService::GetBattlePassById(idOf(receipt)))
            TrackBattlePassTokensReceived(*pass, received.Source, received.ReceivedTokens);
        // Marked even when the pass isn't found, so that no receipt stays behind. This has to come
        // after the amounts were read and granted.
        receipt.isBattlePassDestroyed(true);
    }
}

// --- rewards ---

void BattlePassRewardAvailableSystem::Execute(Entities passes) {
    for (const BattlePassEntity& pass : passes) {
        for (BattlePassEntity* reward : BattlePassService::GetBattlePassNonEmptyRewards(idOf(pass))) {
            // Reward levels count from zero, and a reward opens once its level has been passed: a
            // pass at level 1 opens those of level 0 but not of level 1. Only locked ones move on,
            // so a claimed reward can't become claimable again.
            if (reward->battlePassRewardLevel().Value >= levelOf(pass) ||
                stateOf(*reward) != RewardState::Locked)
                continue;
            reward->ReplaceBattlePassRewardState(RewardState::Claimable);
            reward->isBattlePassRewardAvailable(true);
        }
    }
}

void BattlePassRewardStateSystem::Execute(Entities rewards) {
    const auto isClaimed = [](const BattlePassEntity* reward) {
        return stateOf(*reward) == RewardState::Claimed;
    };
    for (BattlePassEntity& reward : rewards) {
        BattlePassEntity& pass = passOf(reward);
        BattlePassSaves::storeReward(reward);
        // The mark follows the state only while the season is active; after that it stays as it
        // was.
        if (pass.isBattlePassActive())
            reward.isBattlePassRewardAvailable(stateOf(reward) == RewardState::Claimable);
        // Only a claim can complete the set, so other changes skip the search through all rewards.
        // Once the flag is set, this system doesn't work it out again.
        if (!isClaimed(&reward) || pass.areBattlePassAllRewardsClaimed()) continue;
        pass.areBattlePassAllRewardsClaimed(
            std::ranges::all_of(BattlePassService::GetBattlePassNonEmptyRewards(idOf(pass)), isClaimed));
    }
}

BattlePassRewardTutorialSystem::BattlePassRewardTutorialSystem()
    : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassRewardAvailable().AddedOrRemoved()}) {}

void BattlePassRewardTutorialSystem::Execute(Entities rewards) {
    constexpr float FirstScrollSeconds = 1.6f;
    for (BattlePassEntity& reward : rewards) {
        const BattlePassEntity& pass = passOf(reward);
        // Worked out for each change of the mark, its removal included, so a reward stops being
        // the target once it is no longer available.
        const bool isTarget = reward.isBattlePassRewardAvailable() &&
                              reward.battlePassRewardLevel().Value == 0 && configOf(pass).TutorialEnabled;
        // The delay is for a player who hasn't seen the screen yet. It is set before the target
        // flag, so whoever reacts to the flag finds it in place.
        if (isTarget && !pass.isBattlePassScreenSeen())
            reward.ReplaceBattlePassTutorialTargetDelay(FirstScrollSeconds);
        reward.isBattlePassTutorialTarget(isTarget);
    }
}
