#include <benchmark/benchmark.h>

#include "engine/common.h"
#include "engine/layouts.h"
#include "engine/picture.h"
#include "engine/ui_canvas.h"

namespace {

// Two hundred elements in twenty rows: what a full screen costs each frame besides the drawing itself.
void screenOfTwoHundred(benchmark::State& state) {
    SceneObject& canvas = SceneObject::create("canvas");
    auto& sheet = canvas.add<UiCanvas>();
    canvas.add<ColumnLayout>();
    for (int i = 0; i < 20; ++i) {
        SceneObject& row = SceneObject::create("row", &canvas);
        row.add<UiRect>();
        row.add<RowLayout>();
        for (int j = 0; j < 9; ++j) {
            SceneObject& item = SceneObject::create("item", &row);
            item.add<UiRect>().sizeDelta({80, 80});
            item.add<Picture>();
        }
    }
    const bool moves = state.range(0) != 0;
    float place = 0;
    for (auto _ : state) {
        if (moves) canvas.children()[3]->rect()->anchoredPosition({place += 1, 0});
        UiRect::tellResized();
        benchmark::DoNotOptimize(sheet.prepare());
    }
    canvas.destroy();
    World::bury();
}
BENCHMARK(screenOfTwoHundred)->ArgName("moves")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
