/*
 * Counts a figure up on a label, then keeps that label in step with the game. A reveal binds the
 * label and starts the count; later changes cut it short and write the new figure at once. Both go
 * through one stored value, which is also the goal of the count.
 */
#include "features/modes/shared/hud_counter.h"

#include "engine/base/format.h"
#include "features/flow/limits/limit_views.h"
#include "features/modes/shared/level_clock.h"
#include "framework/text/localization.h"

const HudCounter::Unit HudCounter::Moves{
    [](float moves) { return Localization::ChallengeMovesMovesLeft(toText(std::int64_t(moves))); }, true};
const HudCounter::Unit HudCounter::Seconds{[](float seconds) { return minutesAndSeconds(seconds); }, false};

Tween knock(TweenTarget target, float seconds) {
    return Tween::punchScale(target, One * -0.2f, seconds, 1, 0);
}

void HudCounter::reveal(UiLabel& label, float value, Entrance entrance) {
    label_ = &label;
    value_ = value;
    hasBegun_ = false;
    rest();
    show(0);
    TweenSequence sequence(&label);
    sequence.interval(entrance.delay).call([this] { hasBegun_ = true; });
    if (entrance.growing > 0) {
        label.object().localScale(One * 0.7f);
        sequence.append(Tween::scale(label, 1, entrance.growing));
    }
    const auto count = [this](float part) { show(part * value_); };
    sequence.append(Tween::value<float>(&label, 0, 1, 0.4f, count).ease(Ease::Linear));
    counting_ = sequence.append(knock(label, 0.2f)).realTime();
}

void HudCounter::change(float value) {
    // The new value is stored even when nothing is drawn, so a change during the delay moves the
    // goal: 20 changed to 18 before the count begins is counted to 18.
    if (std::exchange(value_, value) == value || !hasBegun_) return;
    rest();
    if (unit_.isMoves) knock_ = knock(*label_, 0.15f);
    show(value);
}

void HudCounter::show(float value) {
    const std::string text = unit_.text(value);
    if (text != label_->Text()) label_->SetStaticText(text);
    // Judged by the stored goal, not by the low figures that are passed while counting up.
    if (unit_.isMoves) warnOfLastMoves(*label_->Label, std::int32_t(value_));
}

// A knock that began in the middle of another would end at the wrong size.
void HudCounter::rest() {
    counting_.kill();
    knock_.kill();
    label_->object().localScale(One);
}
