/*
 * Plays tweens as tasks, sets them to a timer's time and builds scaling tweens. The pop joins two
 * DOScale() sequences with a pause between them, so the delay of each part counts too.
 */
#include "framework/helpers/tween_helpers.h"

#include "framework/helpers/time_source_timer.h"

Task<> PlayAsync(Tween tween, Cancellation cancellation, bool instantly) {
    // Cancelled beforehand, the tween is neither played nor killed.
    if (cancellation.isCancelled()) co_return;
    tween.play();
    if (instantly) tween.complete();
    co_await Wait::until([&] { return !tween.isActive(); }, cancellation);
    tween.kill();
}

Tween SyncPosition(Tween tween, const TimeSourceTimer& timer) {
    tween.seek(timer.Time().totalSeconds());
    return tween;
}

// In a sequence of its own, so that its delay counts as part of its length.
Tween DOScale(TweenTarget target, const Vector3TweenConfiguration& to) {
    return TweenSequence(&target.object())
        .append(Tween::scale(target, to.Value, to.Duration).ease(to.Easing).delay(to.Delay));
}

Tween DOScale(TweenTarget target, const Vector3StartEndTweenConfiguration& pop) {
    return TweenSequence(&target.object())
        .append(DOScale(target, pop.Start))
        .interval(pop.SustainTime)
        .append(DOScale(target, pop.End));
}

Tween DOScaleFromPosition(TweenTarget target, Vector3 origin, Vector3 to, float seconds, Space space) {
    SceneObject& object = target.object();
    // The starting scale is taken when the tween is built, not when it plays. Each step moves the
    // object on from where it then stands: 1 to 1.5 to 2 multiplies its distance by 1.5, then by
    // 4/3.
    return Tween::value(&object, 0.0f, 1, seconds, [=, &object, from = object.localScale()](float done) {
        ScaleFromOrigin(object, origin, lerp(from, to, clamp01(done)), space);
    });
}
