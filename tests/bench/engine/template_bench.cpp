/*
 * Times how long a popup template takes to become live objects. The template is written as JSON
 * text, handed to Content as if it were a file, loaded once, and instantiated in each iteration.
 */
#include "engine/scene/template.h"

#include <benchmark/benchmark.h>

#include "../../engine/content.h"
#include "engine/common.h"

namespace {

struct BenchText : Behaviour {
    std::string text = "A text that is too long for a small string";
    int size = 40;
    float spacing = 0, outline = 2;
    Color color;
    bool isBold = false;
    FIELDS(Behaviour, text, size, spacing, outline, color, isBold)
};
struct BenchPopup : Behaviour {
    std::vector<Ref<BenchText>> Texts;
    FIELDS(Behaviour, Texts)
};

// Under half a millisecond for a popup of thirty objects.
void instantiatePopup(benchmark::State& state) {
    std::string children;
    // The same key 29 times and a comma after the last: the reader has to keep repeated children
    // and accept that comma. With the popup itself that makes thirty objects.
    for (int i = 0; i < 29; ++i) children += R"("Text": {"BenchText": {}, "rect": "top 700x60"},)";
    const Content content(
        Content::Files{{"templates/Popup.json", R"({"BenchPopup": {}, "children": {)" + children + "}}"}});
    const auto popup = AssetLibrary::load<Template>("Popup");
    for (auto _ : state) {
        SceneObject& copy = popup->instantiate();
        // Clearing away the copy stays out of the time, and without it the world would grow with
        // each iteration.
        state.PauseTiming();
        copy.destroy();
        World::bury();
        state.ResumeTiming();
    }
}
BENCHMARK(instantiatePopup)->Unit(benchmark::kMicrosecond);

}  // namespace
