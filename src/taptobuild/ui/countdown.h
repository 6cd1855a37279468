// A label that counts seconds down to 0 by the device's clock, which goes on while the device sleeps. It
// shows the units that its template asks for.
#pragma once

#include "ui/controls/ui_label.h"

namespace TapToBuild {

enum class DigitDisplayType : std::int32_t { ShowAlways, HideAlways, ShowIfAboveZero };
inline const char* enumNames(DigitDisplayType) { return "ShowAlways, HideAlways, ShowIfAboveZero"; }

class CountdownTimerView final : public Behaviour {
public:
    Ref<UiLabel> CountdownText;
    // A unit that is hidden goes into the next smaller one.
    DigitDisplayType ShowDay = DigitDisplayType::ShowIfAboveZero,
                     ShowHours = DigitDisplayType::ShowIfAboveZero,
                     ShowMinutes = DigitDisplayType::ShowAlways, ShowSeconds = DigitDisplayType::ShowAlways;
    std::string DaysFormat = "{0:0}d", HoursFormat = " {0:0}h", MinutesFormat = " {0:00}m",
                SecondsFormat = " {0:00}s";
    bool ColorZeroDigits = false;  // the leading ones
    Color ZeroDigitsColor;
    FIELDS(Behaviour, CountdownText, ShowDay, ShowHours, ShowMinutes, ShowSeconds, DaysFormat, HoursFormat,
           MinutesFormat, SecondsFormat, ColorZeroDigits, ZeroDigitsColor)

    void StartCountdown(std::int64_t seconds);
    void StopCountdown() { endsAt_.reset(); }
    std::string textOf(std::int64_t seconds) const;

protected:
    void eachStep() override;

private:
    std::optional<double> endsAt_;
    std::int64_t shown_ = 0;
};

}  // namespace TapToBuild
