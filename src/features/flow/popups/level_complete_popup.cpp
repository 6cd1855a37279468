/*
 * Carries the player from a won level to the next one, paying the reward on the way. Link works
 * out the reward and promises it to OwedCoins. A pressed button pays it, or the bar does, and
 * continueAfterFlight waits for the coins before it calls Continue. From there handOver runs the
 * rank, the offer, and then a rating request or an advertisement, and only after these is the
 * level counted and the next one started. Each popup class builds on the Link of its parent, which
 * is where the reward is first shown.
 */
#include "features/flow/popups/level_complete_popup.h"

#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_offers.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/level_currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_feature.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/level_settings.h"
#include "framework/helpers/sequences.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"

static constexpr std::int32_t FirstDoubledLevel = 10;  // counted from 0

void LevelCompleteHelper::afterReward(std::function<void()> then) {
    ShowRank([then = std::move(then)] { showLevelEndOffer(then); });
}

// The rating request and the advertisement exclude each other, and either one receives onContinue.
// The level just won is added by hand with + 1, because LevelCompletePopupView increments the
// count inside onContinue, which has not run yet.
void LevelCompleteHelper::Continue(UiButtonBase& button, std::function<void()> onContinue) {
    game().isLevelContinueTrigger(true);
    const PrefabLevelConfig& config = *Configs::Level;
    const auto rating = OskelnService::Instance().AppRating;
    if (rating && !rating->IsAppRated() &&
        IsInIntervalSequence(LevelService::CompletedLevels() + 1, config.RatePopupLevelStart,
                             config.RatePopupLevelInterval)) {
        return rating->RateOrganically("level_complete", true, std::move(onContinue));
    }
    ShowInterstitial(button, {"level", "level_complete", ""}, std::move(onContinue));
}

// --- praise ---

void PraisePopupView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    // Reset on each Link, since a view linked again with the flag still set would ignore Resume.
    hasHandedOver_ = false;
    Title->Text(anyOf(Localization::LevelCompleteTitle()));
}

void PraisePopupView::enter(TweenSequence& entrance) {
    if (!Coins) return;
    Coins->Hide(0, 0);
    entrance.callAt(1, [this] { Coins->Visible(true); });
}

// The flag has to be set before afterReward, which may open something above this popup; Resume
// then already knows to do nothing.
void PraisePopupView::handOver(Action then) {
    hasHandedOver_ = true;
    LinkedEntity()->isHidePopupBackground(true);
    LevelCompleteHelper::afterReward(whileOpen(std::move(then)));
}

// It would come back without anything left to press, until the next level or the map is there.
void PraisePopupView::Resume(Completed whenDone) {
    if (!hasHandedOver_) ChoicePopupView::Resume(std::move(whenDone));
}

// Both times go to callAt as they are: the bar takes presses at 0.6 of the entrance, not 0.6 after
// it begins to fade in. The callbacks hold the bar by reference, so it must outlive the sequence.
void PraisePopupView::letIn(InteractiveCoinMultiplierView& bar, TweenSequence& entrance) {
    EntranceStep step;
    step.Part = bar.Group;
    step.At = Configs::Coilvane->InteractiveCoinMultiplierAppearDelay;
    step.UsableAt = 0.6f;
    get<PopupEntrance>()->Add(entrance, step);
    entrance.callAt(step.At, [&bar, seconds = step.Duration] { bar.FadeIn(seconds); });
    entrance.callAt(*step.UsableAt, [&bar] { bar.Interactable(true); });
}

void LevelCompletePopupView::Link(Contexts& contexts, GameEntity& entity) {
    PraisePopupView::Link(contexts, entity);
    // The map's number is ahead of the count of levels for one who has only just been given the map.
    const bool isNormal = LevelService::CurrentLevelType() == LevelKind::Normal;
    // UnlockLevel counts from 0, so 11 is shown as level 12.
    Subtitle->Text(Localization::LevelCompleteLevel(isNormal ? toText(UnlockService::UnlockLevel() + 1)
                                                             : paidLevelNumber()));
}

void LevelCompletePopupView::AddListeners() {
    on(*ContinueButton, [this] { Continue(); });
}

// Coming from continueAfterFlight, settle has already been called once, so it must bear a second
// call. The level is incremented in goOn, at the very end of the chain, so everything before it
// still sees the level that was won.
void LevelCompletePopupView::Continue() {
    settle();
    const Action goOn = whileOpen([this] {
        SagaMapService::CompleteNextLevelWrapper(LevelService::IncrementLevel, LevelService::StartNextLevel);
        Close();
    });
    handOver([this, goOn] { LevelCompleteHelper::Continue(*ContinueButton, goOn); });
}

// --- coins ---

