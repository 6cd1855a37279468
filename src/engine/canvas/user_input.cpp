/*
 * Gathers input in one list and replays it, event by event, when deliver() is called. The replay
 * feeds both the flags that others poll and PointerEvents. These flags live in one shared state
 * and hold until the next deliver() or forget(). Only pointer 0 moves the position and sets
 * pressed and released, while touches() counts the other pointers too.
 */
#include "engine/canvas/user_input.h"

#include <set>

#include "engine/canvas/pointer.h"
#include "engine/canvas/ui_canvas.h"

namespace {

struct State {
    std::vector<InputEvent> coming, events;
    std::set<int> down;
    Vector2 position;
    bool pressed = false, released = false;
    bool backIsDown = false, backPressed = false;
};

State& state() {
    static State& instance = *new State;
    return instance;
}

void take(const InputEvent& event) {
    State& s = state();
    const bool isFirst = event.pointer == 0;
    switch (event.kind) {
        case InputEvent::PointerDown:
            s.down.insert(event.pointer);
            if (isFirst) {
                s.pressed = true;
                s.position = event.position;
            }
            // The flags are set before this call, so a handler that polls UserInput already finds
            // this press in them.
            PointerEvents::down(event.pointer, event.position);
            break;
        case InputEvent::PointerMove:
            if (isFirst) s.position = event.position;
            PointerEvents::move(event.pointer, event.position);
            break;
        case InputEvent::PointerUp:
            s.down.erase(event.pointer);
            if (isFirst) {
                s.released = true;
                s.position = event.position;
            }
            PointerEvents::up(event.pointer, event.position);
            break;
        // A wheel event turns at the last place of pointer 0; its own position field goes along as
        // the second argument.
        case InputEvent::Wheel: PointerEvents::wheel(s.position, event.position); break;
        case InputEvent::KeyDown:
            // A repeated KeyDown without a KeyUp between finds backIsDown set and is no new press.
            if (event.key == Key::Back && !std::exchange(s.backIsDown, true)) s.backPressed = true;
            break;
        case InputEvent::KeyUp:
            if (event.key == Key::Back) s.backIsDown = false;
            break;
        case InputEvent::Text: break;
    }
}

}  // namespace

bool UserInput::pressed() { return state().pressed; }
// When down and up arrive in one delivery, `down` is empty again, but pressed still makes this
// true.
bool UserInput::held() { return state().pressed || state().down.contains(0); }
bool UserInput::released() { return state().released; }
Vector2 UserInput::position() { return state().position; }
int UserInput::touches() { return int(state().down.size()); }
bool UserInput::isOverUi() { return UiCanvas::hit(state().position) != nullptr; }
bool UserInput::backPressed() { return state().backPressed; }
bool UserInput::takeBack() { return std::exchange(state().backPressed, false); }
const std::vector<InputEvent>& UserInput::events() { return state().events; }

void UserInput::put(InputEvent event) { state().coming.push_back(std::move(event)); }

void UserInput::deliver() {
    State& s = state();
    s.pressed = s.released = s.backPressed = false;
    s.events.clear();
    // Swapped before the replay, so what a handler puts in meanwhile waits for the next deliver().
    std::swap(s.events, s.coming);
    for (std::size_t i = 0; i < s.events.size(); ++i) take(s.events[i]);
    PointerEvents::endOfInput();
}

void UserInput::forget() {
    State& s = state();
    s.coming.clear();
    s.down.clear();
    // With backIsDown cleared, the next Back counts as a press even if its KeyUp never came. The
    // position stays.
    s.pressed = s.released = s.backIsDown = s.backPressed = false;
    PointerEvents::cancel();
}
