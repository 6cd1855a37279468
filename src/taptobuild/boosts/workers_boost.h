// While this boost runs, every worker object on the board sends out its worker; at its end they walk home.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/boosts/timed_boost.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

class ActivateWorkersFeature final : public Feature {
public:
    ActivateWorkersFeature();
};

class ActivateWorkersButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

// On a worker whom the player has found before the boost that wakes him.
class SleepingWorkerView final : public ConditionalView {
public:
    Ref<UiLabel> Label;
    FIELDS(ConditionalView, Label)

protected:
    bool isShown() const override;
    void refresh() override;
};

// The first time may be free, and videos prolong it only up to a limit.
class ActivateWorkersPopupView final : public TimedBoostPopupView {
public:
    Ref<UiButtonBase> FreeButton;
    FIELDS(TimedBoostPopupView, FreeButton)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    RunningBoost running() const override;
    std::int64_t secondsOfFullBar(const BoostTime&) const override;
    int Cost() const override;
    std::string AdEvent() const override { return "ts_ttb_activate_workers"; }
    std::string CurrencyDetail() const override { return "activate_workers"; }
    std::function<void()> reward() const override;
    void showWays() override;
};

}  // namespace TapToBuild
