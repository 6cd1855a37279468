// What the two special crates share: each is locked until it is paid for, shows how long it will stay, and
// vanishes then, unless the player is just making up his mind about it.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/systems.h"
#include "taptobuild/ui/context_ui.h"

namespace TapToBuild {

// None for a crate that isn't locked.
std::optional<std::int64_t> expiryOf(const TapToBuildEntity& crate);
// Whether one may come now: the board names one, has room, and holds none with that prefix, locked or not.
bool hasRoomForSpecialCrate(const std::string& crateId, const std::string& prefix);
// From now on it is a crate like any other.
void unlockCrate(TapToBuildEntity& crate);

// Gives the crates that bear that component their panel, and takes them away when their time is up.
struct ExpiringCratesSystem final : IInitializeSystem, IExecuteSystem {
    ExpiringCratesSystem(const Matcher<TapToBuildEntity>& lock, std::string panel);
    SystemClass systemClass() const override { return SystemClass::named("Expiring " + panel_); }

    void Initialize() override { InitializeContextUiPool(panel_); }
    void Execute() override;

private:
    const Group<TapToBuildEntity>& crates_;
    const std::string panel_;
};

class CrateCountdownView : public BaseContextUiView {
public:
    Ref<UiGroup> CanvasGroup;
    Ref<UiImage> ProgressBar;
    Ref<UiLabel> Label;
    float FadeSeconds = 0;
    FIELDS(BaseContextUiView, CanvasGroup, ProgressBar, Label, FadeSeconds)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    virtual int totalSeconds() const = 0;
    virtual std::string textOf(std::int64_t seconds) const = 0;
    void eachStep() override;

private:
    TimerHandle fade_;
    std::int64_t shownSeconds_ = -1;
    bool isLeaving_ = false;
};

}  // namespace TapToBuild
