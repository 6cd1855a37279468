#include "features/economy/rewards/reward_view.h"

#include "engine/base/format.h"
#include "engine/scene/delayed_call.h"
#include "framework/text/localization.h"

void RewardView::SetupReward(const Reward& reward) {
    multiplying_.kill();
    Icon->sprite(reward.RewardDefinition->RewardIcon);
    Name->text(Localization::find(reward.RewardDefinition->RewardName));
    AmountLabel->text(format("+{0}", reward.Amount));
    MultiplierAnimation->PlayBackward(false);
}

// The number changes while the label is swelling.
void RewardView::ApplyMultiplier(const Reward& reward, std::int32_t multiplier) {
    MultiplierAnimation->Play();
    multiplying_ = callLater(this, 0.1f, [this, amount = reward.Amount * multiplier] {
        AmountLabel->text(format("+{0}", amount));
    });
}

namespace {

// The kinds of reward are loaded with the game, so that no screen waits for them.
struct InitRewardSystem final : IInitializeSystem {
    void Initialize() override { ConfigCatalog::Get<ScriptableCoilvaneRewardsConfig>(); }
};

}  // namespace

RewardsFeature::RewardsFeature() { Add<InitRewardSystem>(); }
