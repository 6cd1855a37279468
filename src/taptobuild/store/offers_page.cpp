/*
 * Fills the store's currency page and turns a tap on a pack into a request for other systems to
 * carry out. The page's Setup reads the store config and gives each pack a cell with its texts and
 * a callback. The callback adds the fitting request component to a new entity, so no currency
 * moves here.
 */
#include "taptobuild/store/offers_page.h"

#include "framework/helpers/sequences.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/store/paying.h"
#include "ui/controls/price_text.h"

namespace TapToBuild {

BigInteger coinsOf(const ShopSoftCurrencyData& pack) {
    // A pack of 500 with a multiplier of 20 comes to 10000. The page works this out when it is
    // built and the sale works it out again, so both have to go through here to agree.
    return Multiply(pack.SoftCurrencyAmount, BoardService::GetLatestBoardMapData().Idle.IdleCostMultiplier);
}

void StorePackCellView::Setup(const std::string& amount, std::string price, const std::string& iconFile,
                              std::function<void(TapToBuildEntity&)> request) {
    Amount->Text("x" + amount);
    Price->Text(std::move(price));
    if (Icon && !iconFile.empty()) Icon->sprite(Configs::TapToBuildStore->icon(iconFile));
    // The tap comes long after Setup, so the callback is moved into the listener, and mode() is
    // touched only if the mode still runs.
    Button->AddClickListener([request = std::move(request)](UiButtonBase&) {
        if (isModeRunning()) request(mode().CreateEntity());
    });
}

void StoreOfferPageView::Setup() {
    const ScriptableTapToBuildStoreConfig& store = *Configs::TapToBuildStore;
    // The video cell has to be in first place before the ticket cell is put at index 1, or the
    // tickets would not stand right behind it.
    addCell(RewardedVideoCellTemplate).object().makeFirstSibling();
    if (Configs::TapToBuild->TicketFeatureEnabled) addTickets(store.TicketShopOption);
    for (std::size_t i = 0; i < store.IapShopOptions.size(); ++i) addGems(store.IapShopOptions[i], int(i));
    for (std::size_t i = 0; i < store.SoftCurrencyShopOptions.size(); ++i)
        addCoins(store.SoftCurrencyShopOptions[i], int(i));
}

void StoreOfferPageView::addTickets(const ShopTicketData& pack) {
    StorePackCellView& cell = addCell(TicketCellTemplate);
    cell.object().siblingIndex(1);
    cell.Setup(toText(pack.Amount), toText(pack.Price), {}, [pack](TapToBuildEntity& request) {
        request.AddRequestTicketRefill(pack.Amount, pack.Price);
    });
}

void StoreOfferPageView::addGems(const std::shared_ptr<ShopIapProduct>& pack, int index) {
    // With three templates, pack 3 takes the third again; with none, the pack is left out. These
    // cells don't go through addCell, so the page doesn't refresh them on coming to the
    // foreground.
    const auto* kind = GetAtIndexClamped(IapCellTemplates, index);
    if (!kind || !pack) return;
    StorePackCellView& cell = kind->instantiate(GemPacks.get());
    cell.object().name(pack->ShopIapData.Name);
    cell.Setup(toText(pack->ShopIapData.HardCurrencyAmount), {}, pack->ShopIapData.IconPath,
               [pack](TapToBuildEntity& request) { request.AddRequestStoreOfferPurchase(pack); });
    // Setup was given an empty price, because the label of a real-money product is filled here.
    showPrice(*cell.Price, pack);
}

void StoreOfferPageView::addCoins(const std::shared_ptr<ShopSoftCurrencyData>& pack, int index) {
    const auto* kind = GetAtIndexClamped(CoinCellTemplates, index);
    if (!kind || !pack) return;
    StorePackCellView& cell = kind->instantiate(CoinPacks.get());
    cell.object().name(pack->Name);
    cell.Setup(ToAA(coinsOf(*pack), 1), pack->HardCurrencyAmount.text(), pack->IconPath,
               [pack](TapToBuildEntity& request) { request.AddRequestStoreSoftCurrencyPurchase(pack); });
}

}  // namespace TapToBuild
