// What the boosts share that last for a while: their time, and the popup that sells them.
//
// A boost that is bought while it runs gets longer. Times are seconds of the mode's clock, so a boost runs on
// while the game is closed.
#pragma once

#include "taptobuild/ui/countdown.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

struct BoostTime : Record {
    std::int64_t Start = 0, End = 0;
    FIELDS(Record, Start, End)

    BoostTime() = default;
    BoostTime(std::int64_t start, std::int64_t end) : Start(start), End(end) {}
    template <class Component>
    static BoostTime of(const Component& boost) {
        return {boost.Start, boost.End};
    }

    std::int64_t secondsLeft() const;
    bool hasEnded() const { return secondsLeft() < 1; }
    bool isRunning() const;
};
using RunningBoost = std::optional<BoostTime>;

// Each boost is stored under a key of its own. The clock may be set while one runs, so whoever finds that it
// no longer does reads it once more before it ends.
RunningBoost storedBoost(const std::string& key);  // none when it has ended
// By so many seconds, and what the marketing upgrade adds to them. One that doesn't run begins now.
BoostTime prolongBoost(const std::string& key, int seconds);
bool isAnyGenericBoostRunning();

// For a video, for hard currency, or for a ticket, which takes the video's place.
class TimedBoostPopupView : public ModalUiPopup {
public:
    Ref<UiButtonBase> BoostButton, PurchaseButton, TicketButton;
    Ref<UiLabel> TicketAmount, PriceLabel;
    Ref<UiLabel> ExplanationLabel;  // until it runs
    Ref<UiImage> ProgressBar;
    Ref<SceneObject> ProgressBarParent;
    Ref<CountdownTimerView> Countdown;
    FIELDS(ModalUiPopup, BoostButton, PurchaseButton, TicketButton, TicketAmount, PriceLabel,
           ExplanationLabel, ProgressBar, ProgressBarParent, Countdown)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void Resume(Completed whenDone = {}) override;

protected:
    virtual RunningBoost running() const = 0;
    virtual std::int64_t secondsOfFullBar(const BoostTime& boost) const { return boost.End - boost.Start; }
    virtual int Cost() const = 0;
    virtual std::string AdEvent() const = 0;
    virtual std::string CurrencyDetail() const = 0;
    virtual std::function<void()> reward() const = 0;  // works without the popup
    virtual void showWays();
    void grantAndClose();
    void eachStep() override;

private:
    void showTime();
    void watch();

    std::int64_t shownAtSecond_ = 0, shownEnd_ = 0;
};

}  // namespace TapToBuild
