// What the player has had before his eyes.
//
// A finger presses only what it could have seen: what has stood beneath it, uncovered, for half a second. A
// window that has just opened by itself, a button that slid there, or whatever a closing window has uncovered
// isn't what the finger came down for. What the player called himself answers at once, unless it costs
// something.
//
// A finger that goes on tapping in one place still means what it found there first. What has come beneath it
// since, as the next row of a list, waits for a second and a half or until it rests. What costs something
// waits for the rest, also to be bought again.
//
// Twenty times a second a list is kept of all that can be touched, and a press asks the latest ones.
#pragma once

#include "engine/scene/scene_object.h"

class Awareness {
public:
    // Whether the player could have seen what he touches: the topmost graphic under the pixel, or the scene
    // where there is none.
    static bool knows(const SceneObject* touched, Vector2 pixel);
    static bool knows(const SceneObject& button);  // touched in its middle

    // The player moves it, or asked for it: all below it answers while it arrives. The scene does when
    // the object is no part of an interface.
    static void call(const SceneObject& object);
    // A window opens: the player called it if that comes of a click, no other one closed over it, and it
    // isn't there for a new board that he called.
    static void opens(const SceneObject& window);
    static bool isNews(const SceneObject& window);  // it opened by itself within the last half second
    static void closes();
    static void tapped(Vector2 pixel, bool isHeard);
    static void clicked();  // by that tap

    static void look(double seconds);  // once a frame, which took so long
    static void forget();              // a new run
};
