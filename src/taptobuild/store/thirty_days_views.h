// The thirty-day pack on the screen: its button, the popup that sells it, and the calendar of its days.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/scene/template.h"
#include "taptobuild/store/thirty_days.h"
#include "taptobuild/ui/countdown.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

// Leads to the sale while the pack is unlocked and to the calendar while it is active; in the
// other states it is hidden.
class HardCurrencyPackOfferButtonView final : public HeadUpButton {
public:
    // On while today's day is unclaimed.
    Ref<SceneObject> RewardAvailableMarker;
    FIELDS(HeadUpButton, RewardAvailableMarker)

protected:
    bool isShown() const override;
    void refresh() override;
    void OnClick() override;
};

// One day.
class HardCurrencyPackOfferRewardView final : public Behaviour {
public:
    Ref<UiButtonBase> RestoreButton, ClaimButton;
    Ref<UiImage> Icon;
    Ref<SceneObject> ClaimedParent;
    Ref<UiLabel> DayLabel, AmountLabel;
    FIELDS(Behaviour, RestoreButton, ClaimButton, Icon, ClaimedParent, DayLabel, AmountLabel)

    void show(HardCurrencyPackRewardStatus status);
};

// A popup with all days on a strip.
class ThirtyDaysPopupView : public ModalUiPopup {
public:
    // Copied once for each day into the content of ScrollList.
    TemplateOf<HardCurrencyPackOfferRewardView> RewardTemplate;
    Ref<ScrollArea> ScrollList;
    FIELDS(ModalUiPopup, RewardTemplate, ScrollList)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    float positionOfDay(int index) const;  // of the strip, with that day in the middle

    // Filled by Link in the order of the pack's days. Subclasses must call that Link first if they
    // use the views, and the index here is the one sent in requests.
    std::vector<Ref<HardCurrencyPackOfferRewardView>> days_;
};

// Sells the pack. It shows the days as they are but doesn't listen to the offer; the purchase
// itself closes it and opens the calendar.
class HardCurrencyPackOfferPopupView final : public ThirtyDaysPopupView {
public:
    Ref<UiButtonBase> PurchaseButton;
    Ref<UiLabel> PriceLabel, TotalLabel;
    FIELDS(ThirtyDaysPopupView, PurchaseButton, PriceLabel, TotalLabel)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

// Listens to the offer from Link on, so each change of the pack, whether from a claim, a restore
// or a new day, redraws it while it is open.
class HardCurrencyPackOfferClaimedPopupView final : public ThirtyDaysPopupView,
                                                    public IAnyThirtyDaysHardCurrencyPackOfferListener {
public:
    // One counts down to the next day, the other tells that all days are claimed.
    Ref<UiGroup> TimerCanvas, CompletedCanvas;
    Ref<CountdownTimerView> Countdown;
    FIELDS(ThirtyDaysPopupView, TimerCanvas, CompletedCanvas, Countdown)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    // Places the strip on today after the base has begun to show the popup, and starts the
    // automatic claim if the day is open.
    void Show(Completed whenDone = {}) override;
    void OnAnyThirtyDaysHardCurrencyPackOffer(
        TapToBuildEntity&, HardCurrencyPackOfferStatus status,
        const std::shared_ptr<ThirtyDaysHardCurrencyPackDateData>&,
        const std::shared_ptr<std::vector<HardCurrencyPackRewardStatus>>& days) override;

private:
    void startCountdown();
    void scrollToAndClaim(int today);
    // Only asks: the system that resolves the request decides whether the day is paid.
    void claim(int index);
    void restore(int index);

    // The latest fade of either canvas, kept so that the next change can stop it.
    Tween fade_;
};

}  // namespace TapToBuild
