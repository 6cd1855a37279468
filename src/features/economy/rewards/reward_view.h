// One reward as chests and milestones show it: its picture, its name and "+15".
#pragma once

#include "ecs/systems.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "features/economy/rewards/reward.h"
#include "ui/tweens/tween_animation.h"

class RewardView final : public Behaviour {
public:
    Ref<Picture> Icon;
    Ref<TextBox> Name, AmountLabel;
    Ref<TweenAnimation> MultiplierAnimation;
    FIELDS(Behaviour, Icon, Name, AmountLabel, MultiplierAnimation)

    void SetupReward(const Reward& reward);
    void ApplyMultiplier(const Reward& reward, std::int32_t multiplier);

private:
    Tween multiplying_;
};

class RewardsFeature final : public Feature {
public:
    RewardsFeature();
};
