// Motions that settings describe, and motions that tasks wait for.
#pragma once

#include "engine/core/task.h"
#include "engine/scene/tween.h"
#include "framework/helpers/scene_helpers.h"

class TimeSourceTimer;

// Ends with the motion, which a cancellation stops where it is. What is cancelled already isn't begun.
Task<> PlayAsync(Tween tween, Cancellation cancellation, bool instantly = false);

// To where it would be had it begun with that timer.
Tween SyncPosition(Tween tween, const TimeSourceTimer& timer);

struct LoopTweenConfiguration : Record {
    bool Infinitely = false;
    std::int32_t Count = 1;
    FIELDS(Record, Infinitely, Count)
};
inline Tween SetLoop(Tween tween, const LoopTweenConfiguration& loop) {
    return loop.Infinitely ? tween.loops() : tween.loops(loop.Count);
}

struct Vector3TweenConfiguration : Record {
    Vector3 Value;
    float Duration = 0.5f, Delay = 0;
    Ease Easing = Ease::Linear;
    FIELDS(Record, Value, Duration, Delay, Easing)
};
Tween DOScale(TweenTarget target, const Vector3TweenConfiguration& to);

// There, a while, and away.
struct Vector3StartEndTweenConfiguration : Record {
    Vector3TweenConfiguration Start;
    float SustainTime = 0;
    Vector3TweenConfiguration End;
    FIELDS(Record, Start, SustainTime, End)
};
Tween DOScale(TweenTarget target, const Vector3StartEndTweenConfiguration& pop);

// Grows or shrinks about a point that stays where it is.
Tween DOScaleFromPosition(TweenTarget target, Vector3 origin, Vector3 to, float seconds, Space space);
