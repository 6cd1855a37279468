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

#include "board.h"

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
            std::sscanf(word.c_str(), "length=%d-%d", &recipe.shortest, &recipe.longest) == 2 ||
            std::sscanf(word.c_str(), "tangle=%f", &recipe.tangle) == 1 ||
            std::sscanf(word.c_str(), "tubes=%d", &recipe.tubes) == 1 ||
            std::sscanf(word.c_str(), "frozen=%d", &recipe.frozen) == 1;
        if (!isKnown) throw std::runtime_error("no recipe knows " + word);
    }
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

// The middle of what lies there comes to the origin. Snakes are numbered as they can leave. Items end with a
// comma each, the last ones too, which the game's reader allows.
class Writer {
public:
    Writer(std::ostream& out, const Recipe& recipe, const Board& board) : out_(out) {
        Step low{1000, 1000}, high{-1000, -1000};
        for (const LaidSnake& snake : board.snakes()) {
            for (const auto& [at, isArch] : snake.nodes) {
                low = {std::min(low.x, at.x), std::min(low.y, at.y)};
                high = {std::max(high.x, at.x), std::max(high.y, at.y)};
            }
        }
        middleX_ = float(low.x + high.x) / 2;
        middleY_ = float(low.y + high.y) / 2;
        out << "{\"ID\":" << recipe.id << ",\"Size\":{\"x\":" << Spacing * float(high.x - low.x)
            << ",\"y\":0,\"z\":" << Spacing * float(high.y - low.y) << "},\"Snakes\":[";
        const std::vector<LaidSnake>& snakes = board.snakes();
        for (std::size_t i = snakes.size(); i-- > 0;) {
            if (snakes[i].ice == 0) snake(snakes[i], snakes.size() - i);
        }
        out << "],\"FrozenSnakes\":[";
        for (std::size_t i = snakes.size(); i-- > 0;) {
            if (snakes[i].ice > 0) snake(snakes[i], snakes.size() - i);
        }
        out << "],\"Tubes\":[";
        for (const LaidSnake& snake : snakes) {
            if (snake.tube) tube(*snake.tube);
        }
        out << "]}\n";
    }

private:
    void snake(const LaidSnake& snake, std::size_t id) {
        out_ << "\n{\"ID\":" << id << ",\"Color\":" << snake.color;
        if (snake.ice > 0) out_ << ",\"IceCount\":" << snake.ice;
        out_ << ",\"Points\":[";
        for (std::size_t i = snake.nodes.size(); i-- > 0;) {
            const auto& [at, isArch] = snake.nodes[i];
            point(float(at.x), isArch ? ArchHeight : 0, float(at.y));
        }
        out_ << "]},";
    }

    // Rises over the body between its ends.
    void tube(const LaidSnake::Tube& tube) {
        out_ << "\n{\"Points\":[";
        for (const float along : {0.0f, 0.25f, 0.75f, 1.0f}) {
            point(std::lerp(float(tube.entry.x), float(tube.exit.x), along),
                  along > 0 && along < 1 ? TubeHeight : 0,
                  std::lerp(float(tube.entry.y), float(tube.exit.y), along));
        }
        out_ << "]},";
    }

    void point(float x, float height, float y) {
        char text[60];
        std::snprintf(text, sizeof text, "\"%.2f,%.2f,%.2f\",", double(Spacing * (x - middleX_)),
                      double(height), double(Spacing * (y - middleY_)));
        out_ << text;
    }

    std::ostream& out_;
    float middleX_, middleY_;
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
                Writer(file, recipe, board);
                if (!file.flush()) throw std::runtime_error("can't write to " + folder.string());
            }
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "level_maker: " << error.what() << "\n";
        return 1;
    }
}
