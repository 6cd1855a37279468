// What other threads have to say to the game.
//
// Any thread posts a piece of work; the main thread does it at the beginning of its next frame, in the order
// in which it was posted. While the game is paused everything waits.
#pragma once

#include <functional>

class Inbox {
public:
    static void post(std::function<void()> work);
    static void deliver();
};

// Runs a piece of work on the main thread: now when this is it, or else at the beginning of the next frame.
void onMainThread(std::function<void()> work);
