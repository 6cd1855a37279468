// A full board: forty snakes of sixty points. Ten of them slide.

#include <benchmark/benchmark.h>

#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "scenes.h"

namespace {

// Owns one benchmark's scene. The constructor ends with three frames, so the work of building the
// scene falls before the timed loop, and the destructor empties the world so that the next
// benchmark doesn't measure leftovers.
struct Board {
    std::vector<BenchSnake> snakes;

    Board() {
        for (int i = 0; i < 40; ++i) snakes.emplace_back(i);
        auto& trap = SceneObject::create("trap").add<SphereCollider>();
        trap.isTrigger(true);
        for (int i = 0; i < 3; ++i) frame();
    }
    ~Board() { World::clear(); }

    // One engine step without drawing. The order matters: physics and behaviours may move things,
    // so splines and their meshes are rebuilt last, in the same frame.
    static void frame() {
        PhysicsWorld::advance(PhysicsWorld::stepTime());
        World::step();
        World::lateStep();
        Spline::rebuildChanged();
        SplineMesh::rebuildChanged();
    }
};

void restingBoard(benchmark::State& state) {
    Board board;
    for (auto _ : state) Board::frame();
}
BENCHMARK(restingBoard)->Unit(benchmark::kMicrosecond);

void tenSnakesSlide(benchmark::State& state) {
    Board board;
    for (auto _ : state) {
        for (std::size_t i = 0; i < 10; ++i) {
            BenchSnake& snake = board.snakes[i];
            // Half a unit an iteration: from 200 it still goes to 200.5, and then back to 0, so
            // the snakes keep changing however many iterations run.
            snake.slid = snake.slid > 200 ? 0 : snake.slid + 0.5;
            snake.place();
        }
        Board::frame();
    }
}
BENCHMARK(tenSnakesSlide)->Unit(benchmark::kMicrosecond);

void tenSnakesWiggle(benchmark::State& state) {
    Board board;
    float offset = 0;
    // Done once before the timing, because the loop writes to offsets[0] and needs an entry there.
    for (std::size_t i = 0; i < 10; ++i) board.snakes[i].body.offsets.emplace_back();
    for (auto _ : state) {
        // Climbs by 0.05 and drops to -0.5 once it has passed 0.5, so each iteration has a new
        // bend to rebuild.
        offset = offset > 0.5f ? -0.5f : offset + 0.05f;
        for (std::size_t i = 0; i < 10; ++i) {
            board.snakes[i].body.offsets[0].offset = {offset, 0};
            board.snakes[i].path.rebuild();
        }
        Board::frame();
    }
}
BENCHMARK(tenSnakesWiggle)->Unit(benchmark::kMicrosecond);

// What a tap asks: is somebody on top, who is ahead, and how far does the path go then?
void tap(benchmark::State& state) {
    Board board;
    BenchSnake& snake = board.snakes[20];
    for (auto _ : state) {
        // The rays below look for Resting only, so the snake's own colliders must leave that layer
        // or they would count as lying on top.
        for (Collider* collider : snake.path.object().allBelow<Collider>()) collider->object().layer(Moving);
        int above = 0;
        for (int i = 0; i < 100; ++i) {
            const Ray up{snake.path.at(i * 0.01 * snake.body.clipTo()).position, Up};
            if (PhysicsWorld::castRay(up, maskOf(Resting))) ++above;
        }
        benchmark::DoNotOptimize(above);
        snake.path.append({{400, 80, 14}});
        benchmark::DoNotOptimize(snake.path.length());
        // Takes the appended point off again, so the path doesn't grow with the iterations.
        snake.path.keepFirst(61);
    }
}
BENCHMARK(tap)->Unit(benchmark::kMicrosecond);

}  // namespace
