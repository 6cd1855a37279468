#include "taptobuild/boosts/speed_up.h"

#include "framework/text/localization.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

static constexpr const char* BoostKey = "Booster.SpeedUpIdle";

static const ScriptableTapToBuildRewardedVideosConfig& settings() {
    return *Configs::TapToBuildRewardedVideos;
}

static RunningBoost speedUpOf(TapToBuildContext& game) {
    return game.hasActivateIdleSpeedBoost() ? RunningBoost(BoostTime::of(game.activateIdleSpeedBoost()))
                                            : std::nullopt;
}

static void openPopup(TapToBuildContext& game) {
    CreateGamePopup(game, "TapToBuild IdleOfferPopup").AddVisualAsset("manual");
}

static void grantSpeedUp(TapToBuildContext& game) {
    const BoostTime boost = prolonged(game, speedUpOf(game), settings().IdleSpeedUpDuration);
    game.ReplaceActivateIdleSpeedBoost(boost.Start, boost.End);
    storeRecord(BoostKey, boost);
}

// A boost that is restored finds no buildings yet.
class StartSpeedUpIdleSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                     public IInitializeSystem {
public:
    explicit StartSpeedUpIdleSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::ActivateIdleSpeedBoost().Added()}),
          game_(contexts.tapToBuild) {}

    void Initialize() override {
        game_.ReplaceIdleSpeedUpOfferIndex(0);
        if (const RunningBoost boost = storedBoost(BoostKey))
            game_.ReplaceActivateIdleSpeedBoost(boost->Start, boost->End);
    }

protected:
    void Trigger() override {
        const std::int64_t now = TotalSeconds();
        for (TapToBuildEntity& building : game_.GetEntities(M::IdleTimer())) {
            const IdleTimerComponent& timer = building.idleTimer();
            const auto left = std::int64_t(settings().IdleSpeedUpAmount * float(timer.NextCollectable - now));
            building.ReplaceIdleTimer(timer.Value, now + left, timer.Level);
        }
    }

private:
    TapToBuildContext& game_;
};

class AutoCollectSystem final : public IExecuteSystem {
public:
    explicit AutoCollectSystem(Contexts& contexts) : contexts_(contexts) {}

    void Execute() override {
        if (!contexts_.tapToBuild.hasActivateIdleSpeedBoost() || !contexts_.tapToBuild.hasLoadedBoard())
            return;
        if (secondsToNext_ <= 0) {
            secondsToNext_ = 1;
            collectDueBuildings(contexts_);
        }
        secondsToNext_ -= Clock::delta();
    }

private:
    Contexts& contexts_;
    float secondsToNext_ = 0;
};

class SpeedUpIdleEndCountdownSystem final : public IExecuteSystem {
public:
    explicit SpeedUpIdleEndCountdownSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Execute() override {
        if (const RunningBoost boost = speedUpOf(game_); boost && boost->hasEnded())
            game_.RemoveActivateIdleSpeedBoost();
    }

private:
    TapToBuildContext& game_;
};

SpeedUpIdleFeature::SpeedUpIdleFeature(Contexts& contexts) {
    Add<StartSpeedUpIdleSystem>(contexts);
    Add<AutoCollectSystem>(contexts);
    Add<SpeedUpIdleEndCountdownSystem>(contexts);
    addCheat("Boosts", "OfferSpeedUp", openPopup);
}

bool ActivateSpeedUpIdleButtonView::isShown() const {
    return isOnWorldBoard(mode()) && playerLevelOf(mode()) >= settings().IdleSpeedUpUnlockLevel &&
           mode().GetGroup(M::IdleTimer()).count() > 0;
}

void ActivateSpeedUpIdleButtonView::OnClick() { openPopup(mode()); }

void SpeedUpIdleOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TimedBoostPopupView::Link(contexts, entity);
    ExplanationLabel->Text(Localization::TapToBuildGenericBoosterOfferPopupDurationDescription(
        ToPrettyLongTimer(settings().IdleSpeedUpDuration)));
}

RunningBoost SpeedUpIdleOfferPopupView::running() const { return speedUpOf(mode()); }
int SpeedUpIdleOfferPopupView::Cost() const { return settings().IdlePurchasePrice; }

std::function<void()> SpeedUpIdleOfferPopupView::reward() const {
    return [&game = mode()] { grantSpeedUp(game); };
}

}  // namespace TapToBuild
