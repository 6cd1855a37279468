#include "taptobuild/workers/permanent_worker.h"

#include "framework/saving/player_prefs.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/workers/workers.h"
#include "ui/controls/price_text.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static const std::string OwnedKey = "PermanentWorker", PopupShownKey = "PermanentWorkerPopupShown";

static bool isOwned() { return PlayerPrefs::GetInt(OwnedKey) >= 1; }

static void openOffer(TapToBuildContext& game) { CreateGamePopup(game, "PermanentWorkerPopup"); }

// The home goes with each board and is never saved. It takes no cell from the map of cells.
static void createHome(TapToBuildContext& game) {
    const Vector2Int cell = Configs::TapToBuildOffer->PermanentWorkerHomeLocation;
    if (game.GetGroup(M::PermanentWorker().NoneOf(M::Destroyed())).count() > 0) return;
    if (GetEntityWithBoardPosition(game, cell))
        return logError("TapToBuild", "An object stands where the permanent worker is at home");
    TapToBuildEntity& home = game.CreateEntity();
    home.AddBoardPosition(cell);
    AddAsset(home, "PermanentWorker");
    home.isUnsavedObject(true);
    home.isPermanentWorker(true);
}

static void giveWorker(TapToBuildContext& game) {
    PlayerPrefs::SetInt(OwnedKey, 1);
    createHome(game);
}

void PermanentWorkerIapProduct::give(Contexts& contexts) const { giveWorker(contexts.tapToBuild); }

// Each of these answers one kind of change with one step.
class PermanentWorkerRule : public UnfilteredReactiveSystem<TapToBuildEntity> {
protected:
    PermanentWorkerRule(TapToBuildContext& game, const Matcher<TapToBuildEntity>& watched)
        : UnfilteredReactiveSystem(game, {watched.Added()}), game_(game) {}

    TapToBuildContext& game_;
};

class PurchasePermanentWorkerSystem final : public PermanentWorkerRule {
public:
    explicit PurchasePermanentWorkerSystem(TapToBuildContext& game)
        : PermanentWorkerRule(game, M::RequestPermanentWorkerPurchase()) {}

protected:
    void Trigger() override { buyProduct(Configs::TapToBuildStore->PermanentWorkerIAPProduct, "popup"); }
};

class ActivatePermanentWorkerSystem final : public PermanentWorkerRule {
public:
    explicit ActivatePermanentWorkerSystem(TapToBuildContext& game) : PermanentWorkerRule(game, ready()) {}

protected:
    void Trigger() override {
        const ScriptableTapToBuildOfferConfig& offer = *Configs::TapToBuildOffer;
        for (const TapToBuildEntity& home : game_.GetEntities(ready())) {
            if (GetEntityWithActivatedWorker(game_, home.entityId().Value)) continue;
            CreateActivatedWorker(game_, home)
                .ReplaceWorkerData(offer.PermanentWorkerMoveSpeed, offer.PermanentWorkerTickSpeed, true);
        }
    }

private:
    static Matcher<TapToBuildEntity> ready() { return M::AllOf(M::PermanentWorker(), M::WorkerView()); }
};

class LoadPermanentWorkerSystem final : public PermanentWorkerRule {
public:
    explicit LoadPermanentWorkerSystem(TapToBuildContext& game)
        : PermanentWorkerRule(game, M::LoadedBoard()) {}

protected:
    void Trigger() override {
        if (isOwned() && game_.hasLoadedBoard()) createHome(game_);
    }
};

PermanentWorkerFeature::PermanentWorkerFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<PurchasePermanentWorkerSystem>(game);
    Add<ActivatePermanentWorkerSystem>(game);
    Add<LoadPermanentWorkerSystem>(game);
    Add<LevelOfferSystem>(contexts, "PermanentWorker", [&game](int level) {
        if (level != Configs::TapToBuildOffer->PermanentWorkerUnlockLevel ||
            PlayerPrefs::GetInt(PopupShownKey) > 0 || isOwned())
            return false;
        PlayerPrefs::SetInt(PopupShownKey, 1);
        announcements().window([&game] { openOffer(game); });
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
    return mode().playerLevel().Value >= Configs::TapToBuildOffer->PermanentWorkerUnlockLevel && !isOwned();
}

void PermanentWorkerButtonView::OnClick() { openOffer(mode()); }

void PermanentWorkerPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    showPrice(*PriceLabel, Configs::TapToBuildStore->PermanentWorkerIAPProduct);
    onGuarded(*BuyButton, [this] {
        mode().CreateEntity().isRequestPermanentWorkerPurchase(true);
        Close();
    });
}

}  // namespace TapToBuild
