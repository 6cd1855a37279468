/*
 * Speeds up the earning of buildings for a limited time. The stored boost is copied into a
 * component of the mode, and setting that component shortens the timers under way. While it is
 * there, due buildings are collected about once a second, and when its time is over the store is
 * read again, which renews or removes it. The popup grants the boost through grantSpeedUp, which
 * writes the store first and then the component.
 */
#include "taptobuild/boosts/speed_up.h"

#include "framework/text/localization.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

static constexpr const char* BoostKey = "Booster.SpeedUpIdle";

static const ScriptableTapToBuildRewardedVideosConfig& settings() {
    return *Configs::TapToBuildRewardedVideos;
}

// May still give a boost that has just ended, until SpeedUpIdleEndCountdownSystem has read the
// store again.
static RunningBoost speedUp() {
    if (!mode().hasActivateIdleSpeedBoost()) return {};
    return BoostTime::of(mode().activateIdleSpeedBoost());
}

static void readBoost() {
    if (const RunningBoost boost = storedBoost(BoostKey))
        mode().ReplaceActivateIdleSpeedBoost(boost->Start, boost->End);
    else if (mode().hasActivateIdleSpeedBoost())
        mode().RemoveActivateIdleSpeedBoost();
}

// The popup adds "manual" to the details that it reports with a video.
static void openPopup() { CreateGamePopup("TapToBuild IdleOfferPopup").AddVisualAsset("manual"); }

static void grantSpeedUp() {
    const BoostTime boost = prolongBoost(BoostKey, settings().IdleSpeedUpDuration);
    mode().ReplaceActivateIdleSpeedBoost(boost.Start, boost.End);
}

namespace {

// A boost that is restored finds no buildings yet.
struct StartSpeedUpIdleSystem final : UnfilteredReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    StartSpeedUpIdleSystem() : UnfilteredReactiveSystem(mode(), {M::ActivateIdleSpeedBoost().Added()}) {}

    void Initialize() override {
        mode().ReplaceIdleSpeedUpOfferIndex(0);
        readBoost();
    }

    void Trigger() override {
        const std::int64_t now = TotalSeconds();
        for (TapToBuildEntity& building : mode().GetEntities(M::IdleTimer())) {
            const IdleTimerComponent& timer = building.idleTimer();
            // The amount is the part of the wait that remains, not the part taken off: at 0.5, a
            // building due in 100 seconds is due in 50, and after another purchase in 25.
            const auto left = std::int64_t(settings().IdleSpeedUpAmount * float(timer.NextCollectable - now));
            building.ReplaceIdleTimer(timer.Value, now + left, timer.Level);
        }
    }
};

struct AutoCollectSystem final : IExecuteSystem {
    void Execute() override {
        if (!mode().hasActivateIdleSpeedBoost() || !mode().hasLoadedBoard()) return;
        // Starts at 0, so the first step with a boost collects at once. The rest is not carried
        // over: with steps of 0.3 seconds the next collection comes after 1.2 seconds, and a long
        // step causes one collection, not several.
        if (secondsToNext_ <= 0) {
            secondsToNext_ = 1;
            collectDueBuildings();
        }
        secondsToNext_ -= Clock::delta();
    }

private:
    float secondsToNext_ = 0;
};

struct SpeedUpIdleEndCountdownSystem final : IExecuteSystem {
    void Execute() override {
        // Also true when the clock was set back to before the start. Reading the store then gives
        // times that fit the new clock, where simply removing the component would lose a paid
        // boost.
        if (const RunningBoost boost = speedUp(); boost && !boost->isRunning()) readBoost();
    }
};

}  // namespace

SpeedUpIdleFeature::SpeedUpIdleFeature() {
    Add<StartSpeedUpIdleSystem>();
    Add<AutoCollectSystem>();
    Add<SpeedUpIdleEndCountdownSystem>();
    addCheat("Boosts", "OfferSpeedUp", openPopup);
}

bool ActivateSpeedUpIdleButtonView::isShown() const {
    return isOnWorldBoard() && playerLevel() >= settings().IdleSpeedUpUnlockLevel &&
           mode().GetGroup(M::IdleTimer()).count() > 0;
}

void ActivateSpeedUpIdleButtonView::OnClick() { openPopup(); }

void SpeedUpIdleOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TimedBoostPopupView::Link(contexts, entity);
    ExplanationLabel->Text(Localization::TapToBuildGenericBoosterOfferPopupDurationDescription(
        ToPrettyLongTimer(settings().IdleSpeedUpDuration)));
}

RunningBoost SpeedUpIdleOfferPopupView::running() const { return speedUp(); }
int SpeedUpIdleOfferPopupView::Cost() const { return settings().IdlePurchasePrice; }

// A plain function that holds no pointer to the popup, so it can still be called when a video ends
// after the popup is gone.
std::function<void()> SpeedUpIdleOfferPopupView::reward() const { return &grantSpeedUp; }

}  // namespace TapToBuild
