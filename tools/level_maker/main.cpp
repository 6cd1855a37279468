// Makes levels from recipes: level_maker FOLDER RECIPES...
//
// A recipe is a line: the level's number, its seed, how many snakes it has, and whatever differs from what
// that many snakes usually get. "41 7 14 tangle=0.9 board=11x14". The same line always makes the same level.
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <stdexcept>

#include "extras.h"

namespace {

constexpr float Spacing = 3.5f;  // between two nodes: a neighbour lies right before a snake that looks at it
constexpr float ArchHeight = 3.3f;  // of the point over the body that is crossed
constexpr float TubeHeight = 5;
constexpr int Tries = 12;  // boards of which the most beautiful one is taken

Recipe readRecipe(const std::string& line) {
    std::istringstream words(line);
    Recipe recipe;
    if (!(words >> recipe.id >> recipe.seed >> recipe.snakes) || recipe.snakes < 1)
        throw std::runtime_error("a recipe begins with number, seed and snakes: " + line);
    const float size = float(recipe.snakes);
    recipe.shortest = 5;
    recipe.longest = 7 + recipe.snakes / 4;
    recipe.tangle = std::min(1.0f, 0.35f + size * 0.04f);
    recipe.width = int(std::lround(std::sqrt(size * 6.2f + 16)));
    recipe.height = int(std::lround(float(recipe.width) * 1.25f));
    for (std::string word; words >> word;) {
        const bool isKnown =
            std::sscanf(word.c_str(), "board=%dx%d", &recipe.width, &recipe.height) == 2 ||
            std::sscanf(word.c_str(), "layers=%d", &recipe.layers) == 1 ||
            std::sscanf(word.c_str(), "length=%d-%d", &recipe.shortest, &recipe.longest) == 2 ||
            std::sscanf(word.c_str(), "tangle=%f", &recipe.tangle) == 1 ||
            std::sscanf(word.c_str(), "tubes=%d", &recipe.tubes) == 1 ||
            std::sscanf(word.c_str(), "keys=%d", &recipe.keys) == 1 ||
            std::sscanf(word.c_str(), "ice=%d", &recipe.ice) == 1 ||
            std::sscanf(word.c_str(), "glue=%d", &recipe.glue) == 1 ||
            std::sscanf(word.c_str(), "bombs=%d", &recipe.bombs) == 1 ||
            std::sscanf(word.c_str(), "hungry=%d", &recipe.hungry) == 1 ||
            std::sscanf(word.c_str(), "gems=%d", &recipe.gems) == 1 ||
            std::sscanf(word.c_str(), "traps=%d", &recipe.traps) == 1 ||
            std::sscanf(word.c_str(), "propellers=%d", &recipe.propellers) == 1 ||
            std::sscanf(word.c_str(), "balls=%d", &recipe.balls) == 1;
        if (!isKnown) throw std::runtime_error("no recipe knows " + word);
    }
    if (recipe.traps + recipe.propellers + recipe.balls > 1)
        throw std::runtime_error("only one thing may move between the snakes: " + line);
    return recipe;
}

// The most beautiful of some boards. A board that is too small for its snakes grows.
Board make(Recipe recipe) {
    Random random(recipe.seed);
    for (;; ++recipe.width, ++recipe.height) {
        Board best(recipe, random);
        for (int i = 1; i < Tries; ++i) {
            Board other(recipe, random);
            if (other.beauty() > best.beauty()) best = std::move(other);
        }
        if (best.isComplete()) return best;
        if (recipe.width > 100)
            throw std::runtime_error("no board holds the snakes of level " + std::to_string(recipe.id));
    }
}

// Drawn anew until all of it finds a place.
Extras decorate(const Recipe& recipe, const Board& board) {
    Random random(recipe.seed);
    for (int i = 0; i < 100; ++i) {
        Extras extras(recipe, board, random);
        if (extras.isComplete(recipe)) return extras;
    }
    throw std::runtime_error("level " + std::to_string(recipe.id) +
                             " has no room for all that it should hold");
}

// The middle of what lies there comes to the origin. Snakes are numbered as they can leave.
class Writer {
public:
    Writer(std::ostream& out, const Recipe& recipe, const Board& board, const Extras& extras)
        : out_(out), snakes_(board.snakes()) {
        Step low{1000, 1000, 1000}, high = -low;
        for (const LaidSnake& snake : snakes_) {
            for (const auto& [at, isArch] : snake.nodes) {
                low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.layer, at.layer)};
                high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.layer, at.layer)};
            }
        }
        middleX_ = float(low.x + high.x) / 2;
        middleY_ = float(low.y + high.y) / 2;
        middleLayer_ = float(low.layer + high.layer) / 2;
        out << "{\"ID\":" << recipe.id << ",\"Size\":{\"x\":" << Spacing * float(high.x - low.x)
            << ",\"y\":" << Spacing * float(high.layer - low.layer)
            << ",\"z\":" << Spacing * float(high.y - low.y) << "}";

        std::vector<int> ordinary, carrying;
        for (int i = int(snakes_.size()) - 1; i >= 0; --i) {
            const bool isFrozen = std::ranges::find(extras.ice, i, &Extras::Ice::snake) != extras.ice.end();
            const bool isHungry = std::ranges::find(extras.hungry, i) != extras.hungry.end();
            if (!isFrozen && !isHungry) ordinary.push_back(i);
            if (snakes_[std::size_t(i)].tube) carrying.push_back(i);
        }
        list("Snakes", ordinary, [&](int i) { snake(i); });
        list("Carnivores", extras.hungry, [&](int i) { snake(i); });
        list("FrozenSnakes", extras.ice, [&](const Extras::Ice& ice) {
            out_ << "\"IceCount\":" << ice.layers << ",";
            snake(ice.snake);
        });
        list("Tubes", carrying, [&](int i) { tube(*snakes_[std::size_t(i)].tube, idOf(i)); });
        list("SnakeLocks", extras.locks, [&](const Extras::Lock& it) { lock(it); });
        list("Glues", extras.glues, [&](const Extras::Glue& glue) {
            out_ << "\"SnakeIdRight\":" << idOf(glue.right.snake)
                 << ",\"RightPositionerPercent\":" << placeOf(glue.right)
                 << ",\"SnakeIdLeft\":" << idOf(glue.left.snake)
                 << ",\"LeftPositionerPercent\":" << placeOf(glue.left);
        });
        list("Bombs", extras.bombs, [&](const Extras::Bomb& bomb) {
            out_ << "\"BombSnakeId\":" << idOf(bomb.snake) << ",\"NumberOfTicks\":" << bomb.ticks
                 << ",\"Percent\":0.5";
        });
        list("Gems", extras.gems, [&](const Extras::Gem& gem) {
            out_ << "\"GemSnakeId\":" << idOf(gem.snake) << ",\"GemType\":" << gem.kind << ",\"Percent\":0.5";
        });
        list("Traps", extras.traps, [&](const std::vector<Step>& path) {
            out_ << "\"NodeCount\":2,\"Initial\":1,\"Speed\":20,\"Delays\":[2,3],";
            track(path);
        });
        list("Propellers", extras.propellers, [&](Step hub) {
            out_ << "\"ArmSize\":0.75,\"RotationTime\":2,\"Position\":{\"x\":"
                 << Spacing * (float(hub.x) - middleX_)
                 << ",\"y\":0,\"z\":" << Spacing * (float(hub.y) - middleY_) << "}";
        });
        const std::vector rounds(std::size_t(recipe.balls), around(low, high));
        list("SpikeBalls", rounds, [&](const std::vector<Step>& path) { track(path); });
        out << "}\n";
    }

