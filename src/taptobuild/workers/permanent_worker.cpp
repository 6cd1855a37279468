/*
 * Sells the permanent worker and puts him to work on each board. The popup creates a request, a
 * system passes the product to the store, and the product's give stores the ownership and creates
 * the home. Only the ownership lasts; the home is made anew from it whenever a board has been
 * loaded. As soon as the home has its figure, a worker is activated for it. The offer opens by
 * itself at one player level, and afterwards through the button.
 */
#include "taptobuild/workers/permanent_worker.h"

#include "framework/saving/player_prefs.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored_keys.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/workers/workers.h"
#include "ui/controls/price_text.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr const char* PopupShownKey = "PermanentWorkerPopupShown";

static bool isOwned() { return PlayerPrefs::GetInt(StoredKeys::PermanentWorker) >= 1; }

static bool isOfferNew() { return PlayerPrefs::GetInt(PopupShownKey) <= 0 && !isOwned(); }

// Whoever has opened it himself isn't asked again.
static void openOffer() {
    // Set on each way into the popup, so opening it by the button also uses up the offer.
    PlayerPrefs::SetInt(PopupShownKey, 1);
    CreateGamePopup("PermanentWorkerPopup");
}

// The home goes with each board and is never saved. It takes no cell from the map of cells.
static void createHome() {
    const Vector2Int cell = Configs::TapToBuildOffer->PermanentWorkerHomeLocation;
    // Keeps it to one home, even if the product is given twice. One that is already marked as
    // destroyed doesn't stand in the way of the next.
    if (mode().GetGroup(M::PermanentWorker().NoneOf(M::Destroyed())).count() > 0) return;
    if (GetEntityWithBoardPosition(mode(), cell))
        return logError("TapToBuild", "An object stands where the permanent worker is at home");
    TapToBuildEntity& home = mode().CreateEntity();
    home.AddBoardPosition(cell);
    AddAsset(home, "PermanentWorker");
    home.isUnsavedObject(true);
    home.isPermanentWorker(true);
}

// Stores the ownership first: should the cell be taken, the worker still belongs to the player,
// and the next board that loads tries again.
static void giveWorker() {
    PlayerPrefs::SetInt(StoredKeys::PermanentWorker, 1);
    createHome();
}

void PermanentWorkerIapProduct::give() const {
    // The purchase can end long after the click, so the home is created here and not by the popup.
    giveWorker();
    ModalService::Instance().CloseModal<PermanentWorkerPopupView>();
}

namespace {

// Each of these answers one kind of change with one step.
class PermanentWorkerRule : public UnfilteredReactiveSystem<TapToBuildEntity> {
protected:
    explicit PermanentWorkerRule(const Matcher<TapToBuildEntity>& watched)
        : UnfilteredReactiveSystem(mode(), {watched.Added()}) {}
};

// The request carries no data; that it appears is enough.
struct PurchasePermanentWorkerSystem final : PermanentWorkerRule {
    PurchasePermanentWorkerSystem() : PermanentWorkerRule(M::RequestPermanentWorkerPurchase()) {}

    void Trigger() override { buyProduct(Configs::TapToBuildStore->PermanentWorkerIAPProduct, "popup"); }
};

// Waits for the figure as well as the home, because the worker's view copies the figure of its
// owner and does without one if it isn't there yet.
struct ActivatePermanentWorkerSystem final : PermanentWorkerRule {
    ActivatePermanentWorkerSystem() : PermanentWorkerRule(ready()) {}

    void Trigger() override {
        const ScriptableTapToBuildOfferConfig& offer = *Configs::TapToBuildOffer;
        for (const TapToBuildEntity& home : mode().GetEntities(ready())) {
            // A home whose worker is already active is left alone, so a repeated trigger doesn't
            // bring a second one.
            if (GetEntityWithActivatedWorker(mode(), home.entityId().Value)) continue;
            CreateActivatedWorker(home).ReplaceWorkerData(offer.PermanentWorkerMoveSpeed,
                                                          offer.PermanentWorkerTickSpeed, true);
        }
    }

private:
    // Static, because the constructor hands it to the base before this object exists.
    static Matcher<TapToBuildEntity> ready() { return M::AllOf(M::PermanentWorker(), M::WorkerView()); }
};

struct LoadPermanentWorkerSystem final : PermanentWorkerRule {
    LoadPermanentWorkerSystem() : PermanentWorkerRule(M::LoadedBoard()) {}

    void Trigger() override {
        // A board may load for a player who hasn't bought the worker, and then no home appears.
        if (isOwned() && mode().hasLoadedBoard()) createHome();
    }
};

}  // namespace

PermanentWorkerFeature::PermanentWorkerFeature() {
    Add<PurchasePermanentWorkerSystem>();
    Add<ActivatePermanentWorkerSystem>();
    Add<LoadPermanentWorkerSystem>();
    Add<LevelOfferSystem>("PermanentWorker", [](int level) {
        // Exactly this level, not those above it; whoever is past it still has the button.
        if (level != Configs::TapToBuildOffer->PermanentWorkerUnlockLevel || !isOfferNew()) return false;
        announcements().window([] {
            // The window may have to wait its turn, and meanwhile the player can have opened the
            // popup or bought the worker, so both are asked again. If the store isn't ready,
            // nothing opens and the offer stays unmarked.
            if (isOfferNew() && OskelnIapService::IsInitialized()) openOffer();
        });
        return true;
    });
    addCheat("Workers", "OfferPermanentWorker", &openOffer);
    addCheat("Workers", "GivePermanentWorker", &giveWorker);
}

void PermanentWorkerView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    object().position(GridService::GridToWorld(entity.boardPosition().Value));
}

bool PermanentWorkerButtonView::isShown() const {
    return playerLevel() >= Configs::TapToBuildOffer->PermanentWorkerUnlockLevel && !isOwned();
}

void PermanentWorkerButtonView::OnClick() { openOffer(); }

void PermanentWorkerPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    showPrice(*PriceLabel, Configs::TapToBuildStore->PermanentWorkerIAPProduct);
    on(*BuyButton, [this] {
        // The request stands on an entity of its own, so it outlives the popup, which closes
        // without waiting for the payment.
        mode().CreateEntity().isRequestPermanentWorkerPurchase(true);
        Close();
    });
}

}  // namespace TapToBuild
