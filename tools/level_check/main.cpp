// Plays levels through, with the real board and its physics, and says what it takes to solve them:
//
//     level_check FOLDERS... [--table]
//
// Every level is played twice: once as well as possible, which needs a tap a snake, and once by somebody who
// taps at random and doesn't think. Both must be able to win.
#include <algorithm>
#include <ctime>
#include <filesystem>
#include <iostream>

#include "../level_stage/level_stage.h"
#include "components/coilvane.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/world.h"
#include "features/levels/level_reader.h"
#include "features/obstacles/hazard.h"
#include "features/snakes/snake_controller.h"

namespace {

struct Result {
    int snakes = 0;
    int moves = 0;   // of somebody who sees everything
    int rounds = 0;  // how often somebody had to wait for others
    int freeAtStart = 0;
    int randomTaps = 0;
    bool isSolved = false;
};

// In time of the processor, which others may need as well.
struct Slowest {
    double milliseconds = 0;
    std::string level;

    template <class F>
    void measure(const std::string& name, F&& work) {
        const std::clock_t start = std::clock();
        work();
        const double took = double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
        if (took > milliseconds) milliseconds = took, level = name;
    }
};
Slowest slowestLoad, slowestTap;

// Slides take no time worth mentioning, so that a hundred levels take seconds. In space a snake is gone once
// it has faded, so nobody may skip the place where that is seen.
void hurry(const LevelStage& stage) {
    for (SnakeController* snake : stage.remaining())
        snake->MovementConfig.Speed = stage.type == "Plexen3D" ? 600 : 20'000;
}

void settle(LevelStage& stage) {
    const auto& moving = stage.contexts.coilvane.GetGroup(CoilvaneMatcher::SnakeMoving());
    for (int i = 0; i < 3 || (i < 500 && moving.count() > 0); ++i) stage.frame();
}

// Nobody lies on it, which counts on a board only, and its way leads out or into a tube first.
bool mayLeave(SnakeController& snake) {
    RayHit ahead;
    const bool isBlocked = snake.CheckBlockedSnake(ahead);
    if (isBlocked && !Contexts::sharedInstance().coilvane.isPlexen3DEnabled()) return false;
    const RayHit tube = snake.CheckForwardHit(maskOf(Layer::Tube)).hit;
    return !ahead || (tube && tube.distance < ahead.distance);
}

// Whoever sees everything lets a trap, an arm or a ball pass first, and then goes at the usual speed. What
// hasn't come near for a whole round never does.
void waitForGap(LevelStage& stage, const SnakeController& snake) {
    const std::vector<HazardTouch*> dangers = World::findAll<HazardTouch>();
    if (dangers.empty()) return;
    const Vector3 head = snake.HeadTransform().position(), ahead = normalized(snake.GetLookDirection());
    const auto isNear = [&](const HazardTouch* danger) {
        const Vector3 way = danger->object().toWorld(danger->get<Collider>()->center()) - head;
        const float along = dot(way, ahead);
        return along > 0 && length(way - ahead * along) < 3;
    };
    constexpr double Round = 20, Blink = 0.05;
    bool wasNear = false;
    for (double time = 0; time < Round; time += Blink) {
        const bool isAnyNear = std::ranges::any_of(dangers, isNear);
        if (wasNear && !isAnyNear) return;
        wasNear = isAnyNear;
        stage.frame(Blink);
    }
}

bool isGone(const SnakeController& snake) { return snake.SnakeEntity()->isSnakeOutOfScreen(); }

Result check(LevelStage& stage, const std::string& name) {
    Result result;
    slowestLoad.measure(name, [&] {
        const std::shared_ptr<LevelConfig> level = loadLevel(name);
        stage.type = level->Size.y > 0 ? "Plexen3D" : "Normal";
        stage.show(level);
    });
    if (World::findAll<HazardTouch>().empty()) hurry(stage);
    result.snakes = int(stage.remaining().size());
    while (!stage.remaining().empty()) {
        std::vector<SnakeController*> snakes = stage.remaining();
        std::erase_if(snakes, [](SnakeController* snake) { return !mayLeave(*snake); });
        const int before = result.moves;
        for (SnakeController* snake : snakes) {
            waitForGap(stage, *snake);
            slowestTap.measure(name, [&] { snake->TryMovingForward(true); });
            settle(stage);
            if (snake->SnakeEntity()->isSnakeDead()) return result;
            if (isGone(*snake)) {
                ++result.moves;
            } else {  // somebody lies behind its tube; who sees everything wouldn't have tapped it
                snake->TryMovingForward(true);
                settle(stage);
            }
        }
        if (result.moves == before) return result;
        if (result.rounds++ == 0) result.freeAtStart = result.moves;
    }

    // Some things punish those who don't think; without them nobody gets stuck.
    Random random(1);
    const std::shared_ptr<LevelConfig> harmless = loadLevel(name);
    harmless->Bombs.clear();
    harmless->Traps.clear();
    harmless->Propellers.clear();
    harmless->SpikeBalls.clear();
    for (const CarnivoreConfig& snake : std::exchange(harmless->Carnivores, {}))
        harmless->Snakes.push_back(snake);
    stage.show(harmless);
    hurry(stage);
    const int patience = 60 * result.snakes;
    while (!stage.remaining().empty() && result.randomTaps++ < patience) {
        const std::vector<SnakeController*> snakes = stage.remaining();
        random.pick(snakes)->TryMovingForward(true);
        settle(stage);
    }
    result.isSolved = stage.remaining().empty();
    return result;
}

int checkAll(const std::vector<std::string>& folders, bool wantsTable) {
    std::set<int> names;
    for (const std::string& folder : folders) {
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.path().extension() == ".json") names.insert(std::stoi(file.path().stem().string()));
        }
    }
    EngineOptions options;
    options.hasWindow = false;
    options.contentFolder = CONTENT_FOLDER;
    options.dataFolder = std::filesystem::temp_directory_path() / "level_check";
    Engine::start(options);
    int unsolved = 0;
    {
        LevelStage stage;
        stage.show(loadLevel(std::to_string(*names.begin())));  // reads what all levels need
        if (wantsTable) std::cout << "level\tsnakes\tmoves\tdepth\tfree\trandom taps\n";
        for (const int name : names) {
            const Result r = check(stage, std::to_string(name));
            if (wantsTable) {
                std::cout << name << "\t" << r.snakes << "\t" << r.moves << "\t" << r.rounds << "\t"
                          << r.freeAtStart << "\t" << r.randomTaps << "\n";
            }
            if (r.isSolved && r.moves == r.snakes) continue;
            std::cerr << "Level " << name << " can't be solved\n";
            ++unsolved;
        }
    }
    Engine::stop();
    std::cout << names.size() - std::size_t(unsolved) << " of " << names.size() << " levels are solved; "
              << "loading takes up to " << slowestLoad.milliseconds << " ms (" << slowestLoad.level
              << "), a tap " << slowestTap.milliseconds << " ms (" << slowestTap.level << ")\n";
    return unsolved || names.empty();
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count < 2) return std::cerr << "level_check FOLDERS... [--table]\n", 2;
        std::vector<std::string> folders(arguments + 1, arguments + count);
        const bool wantsTable = std::erase(folders, "--table");
        return checkAll(folders, wantsTable);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
