// Hard currency for a video, a few times a day.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "taptobuild/store/store_pages.h"

namespace TapToBuild {

// Brings the stored number and its daily refill. The system that pays the claims isn't part of it
// and is added separately.
class RewardedVideoHardCurrencyFeature final : public Feature {
public:
    RewardedVideoHardCurrencyFeature();
};

// Checks a request only against the number of videos left, so create one only when the reward is
// due.
struct ResolveStoreOfferRewardedVideoSystem final : ReactiveSystem<TapToBuildEntity> {
    ResolveStoreOfferRewardedVideoSystem();

    void Execute(Entities requests) override;
};

class StoreOfferRewardedCellView final : public StorePageBaseCellView,
                                         public IAnyRewardedVideoHardCurrencyClaimedOfferListener {
public:
    Ref<UiLabel> Amount, RewardText, DeactiveText;
    Ref<UiButtonBase> Button;
    Ref<SceneObject> Deactive;  // when today's videos are used up
    FIELDS(StorePageBaseCellView, Amount, RewardText, Button, Deactive, DeactiveText)

    void RefreshCell() override;
    // The number passed in is ignored; RefreshCell() reads it from the mode, as it does at the
    // first drawing.
    void OnAnyRewardedVideoHardCurrencyClaimedOffer(TapToBuildEntity&, std::int32_t) override {
        RefreshCell();
    }

protected:
    void whenCreated() override;
    // The listener entity refers to this view and must not outlive it.
    void whenDestroyed() override { listener_.destroy(); }
    void eachStep() override;

private:
    void OnClick(UiButtonBase&);

    ListenerEntity<TapToBuildEntity> listener_;
};

}  // namespace TapToBuild
