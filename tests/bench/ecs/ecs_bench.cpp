// What a frame of the game does most: change components that systems watch, and make and destroy entities.
// The context is as wide as the largest of the game, and each run says how often it allocated.
#include <benchmark/benchmark.h>

#include <array>

#include "ecs/common.h"

extern std::size_t allocations;  // of this program so far

static constexpr int Components = 483;

struct NumberRecord : IComponent {
    int Value;
};

class BenchEntity final : public Entity {
public:
    void set(int index, int value) {
        auto& record = CreateComponent<NumberRecord>(index);
        record.Value = value;
        ReplaceComponent(index, &record);
    }
};

static const ContextInfo& benchInfo() {
    static const auto types = [] {
        std::array<ComponentType, Components> all;
        all.fill(componentType<NumberRecord>("Number", "NumberRecord"));
        return all;
    }();
    static const ContextInfo info{"Bench", types};
    return info;
}

struct BenchContext : Context<BenchEntity> {
    BenchContext() : Context(Components, 0, benchInfo()) {}
};

class SumSystem final : public ReactiveSystem<BenchEntity> {
public:
    SumSystem(BenchContext& context, int index)
        : ReactiveSystem(context, {Matcher<BenchEntity>::of(index, benchInfo()).Added()}), index_(index) {}
    long sum = 0;

protected:
    bool Filter(BenchEntity& entity) override { return entity.HasComponent(index_); }
    void Execute(Entities entities) override {
        for (BenchEntity& entity : entities) sum += entity.GetComponent<NumberRecord>(index_).Value;
    }

private:
    const int index_;
};

template <class F>
static void measure(benchmark::State& state, std::int64_t items, F&& run) {
    run();
    run();
    const std::size_t before = allocations;
    for (auto _ : state) run();
    state.counters["allocations"] = double(allocations - before);
    state.counters["each"] = benchmark::Counter(double(state.iterations() * items),
                                                benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}

// One group and one collector watch the component; a reactive system reads it.
static void replaceAndRead(benchmark::State& state) {
    BenchContext context;
    SumSystem system(context, 200);
    std::vector<BenchEntity*> entities;
    for (int i = 0; i < state.range(0); ++i) {
        entities.push_back(&context.CreateEntity());
        for (int index : {7, 200, 410}) entities.back()->set(index, i);
    }
    IExecuteSystem& pass = system;
    measure(state, state.range(0), [&] {
        for (BenchEntity* entity : entities) entity->set(200, 1);
        pass.Execute();
    });
    benchmark::DoNotOptimize(system.sum);
}
BENCHMARK(replaceAndRead)->Arg(1)->Arg(100)->Arg(1000);

// A group for each of three components, as unique accessors and listeners have them.
static void makeAndDestroy(benchmark::State& state) {
    BenchContext context;
    for (int index : {7, 200, 410}) context.GetSingleEntity(index);
    measure(state, 1, [&] {
        BenchEntity& entity = context.CreateEntity();
        for (int index : {7, 200, 410}) entity.set(index, 1);
        entity.Destroy();
    });
}
BENCHMARK(makeAndDestroy);

static void readUnique(benchmark::State& state) {
    BenchContext context;
    context.CreateEntity().set(200, 1);
    long sum = 0;
    measure(state, 1, [&] { sum += context.GetSingleEntity(200)->GetComponent<NumberRecord>(200).Value; });
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(readUnique);
