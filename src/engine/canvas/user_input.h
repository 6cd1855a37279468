// What the player does in this frame, for those who ask instead of being told.
//
// The frame puts in what the window heard, and tests what a player would do. The next frame takes it up all
// at once and raises the pointer events, so that both views of the input agree.
#pragma once

#include <vector>

#include "engine/platform/input_event.h"

class UserInput {
public:
    // The mouse, or the first finger.
    static bool pressed();   // came down in this frame
    static bool held();      // is down, or was within this frame
    static bool released();  // went up in this frame
    static Vector2 position();
    static int touches();  // how many pointers are down
    // Whether the pointer is over something on a canvas that catches touches.
    static bool isOverUi();
    // The back key of a phone, or Escape: once a press.
    static bool backPressed();
    static bool takeBack();  // the same, and nobody hears of it afterwards
    static const std::vector<InputEvent>& events();

    static void put(InputEvent event);
    static void deliver();
    // The game went to the background: nothing is held any more.
    static void forget();
};
