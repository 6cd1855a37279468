// What the player has had before his eyes, and so what his finger can mean.
//
// A finger presses what it could have seen: what has stood beneath it, uncovered, for a fifth of a second, or
// for half a second if it costs more than earned coins. While it goes on tapping in one place it means what
// it pressed there first; anything else that has come there answers after a second, or once the finger has
// rested, and what costs something only then. So earned coins are spent as fast as one taps, and all else
// once.
//
// A window that opens by itself takes its time to arrive, so it counts as seen after half a second. What the
// player moves or has called himself answers at once, and so does the scene. Each thumb has a row of its own.
//
// Twenty times a second a list is kept of all that can be touched, and a press asks the latest ones.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/scene/scene_object.h"

class Awareness {
public:
    // Whether the player can mean what he touches: the topmost graphic under the pixel, or the scene where
    // there is none.
    static bool knows(const SceneObject* touched, Vector2 pixel);
    static bool knows(const SceneObject& button);  // touched in its middle
    static Stake stakeOf(const SceneObject* pressed);

    // The player moves it: all below it answers at once.
    static void moves(const SceneObject& object);
    // A window opens. If that comes of a click the player called it, and all below it answers while it
    // arrives.
    static void opens(const SceneObject& window);
    static bool isNews(const SceneObject& window);  // it opened by itself a moment ago
    // The click closed a window or began a level: what opens with that wasn't called.
    static void answered();
    // What lay topmost when the finger came down, and whether it heard of that.
    static void tapped(const SceneObject* touched, Vector2 pixel, bool wasHeard);
    static void clicked();  // by that tap

    static void look(double seconds);  // once a frame, which took so long
    static void forget();              // a new run
};
