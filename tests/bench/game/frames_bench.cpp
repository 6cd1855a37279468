// Frames of the running game, with and without drawing, and the frames in which a level starts.

#include "bench.h"
#include "engine/canvas/user_input.h"
#include "features/flow/level/level_progress.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/modes/special_levels/special_level_creation.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/challenge_records.h"
#include "play/results.h"

namespace {

// Both the number of iterations and the script of a run: drag lifts the finger in the last of
// these frames, and the sliding runs send off a snake at the first and at the middle one.
// Iterations must stay equal to it, or the finger is never lifted.
constexpr int Frames = 90;

// Sends off the first snake that has a free way and stops there. If none can leave, nothing
// happens.
void letOneLeave() {
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        SnakeController& snake = *entity.snake().SnakeController;
        if (snake.canLeave()) return snake.TryMovingForward(true);
    }
}

void drag(int frame) {
    // The finger swings between 280 and 680 down the middle of the 540 wide picture: it starts at
    // 480, is near 680 at frame 16, and needs about 63 frames for a full swing.
    const Vector2 finger{270, 480 + 200 * std::sin(float(frame) * 0.1f)};
    const InputEvent::Kind kind = frame == 0            ? InputEvent::PointerDown
                                  : frame == Frames - 1 ? InputEvent::PointerUp
                                                        : InputEvent::PointerMove;
    UserInput::put({.kind = kind, .position = finger});
}

// What happens in each frame is told its number. A driver prepares itself in the first ones that it draws.
void run(benchmark::State& state, const std::string& name, const std::function<void(int)>& happen) {
    const bool draws = state.range(1) != 0;
    // Drawn without calling happen, so the measured frames still begin with number 0.
    bench::Meter(draws).frame();
    bench::Meter meter(draws);
    int frame = 0;
    // The action runs inside the metered frame, so what it sets off is part of the time.
    for (auto _ : state) state.SetIterationTime(meter.frame([&] { happen(frame++); }));
    meter.report(state, name + std::to_string(state.range(0)));
}

void restingLevel(benchmark::State& state) {
    Player player;
    bench::goToLevel(player, int(state.range(0)));
    run(state, "resting", [](int) {});
}

void slidingSnakes(benchmark::State& state) {
    Player player;
    bench::goToLevel(player, int(state.range(0)));
    run(state, "sliding", [](int frame) {
        // True at frames 0 and 45 of 90, which gives the first snake time to slide before the
        // second starts.
        if (frame % (Frames / 2) == 0) letOneLeave();
    });
}

void scrollingMap(benchmark::State& state) {
    Player player;
    bench::goHome(player, int(state.range(0)));
    run(state, "map", drag);
}

void scrollingAdventure(benchmark::State& state) {
    Player player;
    bench::goHome(player, int(state.range(0)));
    AdventureModeService::openMap();
    // The opening of the map passes here, before the measuring starts.
    player.wait(2);
    run(state, "adventure", drag);
}

// Its level is a row of the hard list.
void slidingInChallenge(benchmark::State& state) {
    Player player;
    bench::goHome(player, 45);
    game().CreateEntity().AddStartChallenge(int(state.range(0)), ChallengeDifficulty::Hard);
    player.wait(2);
    run(state, "challenge", [](int frame) {
        if (frame % (Frames / 2) == 0) letOneLeave();
    });
}

// The last level in space is the fullest.
void turningInSpace(benchmark::State& state) {
    Player player;
    bench::goToLevel(player, 5);
    // The level type is set before the level is made. The list is counted from 0, so its last
    // level is size - 1; the benchmark's own level argument is 0 and only names the picture.
    game().ReplaceLevelType(LevelKind::Plexen3D);
    CreatePlexen3DLevel(int(Configs::Plexen3DLevels->Levels.size()) - 1);
    player.wait(2);
    run(state, "space", drag);
}

// The time is that of the longest frame.
void levelStart(benchmark::State& state) {
    Player player;
    bench::goToLevel(player, 5);
    bench::Meter meter(state.range(1) != 0);
    for (auto _ : state) {
        // StartLevel gets one less than the argument: 100 asks for 99, and the picture is called
        // start100. The five frames after it are included because the work of a start can fall
        // into them as well.
        double longest = meter.frame([&] { LevelService::StartLevel(int(state.range(0)) - 1); });
        for (int frame = 0; frame < 5; ++frame) longest = std::max(longest, meter.frame());
        state.SetIterationTime(longest);
    }
    meter.report(state, "start" + std::to_string(state.range(0)));
}

// Names the two arguments that run and levelStart read: range(0) is the level, or what stands for
// it, and range(1) is whether to draw.
void usual(benchmark::internal::Benchmark* each) {
    each->ArgNames({"level", "draws"})->UseManualTime()->Unit(benchmark::kMillisecond);
}

// Fixed pairs instead of a product: 100 and 299 without drawing, 120 and 280 with it. One
// iteration, so that each time is that of a single start.
BENCHMARK(levelStart)
    ->Apply(usual)
    ->Args({100, 0})
    ->Args({299, 0})
    ->Args({120, 1})
    ->Args({280, 1})
    ->Iterations(1);
BENCHMARK(restingLevel)->Apply(usual)->ArgsProduct({{12, 100}, {0, 1}})->Iterations(Frames);
// Four levels with and without drawing make eight benchmarks of 90 frames each.
BENCHMARK(slidingSnakes)->Apply(usual)->ArgsProduct({{1, 48, 100, 299}, {0, 1}})->Iterations(Frames);
BENCHMARK(turningInSpace)->Apply(usual)->ArgsProduct({{0}, {0, 1}})->Iterations(Frames);
BENCHMARK(scrollingMap)->Apply(usual)->ArgsProduct({{45}, {0, 1}})->Iterations(Frames);
BENCHMARK(scrollingAdventure)->Apply(usual)->ArgsProduct({{45}, {0, 1}})->Iterations(Frames);
BENCHMARK(slidingInChallenge)->Apply(usual)->ArgsProduct({{38}, {0, 1}})->Iterations(Frames);

}  // namespace
