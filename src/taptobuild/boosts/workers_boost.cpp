/*
 * Runs the timed boost that wakes the workers, and the popup that grants it. The boost is kept
 * under BoostKey and mirrored by a component on the mode, which the systems and views read.
 * grantWorkers prolongs it and replaces the component; adding the component lets
 * ActivateNewWorkersSystem create workers, and removing it lets StopActivateWorkersSystem send
 * them back. The button, the automatic offer and a cheat all open the same popup.
 */
#include "taptobuild/boosts/workers_boost.h"

#include "framework/text/localization.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/evolution.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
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

static RunningBoost workersBoost() {
    if (!mode().hasActivateWorkersBoost()) return {};
    return BoostTime::of(mode().activateWorkersBoost());
}

// Brings the component in line with the stored boost. If none is stored the component goes, and
// that removal is what sets off StopActivateWorkersSystem.
static void readBoost() {
    if (const RunningBoost boost = storedBoost(BoostKey))
        mode().ReplaceActivateWorkersBoost(boost->Start, boost->End);
    else if (mode().hasActivateWorkersBoost())
        mode().RemoveActivateWorkersBoost();
}

// Those whom the boost wakes. The permanent worker is always up.
static const Group<TapToBuildEntity>& sleepers() {
    return mode().GetGroup(M::AllOf(M::WorkerView(), M::BoardPosition())
                               .NoneOf(M::Dupe(), M::PermanentWorker(), M::Destroyed()));
}

static bool isOnOffer() {
    return settings().IsActivateWorkersUnlocked(playerLevel()) && sleepers().count() > 0;
}

static void openPopup(const char* why) { CreateGamePopup("ActivateWorkersPopup").AddVisualAsset(why); }

static void grantWorkers() {
    const BoostTime boost = prolongBoost(BoostKey, settings().ActivateWorkersDuration);
    mode().ReplaceActivateWorkersBoost(boost.Start, boost.End);
    // Uses up a free activation in the component and the prefs alike, so that a restart reads the
    // same count. Once it falls from 1 to 0 the popup shows the other ways.
    if (const int free = mode().freeWorkerActivations().Value; free > 0) {
        mode().ReplaceFreeWorkerActivations(free - 1);
        PlayerPrefs::SetInt(FreeActivationsKey, free - 1);
    }
}

namespace {

struct ActivateWorkersCountdownSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override {
        readBoost();
        // With nothing stored the default of 1 makes the first activation free; afterwards the
        // stored 0 counts. If the config grants none, the stored number is ignored.
        mode().ReplaceFreeWorkerActivations(
            settings().FirstActivationFree ? PlayerPrefs::GetInt(FreeActivationsKey, 1) : 0);
    }

    void Execute() override {
        // The store is read again only when the mirrored boost has run out. A later end found
        // there keeps the boost going without the workers being sent home.
        if (const RunningBoost boost = workersBoost(); boost && !boost->isRunning()) readBoost();
    }
};

struct StopActivateWorkersSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    StopActivateWorkersSystem() : UnfilteredReactiveSystem(mode(), {M::ActivateWorkersBoost().Removed()}) {}

    void Trigger() override {
        // The boost may be back by the time this runs; then the workers stay out.
        if (mode().hasActivateWorkersBoost()) return;
        for (TapToBuildEntity& worker : mode().GetEntities(M::AllOf(M::ActivatedWorker(), M::WorkerData()))) {
            if (!worker.isDestroyed() && !worker.workerData().IsPermanent) sendHome(worker);
        }
    }

private:
    // A worker can only walk back to an owner that still has a place on the board; without one he
    // is destroyed at once.
    void sendHome(TapToBuildEntity& worker) {
        const TapToBuildEntity* owner = GetEntityWithEntityId(mode(), worker.activatedWorker().OwnerEntityId);
        if (owner && owner->hasBoardPosition())
            worker.ModifyActivatedWorker(owner->boardPosition().Value, WorkerState::Resetting);
        else
            worker.isDestroyed(true);
    }
};

