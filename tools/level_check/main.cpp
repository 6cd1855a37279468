// Plays levels through, with the real board and its physics, and says what it takes to solve them:
//
//     level_check FOLDERS... [--table] [--share 1/4]
//
// Every level is played three times. Somebody who knows the solution taps each snake once, in the order of
// their numbers, and needs no quicker finger than anybody has. Then, without what kills, somebody frees all
// that can leave, round after round, which tells how deep the knot is; and somebody taps at random, who must
// not get stuck either. Several checks side by side each take their share of the levels.
#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <iostream>

#include "../level_stage/level_stage.h"
#include "allowances.h"
#include "components/coilvane.h"
#include "components/game.h"
#include "device/device.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_kind.h"
#include "features/shared/levels/level_reader.h"
#include "forecast.h"

namespace {

struct Figures {
    int snakes = 0;
    int moves = 0;   // of somebody who knows the solution
    int rounds = 0;  // how often somebody had to wait for others
    int freeAtStart = 0;
    int randomTaps = 0;
    int bumps = 0;  // until its most patient bomb goes off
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
        if (took > milliseconds) {
            milliseconds = took;
            level = name;
        }
    }
};
Slowest slowestLoad, slowestTap;

class Check {
public:
    Check(LevelStage& stage, std::string name) : stage_(stage), name_(std::move(name)) {}

    // Throws with what is wrong.
    Figures run() {
        solve();
        playInRounds();
        playAtRandom();
        return figures_;
    }

private:
    void solve() {
        slowestLoad.measure(name_, [&] { show(load()); });
        figures_.snakes = int(stage_.remaining().size());
        for (const BombConfig& bomb : stage_.contexts.coilvane.currentLevelConfig().Value->Bombs)
            figures_.bumps = std::max(figures_.bumps, bomb.NumberOfTicks);
        const Forecast forecast(stage_);
        if (forecast.isCalm())
            hurry();
        else
            show(load());
        frames_ = 0;
        for (int id = 1; id <= figures_.snakes && !stage_.contexts.game.isLevelComplete(); ++id) {
            SnakeController* const numbered = stage_.snake(id);
            if (!numbered)
                throw std::runtime_error("its snakes aren't numbered from 1: there is no " +
                                         std::to_string(id));
            SnakeController& snake = *numbered;
            if (isGone(snake)) continue;  // glued to the one before it
            const std::optional<int> moment = forecast.safeFrame(snake, frames_);
            if (!moment) throw std::runtime_error("snake " + std::to_string(id) + " finds no fair gap");
            while (frames_ < *moment) frame();
            slowestTap.measure(name_, [&] { tap(snake); });
            settle();
            if (!isGone(snake)) throw std::runtime_error("snake " + std::to_string(id) + " can't leave");
            ++figures_.moves;
        }
    }

    void playInRounds() {
        showHarmless();
        while (!stage_.remaining().empty()) {
            std::vector<SnakeController*> snakes = stage_.remaining();
            std::erase_if(snakes, [](SnakeController* snake) { return !snake->canLeave(); });
            int freed = 0;
            for (SnakeController* snake : snakes) {
                push(*snake);
                if (isGone(*snake)) ++freed;
            }
            if (freed == 0) throw std::runtime_error("nobody is free");
            if (figures_.rounds++ == 0) figures_.freeAtStart = freed;
        }
    }

    void playAtRandom() {
        showHarmless();
        Random random(1);
        while (!stage_.remaining().empty()) {
            if (++figures_.randomTaps > 60 * figures_.snakes)
                throw std::runtime_error("taps can end in a knot");
            const std::vector<SnakeController*> snakes = stage_.remaining();
            push(*random.pick(snakes));
        }
    }

    std::shared_ptr<LevelConfig> load() const {
        const std::shared_ptr<LevelConfig> level = loadLevel(name_);
        if (!level) throw std::runtime_error("it can't be read");
        return level;
    }

    void show(std::shared_ptr<LevelConfig> level) {
        stage_.type = level->Size.y > 0 ? LevelKind::Plexen3D : LevelKind::Normal;
        stage_.contexts.game.isLevelComplete(false);
        stage_.show(std::move(level));
    }
    bool isInSpace() const { return stage_.type == LevelKind::Plexen3D; }

