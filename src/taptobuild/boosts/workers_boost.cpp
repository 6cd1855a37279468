#include "taptobuild/boosts/workers_boost.h"

#include "framework/text/localization.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/evolution.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/texts.h"
#include "taptobuild/workers/workers.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

static constexpr const char* BoostKey = "Booster.ActivateWorkers";
static constexpr const char* FreeActivationsKey = "Booster.ActivateWorkers.FreeActivations";

static const ScriptableTapToBuildRewardedVideosConfig& settings() {
    return *Configs::TapToBuildRewardedVideos;
}

static RunningBoost boostOf(TapToBuildContext& game) {
    return game.hasActivateWorkersBoost() ? RunningBoost(BoostTime::of(game.activateWorkersBoost()))
                                          : std::nullopt;
}

// Those whom the boost wakes. The permanent worker is always up.
static const Group<TapToBuildEntity>& sleepers(TapToBuildContext& game) {
    return game.GetGroup(M::AllOf(M::WorkerView(), M::BoardPosition())
                             .NoneOf(M::Dupe(), M::PermanentWorker(), M::Destroyed()));
}

static bool isOnOffer(TapToBuildContext& game) {
    return settings().IsActivateWorkersUnlocked(playerLevelOf(game)) && sleepers(game).count() > 0;
}

static void openPopup(TapToBuildContext& game, const char* why) {
    CreateGamePopup(game, "ActivateWorkersPopup").AddVisualAsset(why);
}

static void grantWorkers(TapToBuildContext& game) {
    const BoostTime boost = prolonged(game, boostOf(game), settings().ActivateWorkersDuration);
    game.ReplaceActivateWorkersBoost(boost.Start, boost.End);
    storeRecord(BoostKey, boost);
    if (const int free = game.freeWorkerActivations().Value; free > 0) {
        game.ReplaceFreeWorkerActivations(free - 1);
        PlayerPrefs::SetInt(FreeActivationsKey, free - 1);
    }
}

class ActivateWorkersCountdownSystem final : public IInitializeSystem, public IExecuteSystem {
public:
    explicit ActivateWorkersCountdownSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        if (const RunningBoost boost = storedBoost(BoostKey))
            game_.ReplaceActivateWorkersBoost(boost->Start, boost->End);
        game_.ReplaceFreeWorkerActivations(
            settings().FirstActivationFree ? PlayerPrefs::GetInt(FreeActivationsKey, 1) : 0);
    }

    void Execute() override {
        if (const RunningBoost boost = boostOf(game_); !boost || !boost->hasEnded()) return;
        game_.RemoveActivateWorkersBoost();
        PlayerPrefs::DeleteKey(BoostKey);
    }

private:
    TapToBuildContext& game_;
};

class StopActivateWorkersSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit StopActivateWorkersSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::ActivateWorkersBoost().Removed()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        if (game_.hasActivateWorkersBoost()) return;
        for (TapToBuildEntity& worker : game_.GetEntities(M::AllOf(M::ActivatedWorker(), M::WorkerData()))) {
            if (!worker.isDestroyed() && !worker.workerData().IsPermanent) sendHome(worker);
        }
    }

private:
    void sendHome(TapToBuildEntity& worker) {
        const TapToBuildEntity* owner = GetEntityWithEntityId(game_, worker.activatedWorker().OwnerEntityId);
        if (owner && owner->hasBoardPosition())
            worker.ModifyActivatedWorker(owner->boardPosition().Value, WorkerState::Resetting);
        else
            worker.isDestroyed(true);
    }

    TapToBuildContext& game_;
};

class ActivateNewWorkersSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit ActivateNewWorkersSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(
              contexts.tapToBuild,
              {M::WorkerView().Added(), M::ActivateWorkersBoost().Added(), M::Dupe().Removed()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        if (!game_.hasActivateWorkersBoost()) return;
        for (TapToBuildEntity& owner : sleepers(game_).GetEntities()) {
            if (!GetEntityWithActivatedWorker(game_, owner.entityId().Value))
                CreateActivatedWorker(game_, owner);
        }
    }

private:
    TapToBuildContext& game_;
};

