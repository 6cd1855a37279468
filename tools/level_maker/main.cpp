// Makes levels from recipes: level_maker FOLDER RECIPES...
#include <filesystem>
#include <fstream>
#include <iostream>
#include <limits>
#include <stdexcept>

#include "level_file.h"

namespace {

constexpr int Boards = 24;  // of which the most beautiful one is taken
constexpr int ChoicesOfExtras = 20;
constexpr int WidestBoard = 30;

std::optional<Json> bestOfSome(const Recipe& recipe, Random& random) {
    std::optional<Json> best;
    float most = std::numeric_limits<float>::lowest();
    for (int i = 0; i < Boards; ++i) {
        const Board board(recipe, random);
        if (!board.isComplete() || board.beauty() <= most) continue;
        std::optional<Extras> extras;
        for (int choice = 0; choice < ChoicesOfExtras && !extras; ++choice)
            extras = chooseExtras(recipe, board, random);
        if (!extras) continue;
        best = levelFile(recipe, board, *extras);
        most = board.beauty();
    }
    return best;
}

// A board that is too small for all that it should hold grows.
Json make(Recipe recipe) {
    Random random(recipe.seed);
    for (; recipe.width <= WidestBoard; ++recipe.width, ++recipe.height) {
        if (const std::optional<Json> level = bestOfSome(recipe, random)) return *level;
    }
    throw std::runtime_error("no board holds all of level " + std::to_string(recipe.id));
}

void makeAll(const std::filesystem::path& recipes, const std::filesystem::path& folder) {
    std::ifstream lines(recipes);
    if (!lines) throw std::runtime_error("can't read " + recipes.string());
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line[0] == '#') continue;
        const Recipe recipe(line);
        std::ofstream file(folder / (std::to_string(recipe.id) + ".json"));
        file << make(recipe).text() << "\n";
        if (!file.flush()) throw std::runtime_error("can't write to " + folder.string());
    }
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count < 3) throw std::runtime_error("level_maker FOLDER RECIPES...");
        std::filesystem::create_directories(arguments[1]);
        for (int i = 2; i < count; ++i) makeAll(arguments[i], arguments[1]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "level_maker: " << error.what() << "\n";
        return 1;
    }
}
