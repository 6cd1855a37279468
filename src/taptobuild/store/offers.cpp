#include "taptobuild/store/offers.h"

#include "components/game.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/store/thirty_days.h"
#include "taptobuild/ui/announcements.h"
#include "ui/controls/price_text.h"

namespace TapToBuild {

static AdService& ads() { return *OskelnService::Instance().AdService; }

class StoreOfferSystem final : public ReactiveSystem<TapToBuildEntity>, public IInitializeSystem {
public:
    explicit StoreOfferSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::Evolved().Added()}),
          game_(contexts.tapToBuild) {}

    void Initialize() override {
        game_.ReplaceStoreOfferIndex(Configs::TapToBuildOffer->StoreOfferPopupFrequency);
    }

protected:
    bool Filter(TapToBuildEntity& object) override { return object.isEvolved(); }
    void Execute(Entities evolved) override {
        if (ads().AdsDisabled() ||
            playerLevelOf(game_) < Configs::TapToBuildOffer->StoreOfferPopupUnlockLevel)
            return;
        const int left = game_.storeOfferIndex().Value - int(evolved.size());
        if (left > 0) return game_.ReplaceStoreOfferIndex(left);
        announcements().window([&game = game_] { CreateGamePopup(game, "StoreOfferPopup"); });
        Initialize();
    }

private:
    TapToBuildContext& game_;
};

class NoAdsOfferSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    explicit NoAdsOfferSystem(Contexts& contexts) : contexts_(contexts) {}

    void Initialize() override {
        ads().TotalInterstitialsChanged += {this, &NoAdsOfferSystem::OnInterstitial};
    }
    void TearDown() override { ads().TotalInterstitialsChanged -= {this, &NoAdsOfferSystem::OnInterstitial}; }

private:
    void OnInterstitial(std::int32_t) {
        if (!Configs::TapToBuild->NoAdsOfferEnabled || ads().AdsDisabled() ||
            contexts_.game.isNoAdsOfferSeen())
            return;
        contexts_.game.isNoAdsOfferSeen(true);
        announcements().window([&game = contexts_.tapToBuild] { CreateGamePopup(game, "NoAdsOfferPopup"); });
    }

    Contexts& contexts_;
};

OffersFeature::OffersFeature(Contexts& contexts) {
    Add<StoreOfferSystem>(contexts);
    Add<NoAdsOfferSystem>(contexts);
    Add<ThirtyDaysPackFeature>(contexts);
    addCheat("Store", "OpenStore", [](TapToBuildContext& game) { openStore(game); });
    for (const char* popup : {"StoreOfferPopup", "NoAdsOfferPopup", "TicketOneTimeOfferPopupView"})
        addCheat("Store", popup, [popup](TapToBuildContext& game) { CreateGamePopup(game, popup); });
}

void StoreOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    onGuarded(*OpenButton, [this] {
        Close();
        openStore(mode(), StoreUiTab::Offers);
    });
}

void NoAdsOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    showPrice(*Price, Configs::Iap->NoAds);
    onGuarded(*OpenButton, [] { buyProduct(Configs::Iap->NoAds, "no_ads_offer_popup"); });
    ads().AdsDisabledChanged += {this, &NoAdsOfferPopupView::OnAdsDisabledChanged};
}

void NoAdsOfferPopupView::Unlink() {
    if (const auto& service = OskelnService::Instance().AdService)
        service->AdsDisabledChanged -= {this, &NoAdsOfferPopupView::OnAdsDisabledChanged};
    ModalUiPopup::Unlink();
}

void NoAdsOfferPopupView::OnAdsDisabledChanged(bool isDisabled) {
    if (isDisabled) Close();
}

bool NoAdsButtonView::isShown() const { return !ads().AdsDisabled(); }
void NoAdsButtonView::OnClick() { buyProduct(Configs::Iap->NoAds, TrackingTrigger); }

}  // namespace TapToBuild
