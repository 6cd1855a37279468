/*
 * Starts the game for the benchmarks and measures its frames. The main function fixes the random
 * seeds and the clock, starts the engine, waits until the game stands at home or in a level, and
 * only then runs the benchmarks, which share that one running game. They move it about with goHome
 * and goToLevel, and pass their frames through a Meter, whose report fills the counters and keeps
 * a picture.
 */
#include "bench.h"

#include <ctime>

#include "device/device.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "engine/render/drawing.h"
#include "features/economy/rewards/booster_service.h"
#include "features/game/start_game.h"
#include "features/meta/grabber/grabber_service.h"
#include "framework/helpers/collections.h"
#include "framework/helpers/random_service.h"
#include "play/map.h"
#include "play/whole/sight.h"
#include "publisher/publisher_ids.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/modal_zunder_view.h"

// Set once by main before the benchmarks run. While it is empty, keepPicture does nothing.
static std::string pictureFolder;

static double secondsOf(clockid_t clock) {
    timespec time;
    ::clock_gettime(clock, &time);
    // 2 s and 500000000 ns give 2.5.
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Each round asks for everything to close and then lets the game run for a second, as closing may
// take frames or bring up something new. After twelve rounds it gives up, so a modal that stays
// can't hang the run.
static void closeAll(Player& player) {
    Grabber::GrabberService::Instance().Stop();
    if (game().isAdventureNavigationMenu()) SagaMapService::GoToMainMenu();
    ModalService& modals = ModalService::Instance();
    for (int round = 0; round < 12 && modals.HasAnyModalUi(); ++round) {
        modals.CloseAllModals(ModalCategory::ModalPopup);
        modals.CloseAllPopups();
        modals.CloseAllScreens();
        player.wait(1);
    }
}

// Closes before the move, so nothing stands in its way, and again after it, for what the arrival
// brings up.
void bench::goHome(Player& player, int level) {
    closeAll(player);
    saga::goHome(player, level);
    closeAll(player);
}

void bench::goToLevel(Player& player, int level) {
    closeAll(player);
    game().isMainMenu(false);
    results::goTo(player, level);
    closeAll(player);
}

void bench::keepPicture(const std::string& name) {
    if (!pictureFolder.empty()) Engine::picture(pictureFolder + "/" + name + ".png");
}

// Counters and clocks only grow, so the cost of a frame is the difference between before and
// after. The result is processor time of the whole process; the main thread's share and the wall
// time are kept apart for the report.
double bench::Meter::frame(const std::function<void()>& action) {
    const int calls = Gpu::drawCalls();
    const std::int64_t triangles = Gpu::triangles();
    const double start = secondsOf(CLOCK_PROCESS_CPUTIME_ID);
    const double ownStart = secondsOf(CLOCK_THREAD_CPUTIME_ID);
    // Subtracts the start here and adds the end below: 100.00 and 100.02 leave 0.02 more in the
    // sum.
    wall_ -= secondsOf(CLOCK_MONOTONIC);
    if (action) action();
    Engine::frame(1.0 / 60);
    if (draws_) {
        // With a window the engine draws by itself, but for frames that it hurries through.
        if (!Window::isOpen())
            Drawing::refresh();
        else if (Gpu::drawCalls() == calls)
            Drawing::frame();
        // Comes before the clocks are read, so that its cost belongs to this frame.
        Gpu::finish();
    }
    wall_ += secondsOf(CLOCK_MONOTONIC);
    mainThread_ = std::max(mainThread_, secondsOf(CLOCK_THREAD_CPUTIME_ID) - ownStart);
    // A window is drawn now and then whatever is measured.
    if (!draws_ && Gpu::drawCalls() > calls) return 0;
    const double seconds = secondsOf(CLOCK_PROCESS_CPUTIME_ID) - start;
    ++frames_;
    if (Gpu::drawCalls() > calls) ++drawn_;
    mostCalls_ = std::max(mostCalls_, Gpu::drawCalls() - calls);
    mostTriangles_ = std::max(mostTriangles_, Gpu::triangles() - triangles);
    longest_ = std::max(longest_, seconds);
    return seconds;
}

// With drawing it divides by the frames and the wall time, so at least one frame must have been
// measured: 90 frames in 1.5 s give a wall_fps of 60.
void bench::Meter::report(benchmark::State& state, const std::string& name) const {
    state.counters["longest_ms"] = longest_ * 1000;
    if (draws_) {
        state.counters["triangles"] = double(mostTriangles_);
        state.counters["calls"] = mostCalls_;
        state.counters["drawn"] = double(drawn_) / frames_;
        state.counters["longest_main_ms"] = mainThread_ * 1000;
        state.counters["wall_fps"] = frames_ / wall_;
    }
    keepPicture(name);
}

int main(int count, char** arguments) {
    // Takes the benchmark library's own flags out of the arguments, which leaves ours for the loop
    // below.
    benchmark::Initialize(&count, arguments);
    // The same happens in every run, so that its pictures can be compared.
    for (Random* random :
         {&Random::global(), &RandomService::App, &RandomService::View, &RandomService::Game})
        random->seed(1);
    // Lives until main returns, so its folder outlasts the engine that keeps data there.
    const Profile profile;
    EngineOptions options{.contentFolder = CONTENT_FOLDER,
                          .dataFolder = profile.folder(),
                          .width = 540,
                          .height = 960,
                          .hasWindow = false};
    for (const std::string_view argument : std::span(arguments + 1, arguments + count)) {
        if (argument == "--window") options.hasWindow = true;
        if (argument.starts_with("--pictures=")) pictureFolder = argument.substr(argument.find('=') + 1);
    }
    // Set before the engine starts, so that the start already sees the fixed date.
    Clock::source(std::make_shared<SteppedClock>(DateTime(2026, 3, 2, 9, 0, 0, 0, DateKind::Universal)));
    Engine::start(options, Device::phone());
    publisherIds() = {};  // no server has a part in what is measured
    for (const BoosterType type : GetAllValues<BoosterType>()) BoosterService::SetTutorialShown(type);
    startGame();
    Player player;
    player.waitUntil([] { return saga::isHome() || LevelService::IsPlayingLevel(); });
    sight::prepareForPictures();
    player.wait(3);
    Drawing::refresh();
    benchmark::RunSpecifiedBenchmarks();
    Engine::stop();
}
