// While the speed-up runs, buildings earn sooner. Each purchase also shortens the intervals that are under
// way.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/boosts/timed_boost.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

class SpeedUpIdleFeature final : public Feature {
public:
    SpeedUpIdleFeature();
};

class ActivateSpeedUpIdleButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

class SpeedUpIdleOfferPopupView final : public TimedBoostPopupView {
public:
    FIELDS(TimedBoostPopupView)
    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    RunningBoost running() const override;
    int Cost() const override;
    std::string AdEvent() const override { return "ts_ttb_speedup_idle"; }
    std::string CurrencyDetail() const override { return "idle_speedup"; }
    std::function<void()> reward() const override;
};

}  // namespace TapToBuild
