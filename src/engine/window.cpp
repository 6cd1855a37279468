/*
 * Keeps the one SDL window and its OpenGL ES context, which the functions here share through
 * state. open() makes a visible window, needGraphics() a hidden one if there is no context yet; as
 * open() refuses an existing context, it has to come first. Closing hides the window but keeps the
 * context, so graphics can still be used, though the window can't be opened again.
 */
#include "engine/window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/log.h"

namespace {

struct {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool isOpen = false;
    Vector2Int size{1080, 1920};
} state;

[[noreturn]] void fail(const char* what) {
    // SDL keeps just its latest error, so this must directly follow the call that failed.
    throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

void makeWindow(const char* driver, const std::string& title, Vector2Int size, unsigned flags) {
    // Set before SDL starts, so that it leaves interrupt and terminate signals to the program.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_VideoInit(driver) != 0) fail("There is no display");
    // SDL takes these into account when it creates the window, so they come before it.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    state.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                                    size.y, SDL_WINDOW_OPENGL | flags);
    if (!state.window) fail("There is no window");
    state.context = SDL_GL_CreateContext(state.window);
    if (!state.context) fail("There is no OpenGL ES 3");
}

void take(const SDL_Event& event, Window::News& news) {
    switch (event.type) {
        case SDL_QUIT: news.closed = true; break;
        case SDL_APP_LOWMEMORY: news.memoryIsLow = true; break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                // Asks for pixels; on a dense display the event's own numbers may be smaller.
                SDL_GL_GetDrawableSize(state.window, &state.size.x, &state.size.y);
            }
            break;
        default: break;
    }
}

}  // namespace

void Window::open(const std::string& title, Vector2Int size) {
    if (state.context) throw std::logic_error("A window opens before anything is drawn");
    makeWindow(nullptr, title, size, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    SDL_GL_SetSwapInterval(0);  // the frame keeps its own time
    SDL_GL_GetDrawableSize(state.window, &state.size.x, &state.size.y);
    state.isOpen = true;
}

void Window::close() {
    if (state.isOpen) SDL_HideWindow(state.window);
    state.isOpen = false;
}

bool Window::isOpen() { return state.isOpen; }

Vector2Int Window::size() { return state.size; }

void Window::size(Vector2Int size) {
    // An open window decides its size itself; without one, this is what size() reports.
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

Window::News Window::listen() {
    News news;
    if (!state.isOpen) return news;
    SDL_Event event;
    while (SDL_PollEvent(&event)) take(event, news);
    // Read from the window's present state, so it holds in each call while the window is
    // minimised, unlike closed, which tells of events from this call.
    news.hidden = SDL_GetWindowFlags(state.window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
    return news;
}

void Window::needGraphics() {
    // The 64 by 64 stays out of state.size, and isOpen stays false, so show() and listen() do
    // nothing.
    if (!state.context) makeWindow("offscreen", "", {64, 64}, SDL_WINDOW_HIDDEN);
}

bool Window::hasGraphics() { return state.context != nullptr; }

void Window::show() {
    if (state.isOpen) SDL_GL_SwapWindow(state.window);
}
