// Something that opens by itself when the player has reached a level, at most once a visit.
//
//     Add<LevelOfferSystem>("Gift", [](int level) {
//         if (level != 5 || mode().isGiftSeen()) return false;
//         mode().isGiftSeen(true);
//         CreateGamePopup("GiftPopup");
//         return true;
//     });
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

namespace TapToBuild {

struct LevelOfferSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    using TryOffer = std::function<bool(int level)>;

    LevelOfferSystem(std::string name, TryOffer tryOffer)
        : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::PlayerLevel().Added()}),
          name_(std::move(name)),
          tryOffer_(std::move(tryOffer)) {}
    SystemClass systemClass() const override { return SystemClass::named("Offer " + name_); }

    void Trigger() override {
        if (mode().hasPlayerLevel() && tryOffer_(mode().playerLevel().Value)) Deactivate();
    }

private:
    const std::string name_;
    const TryOffer tryOffer_;
};

}  // namespace TapToBuild
