// What a tap does, be it a finger's or a worker's: the spawn button buys a crate, clouds lift, a crate hands
// out its next item, and a stack pulls in another of its kind.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/delayed_calls.h"

namespace TapToBuild {

// By the input state, without which nothing is.
bool isAllowed(InputState action);

struct ActivateBoardObjectSystem final : ReactiveSystem<TapToBuildEntity>, ITearDownSystem {
    ActivateBoardObjectSystem();
    void TearDown() override { later_.kill(); }

    bool Filter(TapToBuildEntity& entity) override { return entity.isActivatedBoardObject(); }
    void Execute(Entities tapped) override;

private:
    void tapButton(TapToBuildEntity& button);
    void buyCrate(const TapToBuildEntity& button);
    void payForCrate(const TapToBuildEntity& button);
    void liftClouds(TapToBuildEntity& clouds);
    void tapNode(TapToBuildEntity& node);
    void spawnLoot(TapToBuildEntity& node, const BoardObjectConfig& item, bool isSpecial);
    void awardHardCurrency(TapToBuildEntity& node, std::int64_t amount);
    void tapStack(TapToBuildEntity& target);
    void flyInto(TapToBuildEntity& source, TapToBuildEntity& target, bool comesBack);
    void reportOutOfSpace();
    void reportOutOf(TapToBuildCurrencyType currency);

    DelayedCalls later_;
};

}  // namespace TapToBuild
