/*
 * Decides when the store and no-ads popups open by themselves, and wires up their buttons.
 * StoreOfferSystem counts down with each evolved object, while NoAdsOfferSystem waits for an
 * interstitial. Both hand a window to announcements() and test their condition again when it runs,
 * since a purchase or a visit to the store may have come in between.
 */
#include "taptobuild/store/offers.h"

#include "components/game.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/store/thirty_days.h"
#include "taptobuild/ui/announcements.h"
#include "ui/controls/price_text.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

static AdService& ads() { return *OskelnService::Instance().AdService; }

// Zero or less, because a whole batch is taken off at once: with 3 to go and 4 objects evolved the
// index is -1.
static bool isStoreOfferDue() { return mode().storeOfferIndex().Value <= 0; }

static void countToNextStoreOffer() {
    mode().ReplaceStoreOfferIndex(Configs::TapToBuildOffer->StoreOfferPopupFrequency);
}

// Restarting the count makes a window that is already queued find nothing due and open nothing. If
// no offer is due, the count goes on undisturbed.
void withdrawStoreOffer() {
    if (isStoreOfferDue()) countToNextStoreOffer();
}

namespace {

struct StoreOfferSystem final : ReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    StoreOfferSystem() : ReactiveSystem(mode(), {TapToBuildMatcher::Evolved().Added()}) {}

    void Initialize() override { countToNextStoreOffer(); }

    // What workers build while the player is in the store doesn't send him back there.
    void Execute(Entities evolved) override {
        // While an offer is due the count stands still, so no second window is queued before the
        // first has run or been withdrawn.
        if (isStoreOfferDue() || ads().AdsDisabled() || ModalService::Instance().HasAnyModalUi() ||
            playerLevel() < Configs::TapToBuildOffer->StoreOfferPopupUnlockLevel)
            return;
        mode().ReplaceStoreOfferIndex(mode().storeOfferIndex().Value - int(evolved.size()));
        if (!isStoreOfferDue()) return;
        announcements().window([] {
            if (!isStoreOfferDue()) return;
            // Restarted even if ads are disabled by now and no popup opens; otherwise the offer
            // would stay due and the counting would stop.
            countToNextStoreOffer();
            if (!ads().AdsDisabled()) CreateGamePopup("StoreOfferPopup");
        });
    }
};

struct NoAdsOfferSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        ads().TotalInterstitialsChanged += {this, &NoAdsOfferSystem::OnInterstitial};
    }
    void TearDown() override { ads().TotalInterstitialsChanged -= {this, &NoAdsOfferSystem::OnInterstitial}; }

private:
    void OnInterstitial(std::int32_t) {
        if (!Configs::TapToBuild->NoAdsOfferEnabled || !isOfferNew()) return;
        announcements().window([] {
            if (!isOfferNew()) return;
            // Several interstitials may have queued a window each. The first to run sets this, and
            // the others then return.
            game().isNoAdsOfferSeen(true);
            CreateGamePopup("NoAdsOfferPopup");
        });
    }

    static bool isOfferNew() {
        // The popup shows a price and sells, so purchasing has to be ready.
        return OskelnIapService::IsInitialized() && !ads().AdsDisabled() && !game().isNoAdsOfferSeen();
    }
};

}  // namespace

OffersFeature::OffersFeature() {
    Add<StoreOfferSystem>();
    Add<NoAdsOfferSystem>();
    Add<ThirtyDaysPackFeature>();
    addCheat("Store", "OpenStore", [] { openStore(); });
    // Captured by value, as the loop variable is gone by the time the cheat runs.
    for (const char* popup : {"StoreOfferPopup", "NoAdsOfferPopup", "TicketOneTimeOfferPopupView"})
        addCheat("Store", popup, [popup] { CreateGamePopup(popup); });
}

void StoreOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    on(*OpenButton, [this] {
        Close();
        openStore(StoreUiTab::Offers);
    });
}

void NoAdsOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    showPrice(*Price, Configs::Iap->NoAds);
    on(*OpenButton, [] { buyProduct(Configs::Iap->NoAds, "no_ads_offer_popup"); });
    ads().AdsDisabledChanged += {this, &NoAdsOfferPopupView::OnAdsDisabledChanged};
}

void NoAdsOfferPopupView::Unlink() {
    // Tested here because the service may be gone by now, and ads() would dereference it unasked.
    if (const auto& service = OskelnService::Instance().AdService)
        service->AdsDisabledChanged -= {this, &NoAdsOfferPopupView::OnAdsDisabledChanged};
    ModalUiPopup::Unlink();
}

// The button only starts the purchase; the popup stays open until the ads are really disabled, by
// whatever way that comes about.
void NoAdsOfferPopupView::OnAdsDisabledChanged(bool isDisabled) {
    if (isDisabled) Close();
}

bool NoAdsButtonView::isShown() const { return ads().hasAds(); }

// Whoever has asked for it himself isn't asked again.
void NoAdsButtonView::OnClick() {
    game().isNoAdsOfferSeen(true);
    buyProduct(Configs::Iap->NoAds, TrackingTrigger);
}

}  // namespace TapToBuild
