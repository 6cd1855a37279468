// What the buildings of the latest board have earned while the player was away. It is offered when he comes
// back to the mode in a later session than that in which he left it, and a video doubles it.
#pragma once

#include "ecs/systems.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

struct ScriptableTapToBuildOfflineEarningConfig : Config, CheckedContent {
    std::string ReferenceObjectId;  // every building is valued by this one's levels
    std::int64_t GoldCap = 0;       // before the board's multiplier
    // Less time away pays nothing; more counts as the most.
    int MinOfflinePayoutMinutes = 5, MaxOfflinePayoutMinutes = 120;
    FIELDS(Config, ReferenceObjectId, GoldCap, MinOfflinePayoutMinutes, MaxOfflinePayoutMinutes)

    std::vector<std::string> faults() const override;
};

class OfflineEarningsFeature final : public Feature {
public:
    OfflineEarningsFeature();
};

// Comes again until the player has taken what it offers.
class OfflineEarningsPopupView final : public ModalUiPopup {
public:
    Ref<UiLabel> CurrencyAmount, TimeLabel;
    Ref<UiImage> ProgressImage;
    Ref<UiButtonBase> CollectButton, DoubleButton;
    FIELDS(ModalUiPopup, CurrencyAmount, TimeLabel, ProgressImage, CollectButton, DoubleButton)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildOfflineEarningConfig> TapToBuildOfflineEarning{};
}
