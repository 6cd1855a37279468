/*
 * Shows one season pass and follows its changes while the screen is open. Linking binds the screen
 * to the pass bridged to its entity and builds reward rows when that pass differs from the last
 * one. Showing and resuming redraw the contents, and between them events do so, each handler first
 * comparing the pass it is told of with pass_, because the listener hears of any pass. The refresh
 * methods keep no copy of what they drew and read level, booster and time left from the pass anew.
 */
#include "features/meta/battle_pass/battle_pass_screen.h"

#include "features/meta/battle_pass/battle_pass_popups.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/scene_helpers.h"
#include "ui/modal/modal_service.h"

// Compared with a strict less-than: with 1800 seconds left a booster is still on offer, with 1799
// no longer. A pass without a countdown counts as having 0 left.
static constexpr double LeastSecondsToSellABooster = 30 * 60;

void BattlePassMainScreenView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    // The former address is kept for the comparison below. A screen linked again to the same pass
    // keeps its rows, one linked to another gets new ones.
    BattlePassEntity* const shownBefore = std::exchange(pass_, bridgedPass(entity, type().name));
    if (!pass_) return;
    ButtonCountdown->Setup(*pass_);
    TokensBoosterTag->Setup(*pass_);
    TokensBoosterCountdown->Setup(*pass_);
    Tooltip->Setup(*pass_);
    Tooltip->object().active(false);
    // Taken only once, since RefreshTokensBooster may have put the active sprite there by the next
    // link.
    if (!defaultBoosterIcon_) defaultBoosterIcon_ = TokenBoosterIcon->sprite();
    if (pass_ != shownBefore) buildRows();
    // The first visit's animated scroll sets off from here.
    Scroll->verticalPosition(1);
}

void BattlePassMainScreenView::buildRows() {
    ClearAndDestroy(rows_);
    const BattlePassEntities rewards = BattlePassService::GetBattlePassRewards(idOf(*pass_));
    // Rewards are paired by position, the free one before the premium one: 60 rewards make 30
    // rows, and level 3 takes numbers 6 and 7.
    for (std::size_t level = 0; level < rewards.size() / 2; ++level) {
        auto& row = Assets::Instantiate<BattlePassRewardUiViewCell>(themeOf(*pass_).RewardCellsView,
                                                                    &Scroll->Content->object());
        row.object().name(row.object().name() + toText(level));
        // Each new row goes before the earlier ones, so level 0 ends up last among the siblings
        // while rows_ still counts upwards.
        row.object().makeFirstSibling();
        row.Setup(*pass_, *rewards[2 * level], *rewards[2 * level + 1]);
        rows_.push_back(&row);
    }
}

void BattlePassMainScreenView::Show(Completed whenDone) {
    ModalUiScreen::Show(std::move(whenDone));
    if (pass_) RefreshAllScreen();
}

void BattlePassMainScreenView::Hide(Completed whenDone) {
    ModalUiScreen::Hide(std::move(whenDone));
    // The tween writes to Scroll through this screen, so it must not run on once the screen is
    // hidden.
    scrolling_.kill();
}

// It has heard nothing while it lay beneath another screen.
void BattlePassMainScreenView::Resume(Completed whenDone) {
    ModalUiScreen::Resume(std::move(whenDone));
    if (!pass_) return;
    // Only the contents are renewed here, without the scrolling that RefreshAllScreen does.
    ProgressView->Setup(*pass_);
    refreshRewards();
}

void BattlePassMainScreenView::AddListeners() {
    if (!pass_) return;
    InfoButton->AddClickListener([this](UiButtonBase&) { BattlePassService::ShowIntroPopup(*pass_); });
    GetAllRewardsButton->AddClickListener(
        [this](UiButtonBase&) { BattlePassService::ShowOfferPopup(*pass_); });
    GetTokensBoosterButton->AddClickListener(
        [this](UiButtonBase&) { BattlePassService::ShowTokensBoosterPopup(*pass_); });
    ShowTokensBoosterTooltipButton->AddClickListener(
        [this](UiButtonBase&) { Tooltip->object().active(!Tooltip->object().active()); });

    BattlePassEntity& listener = listener_.create(battlePass());
    listener.AddAnyBattlePassAllRewardsClaimedListener(*this);
    listener.AddAnyBattlePassLevelListener(*this);
    // The handlers registered below deal only with the booster, so a pass that sells none doesn't
    // need them.
    if (!configOf(*pass_).TokensBoosterEnabled) return;
    listener.AddAnyBattlePassActiveRemovedListener(*this);
    listener.AddAnyBattlePassTokensBoosterListener(*this);
    listener.AddAnyBattlePassTokensBoosterRemovedListener(*this);
}

