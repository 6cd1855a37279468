// What the player does in this frame, for those who ask instead of being told.
//
// The window puts in what it hears, and tests what a player would do. The next frame takes it up all at once
// and raises the pointer events, so that both views of the input agree.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math.h"

// A letter or digit stands for itself, in lower case.
namespace Key {
constexpr int Back = 27, Enter = 13, Tab = 9, Backspace = 8, Delete = 127;
constexpr int Right = 256, Left = 257, Down = 258, Up = 259, Home = 260, End = 261;
}  // namespace Key

struct InputEvent {
    enum Kind : std::uint8_t { PointerDown, PointerMove, PointerUp, Wheel, KeyDown, KeyUp, Text };

    Kind kind;
    int pointer = 0;   // 0 is the mouse or the first finger
    Vector2 position;  // in pixels from the bottom left; for the wheel, how far it turned
    int key = 0;
    std::string text = {};
};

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
