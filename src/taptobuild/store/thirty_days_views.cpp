/*
 * Draws the pack's state and turns taps into popups, a purchase or requests; the pack itself isn't
 * changed here. Both popups build one view for each day in the shared Link, and the calendar then
 * hooks up the buttons of these views. A claim or a restore leaves as a request entity, and the
 * answer comes back through the offer listener, which redraws the days, the countdown and the
 * closing canvas. When the calendar opens on an unclaimed day, it scrolls there and claims it by
 * itself.
 */
#include "taptobuild/store/thirty_days_views.h"

#include "framework/helpers/scene_helpers.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/texts.h"
#include "ui/controls/price_text.h"

namespace TapToBuild {

using Status = HardCurrencyPackOfferStatus;
using Day = HardCurrencyPackRewardStatus;

// The last day is followed by none for which the countdown could run.
static bool hasDaysToCome(const std::vector<Day>& days) { return std::ranges::count(days, Day::Locked) > 0; }

static int dailyAmount() { return Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackRewardAmount; }

bool HardCurrencyPackOfferButtonView::isShown() const {
    // The component has to be there before its status can be read; until then the button stays
    // hidden, as it does for a locked or completed pack.
    if (!mode().hasThirtyDaysHardCurrencyPackOffer()) return false;
    const Status status = mode().thirtyDaysHardCurrencyPackOffer().Value;
    return status == Status::Unlocked || status == Status::Active;
}

void HardCurrencyPackOfferButtonView::refresh() {
    // Looks for today's day alone: a restored day that waits to be claimed doesn't light the
    // marker.
    RewardAvailableMarker->active(
        std::ranges::count(*mode().thirtyDaysHardCurrencyPackOffer().Days, Day::Active) > 0);
}

void HardCurrencyPackOfferButtonView::OnClick() {
    const bool isBought = mode().thirtyDaysHardCurrencyPackOffer().Value == Status::Active;
    CreateGamePopup(isBought ? ThirtyDaysCalendarPopup : ThirtyDaysSalesPopup);
}

// At most one of the restore button, the claim button and the claimed mark is on. A locked day has
// none of them and shows just its amount.
void HardCurrencyPackOfferRewardView::show(Day status) {
    RestoreButton->object().active(status == Day::Lost);
    ClaimButton->object().active(status == Day::Active || status == Day::Restored);
    ClaimedParent->active(status == Day::Claimed);
    AmountLabel->object().active(status != Day::Claimed);
    Icon->alpha(status == Day::Claimed ? 0.5f : 1);
}

void ThirtyDaysPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    for (const Day status : *mode().thirtyDaysHardCurrencyPackOffer().Days) {
        HardCurrencyPackOfferRewardView& day = RewardTemplate.instantiate(&ScrollList->Content->object());
        // Added in the order of the pack's days, so a position in days_ is also the index that
        // requests carry. The names and labels count from 1.
        days_.push_back(&day);
        day.object().name(format("Day{0}", days_.size()));
        day.DayLabel->Text(filledText("TapToBuild.ThirtyDays.Day", "day", days_.size()));
        day.AmountLabel->Text(format("x{0}", dailyAmount()));
        day.show(status);
    }
}

// The index must lie within days_; callers check or clamp it before.
float ThirtyDaysPopupView::positionOfDay(int index) const {
    return GetElementNormalizedPosition(*ScrollList, days_[std::size_t(index)]->object(), {0.5f, 0.5f}).x;
}

void HardCurrencyPackOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ThirtyDaysPopupView::Link(contexts, entity);
    const int total = dailyAmount() * Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackTotalOfferDays;
    TotalLabel->Text(filledText("TapToBuild.ThirtyDays.Total", "amount", total));
    showPrice(*PriceLabel, Configs::TapToBuildStore->ThirtyDaysPackIAPProduct);
    on(*PurchaseButton, [] {
        buyProduct(Configs::TapToBuildStore->ThirtyDaysPackIAPProduct, "hard_currency_pack_offer_popup");
    });
}

void HardCurrencyPackOfferClaimedPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ThirtyDaysPopupView::Link(contexts, entity);
    // Each handler keeps its own index by value, since the loop is long over when a button is
    // tapped.
    for (int index = 0; index < int(days_.size()); ++index) {
        on(*days_[std::size_t(index)]->ClaimButton, [this, index] { claim(index); });
        on(*days_[std::size_t(index)]->RestoreButton, [this, index] { restore(index); });
    }
    startCountdown();
    entity.AddAnyThirtyDaysHardCurrencyPackOfferListener(*this);
}

void HardCurrencyPackOfferClaimedPopupView::startCountdown() {
    const TimeSpan left = mode().thirtyDaysHardCurrencyPackOffer().DateData->untilTomorrow();
    Countdown->StartCountdown(std::int64_t(left.totalSeconds()));
}

void HardCurrencyPackOfferClaimedPopupView::Show(Completed whenDone) {
    ThirtyDaysPopupView::Show(std::move(whenDone));
    const auto& offer = mode().thirtyDaysHardCurrencyPackOffer();
    const int today = offer.DateData->TodaysIndex;
    // After the last day the index points past the views, say 30 with 30 days, and there is
    // nothing to scroll to or to claim.
    if (today >= int(days_.size())) return;
    const Day status = (*offer.Days)[std::size_t(today)];
    CompletedCanvas->alpha(offer.Value == Status::Completed);
    // The countdown to the next day matters only when today is done and another day follows; on an
    // unclaimed day it fades in after the claim.
    TimerCanvas->alpha(status == Day::Claimed && hasDaysToCome(*offer.Days));
    if (status == Day::Active)
        scrollToAndClaim(today);
    else
        ScrollList->horizontalPosition(positionOfDay(today));
}

// Glides from yesterday to today and claims at the end, when the strip rests, because claim()
// takes the icon's position as the start of the currency's flight. On the first day both places
// are the same, max(0 - 1, 0) being 0, so the glide takes no time and just the delay remains.
void HardCurrencyPackOfferClaimedPopupView::scrollToAndClaim(int today) {
    const float yesterday = positionOfDay(std::max(today - 1, 0));
    ScrollList->horizontalPosition(yesterday);
    Tween::value<float>(this, yesterday, positionOfDay(today), today == 0 ? 0 : 0.5f,
                        [this](float position) { ScrollList->horizontalPosition(position); })
        .delay(0.3f)
        .whenCompleted([this, today] { claim(today); });
}

void HardCurrencyPackOfferClaimedPopupView::OnAnyThirtyDaysHardCurrencyPackOffer(
    TapToBuildEntity&, Status status, const std::shared_ptr<ThirtyDaysHardCurrencyPackDateData>&,
    const std::shared_ptr<std::vector<Day>>& days) {
    // Goes no further than the shorter list, as the views were made when the popup opened and the
    // pack may have another number of days by now.
    for (std::size_t i = 0; i < std::min(days->size(), days_.size()); ++i) days_[i]->show((*days)[i]);
    startCountdown();
    // A fade that still waits from an earlier change could otherwise bring up the timer after it
    // was hidden below.
    fade_.kill();
    if (!hasDaysToCome(*days)) TimerCanvas->alpha(0);
    // If no day is to come but one was lost, the pack isn't completed, and neither canvas fades
    // in.
    if (status == Status::Completed || hasDaysToCome(*days))
        fade_ =
            Tween::fade(status == Status::Completed ? CompletedCanvas : TimerCanvas, 1, 0.25f).delay(0.75f);
}

void HardCurrencyPackOfferClaimedPopupView::claim(int index) {
    // The automatic claim comes from a delayed tween, and the mode may have ended meanwhile.
    if (!isModeRunning()) return;
    const Vector3 position = days_[std::size_t(index)]->Icon->object().position();
    mode().CreateEntity().AddRequestThirtyDaysHardCurrencyPackRewardClaim(index, position);
}

void HardCurrencyPackOfferClaimedPopupView::restore(int index) {
    // The request is made by the callback, not by the tap. It holds the index but not the popup,
    // so it doesn't need the calendar to be still open.
    watchVideo({.feature = "ts_ttb_thirty_days_hard_currency_pack", .report = VideoOffer::WhenShown},
               [index] { mode().CreateEntity().AddRequestThirtyDaysHardCurrencyPackRewardRestore(index); });
}

}  // namespace TapToBuild
