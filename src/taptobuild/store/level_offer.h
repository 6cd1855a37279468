// Something that opens by itself when the player has reached a level, at most once a visit.
//
//     Add<LevelOfferSystem>(contexts, "Gift", [&game](int level) {
//         if (level != 5 || game.isGiftSeen()) return false;
//         game.isGiftSeen(true);
//         CreateGamePopup(game, "GiftPopup");
//         return true;
//     });
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

namespace TapToBuild {

class LevelOfferSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    using TryOffer = std::function<bool(int level)>;

    LevelOfferSystem(Contexts& contexts, std::string name, TryOffer tryOffer)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::PlayerLevel().Added()}),
          game_(contexts.tapToBuild),
          name_(std::move(name)),
          tryOffer_(std::move(tryOffer)) {}
    SystemClass systemClass() const override { return SystemClass::named("Offer " + name_); }

protected:
    void Trigger() override {
        if (game_.hasPlayerLevel() && tryOffer_(game_.playerLevel().Value)) Deactivate();
    }

private:
    TapToBuildContext& game_;
    const std::string name_;
    const TryOffer tryOffer_;
};

// 0 until the player's level is loaded.
inline int playerLevelOf(TapToBuildContext& game) {
    return game.hasPlayerLevel() ? game.playerLevel().Value : 0;
}

}  // namespace TapToBuild
