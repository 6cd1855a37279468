/*
 * Draws the month's wins as a bar with chests along it, and runs a separate chest that has its own
 * button. Initialize sets the label, bar and markers at once and keeps the count in shownWins_.
 * PlayProgressAnimation later moves on from that count to the current total, so Initialize has to
 * come first. The length of the month and its milestones are read anew from MonthlyCalendarData
 * each time.
 */
#include "features/modes/calendar/calendar_progress.h"

#include "engine/base/format.h"
#include "engine/canvas/user_input.h"
#include "engine/scene/ui_rect.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/calendar/calendar_data.h"

void MonthlyCalendarMilestone::Init(std::int32_t wins) { WinsCountLabel->text(toText(wins)); }

void MonthlyCalendarMilestone::SetCompleted(bool isCompleted, bool isAnimated) {
    if (isCompleted)
        CompleteAnimation->Play(isAnimated);
    else
        CompleteAnimation->PlayBackward(isAnimated);
}

// With 30 days, one win fills 5/30 * 0.5 = 0.083 instead of 0.033, and three wins fill 0.125. At
// five both formulas give 0.167, so the bar doesn't jump where the plain share takes over.
float MonthlyCalendarProgressView::RecalculateFill(std::int32_t wins, std::int32_t days) {
    constexpr std::int32_t FirstStretch = 5;
    if (wins <= 0) return 0;
    if (wins >= FirstStretch) return float(wins) / float(days);
    return float(FirstStretch) / float(days) * (0.5f + 0.5f * float(wins - 1) / (FirstStretch - 1));
}

MonthlyCalendarMilestone& MonthlyCalendarProgressView::markerOf(std::int32_t milestone) const {
    return *Milestones.at(MonthlyCalendarData::instance().month().chestOf(milestone));
}

void MonthlyCalendarProgressView::Initialize(std::int32_t wins) {
    const MonthlyCalendarData& data = MonthlyCalendarData::instance();
    shownWins_ = wins;
    TotalWinsLabel->text(toText(wins));
    CalendarProgress->fill(RecalculateFill(wins, data.daysInMonth()));
    // Hides what an earlier call may have shown; the loop below brings back the markers that this
    // month uses.
    for (const auto& marker : Milestones) marker->object().active(false);
    for (std::int32_t milestone = 0; milestone < std::ssize(data.month().MilestoneWins); ++milestone) {
        const std::int32_t needed = data.month().winsFor(milestone, data.daysInMonth());
        const Vector2 place{float(needed) / float(data.daysInMonth()), 0.5f};
        MonthlyCalendarMilestone& marker = markerOf(milestone);
        marker.object().active(true);
        marker.rect().anchorMin(place);
        marker.rect().anchorMax(place);
        marker.Init(needed);
        marker.SetCompleted(wins >= needed, false);
    }
}

Routine MonthlyCalendarProgressView::PlayProgressAnimation() {
    const MonthlyCalendarData& data = MonthlyCalendarData::instance();
    // The old count decides below which chests are new; the next run starts from the one stored
    // here.
    const std::int32_t before = std::exchange(shownWins_, data.TotalWins());
    TotalWinsLabel->text(toText(shownWins_));
    co_await Tween::punchScale(*TotalWinsLabel->object().parent(), One * 0.3f, 0.3f);
    co_await Tween::fill(CalendarProgress, RecalculateFill(shownWins_, data.daysInMonth()), 0.2f)
        .ease(Ease::OutQuad);
    for (auto milestone = data.month().milestonesReached(before, data.daysInMonth());
         milestone < data.chestsReached(); ++milestone)
        markerOf(milestone).SetCompleted(true, true);
}

// --- a chest to open by hand ---

void MonthlyCalendarChestView::whenEnabled() {
    OpenButton->AddClickListener([this](UiButtonBase&) { OnOpenClicked(); });
    ButtonAppearAnimation->PlayBackward(false);
}

void MonthlyCalendarChestView::SetOpened(bool isOpened) {
    ChestIcon->sprite(isOpened ? OpenedSprite : ClosedSprite);
    // Closing it again changes the picture alone; the button returns through SetAvailable.
    if (isOpened) SetAvailable(false);
}

void MonthlyCalendarChestView::SetAvailable(bool isAvailable) {
    if (!isAvailable) {
        ButtonAppearAnimation->PlayBackward(false);
        return IdleAnimation->PlayBackward(false);
    }
    // When called again with the button already out, its entrance isn't replayed.
    if (!ButtonAppearAnimation->IsInEndState()) ButtonAppearAnimation->Play();
    IdleAnimation->Play();
}

void MonthlyCalendarChestView::eachStep() {
    if (InfoBubbleAnimation->IsInEndState() && UserInput::pressed()) InfoBubbleAnimation->PlayBackward();
}
