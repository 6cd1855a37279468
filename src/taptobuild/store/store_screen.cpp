/*
 * Builds the store screen from its list of tabs and carries out the purchases that the currency
 * page requests. Linking the screen drops invalid pages, makes a page and a toggle for each of the
 * others, and then shows the wanted tab. Later changes of the target tab arrive through a
 * listener, and taps on a toggle through OnTabSelected. Purchase requests arrive as components on
 * entities, and two reactive systems here answer them.
 */
#include "taptobuild/store/store_screen.h"

#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/free_gems.h"
#include "taptobuild/store/offers.h"
#include "taptobuild/store/offers_page.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

namespace {

// Sells coins for hard currency, one sale for each request entity.
struct ResolveStoreSoftCurrencyPurchaseSystem final : ReactiveSystem<TapToBuildEntity> {
    ResolveStoreSoftCurrencyPurchaseSystem()
        : ReactiveSystem(mode(), {TapToBuildMatcher::RequestStoreSoftCurrencyPurchase().Added()}) {}

    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests)
            sell(*request.requestStoreSoftCurrencyPurchase().Value);
    }

private:
    void sell(const ShopSoftCurrencyData& pack) {
        // Payment comes first: a player who is short sees the popup, and the return keeps him from
        // getting coins unpaid.
        if (!tryPay({HardCurrency, pack.HardCurrencyAmount, "shop", pack.Name, Refusal::NotEnoughCashPopup}))
            return;
        // Worked out again at the sale, so the coins follow the board that is the latest now, even
        // if the cell was labelled earlier.
        const BigInteger coins = coinsOf(pack);
        ReceiveCurrency(SoftCurrency, "shop", pack.Name, coins);
        AnimateSoftCurrency(coins, screenCenter());
    }
};

// Only starts the purchase of a pack. The result isn't used here, since the product's Grant gives
// the goods or lets them wait.
struct ResolveStoreOfferPurchaseSystem final : ReactiveSystem<TapToBuildEntity> {
    ResolveStoreOfferPurchaseSystem()
        : ReactiveSystem(mode(), {TapToBuildMatcher::RequestStoreOfferPurchase().Added()}) {}

    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests)
            buyProduct(request.requestStoreOfferPurchase().Value, "store");
    }
};

}  // namespace

StoreFeature::StoreFeature() {
    Add<DeliverWaitingProductsSystem>();
    Add<ResolveStoreSoftCurrencyPurchaseSystem>();
    Add<ResolveStoreOfferPurchaseSystem>();
    Add<ResolveStoreOfferRewardedVideoSystem>();
    Add<StoredValue>(mode(), TapToBuildMatcher::TapToBuildStoreSeen(), "TapToBuild.StoreSeen");
}

void StoreMainScreenView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    // A copy, because the next line erases from it and the screen's data must keep its full list.
    std::vector<StoreTabData> tabs = ScreenData->Tabs;
    std::erase_if(tabs, [&](const StoreTabData& tab) { return !tab.Page->IsValid(); });
    // The loop has to run by reference, since the last tab is recognised by its address. Invalid
    // tabs are gone by now, so no separator is left behind the last visible one.
    for (const StoreTabData& tab : tabs) addPage(tab, &tab == &tabs.back());

    const auto wanted =
        entity.hasStoreTargetUiTab() ? pages_.find(entity.storeTargetUiTab().Value) : pages_.end();
    showAtOnce(wanted == pages_.end() ? 0 : wanted->second);
    entity.AddStoreTargetUiTabListener(*this);
    mode().isTapToBuildStoreSeen(true);
    withdrawStoreOffer();
}

void StoreMainScreenView::addPage(const StoreTabData& tab, bool isLast) {
    // Pages are numbered in the order they are added: the map's size is 0 for the first, 1 for the
    // second. This relies on each tab value occurring once; a repeated one wouldn't enlarge the
    // map, and later numbers would be off.
    const int index = int(pages_.size());
    pages_[tab.Tab] = index;
    StorePageBaseView& page = tab.Page.instantiate(&StoreSwipe->Content->object());
    page.Setup();
    if (tab.Separator && !isLast) tab.Separator.instantiate(&StoreSwipe->Separators->object());

    StorePageToggleView& toggle = tab.Toggle.instantiate(&StoreSwipe->Pagination->object());
    // The object's name joins the tab's name and "Tab", so StoreUiTab::Offers gives "OffersTab".
    toggle.object().name(std::string(enumName(enumNames(tab.Tab), std::int64_t(tab.Tab))) + "Tab");
    toggle.Setup(index == 0, index, {this, &StoreMainScreenView::OnTabSelected});
    toggle.NameLabel->SetLocalizedText(tab.Name);
    for (const Ref<UiImage>& image : toggle.IconImages)
        image->sprite(Configs::TapToBuildStore->icon(tab.PageIconPath));
    StoreSwipe->AddScreen(page, toggle);
}

// The slide that takes no time hides the page before and refreshes this one.
void StoreMainScreenView::showAtOnce(int page) {
    // Guards a store without pages, for which Link still asks for page 0.
    if (page >= int(pages_.size())) return;
    // While this is set, OnTabSelected returns at once. Otherwise a toggle that answers to the
    // change of screen would start a slide of its own and play the sound of a tap.
    isTurning_ = true;
    StoreSwipe->SetScreen(page, true);
    StoreSwipe->GoToScreen(page);
    isTurning_ = false;
}

void StoreMainScreenView::OnStoreTargetUiTab(TapToBuildEntity&, StoreUiTab tab) {
    // A tab without a page in this store leaves the current page as it is.
    if (const auto found = pages_.find(tab); found != pages_.end()) showAtOnce(found->second);
}

void StoreMainScreenView::OnTabSelected(int page) {
    if (isTurning_) return;
    StoreSwipe->SetScreen(page, false);
    playSound(Configs::TapToBuildEffects->StoreItemSelectAudio);
}

// The button appears at the unlock level itself, not one level later.
bool StoreButtonView::isShown() const { return playerLevel() >= Configs::TapToBuild->ShopMenuUnlockLevel; }

}  // namespace TapToBuild
