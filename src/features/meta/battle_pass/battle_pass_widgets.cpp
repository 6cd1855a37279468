/*
 * Keeps the pass's small displays in step with the entity behind them. A listening widget goes
 * through watch(), which remembers the pass and hands back an entity to put listeners on; Setup
 * then draws what is known already, without waiting for an event. The progress view and the
 * tooltip don't listen: they read the pass on Setup or on being enabled. The map button binds its
 * parts on its first update and reads the pass afresh on each one.
 */
#include "features/meta/battle_pass/battle_pass_widgets.h"

#include "components/game.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/helpers/time_helpers.h"
#include "framework/text/localization.h"

BattlePassEntity* bridgedPass(const GameEntity& view, std::string_view viewName) {
    if (view.hasBattlePassBridge()) return view.battlePassBridge().Value;
    logError("BattlePass", format("{0}: No BattlePass info found.", viewName));
    return nullptr;
}

// pass_ is set before the listener entity exists, so a callback can tell its own pass from another
// from the start.
BattlePassEntity& BattlePassWidget::watch(BattlePassEntity& pass) {
    pass_ = &pass;
    return listener_.create(battlePass());
}

void BattlePassTimer::show(const std::string& time, bool isUrgent) {
    TimeRemaining->text(time);
    if (!BackgroundNormal || !BackgroundUrgent) return;
    BackgroundNormal->active(!isUrgent);
    BackgroundUrgent->active(isUrgent);
}

void BattlePassButtonCountdown::Setup(BattlePassEntity& pass) {
    BattlePassEntity& listener = watch(pass);
    listener.AddAnyBattlePassCountdownListener(*this);
    listener.AddAnyBattlePassActiveRemovedListener(*this);
    OnAnyBattlePassCountdown(pass, secondsLeftOf(pass));
}

void BattlePassButtonCountdown::OnAnyBattlePassCountdown(BattlePassEntity& pass, double seconds) {
    // The "Any" events come for whichever pass has changed, so another pass's seconds have to be
    // dropped here.
    if (&pass != pass_) return;
    const TimeSpan left = TimeSpan::ofSeconds(seconds);
    // Urgent strictly below the configured minutes: with 60 set, a full hour is still calm and 59
    // minutes are not. The pass's end arrives here as 0 seconds.
    show(ToStringWithMostRelevantPairDHMS(left),
         left.totalMinutes() < configOf(pass).CountdownMinutesTillUrgency);
}

void BattlePassTokensBoosterCountdown::Setup(BattlePassEntity& pass) {
    watch(pass).AddAnyBattlePassTokensBoosterCountdownListener(*this);
    if (pass.hasBattlePassTokensBoosterCountdown())
        OnAnyBattlePassTokensBoosterCountdown(pass, pass.battlePassTokensBoosterCountdown().Value);
}

void BattlePassTokensBoosterCountdown::OnAnyBattlePassTokensBoosterCountdown(BattlePassEntity& pass,
                                                                             double seconds) {
    if (&pass != pass_) return;
    const TimeSpan left = TimeSpan::ofSeconds(seconds);
    // The hours are the total, so 25 hours 30 minutes give 25 and 30, not 1 and 30. The urgent
    // look includes its limit: it starts at exactly 30 minutes.
    show(format(Localization::find("Pass.Booster.TimeLeft"), int(left.totalHours()), left.minutes()),
         left.totalMinutes() <= 30);
}

void BattlePassTokensBoosterTag::Setup(BattlePassEntity& pass) {
    BattlePassEntity& listener = watch(pass);
    listener.AddAnyBattlePassTokensBoosterListener(*this);
    listener.AddAnyBattlePassTokensBoosterRemovedListener(*this);
    Refresh();
}

void BattlePassTokensBoosterTag::Refresh() {
    // Read from pass_ and not from the event's arguments, so a call about another pass merely
    // redraws the same state.
    const bool isRunning = pass_->hasBattlePassTokensBooster();
    object().active(isRunning || ForceActive);
    MultiplierText->text(format(
        "x{0}", isRunning ? pass_->battlePassTokensBooster().Value : configOf(*pass_).boosterMultiplier()));
}

void BattlePassTokensBoosterActiveTooltip::whenCreated() {
    CloseButton->AddClickListener([this](UiButtonBase&) { object().active(false); });
    // Starts hidden. Setup has to come before it is activated, because the text is written on
    // enabling alone.
    object().active(false);
}

