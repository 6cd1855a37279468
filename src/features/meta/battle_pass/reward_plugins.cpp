/*
 * Checks, grants and shows rewards through handlers that are looked up by the reward's class. An
 * installer lets its plug-ins fill a new registry, adds the handlers for templates and puts the
 * result in place of the one that `BattlePassService` holds. The two lookups fail in different
 * ways: a grant logs and returns false, a view throws. `faultOf` finds both cases ahead of time,
 * without running a handler.
 */
#include "features/meta/battle_pass/reward_plugins.h"

#include "features/meta/battle_pass/battle_pass_service.h"

static constexpr const char* NoReward = "Null configurations are not valid";

static std::string noHandler(std::string_view failure, const IBattlePassRewardConfiguration& reward) {
    return format("{0} {1}. You need to register a handler for this type in order for this to work", failure,
                  reward.type().name);
}

bool isEmptyReward(const IBattlePassRewardConfiguration* reward) {
    return dynamic_cast<const EmptyBattlePassRewardConfiguration*>(reward) != nullptr;
}

const IBattlePassRewardConfiguration* TemplateBattlePassRewardConfiguration::inner() const {
    return Template ? Template->BattlePassRewardConfiguration.get() : nullptr;
}

bool GrantBattlePassRewardRequest::IsPremium() const { return isPremium(RewardEntity); }

std::string BattlePassRewardKinds::faultOf(const Reward* reward) {
    if (!reward) return NoReward;
    // Passes before any lookup, so an empty reward needs no handler to be valid.
    if (isEmptyReward(reward)) return {};
    if (const auto* shared = dynamic_cast<const TemplateBattlePassRewardConfiguration*>(reward)) {
        // Null when the template is unset or holds nothing. The casts below let null through, and
        // the recursion then reports `NoReward`. It goes one level deep at most, as a template
        // within a template is refused.
        const Reward* inner = shared->inner();
        if (isEmptyReward(inner) || dynamic_cast<const TemplateBattlePassRewardConfiguration*>(inner))
            return "A template must hold a reward of its own";
        return faultOf(inner);
    }
    if (!Grants.find(*reward)) return noHandler("Could not grant reward for", *reward);
    if (!Views.find(*reward)) return noHandler("Could not initialize", *reward);
    return {};
}

bool BattlePassRewardKinds::grant(const Reward* reward, const GrantBattlePassRewardRequest& request) {
    const auto* handler = reward ? Grants.find(*reward) : nullptr;
    if (!handler) {
        logError("BattlePass", reward ? noHandler("Could not grant reward for", *reward) : NoReward);
        return false;
    }
    (*handler)(*reward, request);
    // True says that a handler ran. Handlers return nothing, so what became of a template's inner
    // reward doesn't show here.
    return true;
}

InitializeBattlePassRewardData BattlePassRewardKinds::show(const Reward* reward, BattlePassEntity& entity) {
    if (!reward) throw std::logic_error(NoReward);
    const auto* handler = Views.find(*reward);
    if (!handler) throw std::logic_error(noHandler("Could not initialize", *reward));
    return (*handler)(*reward, entity);
}

// The template comes last, so that no plug-in replaces it.
BattlePassRewardKinds BattlePassInstaller::rewardKinds() const {
    BattlePassRewardKinds kinds;
    for (const auto& plugin : BattlePassPluginInstallers) {
        if (plugin) plugin->Install(kinds);
    }
    using Shared = TemplateBattlePassRewardConfiguration;
    kinds.Grants.Add<Shared>([](const Shared& shared, const GrantBattlePassRewardRequest& request) {
        BattlePassService::ClaimReward(shared.inner(), request);
    });
    kinds.Views.Add<Shared>([](const Shared& shared, BattlePassEntity& reward) {
        // Asks the registry in use at the time of the call; a captured reference to `kinds` would
        // outlive that local.
        return BattlePassService::rewardKinds().show(shared.inner(), reward);
    });
    return kinds;
}

void BattlePassInstaller::Install() const { BattlePassService::rewardKinds() = rewardKinds(); }