    void showHarmless() {
        const std::shared_ptr<LevelConfig> level = load();
        level->Bombs.clear();
        level->Traps.clear();
        level->Propellers.clear();
        level->SpikeBalls.clear();
        for (const CarnivoreConfig& snake : std::exchange(level->Carnivores, {}))
            level->Snakes.push_back(snake);
        show(level);
        hurry();
    }

    // Slides take no time worth mentioning, so that a hundred levels take seconds. In space a snake is gone
    // once it has faded, so nobody may skip the place where that is seen.
    void hurry() {
        for (SnakeController* snake : stage_.remaining())
            snake->MovementConfig.Speed = isInSpace() ? 150 : 20'000;
    }

    // In space a player would first turn the knot until the snake is in front.
    void tap(SnakeController& snake) {
        if (isInSpace()) return void(snake.TryMovingForward(true));
        stage_.tap(snake, Forecast::Frame);
        ++frames_;
    }
    void push(SnakeController& snake) {
        snake.TryMovingForward(true);
        settle();
    }

    void frame() {
        stage_.frame(Forecast::Frame);
        ++frames_;
    }
    void settle() {
        const auto& moving = stage_.contexts.coilvane.GetGroup(CoilvaneMatcher::SnakeMoving());
        for (int i = 0; i < 3 || (i < 150 && moving.count() > 0); ++i) frame();
    }

    static bool isGone(const SnakeController& snake) {
        const CoilvaneEntity* entity = snake.SnakeEntity();
        return entity->isSnakeOutOfScreen() && !entity->isSnakeDead();
    }

    LevelStage& stage_;
    const std::string name_;
    Figures figures_;
    int frames_ = 0;  // since the level was shown
};

struct Share {
    int number = 1, of = 1;
};

Share takeShare(std::vector<std::string>& arguments) {
    Share share;
    const auto option = std::ranges::find(arguments, "--share");
    if (option == arguments.end()) return share;
    if (option + 1 == arguments.end() ||
        std::sscanf(option[1].c_str(), "%d/%d", &share.number, &share.of) != 2 || share.of < 1)
        throw std::runtime_error("A share is written as 1/4");
    arguments.erase(option, option + 2);
    return share;
}

std::set<int> levelsIn(const std::vector<std::string>& folders) {
    std::set<int> names;
    for (const std::string& folder : folders) {
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.path().extension() == ".json") names.insert(std::stoi(file.path().stem().string()));
        }
    }
    if (names.empty()) throw std::runtime_error("There are no levels");
    return names;
}

std::size_t countSolved(const std::set<int>& names, bool wantsTable) {
    LevelStage stage;
    stage.show(loadLevel(std::to_string(*names.begin())));  // reads what all levels need
    if (wantsTable) std::cout << "level\tsnakes\tmoves\tdepth\tfree\trandom taps\n";
    std::size_t solved = 0;
    for (const int name : names) {
        try {
            const Figures it = Check(stage, std::to_string(name)).run();
            checkLimits(std::to_string(name), it.moves, it.bumps);
            ++solved;
            if (!wantsTable) continue;
            std::cout << name << "\t" << it.snakes << "\t" << it.moves << "\t" << it.rounds << "\t"
                      << it.freeAtStart << "\t" << it.randomTaps << "\n";
        } catch (const std::runtime_error& error) {
            std::cerr << "Level " << name << ": " << error.what() << "\n";
        }
    }
    return solved;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count < 2 || arguments[1] == std::string_view("--help"))
            throw std::runtime_error("level_check FOLDERS... [--table] [--share 1/4]");
        std::vector<std::string> folders(arguments + 1, arguments + count);
        const bool wantsTable = std::erase(folders, "--table");
        const Share share = takeShare(folders);
        std::set<int> names = levelsIn(folders);
        std::erase_if(names, [&](int name) { return name % share.of != share.number - 1; });

        EngineOptions options;
        options.hasWindow = false;
        options.contentFolder = CONTENT_FOLDER;
        options.dataFolder =
            std::filesystem::temp_directory_path() / ("level_check_" + std::to_string(::getpid()));
        Engine::start(options, Device::phone());
        const std::size_t solved = countSolved(names, wantsTable);
        Engine::stop();
        std::filesystem::remove_all(options.dataFolder);

        std::cout << solved << " of " << names.size() << " levels are solved; loading takes up to "
                  << slowestLoad.milliseconds << " ms (" << slowestLoad.level << "), the frame of a tap "
                  << slowestTap.milliseconds << " ms (" << slowestTap.level << ")\n";
        return solved < names.size();
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
