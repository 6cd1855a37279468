// The window, or the memory that stands in for one, and what the system tells through it.
//
// Pixels count from the bottom left. Without a window everything works as with one: there is a size, and
// pictures are drawn when somebody asks for them.
#pragma once

#include <string>
#include <vector>

#include "engine/platform/input_event.h"

class Window {
public:
    static void open(const std::string& title, Vector2Int size);
    static void close();
    static bool isOpen();

    // That of the picture. Screens and boards are made for an upright phone and fit themselves to its width,
    // so in a wider window the picture stands in the middle, with a margin on either side.
    static Vector2Int size();
    static int margin();
    static Vector2Int pictureIn(Vector2Int window);
    // For tests and pictures; an open window follows its user alone.
    static void size(Vector2Int size);
    static float dotsPerInch();
    // The one on the screen, where the device has no other.
    static void showKeyboard(bool isShown);
    static void forgetAccent();  // of a dead key that waits for its letter

    // Takes what happened since the last call.
    struct News {
        std::vector<InputEvent> input;
        bool closed = false;
        bool hidden = false;  // minimised or hidden at the moment
        bool memoryIsLow = false;
    };
    static News listen();

    // Makes drawing possible, with a window or without. The graphics context lives as long as the process, so
    // assets may keep textures across a restart of the engine.
    static void needGraphics();
    static void show();  // what was drawn since the last call
};