private:
    template <class Items, class F>
    void list(const char* name, const Items& items, F&& write) {
        if (items.empty()) return;
        out_ << ",\"" << name << "\":[";
        for (const auto& item : items) {
            out_ << (&item == &items.front() ? "\n{" : ",\n{");
            write(item);
            out_ << "}";
        }
        out_ << "]";
    }

    int idOf(int snake) const { return int(snakes_.size()) - snake; }
    // On a body, from its tail to its head.
    float placeOf(const Extras::Glue::End& end) const {
        return 1 - float(end.node) / float(snakes_[std::size_t(end.snake)].nodes.size() - 1);
    }

    void snake(int index) {
        const LaidSnake& snake = snakes_[std::size_t(index)];
        out_ << "\"ID\":" << idOf(index) << ",\"Color\":" << snake.color << ",\"Points\":[";
        for (std::size_t i = snake.nodes.size(); i-- > 0;) {
            const auto& [at, isArch] = snake.nodes[i];
            place(float(at.x), isArch ? ArchHeight : Spacing * (float(at.layer) - middleLayer_), float(at.y));
            out_ << (i ? "," : "]");
        }
    }

    // A ball rolls around all snakes, so that each way out is free for most of its round.
    static std::vector<Step> around(Step low, Step high) {
        std::vector<Step> path;
        const int left = low.x - 1, right = high.x + 1, bottom = low.y - 1, top = high.y + 1;
        for (int x = left; x < right; ++x) path.push_back({x, bottom});
        for (int y = bottom; y < top; ++y) path.push_back({right, y});
        for (int x = right; x > left; --x) path.push_back({x, top});
        for (int y = top; y > bottom; --y) path.push_back({left, y});
        return path;
    }

    void track(const std::vector<Step>& path) {
        out_ << "\"Points\":[";
        for (const Step& at : path) {
            place(float(at.x), 0, float(at.y));
            out_ << (&at == &path.back() ? "]" : ",");
        }
    }

    // Rises over the body between its ends.
    void tube(const LaidSnake::Tube& tube, int id) {
        out_ << "\"ID\":" << id << ",\"Points\":[";
        for (const float along : {0.0f, 0.25f, 0.75f, 1.0f}) {
            place(std::lerp(float(tube.entry.x), float(tube.exit.x), along),
                  along > 0 && along < 1 ? TubeHeight : 0,
                  std::lerp(float(tube.entry.y), float(tube.exit.y), along));
            out_ << (along < 1 ? "," : "]");
        }
    }

    // A rope across the body, from the ground on one side to the other.
    void lock(const Extras::Lock& lock) {
        static constexpr std::pair<float, float> Rope[] = {
            {-2.4f, -0.4f}, {-1.5f, 1.2f}, {0, 1.7f}, {1.5f, 1.2f}, {2.4f, -0.4f}};
        const std::vector<LaidSnake::Node>& nodes = snakes_[std::size_t(lock.held)].nodes;
        const Step at = nodes[std::size_t(lock.node)].at;
        const bool runsUp = nodes[std::size_t(lock.node) - 1].at.x == at.x;
        out_ << "\"ID\":" << idOf(lock.held) << ",\"LockSnakesIds\":[" << idOf(lock.held)
             << "],\"KeySnakeId\":" << idOf(lock.key) << ",\"Position\":";
        place(float(at.x), 0, float(at.y));
        out_ << ",\"Points\":[";
        for (const auto& [side, height] : Rope) {
            point(runsUp ? side : 0, height, runsUp ? 0 : side);
            out_ << (side < 2 ? "," : "]");
        }
    }

    void place(float x, float height, float y) {
        point(Spacing * (x - middleX_), height, Spacing * (y - middleY_));
    }
    void point(float x, float y, float z) {
        char text[60];
        std::snprintf(text, sizeof text, "\"%.2f,%.2f,%.2f\"", double(x), double(y), double(z));
        out_ << text;
    }

    std::ostream& out_;
    const std::vector<LaidSnake>& snakes_;
    float middleX_, middleY_, middleLayer_;
};

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count < 3) throw std::runtime_error("level_maker FOLDER RECIPES...");
        const std::filesystem::path folder = arguments[1];
        std::filesystem::create_directories(folder);
        for (int i = 2; i < count; ++i) {
            std::ifstream recipes(arguments[i]);
            for (std::string line; std::getline(recipes, line);) {
                if (line.empty() || line[0] == '#') continue;
                const Recipe recipe = readRecipe(line);
                const Board board = make(recipe);
                std::ofstream file(folder / (std::to_string(recipe.id) + ".json"));
                Writer(file, recipe, board, decorate(recipe, board));
                if (!file.flush()) throw std::runtime_error("can't write to " + folder.string());
            }
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "level_maker: " << error.what() << "\n";
        return 1;
    }
}
