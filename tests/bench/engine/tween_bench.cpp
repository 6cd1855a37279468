#include <benchmark/benchmark.h>

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/world.h"

// One step of many tweens, as in a screen full of motion.
static void tweens(benchmark::State& state) {
    for (int i = 0; i < state.range(0); ++i) {
        Tween::moveLocal(SceneObject::create("moved"), {1, 2, 3}, 1).yoyo();
    }
    for (auto _ : state) {
        Clock::beginFrame(1 / 60.);
        Tween::step();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    Tween::stopAll();
    World::clear();
}
BENCHMARK(tweens)->Arg(1)->Arg(1000);
