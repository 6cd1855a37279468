/*
 * Owns the one SDL window with its OpenGL ES context and turns SDL's events into the game's input.
 * Either open makes a visible window, or needGraphics makes a hidden one just to have a context;
 * both go through makeWindow, and the context is kept from then on. listen empties SDL's queue,
 * and on the way a resize updates the sizes by which pointer places are converted. The picture may
 * be narrower than the window, so those places are counted from the picture's left edge.
 */
#include "engine/platform/window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/base/log.h"

namespace {

constexpr SDL_FingerID NoFinger = -1;
constexpr Vector2Int WidestShape{9, 16};

// The context outlives isOpen: close only hides the window. Before a window opens, size is what
// the game was told to draw in.
struct {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool isOpen = false;
    Vector2Int size{1080, 1920};
    Vector2Int whole;  // of an open window, with its margins
    std::vector<SDL_FingerID> fingers;
} state;

[[noreturn]] void fail(const char* what) {
    throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

void makeWindow(const char* driver, const std::string& title, Vector2Int size, unsigned flags) {
    // Otherwise SDL would catch the signals that end a process and turn them into events.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_VideoInit(driver) != 0) fail("There is no display");
    // Without a display the library falls back on windows that nobody can see.
    const std::string_view chosen = SDL_GetCurrentVideoDriver();
    // Only SDL's own choice is refused; a driver named by the caller or the environment may be an
    // invisible one.
    if (!driver && !SDL_getenv("SDL_VIDEODRIVER") && (chosen == "offscreen" || chosen == "dummy"))
        throw std::runtime_error("There is no display");
    // SDL reads these when it makes the window and the context, so they must come first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    state.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                                    size.y, SDL_WINDOW_OPENGL | flags);
    if (!state.window) fail("There is no window");
    state.context = SDL_GL_CreateContext(state.window);
    if (!state.context) fail("There is no OpenGL ES 3");
}

void measure() {
    // Pixels, which can be more than the points of SDL_GetWindowSize on a dense display.
    SDL_GL_GetDrawableSize(state.window, &state.whole.x, &state.whole.y);
    state.size = Window::pictureIn(state.whole);
}

// From shares of the window, counted from the top left, to pixels of the picture.
Vector2 pixelAtShare(float x, float y) {
    // In a window of 1920 x 1080 the picture is 607 wide and the margin 656, so the share (0.5,
    // 0.25) is the pixel (304, 810).
    return {x * float(state.whole.x) - float(Window::margin()), (1 - y) * float(state.whole.y)};
}

// The same from the system's points.
Vector2 pixelAt(float x, float y) {
    Vector2Int points;
    SDL_GetWindowSize(state.window, &points.x, &points.y);
    return pixelAtShare(x / float(points.x), y / float(points.y));
}

// Such a press would reach objects that wait beside the picture, unseen.
bool isPressOnMargin(const InputEvent& event) {
    return event.kind == InputEvent::PointerDown &&
           (event.position.x < 0 || event.position.x > float(state.size.x));
}

// A finger's number is its place in the list, and free again when it goes up.
int pointerOf(SDL_FingerID finger) {
    // Looks for the finger itself, then for a free place, then adds one. With A at 0 and B at 1, A
    // goes up and C gets 0, while B stays 1 throughout its touch.
    auto& all = state.fingers;
    auto place = std::find(all.begin(), all.end(), finger);
    if (place == all.end()) place = std::find(all.begin(), all.end(), NoFinger);
    if (place == all.end()) place = all.insert(place, NoFinger);
    *place = finger;
    return int(place - all.begin());
}

// Whatever a keyboard types there, the key left of "1" is '`'.
int keyOf(const SDL_Keysym& pressed) {
    const SDL_Keycode key = pressed.scancode == SDL_SCANCODE_GRAVE ? SDLK_BACKQUOTE : pressed.sym;
    switch (key) {
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_LEFT: return Key::Left;
        case SDLK_DOWN: return Key::Down;
        case SDLK_UP: return Key::Up;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        // Escape, Enter, Tab, Backspace and Delete already have the numbers of Key, as letters and
        // digits have theirs. Keys such as Shift lie far above 127 and become 0.
        default: return key < 128 ? key : 0;
    }
}

void takeInput(const SDL_Event& event, std::vector<InputEvent>& input) {
    const auto button = [&](InputEvent::Kind kind) {
        // SDL also reports touches as a mouse, which would double what the finger events say.
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
            input.push_back({kind, 0, pixelAt(float(event.button.x), float(event.button.y))});
    };
    const auto finger = [&](InputEvent::Kind kind) {
        const Vector2 place = pixelAtShare(event.tfinger.x, event.tfinger.y);
        input.push_back({kind, pointerOf(event.tfinger.fingerId), place});
        // Freed only after the event has its number, so that the finger going up still carries the
        // one it came down with.
        if (kind == InputEvent::PointerUp)
            state.fingers[std::size_t(pointerOf(event.tfinger.fingerId))] = NoFinger;
    };
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN: button(InputEvent::PointerDown); break;
        case SDL_MOUSEBUTTONUP: button(InputEvent::PointerUp); break;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                input.push_back(
                    {InputEvent::PointerMove, 0, pixelAt(float(event.motion.x), float(event.motion.y))});
            break;
        case SDL_MOUSEWHEEL:
            input.push_back({InputEvent::Wheel, 0, {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN: finger(InputEvent::PointerDown); break;
        case SDL_FINGERMOTION: finger(InputEvent::PointerMove); break;
        case SDL_FINGERUP: finger(InputEvent::PointerUp); break;
        case SDL_KEYDOWN:
            input.push_back({.kind = InputEvent::KeyDown, .key = keyOf(event.key.keysym)});
            break;
        case SDL_KEYUP: input.push_back({.kind = InputEvent::KeyUp, .key = keyOf(event.key.keysym)}); break;
        case SDL_TEXTINPUT: input.push_back({.kind = InputEvent::Text, .text = event.text.text}); break;
        default: break;
    }
}

void take(const SDL_Event& event, Window::News& news) {
    switch (event.type) {
        case SDL_QUIT: news.closed = true; break;
        case SDL_APP_LOWMEMORY: news.memoryIsLow = true; break;
        case SDL_WINDOWEVENT:
            // Measured at once, so that later events of the same round are converted with the new
            // size.
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) measure();
            break;
        default: takeInput(event, news.input); break;
    }
}

}  // namespace

void Window::open(const std::string& title, Vector2Int size) {
    // Asks for the context, not isOpen, so it also refuses to open after needGraphics or after
    // close.
    if (state.context) throw std::logic_error("A window opens before anything is drawn");
    makeWindow(nullptr, title, size, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    SDL_GL_SetSwapInterval(0);  // the frame keeps its own time
    measure();
    state.isOpen = true;
}

void Window::close() {
    if (state.isOpen) SDL_HideWindow(state.window);
    state.isOpen = false;
}

bool Window::isOpen() { return state.isOpen; }

Vector2Int Window::size() { return state.size; }

int Window::margin() { return state.isOpen ? (state.whole.x - state.size.x) / 2 : 0; }

Vector2Int Window::pictureIn(Vector2Int window) {
    // The width that 9 to 16 allows for this height: 607 for 1080. A narrower window, such as 1000
    // x 2000 where 1125 would be allowed, is used in full.
    const int widest = window.y * WidestShape.x / WidestShape.y;
    return {window.x - widest < 2 ? window.x : widest, window.y};  // one pixel makes no two margins
}

void Window::size(Vector2Int size) {
    if (!state.isOpen) state.size = size;
}

float Window::dotsPerInch() {
    float dots = 0;
    if (!state.isOpen ||
        SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(state.window), &dots, nullptr, nullptr) != 0) {
        return 160;
    }
    return dots;
}

void Window::showKeyboard(bool isShown) {
    if (!state.isOpen || !SDL_HasScreenKeyboardSupport()) return;
    if (isShown)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

void Window::forgetAccent() {
    // Where there is a screen keyboard, this call would bring it up.
    if (state.isOpen && !SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();  // starting again forgets it
}

Window::News Window::listen() {
    News news;
    if (!state.isOpen) return news;
    SDL_Event event;
    while (SDL_PollEvent(&event)) take(event, news);
    // Only the press is dropped. Moves and releases pass, so a drag that began on the picture can
    // end beside it.
    std::erase_if(news.input, isPressOnMargin);
    news.hidden = SDL_GetWindowFlags(state.window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
    return news;
}

void Window::needGraphics() {
    // Neither measures nor sets isOpen, so size() keeps its value and isn't 64 x 64.
    if (!state.context) makeWindow("offscreen", "", {64, 64}, SDL_WINDOW_HIDDEN);
}

void Window::show() {
    if (state.isOpen) SDL_GL_SwapWindow(state.window);
}