void BattlePassMainScreenView::RemoveListeners() {
    for (const auto& button :
         {InfoButton, GetAllRewardsButton, GetTokensBoosterButton, ShowTokensBoosterTooltipButton})
        button->RemoveAllClickListeners();
    listener_.destroy();
}

void BattlePassMainScreenView::OnAnyBattlePassLevel(BattlePassEntity& pass, std::int32_t) {
    if (&pass == pass_) RefreshAllScreen();
}

// The game may have lain aside for days with this screen open. No booster is sold for a season that is over.
void BattlePassMainScreenView::OnAnyBattlePassActiveRemoved(BattlePassEntity& pass) {
    if (&pass != pass_) return;
    RefreshTokensBooster();
    ModalService::Instance().CloseModal<BattlePassTokensBoosterPopup>();
}

void BattlePassMainScreenView::OnAnyBattlePassTokensBooster(BattlePassEntity& pass, std::int32_t) {
    if (&pass != pass_) return;
    RefreshTokensBooster();
    // Opened here and not in RefreshTokensBooster, which only ever closes the tooltip; a plain
    // redraw therefore doesn't pop it up.
    Tooltip->object().active(true);
}

void BattlePassMainScreenView::OnAnyBattlePassTokensBoosterRemoved(BattlePassEntity& pass) {
    if (&pass == pass_) RefreshTokensBooster();
}

void BattlePassMainScreenView::OnAnyBattlePassAllRewardsClaimed(BattlePassEntity& pass) {
    if (&pass == pass_) refreshRewards();
}

// At the first visit the track passes by from its top, to show what there is to win.
void BattlePassMainScreenView::RefreshAllScreen() {
    // Must read the seen flag before the next line sets it, or the first visit would not be
    // animated.
    ScrollToCurrentLevel(!pass_->isBattlePassScreenSeen());
    pass_->isBattlePassScreenSeen(true);
    ProgressView->Setup(*pass_);
    refreshRewards();
}

void BattlePassMainScreenView::refreshRewards() {
    for (const Ref<BattlePassRewardUiViewCell>& row : rows_) row->UpdateToCurrentEntityState();
    RefreshTokensBooster();
    // Complete means that the top level is reached, so the offer gives way even while earned
    // rewards still wait to be claimed.
    const bool isComplete = BattlePassService::AreAllRewardsCollected(*pass_);
    GetAllRewardsButton->object().active(!isComplete);
    AllRewardCollected->active(isComplete);
}

void BattlePassMainScreenView::RefreshTokensBooster() {
    const bool isSold = configOf(*pass_).TokensBoosterEnabled;
    const bool isRunning = isSold && pass_->hasBattlePassTokensBooster();
    ActiveTokensBoosterPanel->active(isRunning);
    ShowTokensBoosterTooltipButton->object().active(isRunning);
    if (!isRunning) Tooltip->object().active(false);
    GetTokensBoosterButton->IsInteractable = !isRunning;
    if (TokenBoosterActiveSprite)
        TokenBoosterIcon->sprite(isRunning ? TokenBoosterActiveSprite : defaultBoosterIcon_);

    // While a booster runs, the time left doesn't count: the button is merely disabled.
    const bool isTooLate = !isRunning && secondsLeftOf(*pass_) < LeastSecondsToSellABooster;
    if (!isSold || isTooLate || BattlePassService::AreAllRewardsCollected(*pass_))
        GetTokensBoosterPanel->active(false);
}

void BattlePassMainScreenView::ScrollToCurrentLevel(bool isAnimated) {
    // Without rows the upper bound of the clamp would be -1, below its lower one, which std::clamp
    // doesn't allow.
    if (rows_.empty()) return;
    // The level counts passed levels, so the last passed one has the index below it. With 30 rows,
    // levels 0 and 1 give row 0, level 5 gives row 4 and level 30 gives row 29.
    const auto lastPassed = std::size_t(std::clamp(levelOf(*pass_) - 1, 0, int(rows_.size()) - 1));
    scrolling_.kill();
    const float from = Scroll->verticalPosition();
    // Jumps to the row to learn its scroll position; for an animation the old position is put back
    // and the tween covers the way between.
    Scroll->show(rows_[lastPassed]->rect());
    if (!isAnimated) return;
    const float to = Scroll->verticalPosition();
    Scroll->verticalPosition(from);
    scrolling_ =
        Tween::value<float>(this, from, to, 1, [this](float position) { Scroll->verticalPosition(position); })
            .ease(ScrollAnimationEase)
            .delay(0.25f);
}
