/*
 * Runs the main menu, from which a round is started or a paused one resumed. Playing doesn't close
 * the menu directly: it changes the game state, and the listener set up in Link() closes the menu
 * in answer, just as when something else ends the pause. The button against advertisements follows
 * the service for as long as the menu is linked.
 */
#include "ui/screens/main_menu_view.h"

#include "components/game.h"
#include "components/game_state.h"
#include "engine/platform/phone.h"
#include "framework/config/framework_configs.h"
#include "framework/reports/tracking.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"
#include "ui/screens/ui_feature.h"

void MainMenuView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    listener_.create(contexts.gameState).AddAnyStartRoundListener(*this);
    listener_->AddAnyPauseRemovedListener(*this);
    const auto ads = OskelnService::Instance().AdService;
    if (ads) ads->AdsDisabledChanged += {this, &MainMenuView::OnAdsDisabledChanged};
    // Without a service there is nothing to buy off, so the button is hidden.
    NoAdsButton->object().active(ads && ads->hasAds());
    // The pulse takes this as its lower end and swings between 0.95 and 1.
    PlayButton->object().localScale(One * 0.95f);
    pulse_ = Tween::scale(PlayButton, 1, 0.6f).ease(Ease::InOutSine).yoyo();
}

void MainMenuView::OnDestroyed(GameEntity& entity) {
    // The pulse doesn't depend on the menu being shown, so it is stopped here, before the view
    // goes.
    pulse_.kill();
    if (const auto ads = OskelnService::Instance().AdService)
        ads->AdsDisabledChanged -= {this, &MainMenuView::OnAdsDisabledChanged};
    listener_.destroy();
    ModalUiScreen::OnDestroyed(entity);
}

// The first menu of a run is simply there, because the player comes to play; only newcomers see how it
// arrives.
void MainMenuView::Show(Completed whenDone) {
    // Static, so that it outlasts this view: a menu opened later in the same run arrives with its
    // motion.
    static bool isFirstShow = true;
    InstagramButton->object().active(Configs::App->EnableInstagramButton);
    ModalUiScreen::Show(std::move(whenDone));
    // The flag is cleared only when the motion is skipped. In a first session it stays set, and
    // every menu arrives in full.
    if (isFirstShow && !OskelnService::Instance().IsFirstSession) {
        isFirstShow = false;
        // The base Show() must have come first, as it is its motion that jumps to the end here.
        motion().complete();
    }
    GameStateService::Instance().IsGameReady(true);
}

void MainMenuView::AddListeners() {
    PlayButton->AddClickListener([this](UiButtonBase&) { play(); });
    SettingsButton->AddClickListener({this, &MainMenuView::OnSettingsButton});
    RateButton->AddClickListener({this, &MainMenuView::OnRateButton});
    NoAdsButton->AddClickListener({this, &MainMenuView::OnNoAdsButton});
    InstagramButton->AddClickListener({this, &MainMenuView::OnInstagramButton});
}

void MainMenuView::RemoveListeners() {
    // PlayButton has another type than the rest and is converted, so that the list has a single
    // element type.
    for (const auto& button :
         {Ref<UiButtonBase>(PlayButton), SettingsButton, RateButton, NoAdsButton, InstagramButton}) {
        button->RemoveAllClickListeners();
    }
}

void MainMenuView::play() {
    GameStateContext& game = contexts().gameState;
    // A pause means that a round is waiting beneath the menu, so it goes on; otherwise a new one
    // starts. Either change closes the menu through its listener.
    if (game.isPause())
        game.isPause(false);
    else
        game.isStartRound(true);
}

void MainMenuView::OnSettingsButton(UiButtonBase&) { openSettings(contexts().game); }

void MainMenuView::OnRateButton(UiButtonBase&) {
    OskelnService::Instance().AppRating->RateUserInitiated("main_menu");
}

void MainMenuView::OnNoAdsButton(UiButtonBase&) { buyNoAds("main_menu"); }

void MainMenuView::OnInstagramButton(UiButtonBase&) {
    TrackButtonClicked("instagram");
    Phone::open(Localization::LinksInstagram());
}

void MainMenuView::OnAdsDisabledChanged(bool) {
    // The event comes from the service itself, so it is there. Its argument is passed over in
    // favour of hasAds(), the same question that Link() asks.
    NoAdsButton->object().active(OskelnService::Instance().AdService->hasAds());
}
