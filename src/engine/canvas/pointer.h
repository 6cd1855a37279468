// What a finger or the mouse does to objects on a canvas.
//
// A behaviour takes part by deriving from the handlers it needs. The topmost graphic under the pointer is
// hit; for each kind of event the nearest object from there upwards that handles the kind receives it, with
// all its behaviours that do.
//
//     down                          the pointer came down
//     up, click, exit               on release, in this order; a click needs down and up on one object
//     exit                          also when the pressed object is left while held
//     begin drag, drags, end drag   once the pointer moved 10 px at 160 dpi; at most one drag a frame
//
// A finger that comes down too early for what lies there, and stays, is heard as soon as that answers.
//
// A drag handler that takes the movement ends the press: another object that was pressed gets its up at once,
// and there is neither click nor exit. So a button in a list either works or scrolls.
#pragma once

#include "engine/scene/behaviour.h"

struct PointerEvent {
    int pointer = 0;             // the mouse and the first finger are 0
    Vector2 position, movement;  // in pixels; the movement since the event before
    Vector2 pressPosition;       // where it came down
    SceneObject* hit = nullptr;  // what lies topmost under the pointer
};

struct PointerDownHandler {
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct PointerUpHandler {
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};
// What a press may cost the player, and so how sure it must be that he means it.
enum class Stake : std::int32_t {
    Nothing,
    Coins,  // that he has earned, and spends step by step
    Much    // gems, money, a video, or his place in the game
};
inline const char* enumNames(Stake) { return "Nothing, Coins, Much"; }

struct PointerClickHandler {
    virtual void OnPointerClick(const PointerEvent& event) = 0;
    virtual bool hears() const { return true; }  // rather than being switched off, or still on its way
    virtual Stake stake() const { return Stake::Nothing; }
};
struct PointerExitHandler {
    virtual void OnPointerExit(const PointerEvent& event) = 0;
};
struct BeginDragHandler {
    virtual void OnBeginDrag(const PointerEvent& event) = 0;
};
struct DragHandler {
    virtual void OnDrag(const PointerEvent& event) = 0;
    // A finger has come down on it, or on something inside. True: that stopped what was in motion.
    virtual bool catches() { return false; }
};
struct EndDragHandler {
    virtual void OnEndDrag(const PointerEvent& event) = 0;
};
struct WheelHandler {
    virtual void OnWheel(Vector2 steps) = 0;
};

// Turns what the pointers do into these events.
class PointerEvents {
public:
    static void down(int pointer, Vector2 position);
    static void move(int pointer, Vector2 position);
    static void up(int pointer, Vector2 position);
    static void wheel(Vector2 position, Vector2 steps);
    static void endOfInput();  // sends the frame's drags
    static void cancel();      // all pointers go up, without a click
};
