// The popups that tell of something seen for the first time.
#pragma once

#include "engine/scene/delayed_call.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

// About the object that its entity's VisualAsset names. The reward has been paid; here it flies to its
// counter.
class DiscoveryPopupView final : public ModalUiPopup {
public:
    Ref<UiImage> Image, RewardIcon;
    Ref<UiButtonBase> AcceptButton, DetailsButton;
    Ref<SceneObject> Reward;
    Ref<UiLabel> RewardLabel;
    FIELDS(ModalUiPopup, Image, RewardIcon, AcceptButton, DetailsButton, Reward, RewardLabel)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override { sendReward(); }

private:
    void sendReward();

    int unsentReward_ = 0;
    TimerHandle sending_;
};

// The board's beacon has come out of the clouds. The only way on is its button, which pays and opens the
// order.
class BoardWonderDiscoveredPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> OpenButton;
    Ref<UiImage> WonderImage;
    Ref<UiLabel> RewardLabel;
    FIELDS(ModalUiPopup, OpenButton, WonderImage, RewardLabel)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

}  // namespace TapToBuild