void BattlePassTokensBoosterActiveTooltip::whenEnabled() {
    if (!pass_ || !pass_->hasBattlePassTokensBooster()) return;
    MultiplierText->text(
        format(Localization::find("Pass.Booster.Tooltip"), pass_->battlePassTokensBooster().Value));
}

void BattlePassProgressView::Setup(const BattlePassEntity& pass) {
    const IBattlePassConfig& config = configOf(pass);
    TokenIcon->sprite(themeOf(pass).ThemeCurrencySprite);
    ProgressImage->color(themeOf(pass).TokensLevelProgressColor);
    if (BattlePassService::AreAllRewardsCollected(pass)) {
        // The last level's cost stands on both sides, such as 500/500, for a full bar. Without
        // levels there is no cost to read, and 0/0 is shown.
        const std::int32_t lastCost = config.levelCount() > 0 ? config.costOf(config.levelCount() - 1) : 0;
        SetProgress(lastCost, lastCost);
        LevelLabel->SetLocalizedText("BattlePass.ProgressMaxLevel");
    } else {
        // Levels count from 0: at level 4 the target is costOf(4) and the label says 5.
        SetProgress(pass.battlePassTokenAmount().Value, config.costOf(levelOf(pass)));
        LevelLabel->SetStaticText(Localization::BattlePassLevel(toText(levelOf(pass) + 1)));
    }
}

void BattlePassProgressView::SetProgress(std::int32_t current, std::int32_t target) {
    ProgressLabel->SetStaticText(Localization::BattlePassProgress(toText(current), toText(target)));
    // Caps the bar at full, and keeps 0/0 out of the division, as 0 >= 0 takes the first branch.
    // 30 of 120 fill 0.25.
    ProgressImage->fill(current >= target ? 1 : float(current) / float(target));
}

void BattlePassShineEffect::eachStep() {
    (Target ? *Target : object()).turn(Forward, RotationSpeedPerSec * Clock::delta());
}

// --- the button on the map ---

BattlePassEntity* BattlePassButton::findPass() const {
    return BattlePassId ? BattlePassService::GetBattlePassById(BattlePassId->Value) : nullptr;
}

bool BattlePassButton::isShown() const {
    if (StandsInForMap && SagaMapService::SagaMapEnabled()) return false;
    const BattlePassEntity* pass = findPass();
    return pass && pass->isBattlePassActive() && !battlePass().isBattlePassButtonBlocker();
}

// To those who haven't reached the top. Others only claim in the last chance what they have earned.
static bool makesLastOffer(const BattlePassEntity& pass) {
    return pass.isBattlePassLastChance() && !BattlePassService::AreAllRewardsCollected(pass);
}

void BattlePassButton::update() {
    // Done once: the Setup calls register listeners, and defaultIcon_ has to be taken before the
    // booster's icon can replace it below, or the normal one couldn't come back.
    if (!pass_) {
        pass_ = findPass();
        defaultIcon_ = Icon->sprite();
        Countdown->Setup(*pass_);
        TokensBoosterTag->Setup(*pass_);
    }
    const bool isBoosted = ActiveTokensBoosterIconOverride && pass_->hasBattlePassTokensBooster();
    Icon->sprite(isBoosted ? ActiveTokensBoosterIconOverride : defaultIcon_);

    const bool isSeen = pass_->isBattlePassScreenSeen();
    // An unseen last offer is news even on a pass whose screen wasn't opened yet; rewards to
    // collect count only once it was.
    const bool hasNews = (makesLastOffer(*pass_) && !pass_->isBattlePassLastChanceSeen()) ||
                         (isSeen && BattlePassService::HasAnyAvailableRewards(idOf(*pass_)));
    Notification->Toggle(hasNews);
    badge(hasNews ? "!" : "");
    NewIconContainer->active(!isSeen);
}

// What was earned can still be taken in the last chance, on the screen beneath the offer.
void BattlePassButton::open() {
    if (!pass_) return;
    // Asked before the seen check, so in the last chance a player who never opened the screen gets
    // the offer, not the intro.
    if (makesLastOffer(*pass_)) {
        if (BattlePassService::HasAnyAvailableRewards(idOf(*pass_)))
            BattlePassService::ShowMainScreen(*pass_, "open_button");
        BattlePassService::ShowOfferPopup(*pass_);
    } else if (pass_->isBattlePassScreenSeen()) {
        BattlePassService::ShowMainScreen(*pass_, "open_button");
    } else {
        BattlePassService::ShowIntroPopup(*pass_);
    }
}
