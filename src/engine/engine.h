// The frame: what happens in which order, sixty times a second.
//
// Everything that lives in the scene leans on this order. A click raises a flag; the one pass of the game's
// systems in that frame sees it; by the next frame it is gone.
#pragma once

#include <string>

#include "engine/core/event.h"

struct EngineOptions {
    std::string title = "Coilvane";
    std::string contentFolder = "content";
    std::string dataFolder;        // for saved values; none: the platform's place for this game
    bool locksDataFolder = false;  // against a second game, which would overwrite what this one saves
    int width = 1080, height = 1920;
    bool hasWindow = true;  // without one the picture is drawn into memory only
};

// The phone around the game. It has a time and a screen of its own, which go on while the game rests.
class Surroundings {
public:
    virtual ~Surroundings() = default;
    virtual void start(bool hasPlayer) = 0;
    virtual void step(double seconds) = 0;
    virtual bool coversGame() const = 0;
    virtual void hearBackKey() = 0;  // before the game does
};

class Engine {
public:
    // Throws where the saved values can't be had, or the window.
    static void start(const EngineOptions& options, Surroundings& surroundings);
    // One frame that takes this many seconds. Tests call it with a clock of their own.
    static void frame(double seconds);
    // Frames in real time until quit() is called or the window is closed; then the end.
    static void run();
    // The next few frames have steps to take and little to show, as during the start: they follow each other
    // at once, and only now and then one is drawn.
    static void hurry();
    static void quit();
    static bool isQuitting();
    // Tells everyone to finish, writes what must be saved, and takes the scene down.
    static void stop();

    // What a player sees now, as a PNG file.
    static bool picture(const std::string& file);

    static void pause(bool paused);
    static bool isPaused();
    static void targetFrameRate(int framesPerSecond);
};
