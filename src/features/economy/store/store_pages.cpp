/*
 * Fills the store page with cells and turns a click on one into a purchase request. The page makes
 * the cells from templates and hands each its product; the cell shows the price and creates a
 * RequestStorePurchase entity when clicked. The cell against advertisements also listens to the ad
 * service until it is destroyed.
 */
#include "features/economy/store/store_pages.h"

#include "components/game.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/sequences.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "ui/controls/price_text.h"

void StorePageBaseCellView::Setup(std::shared_ptr<ScriptableIapItem> product) {
    showPrice(*Price, product);
    // Each call adds another listener, so a cell is to be set up once, or one click would order
    // twice. The listener holds the product itself.
    Button->AddClickListener(
        [product](UiButtonBase&) { game().CreateEntity().AddRequestStorePurchase(product); });
}

void StoreScOfferCellView::Setup(std::shared_ptr<ScriptableIapItem> pack) {
    // Comes before the move below, which leaves pack empty. A product that is no coin pack throws
    // std::bad_cast.
    Amount->SetStaticText(toText(dynamic_cast<const StoreScIapProduct&>(*pack).SoftCurrencyAmount, "# ###"));
    StorePageBaseCellView::Setup(std::move(pack));
}

void StoreNoAdsOfferCellView::Setup(std::shared_ptr<ScriptableIapItem> product) {
    StorePageBaseCellView::Setup(std::move(product));
    OskelnService::Instance().AdService->AdsDisabledChanged +=
        {this, &StoreNoAdsOfferCellView::OnAdsDisabledChanged};
}

void StoreNoAdsOfferCellView::whenDestroyed() {
    // The service may be gone by now; if it is there, it must not keep a listener to a destroyed
    // cell.
    if (const auto ads = OskelnService::Instance().AdService)
        ads->AdsDisabledChanged -= {this, &StoreNoAdsOfferCellView::OnAdsDisabledChanged};
}

void StorePageBaseView::Setup(bool hasTabs) {
    // The lower margin becomes as large as the upper: an upper offset of -120 gives a lower one of
    // 120.
    if (!hasTabs) rect().offsetMin({rect().offsetMin().x, -rect().offsetMax().y});
}

void StorePageBaseView::OnForeground() {
    for (StorePageBaseCellView* cell : CellParent->allBelow<StorePageBaseCellView>()) cell->RefreshCell();
}

void StoreOfferPageView::Setup(bool hasTabs) {
    StorePageBaseView::Setup(hasTabs);
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const auto ads = OskelnService::Instance().AdService;
    if (ads && ads->hasAds()) {
        StoreNoAdsOfferCellView& cell = NoAdsCell.instantiate(CellParent.get());
        cell.object().makeFirstSibling();
        cell.Setup(config.NoAdsProduct);
    }
    int index = 0;
    // Packs beyond the last template reuse it: with three templates, five packs take 0, 1, 2, 2,
    // 2.
    for (const auto& pack : config.IapShopOptions)
        GetAtIndexClamped(IapCellTemplates, index++)->instantiate(Packs.get()).Setup(pack);
}

void StorePageToggleView::show(const std::string& name, const std::shared_ptr<Sprite>& icon) {
    NameLabel->SetLocalizedText(name);
    for (const Ref<UiImage>& image : IconImages) image->sprite(icon);
}
