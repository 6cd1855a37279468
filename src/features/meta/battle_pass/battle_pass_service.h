// What the rules and the views of a season pass ask and do.
//
// A pass is an entity of its own context, with a free and a premium reward entity for each level. Its level
// counts the levels that are passed; a reward's level counts from 0, so it opens when the pass's is above it.
// Passes and rewards are never destroyed, so whoever shows one may keep its address.
#pragma once

#include "components/battle_pass.h"
#include "features/meta/battle_pass/battle_pass_config.h"

// One stretch of the token bar, within one level.
class BattlePassTokenAwardLevelStep {
public:
    std::int32_t StartTokenAmount, EndTokenAmount;
    std::int32_t BeforeAwardLevel, AfterAwardLevel, MaxLevel;

    bool operator==(const BattlePassTokenAwardLevelStep&) const = default;
};
using BattlePassAwardSteps = std::vector<BattlePassTokenAwardLevelStep>;
using BattlePassEntities = std::vector<BattlePassEntity*>;

inline const std::string& idOf(const BattlePassEntity& any) { return any.battlePassId().Value; }
inline const IBattlePassConfig& configOf(const BattlePassEntity& pass) {
    return *pass.battlePassConfig().Value;
}
inline const BattlePassThemeConfiguration& themeOf(const BattlePassEntity& pass) {
    return *configOf(pass).Theme;
}
inline std::int32_t levelOf(const BattlePassEntity& pass) { return pass.battlePassLevel().Value; }
double secondsLeftOf(const BattlePassEntity& pass);  // 0 once it is over

BattlePassEntity& passOf(const BattlePassEntity& reward);
inline RewardState stateOf(const BattlePassEntity& reward) { return reward.battlePassRewardState().Value; }
inline const IBattlePassRewardConfiguration* contentOf(const BattlePassEntity& reward) {
    return reward.battlePassRewardData().Value.get();
}
inline bool isPremium(const BattlePassEntity& reward) {
    return reward.battlePassType().Value == BattlePassTrackType::Premium;
}

struct BattlePassService {
    using Wanted = std::function<bool(const BattlePassEntity&)>;
    using ContentView = Ref<BattlePassRewardContentView>;

    static BattlePassEntity& CreateBattlePassEntity(const std::shared_ptr<IBattlePassConfig>& config);
    static void CreateTokensReceivedEntity(const BattlePassEntity& pass, std::int32_t tokens,
                                           const std::string& source);
    static void grantTokens(const std::string& id, std::int32_t tokens);  // without booster and report

    static EntitySnapshot<BattlePassEntity> GetAllBattlePasses();
    static BattlePassEntities GetAllActiveBattlePasses();
    // Each is the first that fits, or none.
    static BattlePassEntity* findPass(const Wanted& isWanted);
    static BattlePassEntity* GetBattlePassById(const std::string& id);
    static BattlePassEntity* GetFirstActiveBattlePass();
    static BattlePassEntity* getFirstActiveBattlePassThatNeedsMoreTokens();
    static const IBattlePassConfig* GetBattlePassConfigById(
        const std::string& id);  // logs when there is none

    // Level by level, the free one first.
    static BattlePassEntities GetBattlePassRewards(const std::string& id);
    static BattlePassEntities GetBattlePassNonEmptyRewards(const std::string& id);
    static BattlePassEntities GetAvailableRewards(const std::string& id);
    static bool HasAnyAvailableRewards(const std::string& id) { return !GetAvailableRewards(id).empty(); }

    static bool IsBattlePassActiveAndSeen(const BattlePassEntity& pass);
    static bool IsBattlePassActiveAndNeedMoreTokens(const BattlePassEntity& pass);
    static bool AreAllRewardsCollected(const BattlePassEntity& pass);  // it is at its top level
    static bool IsBattlePassTokenLevelUp(const BattlePassAwardSteps& steps);
    static std::string GetBattlePassTokenID(const BattlePassEntity& pass) { return idOf(pass) + "_Token"; }
    static double CalculateMultiplierBoosterRemainingTime(const BattlePassEntity& pass);  // seconds

    static void ShowIntroPopup(BattlePassEntity& pass);
    static bool ShowMainScreen(BattlePassEntity& pass, const std::string& location);  // false: it is open
    static void ShowOfferPopup(BattlePassEntity& pass);
    static void ShowTokensBoosterPopup(BattlePassEntity& pass);
    static void ShowIapSuccessPopup(BattlePassEntity& pass);

    static BattlePassRewardKinds& rewardKinds();  // of the pass that was installed last
    static InitializeBattlePassRewardData GetInitializeRewardData(BattlePassEntity& reward);
    // Gives it, whatever the reward's state, and tells whether anything was given.
    static bool ClaimReward(const IBattlePassRewardConfiguration* content,
                            const GrantBattlePassRewardRequest& request);
    // Marks the reward as claimed, gives it and reports it. Its state is stored with what it gave.
    static void collect(const GrantBattlePassRewardRequest& request, bool isPartOfAll);

    // For plug-ins that bring the content of their cells themselves.
    static void SetCustomRewardView(BattlePassEntity& reward, ContentView view);
    static bool HasCustomRewardView(BattlePassEntity& reward);
    static ContentView GetCustomRewardView(BattlePassEntity& reward);
    static ContentView GetOrAddCustomRewardView(BattlePassEntity& reward,
                                                const std::function<ContentView()>& create);
    static void DestroyAllCustomRewardViews(BattlePassEntity& pass);
};