void LevelRewardPopupView::Link(Contexts& contexts, GameEntity& entity) {
    LevelCompletePopupView::Link(contexts, entity);
    entity.AddAnyCoinMultiplierEnabledListener(*this);
    // Must be false before the call below, which would otherwise return early and keep the reward
    // of an earlier link.
    isPaid_ = false;
    OnAnyCoinMultiplierEnabled(entity);
}

// Link calls this by hand for the first reward, and a multiplier enabled later comes the same way.
// So promise can run several times with different amounts before it is settled. reward_ is set
// first because showReward reads it.
void LevelRewardPopupView::OnAnyCoinMultiplierEnabled(GameEntity&) {
    if (isPaid_) return;
    reward_ = GetReward();
    OwedCoins::promise(reward_);
    showReward();
}

std::int32_t LevelRewardPopupView::GetReward() const { return rewardOfWin(); }

// The amount is passed in because it can differ from reward(), as it does for the doubled coins.
void LevelRewardPopupView::payAndContinue(UiButtonBase& from, std::int32_t coins) {
    CollectCurrencyAt(coins, from.object().position().xy());
    continueAfterFlight();
}

// isPaid_ comes first, so that a multiplier enabled during the flight can't promise the coins
// again. The bar's handlers call this directly, without payAndContinue.
void LevelRewardPopupView::continueAfterFlight() {
    isPaid_ = true;
    OwedCoins::settle();
    settle();
    later(FlightTime, [this] { Continue(); });
}

// --- doubled for a video ---

void CoilvaneLevelCompletePopupView::Link(Contexts& contexts, GameEntity& entity) {
    LevelRewardPopupView::Link(contexts, entity);
    // Outside the normal levels, the current level may still be the row of a challenge or a calendar's day.
    const bool canDouble = LevelService::CurrentLevelType() != LevelKind::Normal ||
                           LevelService::CurrentLevel() >= FirstDoubledLevel;
    // On normal levels index 9 still shows the single button, and index 10, the eleventh level, is
    // the first with the video. Other kinds of level offer it at any index.
    ContinueButton->object().active(!canDouble);
    PlainContinueButton->object().active(canDouble);
    X2Button->object().active(canDouble);
    for (const Ref<SceneObject>& room : RoomOfVideo) room->active(!canDouble);
}

void CoilvaneLevelCompletePopupView::showReward() {
    CurrencyReward->text(toText(reward()));
    CurrencyX2Reward->text(toText(multipliedCoins(reward(), 2)));
}

void CoilvaneLevelCompletePopupView::AddListeners() {
    // These handlers read reward() when they run, not when they are added, so a multiplier enabled
    // in between is paid too.
    on(*ContinueButton, [this] { collect(*ContinueButton, reward()); });
    on(*PlainContinueButton, [this] { collect(*PlainContinueButton, reward()); });
    on(*X2Button, [this] {
        settleForVideo({"coin_multiplier", "level_complete", "Multiplier=2"},
                       [this] { collect(*X2Button, multipliedCoins(reward(), 2)); });
    });
}

// Continue runs only after FlightTime, so paidLevelNumber() is read here before the level is
// incremented.
void CoilvaneLevelCompletePopupView::collect(UiButtonBase& from, std::int32_t coins) {
    payAndContinue(from, coins);
    reportCurrencyReceived("level_end", GetTrackingSubLocation(), coins, paidLevelNumber());
}

// --- multiplied by the bar ---

void LevelCompleteCurrencyPopupView::Link(Contexts& contexts, GameEntity& entity) {
    // Has to come before the parent's Link, which ends in showReward and there already hands the
    // reward to the bar.
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(*Bar);
    LevelRewardPopupView::Link(contexts, entity);
    Bar->Location = "level_end";
    Bar->SubLocation = "main";
    // Success and cancel both go on to the next level, and neither handler collects coins itself.
    Bar->OnSuccess += [this] { continueAfterFlight(); };
    Bar->OnCancel += [this] { continueAfterFlight(); };
    const bool hasBar = InteractiveCoinMultiplierService::CheckMultiplierAvailable();
    BarRow->active(hasBar);
    ButtonRow->active(!hasBar);
}

void LevelCompleteCurrencyPopupView::OnDestroyed(GameEntity& entity) {
    Bar->Close();
    LevelRewardPopupView::OnDestroyed(entity);
}

void LevelCompleteCurrencyPopupView::enter(TweenSequence& entrance) {
    LevelRewardPopupView::enter(entrance);
    // Link decides whether the row is active, so it must have run before the entrance is built.
    if (BarRow->active()) letIn(*Bar, entrance);
}

void LevelCompleteCurrencyPopupView::showReward() {
    CurrencyReward->text(format("+{0}", reward()));
    Bar->CustomEndCurrency(reward());
}

void LevelCompleteCurrencyPopupView::AddListeners() {
    on(*ContinueButton, [this] { payAndContinue(*ContinueButton, reward()); });
}
