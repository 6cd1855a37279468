#include "engine/engine.h"

#include <malloc.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/inbox.h"
#include "engine/base/preferences.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/core/wait.h"
#include "engine/physics/physics.h"
#include "engine/platform/window.h"
#include "engine/render/drawing.h"
#include "engine/scene/tween.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/splines/spline_mesh.h"

using RealClock = std::chrono::steady_clock;

static Surroundings* phone = nullptr;
static std::atomic<bool> quitting = false;  // a signal may set it
static bool paused = false;
static bool away = false;       // the window is hidden or closed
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

// Pictures are read through large buffers that come and go, and so are frames drawn in software. Fresh memory
// would cost a good part of the time of both, so what one leaves is kept for the next.
static void keepFreedMemory() {
    constexpr int Kept = 32 << 20, Step = 4 << 20;
    mallopt(M_MMAP_THRESHOLD, Kept);
    mallopt(M_TRIM_THRESHOLD, Kept);
    mallopt(M_TOP_PAD, Step);
}

void Engine::start(const EngineOptions& options, Surroundings& surroundings) {
    keepFreedMemory();
    phone = &surroundings;
    AssetLibrary::contentFolder(options.contentFolder);
    Files::folder(options.dataFolder.empty() ? ownDataFolder() : options.dataFolder);
    if (options.locksDataFolder && !Files::lockFolder())
        throw std::runtime_error("The game is running already, with its progress in " + Files::folder());
    Preferences::load();
    Clock::restart();
    Awareness::forget();
    Speaker::start(options.hasWindow);
    phone->start(options.hasWindow);
    quitting = false;
    paused = away = false;
    const Vector2Int size{options.width, options.height};
    if (options.hasWindow)
        Window::open(options.title, size);
    else
        Window::size(size);
}

static void leave() {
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

// Nobody tells the game that its machine falls asleep. It hears of that afterwards, as if the window had been
// hidden meanwhile.
static void makeUpForSleep() {
    if (!Clock::lookForSleep()) return;
    const bool isHidden = away;
    if (!isHidden) leave();
    Clock::wakeUp();
    if (!isHidden) comeBack();
}

static void draw() {
    constexpr auto LongestStill = std::chrono::milliseconds(100);
    static RealClock::time_point lastDrawn;
    if (!Window::isOpen() || (hurriedFrames > 0 && RealClock::now() - lastDrawn < LongestStill)) return;
    Drawing::frame();
    lastDrawn = RealClock::now();
}

void Engine::hurry() { hurriedFrames = 3; }

// The rules answer what was decided since they ran last, and both are stored together.
static void letRulesAnswer() {
    World::step();
    Preferences::step();
}

void Engine::frame(double seconds) {
    makeUpForSleep();
    // The phone lives on while the game rests: an advertisement ends, and the game goes on.
    if (phone && !away) phone->step(seconds);
    if (paused)
        Clock::rest(seconds);
    else
        Clock::beginFrame(seconds);

    // 1. What came from outside: system events, then pointer and keys, then results from other threads.
    const Window::News news = Window::listen();
    for (const InputEvent& event : news.input) UserInput::put(event);
    if (news.memoryIsLow) World::memoryIsLow();
    if (away && !news.hidden) comeBack();
    UiCanvas::fitAll();
    if (!paused) {
        Speaker::step(seconds);
        UserInput::deliver();
        if (phone) phone->hearBackKey();
        Inbox::deliver();
        // 2. Physics, with its contacts.
        PhysicsWorld::advance(Clock::delta());
        // 3. First-run hooks, then every behaviour's step; the game's systems run inside one of them.
        letRulesAnswer();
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
        Awareness::look(seconds);
        draw();
    } else if (!away && phone && phone->coversGame()) {
        UserInput::deliver();
        phone->hearBackKey();
        UiRect::tellResized();
        Awareness::look(seconds);
        draw();
    }
    // 7. The end of what was destroyed in this frame.
    World::bury();
    if (paused)
        Preferences::step();
    else
        Wait::finishFrame();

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
    makeUpForSleep();
    if (!away) leave();
    World::quit();
    Preferences::close();
    Speaker::stop();
    World::clear();
    Tween::stopAll();
    Wait::stopAll();
    Window::close();
    paused = away = false;
}

void Engine::quit() { quitting = true; }
bool Engine::isQuitting() { return quitting; }

bool Engine::picture(const std::string& file) { return Drawing::picture().writeFile(file); }

void Engine::pause(bool pause) {
    if (paused == pause) return;
    if (pause) {
        UserInput::forget();
        Clock::beginFrame(0);
        letRulesAnswer();
    }
    paused = pause;
    World::pause(pause);
    Speaker::pause(pause);
    if (pause) Preferences::saveNow();  // a phone may end a paused game without another word
}
bool Engine::isPaused() { return paused; }

void Engine::targetFrameRate(int framesPerSecond) { frameRate = framesPerSecond; }
