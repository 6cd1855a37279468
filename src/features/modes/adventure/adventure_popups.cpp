/*
 * Fills the popups of adventures and carries out what their buttons choose. A won level leads to
 * the next one, or to the ending if one is still unpaid; a lost one can be retried, revived or
 * left for the map. The ending popup pays, forgets the ending and then shows the offer of the
 * adventure that follows, whose start button opens the map. Many choices settle the popup first
 * and close it last, often with an advertisement between, so the work that follows sits in
 * callbacks.
 */
#include "features/modes/adventure/adventure_popups.h"

#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coins/currency.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/flow/popups/snakes_left.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_reports.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/saving/user_data.h"
#include "framework/text/localization.h"

using Service = AdventureModeService;

// When the themes come round again, the player has theirs.
static bool hasTreasures(const AdventureTheme& theme) {
    // ClaimReward stores this same key, the theme's name, when it hands the treasures over.
    return Configs::AdventureMode->AvailableRewards && !UserData::Instance().HasKey(theme.name());
}

void AdventureOfferPopupUiView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    if (hasTreasures(Service::GetCurrentTheme())) return;
    Rewards->object().active(false);
    // The panel gives up the height of the hidden part: 900 with rewards 200 high becomes 700.
    Panel->sizeDelta(Panel->sizeDelta() - Vector2{0, Rewards->size().y});
}

void AdventureOfferPopupUiView::AddListeners() {
    on(*HomeButton, [this] { GoMainMenu(); });
    on(*StartButton, [this] {
        settle();
        Service::openMap();
        Close();
    });
}

void AdventureOfferPopupUiView::GoMainMenu() {
    // The home button and withoutWayBack both lead here, so a choice may have been made already.
    if (isSettled()) return;
    settle();
    // On the main menu there is nowhere to go, and closing is enough.
    if (!game().isMainMenu()) Service::goHome();
    Close();
}

// --- a level is won ---

template <class UsualPopup>
void AdventureWinPopup<UsualPopup>::Link(Contexts& contexts, GameEntity& entity) {
    UsualPopup::Link(contexts, entity);
    const std::int32_t level =
        game().hasLastAdventureLevelPlayed() ? game().lastAdventureLevelPlayed().Value : 0;
    this->Subtitle->Text(Localization::LevelCompleteLevel(toText(level + 1)));
    // Asks for the level played last, not the current one, which goOn starts next.
    HardIdentifierUiElement->active(LevelService::GetLastPlayedAdventureLevelData().isHard());
}

template <class UsualPopup>
std::int32_t AdventureWinPopup<UsualPopup>::GetReward() const {
    return Service::levelReward();
}

template <class UsualPopup>
void AdventureWinPopup<UsualPopup>::showRankAndGoOn() {
    this->handOver([this] { goOn(); });
}

template <class UsualPopup>
void AdventureWinPopup<UsualPopup>::goOn() {
    // An unpaid ending comes before everything else: no advertisement is shown and no further
    // level starts.
    if (Service::hasUnpaidEnding()) {
        Service::showEnding();
        return this->Close();
    }
    ShowInterstitial(*this->ContinueButton, {"adventure_level", "adventure_level_continue", ""},
                     this->whileOpen([this] {
                         LevelService::StartCurrentAdventureLevel();
                         this->Close();
                     }));
}

// The template's methods are defined in this file, so other files can link only to what is
// instantiated here. Another usual popup needs its own line.
template class AdventureWinPopup<LevelCompleteCurrencyPopupView>;
template class AdventureWinPopup<CoilvaneLevelCompletePopupView>;

void AdventureLevelCompletePopupView::Link(Contexts& contexts, GameEntity& entity) {
    AdventureWinPopup::Link(contexts, entity);
    Bar->SubLocation = "adventure";
}

void AdventureLevelCompletePopupViewV2::Continue() {
    // An ending skips handOver and is shown straight away. goOn tests for it again, because the
    // other popup gets there without this check.
    if (Service::hasUnpaidEnding()) return goOn();
    showRankAndGoOn();
}

// --- a level is lost ---

static void reportRetry() {
    // Counted before the report, so that level data read for it already includes this retry.
    LevelService::changeMetaData([](LevelMetaData& data) { ++data.Retries; });
    AdventureTracking::TrackAdventureLevelRetry();
}

void AdventureLevelFailPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    Title->Text(anyOf(Localization::LevelFailTitle()));
    // A revive is offered only for a dead snake and if the configuration allows it.
    // AdventureLevelFailMovesPopupView overrides this after calling this Link.
    Offers->active(Configs::AdventureMode->AllowRevive && game().hasSnakeDeadLost());
    RvButton->Text(Localization::LevelRevive());
    CoinsButton->Text(Localization::LevelRevive());
    // Without recovery for coins only this button goes; the video can still be offered.
    CoinsButton->object().active(Configs::LevelLives->RecoverLivesForCoinsEnabled);
    CoinsLabel->text(toText(LevelService::GetLivesRecoveryCoinCost()));
}

void AdventureLevelFailPopupView::AddListeners() {
    on(*ContinueButton, [this] { retry(); });
    on(*MapButton, [this] { GoBack(); });
    on(*RvButton, [this] {
        // The sale sits in the callback, so pressing the button alone gives nothing.
        settleForVideo({"adventure_level", places().video, ""},
                       [this] { sell(LevelService::GetLivesToRecoverWithRv()); });
    });
    on(*CoinsButton, [this] {
        LevelService::RecoverLivesWithCoins([this] { sell(LevelService::GetLivesToRecoverWithCoins()); },
                                            places().spending, LevelKind::Adventure);
    });
}

void AdventureLevelFailPopupView::retry() {
    settle();
    // Reported before the new level is built: CreateAdventureLevel removes the count of moves
    // used, which the report reads.
    reportRetry();
    ShowInterstitial(*ContinueButton, {"adventure_level_retry", places().interstitial, ""}, whileOpen([this] {
        LevelService::StartCurrentAdventureLevel();
        Close();
    }));
}

void AdventureLevelFailPopupView::GoBack() {
    settle();
    // A loss is reported as a fail only on leaving for the map; trying again reports a retry
    // instead.
    AdventureTracking::TrackAdventureLevelEnd();
    ShowInterstitial(*MapButton, {"adventure_level_back", places().interstitial, ""}, whileOpen([this] {
        Service::openMap();
        Close();
    }));
}

// The count of revives sets their price in coins.
void AdventureLevelFailPopupView::sell(std::int32_t amount) {
    // The coins button doesn't settle the popup itself, so it happens here, once the callback of
    // the purchase runs.
    settle();
    // The level goes on, so neither mark of its end may stay when the reward is granted.
    game().isLevelComplete(false);
    game().isLevelFailed(false);
    GrantRetryReward(amount);
    // The count is read without a test, so the component must exist before a revive is sold.
    game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
    Close();
}

// A snake's revive has no use for the amount. For the popup about moves the same number is the
// least count of moves to add.
void AdventureLevelFailPopupView::GrantRetryReward(std::int32_t) { GameService::Revive(); }

void AdventureLevelFailMovesPopupView::Link(Contexts& contexts, GameEntity& entity) {
    // The label passes its number through enoughMoves just as GrantRetryReward does, so the button
    // promises what is then added.
    const auto offer = [](std::int32_t least) {
        const std::int32_t moves = enoughMoves(least);
        return moves == 1 ? Localization::LevelFailPopupOneMove()
                          : Localization::LevelFailPopupReviveMoves(toText(moves));
    };
    AdventureLevelFailPopupView::Link(contexts, entity);
    Title->Text(Localization::LevelFailPopupTitleMoves());
    // The base has tied the offers to a dead snake. Running out of moves needs no such thing, so
    // this must come after its Link.
    Offers->active(true);
    RvButton->Text(offer(LevelService::GetLivesToRecoverWithRv()));
    CoinsButton->Text(offer(LevelService::GetLivesToRecoverWithCoins()));
}

void AdventureLevelFailMovesPopupView::GrantRetryReward(std::int32_t moves) {
    // value() throws if no moves are counted, so this popup is for levels limited by moves. With 0
    // left and 5 from enoughMoves, 5 are set.
    setMovesLeft(movesLeft().value() + enoughMoves(moves));
}

std::string AdventureLevelFailPopupViewV2::GetCurrentLevel() const {
    return Localization::AdventureGameUiTitle(toText(LevelService::CurrentAdventureLevelIndex() + 1));
}

