/*
 * Measures how long a canvas of two hundred elements takes to prepare, at rest and with one row
 * moving.
 */
#include <benchmark/benchmark.h>

#include "scenes.h"

namespace {

// What a full screen costs each frame besides the drawing itself.
void screenOfTwoHundred(benchmark::State& state) {
    UiCanvas& sheet = benchScreen();
    SceneObject& canvas = sheet.object();
    const bool moves = state.range(0) != 0;
    float place = 0;
    for (auto _ : state) {
        // The place grows with every pass, so that each one brings a real change of position.
        if (moves) canvas.children()[3]->rect()->anchoredPosition({place += 1, 0});
        UiRect::tellResized();
        benchmark::DoNotOptimize(sheet.prepare());
    }
    canvas.destroy();
    World::bury();
}
BENCHMARK(screenOfTwoHundred)->ArgName("moves")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
