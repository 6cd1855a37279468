#include "engine/engine.h"

#include <chrono>
#include <cstdlib>
#include <thread>

#include "device/device.h"
#include "device/phone_screen.h"
#include "engine/asset_library.h"
#include "engine/clock.h"
#include "engine/drawing.h"
#include "engine/files.h"
#include "engine/inbox.h"
#include "engine/physics.h"
#include "engine/preferences.h"
#include "engine/sound.h"
#include "engine/spline_mesh.h"
#include "engine/tween.h"
#include "engine/ui_canvas.h"
#include "engine/user_input.h"
#include "engine/wait.h"
#include "engine/window.h"
#include "engine/world.h"

using RealClock = std::chrono::steady_clock;

static bool quitting = false;
static bool paused = false;
static bool away = false;       // the window is hidden or closed
static bool leaving = false;    // the last frame before that
static bool wasPaused = false;  // by somebody else, when that happened
static int frameRate = 60;
static int hurriedFrames = 0;

// Where this system keeps what belongs to one player.
static std::string ownDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::string(data) + "/coilvane";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/coilvane";
}

void Engine::start(const EngineOptions& options) {
    AssetLibrary::contentFolder(options.contentFolder);
    Files::folder(options.dataFolder.empty() ? ownDataFolder() : options.dataFolder);
    Preferences::load();
    Clock::restart();
    Speaker::start(options.hasWindow);
    Device::start(options.hasWindow);
    quitting = paused = away = false;
    const Vector2Int size{options.width, options.height};
    options.hasWindow ? Window::open(options.title, size) : Window::size(size);
}

// What the last click began must reach the saved values, so one more frame runs, without input or drawing,
// before everyone hears of the pause.
static void leave() {
    UserInput::forget();
    leaving = true;
    Engine::frame(0);
    leaving = false;
    away = true;
    wasPaused = paused;
    Engine::pause(true);
    World::focus(false);
}

static void comeBack() {
    away = false;
    if (!wasPaused) Engine::pause(false);
    World::focus(true);
}

static void draw() {
    constexpr auto LongestStill = std::chrono::milliseconds(100);
    static RealClock::time_point lastDrawn;
    if (!Window::isOpen() || (hurriedFrames > 0 && RealClock::now() - lastDrawn < LongestStill)) return;
    Drawing::frame();
    lastDrawn = RealClock::now();
}

void Engine::hurry() { hurriedFrames = 3; }

void Engine::frame(double seconds) {
    // The phone lives on while the game rests: an advertisement ends, and the game goes on.
    if (!away) Device::step(seconds);
    paused ? Clock::rest(seconds) : Clock::beginFrame(seconds);

    // 1. What came from outside: system events, then pointer and keys, then results from other threads.
    const Window::News news = leaving ? Window::News() : Window::listen();
    if (news.memoryIsLow) World::memoryIsLow();
    if (away && !news.hidden) comeBack();
    UiCanvas::fitAll();
    if (!paused) {
        if (!leaving) UserInput::deliver();
        PhoneScreen::hearBackKey();
        Inbox::deliver();
        // 2. Physics, with its contacts.
        PhysicsWorld::advance(Clock::delta());
        // 3. First-run hooks, then every behaviour's step; the game's systems run inside one of them.
        World::step();
        // 4. Routines, tasks, tweens, delayed calls; then the tasks that waited for a tween.
        Wait::step();
        Tween::step();
        Wait::resumeWoken();
        // 5. Late steps, then splines that changed.
        World::lateStep();
        Spline::rebuildChanged();
        SplineMesh::rebuildChanged();
        // 6. Layout and drawing.
        UiRect::tellResized();
        if (!leaving) draw();
        Speaker::step(seconds);
    } else if (!away && PhoneScreen::coversGame()) {
        UserInput::deliver();
        PhoneScreen::hearBackKey();
        UiRect::tellResized();
        draw();
    }
    // 7. The end of what was destroyed in this frame.
    World::bury();
    if (!paused) Wait::finishFrame();
    Preferences::step(seconds);

    if (news.closed) quit();
    if (news.hidden && !away) leave();
}

void Engine::run() {
    auto last = RealClock::now();
    while (!quitting) {
        const auto now = RealClock::now();
        frame(std::chrono::duration<double>(now - last).count());
        last = now;
        if (hurriedFrames > 0)
            --hurriedFrames;
        else
            std::this_thread::sleep_until(now + std::chrono::microseconds(1'000'000 / frameRate));
    }
    stop();
}

void Engine::stop() {
    if (!away) leave();
    World::quit();
    Preferences::saveNow();
    Speaker::stop();
    World::clear();
    Tween::stopAll();
    Wait::stopAll();
    Window::close();
}

void Engine::quit() { quitting = true; }
bool Engine::isQuitting() { return quitting; }

bool Engine::picture(const std::string& file) { return Drawing::picture().writeFile(file); }

void Engine::pause(bool pause) {
    if (paused == pause) return;
    paused = pause;
    if (pause) UserInput::forget();
    World::pause(pause);
    Speaker::pause(pause);
    if (pause) Preferences::saveNow();  // a phone may end a paused game without another word
}
bool Engine::isPaused() { return paused; }

int Engine::targetFrameRate() { return frameRate; }
void Engine::targetFrameRate(int framesPerSecond) { frameRate = framesPerSecond; }
