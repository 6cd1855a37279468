// What the player has had before his eyes.
//
// A finger presses only what it could have seen: what has stood beneath it, uncovered, for half a second. A
// window that has just opened by itself, a button that slid there, or whatever a closing window has uncovered
// isn't what the finger came down for. What the player called himself answers at once, unless it costs
// something, and so does the scene.
//
// A finger that goes on tapping in one place still means what it pressed there first. What has come beneath
// it since, as the next row of a list, waits for two seconds or until the finger rests. What costs something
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

    // The player moves it, or asked for it: all below it answers while it arrives.
    static void call(const SceneObject& object);
    // A window opens: the player called it if that comes of a click.
    static void opens(const SceneObject& window);
    static bool isNews(const SceneObject& window);  // it opened by itself a moment ago
    // The click closed a window or began a level: what opens with that wasn't called.
    static void answered();
    static void tapped(Vector2 pixel, bool isOnScene);
    static void clicked();  // by that tap

    static void look(double seconds);  // once a frame, which took so long
    static void forget();              // a new run
};
