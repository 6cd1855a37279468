// A full board: forty snakes of sixty points, each with a collider every two units, as the game lays them.
// Ten of them slide.

#include <benchmark/benchmark.h>

#include "engine/physics.h"
#include "engine/spline_mesh.h"
#include "engine/spline_positioner.h"
#include "engine/world.h"

namespace {

struct Snake {
    Spline& path;
    SplineMesh& body;
    std::vector<SplinePositioner*> riders;
    double length, slid = 0;

    // Winds to and fro over the board.
    explicit Snake(int index)
        : path(SceneObject::create("snake").add<Spline>()), body(path.object().add<SplineMesh>()) {
        // Side by side, each laid half over the next one.
        const Vector3 corner{float(index % 5) * 45, float(index % 2) * 2, float(index / 5) * 9};
        std::vector<SplinePoint> points;
        for (int i = 0; i < 60; ++i) {
            const int row = i / 12, column = row % 2 ? 11 - i % 12 : i % 12;
            points.push_back({corner + Vector3(3.5f * float(column), 0, 3.5f * float(row))});
        }
        path.points(points);
        body.spline(&path);
        length = path.length();
        SceneObject& colliders = SceneObject::create("colliders", &path.object());
        const int count = int(length / 2);
        for (int i = 0; i <= count; ++i) {
            SceneObject& object = SceneObject::create("collider", &colliders);
            object.layer(Layer::Snake);
            object.add<CapsuleCollider>();
            riders.push_back(&object.add<SplinePositioner>());
            riders.back()->spline(&path);
        }
        path.append({corner + Vector3(300, 0, 14)});
        place();
    }

    void place() {
        const double total = path.length(), from = slid / total, to = (slid + length) / total;
        body.clip(from, to);
        for (std::size_t i = 0; i < riders.size(); ++i) {
            riders[i]->place(double(i) / double(riders.size() - 1), from, to);
        }
    }
};

struct Board {
    std::vector<Snake> snakes;

    Board() {
        for (int i = 0; i < 40; ++i) snakes.emplace_back(i);
        auto& trap = SceneObject::create("trap").add<SphereCollider>();
        trap.isTrigger(true);
        for (int i = 0; i < 3; ++i) frame();
    }
    ~Board() { World::clear(); }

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
            Snake& snake = board.snakes[i];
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
    for (std::size_t i = 0; i < 10; ++i) board.snakes[i].body.offsets.emplace_back();
    for (auto _ : state) {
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
    Snake& snake = board.snakes[20];
    for (auto _ : state) {
        for (Collider* collider : snake.path.object().allBelow<Collider>())
            collider->object().layer(Layer::MovingSnake);
        int above = 0;
        for (int i = 0; i < 100; ++i) {
            const Ray up{snake.path.at(i * 0.01 * snake.body.clipTo()).position, Up};
            if (PhysicsWorld::castRay(up, maskOf(Layer::Snake))) ++above;
        }
        benchmark::DoNotOptimize(above);
        snake.path.append({{400, 80, 14}});
        benchmark::DoNotOptimize(snake.path.length());
        snake.path.keepFirst(61);
    }
}
BENCHMARK(tap)->Unit(benchmark::kMicrosecond);

}  // namespace
