/*
 * Builds one sequence from the steps of a popup's parts, killing the previous run first so that
 * two don't move the same part.
 */
#include "ui/motions/popup_entrance.h"

#include "engine/scene/ui_rect.h"

static constexpr Vector2 Rise{0, 50};

TweenSequence PopupEntrance::Play() {
    motion_.kill();
    TweenSequence sequence(this);
    for (const EntranceStep& step : Steps) Add(sequence, step);
    motion_ = sequence;
    return sequence;
}

void PopupEntrance::Add(TweenSequence& sequence, const EntranceStep& step) {
    const Ref<UiGroup>& part = step.Part;
    if (!part->object().active()) return;
    part->alpha(0);
    part->interactable(false);
    sequence.insert(step.At, Tween::fade(part, 1, step.Duration));
    // A step at 0.4 that lasts 0.5 makes its part usable at 0.9, unless UsableAt says otherwise.
    sequence.callAt(step.UsableAt.value_or(step.At + step.Duration), [part] { part->interactable(true); });
    if (step.Rises) {
        // The place is stored the first time only; a replay that cut a rise short would otherwise
        // take the lowered position for it.
        const Vector2 place = places_.try_emplace(part, part->rect().anchoredPosition()).first->second;
        part->rect().anchoredPosition(place - Rise);
        sequence.insert(step.At, Tween::moveAnchored(part, place, step.Duration));
    }
    if (step.Punch > 0) {
        part->object().localScale(One);
        sequence.insert(step.At, Tween::punchScale(part, {step.Punch, step.Punch, 0}, 0.5f, 7));
    }
}
