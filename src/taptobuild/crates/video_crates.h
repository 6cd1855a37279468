// Every so many presses of the spawn button bring a free crate that a video or a ticket opens. Its time
// stands still while the player is being asked or is watching.
#pragma once

#include "taptobuild/crates/expiring_crate.h"

namespace TapToBuild {

class RewardedVideoCrateFeature final : public Feature {
public:
    RewardedVideoCrateFeature();
};

struct RvCrateService {
    static bool IsRvSpawn();  // whether this press brings one
    static void AdjustSpawn(TapToBuildEntity& spawned,
                            bool isRvCrate);  // after each press
    static void Tap(TapToBuildEntity& crate);
};

class PremiumCrateUiView final : public CrateCountdownView {
public:
    FIELDS(CrateCountdownView)

protected:
    int totalSeconds() const override;
    std::string textOf(std::int64_t seconds) const override;
};

}  // namespace TapToBuild