class ActivateWorkersOfferSystem final : public ReactiveSystem<TapToBuildEntity>, public IInitializeSystem {
public:
    explicit ActivateWorkersOfferSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {M::Evolved().Added()}), game_(contexts.tapToBuild) {}

    void Initialize() override {
        game_.ReplaceActivatedWorkerOfferIndex(settings().ActivateWorkerOfferInitialFrequency);
    }

protected:
    bool Filter(TapToBuildEntity& object) override { return object.isEvolved(); }
    void Execute(Entities evolved) override {
        if (!offersItself(game_)) return;
        const int left = game_.activatedWorkerOfferIndex().Value - int(evolved.size());
        game_.ReplaceActivatedWorkerOfferIndex(left > 0 ? left : settings().ActivateWorkerOfferFrequency);
        if (left <= 0)
            announcements().window([&game = game_] {
                if (offersItself(game)) openPopup(game, "automatic");
            });
    }

private:
    static bool offersItself(TapToBuildContext& game) {
        return !game.hasActivateWorkersBoost() && !isAnyGenericBoostRunning(game) && isOnOffer(game);
    }

    TapToBuildContext& game_;
};

ActivateWorkersFeature::ActivateWorkersFeature(Contexts& contexts) {
    const SystemPlace afterEvolution{.in = SystemClass::of<BoardObjectFeature>(),
                                     .after = SystemClass::of<EvolutionSystem>()};
    Add<ActivateWorkersCountdownSystem>(contexts);
    Add<StopActivateWorkersSystem>(contexts);
    Add<ActivateWorkersSystem>(contexts);
    Insert<ActivateNewWorkersSystem>(afterEvolution, contexts);
    Insert<ActivateWorkersOfferSystem>(afterEvolution, contexts);
    Add<ControlActivatedWorkersSystem>(contexts);
    addCheat("Boosts", "OfferWorkers", [](TapToBuildContext& game) { openPopup(game, "manual"); });
}

bool ActivateWorkersButtonView::isShown() const { return isOnOffer(mode()); }
void ActivateWorkersButtonView::OnClick() { openPopup(mode(), "manual"); }

bool SleepingWorkerView::isShown() const {
    return !settings().IsActivateWorkersUnlocked(playerLevelOf(mode()));
}

void SleepingWorkerView::refresh() {
    Label->Text(filledText("TapToBuild.Worker.Sleeps", "level", settings().ActivateWorkersUnlockLevel));
}

void ActivateWorkersPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TimedBoostPopupView::Link(contexts, entity);
    ExplanationLabel->Text(
        Localization::ActivateWorkersPopupExplanation(ToPrettyLongTimer(settings().ActivateWorkersDuration)));
    onGuarded(*FreeButton, [this] { grantAndClose(); });
    mode().ReplaceActivatedWorkerOfferIndex(settings().ActivateWorkerOfferFrequency);
}

void ActivateWorkersPopupView::showWays() {
    const bool isFree = mode().freeWorkerActivations().Value > 0;
    FreeButton->object().active(isFree);
    if (isFree) {
        for (const auto& way : {BoostButton, PurchaseButton, TicketButton}) way->object().active(false);
        return;
    }
    TimedBoostPopupView::showWays();
    const RunningBoost boost = running();
    BoostButton->IsEnabled(!boost || boost->End - boost->Start < settings().ActivateWorkersMaxDuration);
}

RunningBoost ActivateWorkersPopupView::running() const { return boostOf(mode()); }
int ActivateWorkersPopupView::Cost() const { return settings().WorkersPurchasePrice; }

std::int64_t ActivateWorkersPopupView::secondsOfFullBar(const BoostTime&) const {
    return settings().ActivateWorkersMaxDuration;
}

std::function<void()> ActivateWorkersPopupView::reward() const {
    return [&game = mode()] { grantWorkers(game); };
}

}  // namespace TapToBuild
