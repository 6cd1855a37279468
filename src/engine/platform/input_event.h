// What a finger, the mouse or a key did, as the window hears it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/math.h"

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
