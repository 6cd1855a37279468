/*
 * Pays for a won level and leads on to the next. Link() fixes the reward and chooses the buttons;
 * a click pays it once, or twice over after a video. Both ways meet in pay(), which lets the coins
 * fly and then calls Continue(), where a rating request or an interstitial comes before the next
 * level.
 */
#include "features/level_popups/level_complete_popup.h"

#include "app/localization.h"
#include "components/game.h"
#include "engine/delayed_call.h"
#include "features/coins/currency.h"
#include "features/level_flow/level_settings.h"
#include "features/levels/level_service.h"
#include "framework/app_rating_service.h"
#include "framework/oskeln_service.h"
#include "framework/sequences.h"

static constexpr std::int32_t FirstDoubledLevel = 10;  // counted from 0
static constexpr float FlightTime = 1.6f;              // until the last coin has arrived

void LevelCompleteHelper::Continue(Contexts& contexts, UiButtonBase& button,
                                   std::function<void()> onContinue) {
    contexts.game.isLevelContinueTrigger(true);
    const PrefabLevelConfig& config = *Configs::Level;
    const auto rating = OskelnService::Instance().AppRating;
    // The level just won isn't in CompletedLevels() yet, as the subtitle's + 1 shows. A start of 5
    // therefore has to match 4 completed levels.
    if (rating && !rating->IsAppRated() &&
        IsInIntervalSequence(LevelService::CompletedLevels(), config.RatePopupLevelStart - 1,
                             config.RatePopupLevelInterval)) {
        // Returning here means that the player gets the request or the advertisement, not both,
        // and onContinue is handed on just once.
        return rating->RateOrganically("level_complete", true, std::move(onContinue));
    }
    ShowInterstitial(button, {"level", "level_complete", ""}, std::move(onContinue));
}

void CoilvaneLevelCompletePopupView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    isPaid_ = false;
    reward_ = GetReward();
    CurrencyReward->text(format("<sprite name=\"coin\"> {0}", reward_));
    // Exactly one of the two continue buttons is active. At CurrentLevel() 9 it is ContinueButton
    // alone, from 10 on the plain one beside X2Button.
    const bool canDouble = LevelService::CurrentLevel() >= FirstDoubledLevel;
    ContinueButton->object().active(!canDouble);
    PlainContinueButton->object().active(canDouble);
    X2Button->object().active(canDouble);
    X2Button->Text(Localization::LevelCompleteCollect(toText(2 * reward_)) + " <sprite name=\"rv\">");
    Subtitle->Text(Localization::LevelCompleteLevel(toText(LevelService::CompletedLevels() + 1)));
}

std::int32_t CoilvaneLevelCompletePopupView::GetReward() const {
    GameContext& game = contexts().game;
    // The reward of the difficulty goes before the level's end currency, and with neither the
    // level pays 0.
    if (game.hasLevelDifficulty()) return game.levelDifficulty().Reward;
    return game.hasLevelEndCurrency() ? game.levelEndCurrency().Value : 0;
}

void CoilvaneLevelCompletePopupView::Show(Completed whenDone) {
    ModalUiPopup::Show(std::move(whenDone));
    Coins->Hide(0, 0);
    Entrance->PlayShow();
    callLater(this, 0.8f, [this] { Coins->Show(0.3f, 0); });
}

void CoilvaneLevelCompletePopupView::AddListeners() {
    ContinueButton->AddClickListener({this, &CoilvaneLevelCompletePopupView::OnContinue});
    PlainContinueButton->AddClickListener({this, &CoilvaneLevelCompletePopupView::OnContinue});
    X2Button->AddClickListener({this, &CoilvaneLevelCompletePopupView::OnX2});
}
void CoilvaneLevelCompletePopupView::RemoveListeners() {
    for (const Ref<UiButtonBase>& button : {ContinueButton, PlainContinueButton, Ref<UiButtonBase>(X2Button)})
        button->RemoveAllClickListeners();
}

void CoilvaneLevelCompletePopupView::OnContinue(UiButtonBase& button) { pay(button, reward_); }

void CoilvaneLevelCompletePopupView::OnX2(UiButtonBase&) {
    // The video may outlast the popup, so the callbacks hold a Ref and test it instead of relying
    // on this. ContinueButton needs no lock, because it is inactive whenever X2Button is shown.
    const auto lock = [self = Ref<CoilvaneLevelCompletePopupView>(this)](bool isLocked) {
        if (!self) return;
        self->X2Button->IsInteractable = !isLocked;
        self->PlainContinueButton->IsInteractable = !isLocked;
    };
    const auto onVideo = [self = Ref<CoilvaneLevelCompletePopupView>(this), lock](bool isRewarded) {
        // The buttons come back even without a reward, so the player can try again or go on with
        // the single amount.
        lock(false);
        if (isRewarded && self) self->pay(*self->X2Button, 2 * self->reward_);
    };
    lock(true);
    GameAdService::ShowRewardedVideo({"coin_multiplier", "level_complete", "Multiplier=2"}, onVideo,
                                     [lock] { lock(false); });
}

void CoilvaneLevelCompletePopupView::pay(UiButtonBase& button, std::int32_t amount) {
    // The exchange sets the flag and returns its old value, so another click during the coins'
    // flight pays nothing.
    if (std::exchange(isPaid_, true)) return;
    const Vector3 place = button.object().position();
    CollectCurrencyAt(contexts().game, amount, {place.x, place.y});
    reportCurrencyReceived("level_end", GetTrackingSubLocation(), amount,
                           toText(LevelService::CompletedLevels() + 1));
    // The next step waits until the coins have landed.
    callLater(this, FlightTime, [this] { Continue(); }).realTime();
}

void CoilvaneLevelCompletePopupView::Continue() {
    LevelCompleteHelper::Continue(contexts(), *ContinueButton,
                                  [self = Ref<CoilvaneLevelCompletePopupView>(this)] {
                                      // The rating or advertisement may end late, and a popup that
                                      // is gone or closing must not start a level any more.
                                      if (!self || self->isClosing()) return;
                                      LevelService::StartNextLevel();
                                      self->Close();
                                  });
}
