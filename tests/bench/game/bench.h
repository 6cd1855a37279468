// Times the real game, as it is shipped, in a picture of 540 by 960 pixels.
//
//     game_bench [--window] [--pictures=FOLDER] [--benchmark_filter=...]
//
// Times are the processor's, of all threads together: they hold on a busy machine, and say what one core
// would need. With --window every frame also goes to a window; --pictures keeps what each benchmark ended
// with. LANGUAGE_SHOWN and SIZE_SHOWN in the environment choose another language and window.
#pragma once

#include <benchmark/benchmark.h>

#include "play/player.h"

namespace bench {

// Both close whatever the game puts before the player there.
void goHome(Player& player, int level);
void goToLevel(Player& player, int level);

// With --pictures, keeps the screen under that name.
void keepPicture(const std::string& name);

// Frames and what they cost.
class Meter {
public:
    explicit Meter(bool draws) : draws_(draws) {}

    // One frame of the game, which begins with the action. Answers its seconds.
    double frame(const std::function<void()>& action = {});
    void report(benchmark::State& state, const std::string& name) const;

private:
    bool draws_;
    int frames_ = 0, drawn_ = 0, mostCalls_ = 0;
    std::int64_t mostTriangles_ = 0;
    double longest_ = 0, mainThread_ = 0, wall_ = 0;
};

}  // namespace bench
