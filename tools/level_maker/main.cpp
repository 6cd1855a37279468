// Makes levels from recipes, on all cores: level_maker FOLDER RECIPES... [--figures]
//
// With --figures it tells of each file of recipes how knotted its boards are.
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <iostream>
#include <stdexcept>

#include "level_file.h"

namespace {

constexpr int Boards = 150;      // tried for one level
constexpr float Growth = 1.02f;  // of a board that didn't hold all that it should
// Extras are drawn this often for one finished board before it is given up for a new one.
constexpr int ChoicesOfExtras = 20;

// One instance gathers the numbers of a whole file of recipes. Boards are added from several
// threads at once, hence the atomics; print runs after makeAll has joined them.
struct Figures {
    std::atomic<int> snakes, crossings, uncrossed, nodes, slanted;

    void add(const Board& board) {
        constexpr float Slant = 0.259f;  // the sine of 15 degrees
        for (int i = 0; i < int(board.snakes().size()); ++i) {
            ++snakes;
            crossings += board.crossingsOf(i);
            uncrossed += board.crossingsOf(i) == 0;
            nodes += board.snake(i).size();
            for (int node = 0; node < board.snake(i).size(); ++node) {
                const Vector2 direction = directionAt(board.snake(i).nodes, node);
                // The smaller part of a unit vector is the sine of its angle to the nearest axis:
                // 10 degrees give 0.17 and don't count, 45 degrees give 0.71 and do.
                slanted += std::min(std::abs(direction.x), std::abs(direction.y)) > Slant;
            }
        }
    }
    void print(const std::string& name) const {
        // Knots in space aren't counted, so a file with nothing else would divide by zero here.
        if (snakes == 0) return;
        std::printf("%s: %.2f crossings a snake, %.1f %% with none, %.0f %% of the length slanted\n",
                    name.c_str(), double(crossings) / snakes, 100.0 * uncrossed / snakes,
                    100.0 * slanted / nodes);
    }
};

// Changes the caller's recipe, so the growth adds up from try to try: a room of 51 becomes 52.02,
// then 53.06. The empty result lets a failing try grow and return in one statement.
std::nullopt_t grow(Recipe& recipe) {
    recipe.room *= Growth;
    return std::nullopt;
}

std::optional<Json> tryToMake(Recipe& recipe, Random& random, Figures& figures) {
    if (recipe.layers > 1) {
        const std::optional<SpaceKnot> knot = knotInSpace(recipe, random);
        if (!knot) return grow(recipe);
        return levelFile(recipe, *knot);
    }
    const Board board(recipe, random);
    if (!board.isComplete() || !board.isKnotted()) return grow(recipe);
    for (int choice = 0; choice < ChoicesOfExtras; ++choice) {
        const std::optional<Extras> extras = chooseExtras(recipe, board, random);
        if (!extras) continue;
        figures.add(board);
        return levelFile(recipe, board, *extras);
    }
    // The board itself was good, so the next one gets no more room.
    return {};
}

// The recipe is a copy, because failed tries enlarge its room. Each level has its own random
// numbers from its own seed, so it comes out the same whichever thread makes it and whenever.
void make(Recipe recipe, const std::filesystem::path& folder, Figures& figures) {
    Random random(recipe.seed);
    std::optional<Json> level;
    for (int tries = 0; tries < Boards && !level; ++tries) level = tryToMake(recipe, random, figures);
    if (!level) throw std::runtime_error("no board holds all of level " + std::to_string(recipe.id));
    std::ofstream file(folder / (std::to_string(recipe.id) + ".json"));
    // The flush by endl comes before the test, so a full disk shows here as well as a file that
    // didn't open.
    if (!(file << level->text() << std::endl)) throw std::runtime_error("can't write to " + folder.string());
}

std::vector<Recipe> recipesIn(const std::string& file) {
    std::ifstream lines(file);
    if (!lines) throw std::runtime_error("can't read " + file);
    const auto pictures = std::filesystem::path(file).parent_path() / "pictures";
    std::vector<Recipe> recipes;
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line[0] == '#') continue;
        Recipe& recipe = recipes.emplace_back(line);
        // A bare name becomes a path beside the file of recipes: "heart" turns into
        // pictures/heart.txt.
        if (!recipe.picture.empty()) recipe.picture = pictures / (recipe.picture + ".txt");
    }
    return recipes;
}

// The threads share one counter, and whoever is done takes the next index, so long levels don't
// hold up a fixed share of the others.
void makeAll(const std::vector<Recipe>& recipes, const std::filesystem::path& folder, Figures& figures) {
    std::atomic<std::size_t> next = 0;
    // The number of cores may be reported as 0. The futures are declared after the counter and so
    // destroyed before it: when a get throws, their destructors still wait for the threads that
    // use it.
    std::vector<std::future<void>> cores(std::max(std::thread::hardware_concurrency(), 1u));
    for (std::future<void>& core : cores) {
        core = std::async(std::launch::async, [&] {
            for (std::size_t i = next++; i < recipes.size(); i = next++) make(recipes[i], folder, figures);
        });
    }
    // An exception from make comes out again here and ends in main.
    for (std::future<void>& core : cores) core.get();
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count < 3) throw std::runtime_error("level_maker FOLDER RECIPES... [--figures]");
        std::vector<std::string> files(arguments + 2, arguments + count);
        // The flag has to leave the list, or it would be opened as a file of recipes.
        const bool wantsFigures = std::erase(files, "--figures");
        std::filesystem::create_directories(arguments[1]);
        for (const std::string& file : files) {
            Figures figures;
            makeAll(recipesIn(file), arguments[1], figures);
            if (wantsFigures) figures.print(file);
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "level_maker: " << error.what() << "\n";
        return 1;
    }
}
