// A whole frame of the engine besides the drawing itself: forty snakes and a screen of two hundred elements.

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "engine/engine.h"
#include "scenes.h"

// Counts the calls of the operator new below, which the default array form uses too. Over-aligned
// allocations don't pass through it.
static std::size_t allocations = 0;

void* operator new(std::size_t size) {
    ++allocations;
    // malloc(0) may return null, which would look like a lack of memory here.
    if (void* const memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

static void wholeFrame(benchmark::State& state) {
    std::vector<BenchSnake> snakes;
    for (int i = 0; i < 40; ++i) snakes.emplace_back(i);
    UiCanvas& screen = benchScreen();
    const auto frame = [&] {
        // Only the first snakes slide, none or ten of the forty; the others lie still.
        for (std::size_t i = 0; i < std::size_t(state.range(0)); ++i) {
            BenchSnake& snake = snakes[i];
            // Goes back to 0 after 200.5, well within the stretch of more than 260 units that
            // BenchSnake appends to its path.
            snake.slid = snake.slid > 200 ? 0 : snake.slid + 0.5;
            snake.place();
        }
        Engine::frame(1 / 60.);
        benchmark::DoNotOptimize(screen.prepare());
    };
    // These frames make the allocations of the first passes, so that the count taken next leaves
    // them out.
    for (int i = 0; i < 10; ++i) frame();
    const std::size_t before = allocations;
    for (auto _ : state) frame();
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    World::clear();
}
BENCHMARK(wholeFrame)->ArgName("sliding")->Arg(0)->Arg(10)->Unit(benchmark::kMicrosecond);
