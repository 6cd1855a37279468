/*
 * Keeps a strip of the layout free for the banner and puts an offer to remove advertisements in
 * its place. The strip checks its visibility again when a game becomes active or ceases to be, and
 * when advertisements are switched on or off; a change of the safe area alters only its height.
 * The offer is a view of its own, created when the feature's system initializes, and its button
 * waits for a banner that fails to load.
 */
#include "ui/screens/banner.h"

#include "components/app.h"
#include "framework/services/oskeln_service.h"
#include "ui/controls/safe_area.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

void UiBanner::whenCreated() {
    listener_.create(Contexts::sharedInstance().app).AddAnyActiveGameListener(*this);
    listener_->AddAnyActiveGameRemovedListener(*this);
    listener_->AddAnySafeAreaListener(*this);
    UpdateVisible();
}

void UiBanner::whenDestroyed() {
    // The service is kept only together with the subscription, so without it there is nothing to
    // detach.
    if (ads_) ads_->AdsDisabledChanged -= {this, &UiBanner::OnAdsDisabledChanged};
    listener_.destroy();
}

// The interface is there before the advertisements are; they are by the time a game plays.
void UiBanner::followAds() {
    // Every visibility check comes through here, and this keeps the handler from being added
    // twice.
    if (ads_) return;
    ads_ = OskelnService::Instance().AdService;
    if (!ads_) return;
    ads_->AdsDisabledChanged += {this, &UiBanner::OnAdsDisabledChanged};
}

void UiBanner::UpdateVisible() {
    followAds();
    object().active(ads_ && ads_->hasBanner() && Contexts::sharedInstance().app.isActiveGame());
}

void UiBanner::OnAnySafeArea(AppEntity&, std::int32_t, std::int32_t, std::int32_t, std::int32_t) {
    // The four values passed in are not needed, as the height is worked out afresh from the
    // configured one.
    const float height = float(SafeAreaUtil::CalculatePhysicalHeight(float(Height)));
    rect().sizeDelta({0, height});
    if (auto* item = get<LayoutItem>()) item->preferredHeight(height);
}

void InteractableBannerView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    if (const auto ads = OskelnService::Instance().AdService)
        ads->AdsDisabledChanged += {this, &InteractableBannerView::OnAdsDisabledChanged};
    AdMediation::events(AdKind::Banner).loadFailed += {this, &InteractableBannerView::OnBannerMissing};
    Button->AddClickListener([](UiButtonBase&) { buyNoAds("main_menu"); });
    // Hidden until a load fails; whether the view around it is shown is decided separately in
    // IsVisible().
    Button->object().active(false);
}

void InteractableBannerView::OnDestroyed(GameEntity& entity) {
    Button->RemoveAllClickListeners();
    AdMediation::events(AdKind::Banner).loadFailed -= {this, &InteractableBannerView::OnBannerMissing};
    if (const auto ads = OskelnService::Instance().AdService)
        ads->AdsDisabledChanged -= {this, &InteractableBannerView::OnAdsDisabledChanged};
    // The base goes last, in reverse of Link(), once no event can reach this view any more.
    GameUiView::OnDestroyed(entity);
}

// The banner is part of the screen's frame, so it stays when the game's interface is hidden.
bool InteractableBannerView::IsVisible() const {
    const auto ads = OskelnService::Instance().AdService;
    return ads && ads->hasAds() && contexts().app.isActiveGame();
}

namespace {

struct UiBannerInitializeSystem final : IInitializeSystem {
    explicit UiBannerInitializeSystem(Contexts& contexts) : game_(contexts.game) {}
    void Initialize() override { CreateGameCanvasView(game_, "InteractableBanner", true); }

private:
    GameContext& game_;
};

}  // namespace

UiBannerFeature::UiBannerFeature(Contexts& contexts) { Add<UiBannerInitializeSystem>(contexts); }