// A sleeper can lack a worker after three events: its view appears, the boost starts, or it stops
// being a Dupe, which sleepers() leaves out. Owners that already have an activated worker are
// skipped, so repeated triggers create no second one.
struct ActivateNewWorkersSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    ActivateNewWorkersSystem()
        : UnfilteredReactiveSystem(
              mode(), {M::WorkerView().Added(), M::ActivateWorkersBoost().Added(), M::Dupe().Removed()}) {}

    void Trigger() override {
        if (!mode().hasActivateWorkersBoost()) return;
        for (TapToBuildEntity& owner : sleepers().GetEntities()) {
            if (!GetEntityWithActivatedWorker(mode(), owner.entityId().Value)) CreateActivatedWorker(owner);
        }
    }
};

// Counts evolutions down to the next automatic popup. With 3 left, two evolutions leave 1; two
// more give -1, so the count starts again at ActivateWorkerOfferFrequency and the popup is
// announced. While the boost can't be offered the count stands still.
struct ActivateWorkersOfferSystem final : ReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    ActivateWorkersOfferSystem() : ReactiveSystem(mode(), {M::Evolved().Added()}) {}

    void Initialize() override {
        mode().ReplaceActivatedWorkerOfferIndex(settings().ActivateWorkerOfferInitialFrequency);
    }

    void Execute(Entities evolved) override {
        if (!offersItself()) return;
        const int left = mode().activatedWorkerOfferIndex().Value - int(evolved.size());
        mode().ReplaceActivatedWorkerOfferIndex(left > 0 ? left : settings().ActivateWorkerOfferFrequency);
        if (left <= 0)
            announcements().window([] {
                // Asked again when the window gets its turn, as a boost may have started since it
                // was announced.
                if (offersItself()) openPopup("automatic");
            });
    }

private:
    static bool offersItself() {
        return !mode().hasActivateWorkersBoost() && !isAnyGenericBoostRunning() && isOnOffer();
    }
};

}  // namespace

ActivateWorkersFeature::ActivateWorkersFeature() {
    const SystemPlace afterEvolution{.in = SystemClass::of<BoardObjectFeature>(),
                                     .after = SystemClass::of<EvolutionSystem>()};
    Add<ActivateWorkersCountdownSystem>();
    Add<StopActivateWorkersSystem>();
    Add<ActivateWorkersSystem>();
    Insert<ActivateNewWorkersSystem>(afterEvolution);
    Insert<ActivateWorkersOfferSystem>(afterEvolution);
    Add<ControlActivatedWorkersSystem>();
    addCheat("Boosts", "OfferWorkers", [] { openPopup("manual"); });
}

bool ActivateWorkersButtonView::isShown() const { return isOnOffer(); }
void ActivateWorkersButtonView::OnClick() { openPopup("manual"); }

bool SleepingWorkerView::isShown() const { return !settings().IsActivateWorkersUnlocked(playerLevel()); }

void SleepingWorkerView::refresh() {
    Label->Text(filledText("TapToBuild.Worker.Sleeps", "level", settings().ActivateWorkersUnlockLevel));
}

void ActivateWorkersPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TimedBoostPopupView::Link(contexts, entity);
    ExplanationLabel->Text(
        Localization::ActivateWorkersPopupExplanation(ToPrettyLongTimer(settings().ActivateWorkersDuration)));
    on(*FreeButton, [this] { grantAndClose(); });
    // Opening the popup in whatever way restarts the countdown, so that the automatic offer
    // doesn't follow right after a manual visit.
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
    // The limit applies to the whole span from Start to End, not to the time left. With a maximum
    // of 7200 seconds, a boost spanning 3600 can still be prolonged here, one spanning 7200 can't.
    BoostButton->IsEnabled(!boost || boost->End - boost->Start < settings().ActivateWorkersMaxDuration);
}

RunningBoost ActivateWorkersPopupView::running() const { return workersBoost(); }
int ActivateWorkersPopupView::Cost() const { return settings().WorkersPurchasePrice; }

std::int64_t ActivateWorkersPopupView::secondsOfFullBar(const BoostTime&) const {
    return settings().ActivateWorkersMaxDuration;
}

std::function<void()> ActivateWorkersPopupView::reward() const { return &grantWorkers; }

}  // namespace TapToBuild