void AdventureLevelFailPopupViewV2::RestartLevel() {
    settle();
    reportRetry();
    // No advertisement comes between here, unlike in AdventureLevelFailPopupView::retry.
    LevelService::StartCurrentAdventureLevel();
    Close();
}

void AdventureLevelFailPopupViewV2::Leave() {
    AdventureTracking::TrackAdventureLevelEnd();
    ShowInterstitial(*CloseButton, {"adventure_level_back", "adventure_level_fail", ""}, whileOpen([this] {
        Service::openMap();
        Close();
    }));
}

// --- the adventure is over ---

void AdventureCompletedPopupUiView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    const ScriptableAdventureModeConfig& config = *Configs::AdventureMode;
    // The next adventure may have begun already, so everything shown here comes from the ended one
    // and not from the current theme.
    const AdventureData& adventure = Service::endedAdventure();
    const AdventureTheme& theme = *adventure.AdventureTheme;
    const bool isCompleted = game().isAdventureCompleted();
    const auto total = std::int32_t(adventure.AdventureLevels.size());
    // A completed adventure counts as all its levels. The count kept at expiry is cut to the
    // total, so a stored 12 of 10 levels shows as 10/10.
    const std::int32_t done =
        isCompleted ? total : std::min(game().adventureLevelsCompletedWhenExpired().Value, total);
    // Completion pays one fixed sum, expiry pays by the levels done.
    const std::int32_t coins = isCompleted
                                   ? config.AdventureCompletedReward
                                   : multipliedCoins(config.AdventureRewardPerLevelCompleted, float(done));
    // A negative sum is raised to 0 before the multiplier. ClaimReward takes a 0 to mean that
    // there are no coins to collect.
    reward_ = CoinMultiplier::Apply(std::max(coins, 0));

    GoldImage->sprite(theme.GoldSprite);
    HatImage->sprite(theme.HatSprite);
    BackgroundLevelImage->sprite(theme.LevelBackgroundSprite);
    Rewards->active(isCompleted && hasTreasures(theme));
    if (!isCompleted) Subtitle->SetLocalizedText("Adventure.CompletePopup.SubTitleFinished");
    RewardLabel->SetStaticText(format("+ {0}", reward_));
    CompletedLevels->SetStaticText(format("{0}/{1}", done, total));
    CreateRewardSequence(isCompleted);
}

void AdventureCompletedPopupUiView::CreateRewardSequence(bool isCompleted) {
    const auto breathe = [](const Ref<UiImage>& image, float by, float seconds) {
        Tween::scale(image, by, seconds).relative().ease(Ease::InOutQuad).yoyo();
    };
    breathe(GoldImage, 0.2f, isCompleted ? 0.8f : 1);
    // Hat and background move only after completion, since an expired adventure doesn't show the
    // rewards.
    if (!isCompleted) return;
    breathe(HatImage, 0.1f, 0.9f);
    breathe(BackgroundLevelImage, 0.1f, 1);
}

void AdventureCompletedPopupUiView::AddListeners() {
    on(*StartButton, [this] { leave(false); });
    on(*HomeButton, [this] { leave(true); });
}

float AdventureCompletedPopupUiView::ClaimReward() {
    const std::string& theme = Service::endedAdventure().AdventureTheme->name();
    // Whether the rewards are shown decides whether they are stored as owned, so hiding them for
    // looks alone would also withhold them. The theme must be read before forgetEnding, while the
    // ended adventure can still be asked for.
    if (Rewards->active()) UserData::Instance().SetString(theme, theme);
    // Done for a reward of 0 as well, or the ending would come back with the next start.
    Service::forgetEnding();
    if (reward_ == 0) return 0;
    CollectCurrencyAt(reward_, RewardLabel->object().position().xy());
    return 2;
}

void AdventureCompletedPopupUiView::leave(bool goesHome) {
    // Settled before the payment, which either button would otherwise make.
    settle();
    // ClaimReward runs at once, as an argument; only the rest waits for the seconds it returns.
    // With no coins the wait is 0.
    later(ClaimReward(), [this, goesHome] {
        // Both buttons lead to the next offer; the home button also leaves for the main menu.
        Service::showOffer();
        if (goesHome) Service::goHome();
        Close();
    });
}
