/*
 * Keeps the times of boosts in stored records and drives the popup that sells them. A record holds
 * start and end as first written, and readers get a copy fitted to the present clock. In the popup
 * a video, hard currency or a ticket leads to the same reward(), supplied by the derived class,
 * after which the popup closes. While open, it refreshes its time and its buttons once for each
 * second of the clock.
 */
#include "taptobuild/boosts/timed_boost.h"

#include "framework/helpers/numbers.h"
#include "taptobuild/currency/tickets.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

std::int64_t BoostTime::secondsLeft() const { return End > TotalSeconds() ? End - TotalSeconds() : 0; }
// Not the opposite of hasEnded: a boost whose start lies ahead has not ended, yet doesn't run.
bool BoostTime::isRunning() const { return Start <= TotalSeconds() && !hasEnded(); }

// Moves the start and keeps the length: if a record of 100 to 400 is counted from 50, it ends at
// 350.
static BoostTime counted(const BoostTime& stored, const std::string& key) {
    const std::int64_t start = countedFrom(stored.Start, key + ".SeenAhead", TotalSeconds());
    return {start, start + (stored.End - stored.Start)};
}

// With its start as the clock showed it then, which may lie ahead. None when it has ended.
static RunningBoost runningRecord(const std::string& key) {
    const RunningBoost stored = loadRecord<BoostTime>(key);
    // The shifted copy serves for the test alone. The record is returned unshifted, so that
    // prolongBoost can write it back with its own start.
    if (!stored || !counted(*stored, key).hasEnded()) return stored;
    if (stored->Start > TotalSeconds()) PlayerPrefs::DeleteKey(key);  // or it would run again then
    return {};
}

RunningBoost storedBoost(const std::string& key) {
    const RunningBoost record = runningRecord(key);
    return record ? RunningBoost(counted(*record, key)) : std::nullopt;
}

BoostTime prolongBoost(const std::string& key, int seconds) {
    const float multiplier = mode().hasBoostDurationMultiplier() ? mode().boostDurationMultiplier().Value : 1;
    // A new boost begins with no length. With 600 seconds and a multiplier of 1.5, one from 100 to
    // 700 gets 900 more and ends at 1600, with its start unchanged.
    BoostTime boost = runningRecord(key).value_or(BoostTime(TotalSeconds(), TotalSeconds()));
    boost.End += RoundToInt(float(seconds) * multiplier);
    storeRecord(key, boost);
    return counted(boost, key);
}

bool isAnyGenericBoostRunning() {
    return mode().GetGroup(TapToBuildMatcher::TapToBuildGenericBoostActive()).count() > 0;
}

void TimedBoostPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    PriceLabel->Text(toText(Cost()));
    on(*BoostButton, [this] { watch(); });
    on(*PurchaseButton, [this] {
        const Payment price{TapToBuildCurrencyType::HardCurrency, Cost(), "booster_popup", CurrencyDetail(),
                            Refusal::Store};
        // A refused payment grants nothing and leaves the popup open.
        if (tryPay(price)) grantAndClose();
    });
    on(*TicketButton, [this] {
        if (trySpendTicket("booster_popup", CurrencyDetail())) grantAndClose();
    });
    showWays();
    showTime();
    TrackRewardedVideoFunnel(AdEvent(), "opportunity");
}

void TimedBoostPopupView::Show(Completed whenDone) {
    offerFirstTicketsIfDue();
    ModalUiPopup::Show(std::move(whenDone));
}

// The gift or the store may have brought tickets meanwhile.
void TimedBoostPopupView::Resume(Completed whenDone) {
    showWays();
    ModalUiPopup::Resume(std::move(whenDone));
}

void TimedBoostPopupView::showWays() {
    PurchaseButton->object().active(Configs::TapToBuildRewardedVideos->BoosterPurchaseByHardCurrencyEnabled);
    // A ticket replaces the video, so just one of these two buttons is active at a time.
    BoostButton->object().active(!hasTickets());
    TicketButton->object().active(hasTickets());
    TicketAmount->Text(ticketsLeftText());
}

void TimedBoostPopupView::eachStep() {
    // A derived running() may read the linked entity, so nothing is drawn without one.
    if (!isModeRunning() || !LinkedEntity() || isClosing() || shownAtSecond_ == TotalSeconds()) return;
    showTime();
    showWays();
}

void TimedBoostPopupView::showTime() {
    shownAtSecond_ = TotalSeconds();
    const RunningBoost boost = running();
    const bool runs = boost && !boost->hasEnded();
    ProgressBarParent->active(runs);
    ExplanationLabel->object().active(!runs);
    if (!runs) return;
    // From 100 to 700, the bar stands at a quarter when the clock shows 550.
    ProgressBar->fill(::Divide(float(boost->secondsLeft()), float(secondsOfFullBar(*boost))));
    // Restarts the countdown when the end has moved, as after a purchase, and not at every
    // refresh.
    if (std::exchange(shownEnd_, boost->End) != boost->End) Countdown->StartCountdown(boost->secondsLeft());
}

void TimedBoostPopupView::watch() {
    std::string details = running() ? "from_active" : "from_inactive";
    if (LinkedEntity()->hasVisualAsset()) details += ", " + LinkedEntity()->visualAsset().Value;
    watchVideo({.feature = AdEvent(), .details = details},
               [grant = reward(), popup = Ref<TimedBoostPopupView>(this)] {
                   grant();
                   if (popup) popup->Close();
               });
}

void TimedBoostPopupView::grantAndClose() {
    reward()();
    Close();
}

}  // namespace TapToBuild
