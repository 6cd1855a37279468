/*
 * Fills the popups that sell a life without advertisements, for good or for some days. Linking
 * hands the product to the shared base, which labels the purchase button and keeps the product for
 * the click. The informative popup closes itself once advertisements are gone; the temporary one
 * stays useful afterwards, as it then shows the time left.
 */
#include "features/economy/no_ads/no_ads_popups.h"

#include "features/shared/settings/coilvane_config.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "framework/text/time_formatter.h"
#include "monetization/no_ads_period.h"
#include "ui/controls/price_text.h"

// Has to be called before the button can be used, since OnPurchase buys what is kept here.
void NoAdsOfferPopupView::offer(std::shared_ptr<ScriptableIapItem> product) {
    product_ = std::move(product);
    showPrice(*PurchaseButton->Label, product_);
}

void NoAdsOfferPopupView::OnPurchase(UiButtonBase&) {
    Close();
    OskelnService::Instance().Iap->PurchaseProduct(product_, "main_menu");
}

void NoAdsInformativePopupUiView::Link(Contexts& contexts, GameEntity& entity) {
    NoAdsOfferPopupView::Link(contexts, entity);
    offer(Configs::Coilvane->NoAdsProduct);
}

// Checked in each step, so it also closes when the purchase was made elsewhere. The first two
// conditions keep it from closing before it is linked, or twice.
void NoAdsInformativePopupUiView::eachStep() {
    if (LinkedEntity() && !isClosing() && !NoAdsService::hasAds()) Close();
}

// A picture has one colour, and darkens it towards its lower edge.
static void paint(UiImage& picture, Color top, Color bottom) {
    // The lower edge is given as a share of the top colour: 0.8 above and 0.4 below make 0.5. A
    // top of 0 takes 1 instead of dividing by zero.
    const auto part = [](float lower, float upper) { return upper > 0 ? lower / upper : 1; };
    picture.color(top);
    picture.lowerTint({part(bottom.r, top.r), part(bottom.g, top.g), part(bottom.b, top.b)});
}

void NoAdsTempPopUpView::Link(Contexts& contexts, GameEntity& entity) {
    NoAdsOfferPopupView::Link(contexts, entity);
    // A product must be on offer here, as the icon, colours and days are read from it.
    const auto product = NoAdsService::GetTemporaryNoAdsProduct();
    offer(product);
    ImageIcon->sprite(product->IconSprite);
    paint(*BackgroundGradient, product->TopPanelColor, product->BottomPanelColor);

    // Settled once, on linking: the same popup either offers the days or confirms them, with the
    // timer and the purchase button taking turns.
    const bool isBought = !NoAdsService::hasAds();
    const std::string days = toText(product->DaysWithoutAds);
    const std::string unit = product->DaysWithoutAds > 1 ? Localization::NoAdsTempIAPPopUpDays()
                                                         : Localization::NoAdsTempIAPPopUpDay();
    OfferLabel->SetStaticText(isBought ? Localization::NoAdsTempIAPPopUpPurchasedContent(days, unit)
                                       : Localization::NoAdsTempIAPPopUpOffer(days, unit));
    TimerParent->active(isBought);
    PurchaseButton->object().active(!isBought);
}

void NoAdsTempPopUpView::eachStep() {
    // The timer's visibility doubles as the mark that the period was bought.
    if (TimerParent->active())
        TimerLabel->SetStaticText(TimeFormatter::FormatTimeDynamic3Elements(NoAdsPeriod::secondsLeft()));
}
