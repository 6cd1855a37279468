// A motion as content: which objects move how, and when.
//
//     {"Parts": [
//         {"What": "PunchScale", "To": 0.2, "Seconds": 0.4},
//         {"Target": "Jaw", "What": "Rotate", "To": [0, 0, 30], "At": 0.1, "Easing": "OutBack"}
//     ]}
//
// A target is the name of an object below the one that plays; without one it is that object itself.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/scene/tween.h"

enum class TweenKind : std::uint8_t {
    Move,
    MoveAnchored,
    Resize,
    Scale,
    Rotate,
    Spin,
    Fade,
    Color,
    Fill,
    PunchPosition,
    PunchScale,
    PunchAngles,
    ShakePosition,
    ShakeScale,
    ShakeAngles,
    Show,  // at its time, without taking any
    Hide
};
const char* enumNames(TweenKind);

struct TweenRecipe : Record {
    std::string Target;
    TweenKind What = TweenKind::Scale;
    std::optional<TweenValue> From;
    TweenValue To;  // the strength of a knock or tremble
    float At = 0, Seconds = 0.3f;
    Ease Easing;
    bool Relative = false;
    int Vibrations = 10;
    FIELDS(Record, Target, What, From, To, At, Seconds, Easing, Relative, Vibrations)
};

struct Motion : Record {
    std::vector<TweenRecipe> Parts;
    int Loops = 1;  // -1: for ever
    bool Yoyo = false;
    FIELDS(Record, Parts, Loops, Yoyo)

    Tween play(SceneObject& object) const;
    // Ends a motion so that another can begin from rest: at its end, or an endless one at its start.
    static void settle(Tween& motion);
};
