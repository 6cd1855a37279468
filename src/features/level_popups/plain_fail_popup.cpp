/*
 * Gives the player three ways out of a lost level: begin it again after an interstitial, or go on
 * for a rewarded video or for coins. Link fills in texts and prices for the chosen Offer, and each
 * button leads to its own handler. Both ways of going on meet in grant(), which takes back the
 * loss, hands out the amount and raises the revive count that sets the next price. The handlers
 * share isDone_, so that only one of them takes effect.
 */
#include "features/level_popups/plain_fail_popup.h"

#include "app/localization.h"
#include "components/game.h"
#include "features/coins/currency.h"
#include "features/level_flow/game_service.h"
#include "features/level_flow/level_settings.h"
#include "features/level_limits/level_lives_settings.h"
#include "features/levels/level_service.h"
#include "framework/sequences.h"
#include "framework/wallet.h"
#include "ui/game_ads.h"

namespace {

// Where each kind of offer says that it was asked for.
struct OfferNames {
    const char *fail, *video, *spending;
};
// The rows stand in the order of LevelFailOffer, because namesOf uses the enum's value as the
// index: Moves is 1 and gets "level_fail_moves". A new offer needs a row at its own place.
constexpr OfferNames NamesOf[] = {{"level_fail", "level_fail_revive", "revive"},
                                  {"level_fail_moves", "level_fail_add_moves", "add_moves"},
                                  {"level_fail_lives", "level_fail_add_lives", "lives"}};
const OfferNames& namesOf(LevelFailOffer offer) { return NamesOf[int(offer)]; }

std::string textOf(LevelFailOffer offer, std::int32_t amount) {
    if (offer == LevelFailOffer::Moves) return Localization::LevelFailPopupReviveMoves(toText(amount));
    if (offer == LevelFailOffer::Lives) return Localization::LevelFailPopupMoreLives(toText(amount));
    return Localization::LevelRevive();
}

}  // namespace

std::int32_t priceOfGoingOn() {
    GameContext& game = Contexts::sharedInstance().game;
    const int times = game.hasRevivesUsed() ? game.revivesUsed().Value : 0;
    // The revives used so far are the index. With prices 100, 200 and 300 the first revive costs
    // 100, and the fifth still 300.
    const std::int32_t* price = GetAtIndexClamped(Configs::LevelLives->RecoveryCoinsCostPerRevive, times);
    return price ? *price : 0;
}

void LevelFailPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    isDone_ = false;
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    Title->Text(Offer == LevelFailOffer::Moves   ? Localization::LevelFailPopupTitleMoves()
                : Offer == LevelFailOffer::Lives ? Localization::LevelFailPopupTitleLives()
                                                 : Localization::LevelFailTitle());
    // This matters to the Revive offer alone: moves and lives stay on offer whatever it says.
    const bool canRevive = Configs::Level->AllowRevive && contexts.game.hasSnakeDeadLost();
    Offers->active(Offer != LevelFailOffer::Revive || canRevive);
    RvButton->Text(textOf(Offer, config.RecoverLives) + " <sprite name=\"rv\">");
    CoinsButton->object().active(config.RecoverLivesForCoinsEnabled);
    CoinsButton->Text(format("{0} <sprite name=\"coin\"> {1}",
                             textOf(Offer, config.RecoverLivesForCoinsAmount), priceOfGoingOn()));
}

void LevelFailPopupView::Show(Completed whenDone) {
    ModalUiPopup::Show(std::move(whenDone));
    Entrance->PlayShow();
}

void LevelFailPopupView::AddListeners() {
    ContinueButton->AddClickListener({this, &LevelFailPopupView::OnContinue});
    RvButton->AddClickListener({this, &LevelFailPopupView::OnVideo});
    CoinsButton->AddClickListener({this, &LevelFailPopupView::OnCoins});
}
void LevelFailPopupView::RemoveListeners() {
    for (const Ref<UiButtonBase>& button :
         {ContinueButton, Ref<UiButtonBase>(RvButton), Ref<UiButtonBase>(CoinsButton)})
        button->RemoveAllClickListeners();
}

void LevelFailPopupView::OnContinue(UiButtonBase& button) {
    // Set at the press, before the advertisement, so that a second press or a video that ends
    // meanwhile can't act as well.
    if (std::exchange(isDone_, true)) return;
    ShowInterstitial(button, {"level", namesOf(Offer).fail, ""}, [self = Ref<LevelFailPopupView>(this)] {
        if (!self || self->isClosing()) return;
        self->contexts().game.CreateEntity().isGiveUp(true);
        LevelService::StartCurrentLevel();
        self->Close();
    });
}

void LevelFailPopupView::OnVideo(UiButtonBase& button) {
    if (isDone_) return;
    // isDone_ stays false until the reward comes, so the other buttons keep working if it never
    // does. The callback asks again, because coins may have been paid by then.
    ShowRewardedVideo(button, {"level", namesOf(Offer).video, ""}, [self = Ref<LevelFailPopupView>(this)] {
        if (self && !self->isDone_) self->grant(Configs::LevelLives->RecoverLives);
    });
}

void LevelFailPopupView::OnCoins(UiButtonBase& button) {
    // Read before grant(), which raises the revive count: afterwards this would be the price of
    // the next revive, and the report would name the wrong sum.
    const std::int32_t price = priceOfGoingOn();
    if (isDone_) return;
    if (!Wallet::Instance().TryTakeCurrency(CurrencyService::GoldCurrencyId, price)) {
        // A shake still running from an earlier press is ended first, so that the new one starts
        // from the button's resting place.
        Tween::completeAll(button.object());
        Tween::punchPosition(button, {12, 0, 0}, 0.4f);
        return;
    }
    grant(Configs::LevelLives->RecoverLivesForCoinsAmount);
    reportCurrencySpent(namesOf(Offer).spending, LevelService::CurrentLevelType(), price);
}

// Revive ignores the amount. Moves are simply added, while lives stop at the level's own count: 1
// left plus 3, with a count of 3, gives 3.
void LevelFailPopupView::grant(std::int32_t amount) {
    isDone_ = true;
    GameContext& game = contexts().game;
    game.isLevelComplete(false);
    game.isLevelFailed(false);
    if (Offer == LevelFailOffer::Revive)
        GameService::Revive();
    else if (Offer == LevelFailOffer::Moves && game.hasLevelMoves())
        game.ReplaceLevelMoves(game.levelMoves().Value + amount);
    else if (Offer == LevelFailOffer::Lives && game.hasLevelLives())
        game.ReplaceLevelLives(
            std::min(game.levelLives().Value + amount, game.currentLevelLivesCount().Value));
    game.ReplaceRevivesUsed(game.revivesUsed().Value + 1);
    Close();
}
