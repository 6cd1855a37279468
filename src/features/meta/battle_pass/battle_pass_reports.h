// What analytics hears of a season pass.
#pragma once

#include <cstdint>
#include <string>

class BattlePassEntity;

void trackBattlePassStart(const BattlePassEntity& pass);
void trackBattlePassEnd(const BattlePassEntity& pass);
void TrackBattlePassRewardCollect(const BattlePassEntity& reward, bool isClaimedAll);
void TrackBattlePassTokensReceived(const BattlePassEntity& pass, const std::string& source,
                                   std::int32_t tokens);
// Before the coins are in the purse.
void TrackBattlePassCurrencyReceived(const BattlePassEntity& pass, std::int32_t coins, bool isPremium);
// Both rewards of that level, counted from 0; nothing for a level that the pass doesn't have.
void TrackRewardStageOnNewLevelUnlock(const BattlePassEntity& pass, std::int32_t level, bool isClaimedAll);
void TrackBattlePassRewardsScreenView(const std::string& location);
