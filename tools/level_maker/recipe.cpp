/*
 * Reads a recipe from its line: three numbers first, then words of the form name=value in any
 * order. The constructor hands the words to readWord one by one, and what no word mentions keeps
 * its default. It throws for a word that can't be read, and at the end for settings that don't go
 * together.
 */
#include "recipe.h"

#include <cstdio>
#include <map>
#include <sstream>
#include <stdexcept>

namespace {

// Names lead to members, so a further plain count needs just an entry here.
const std::map<std::string, int Recipe::*> Counts{
    {"layers", &Recipe::layers},         {"tubes", &Recipe::tubes}, {"traps", &Recipe::traps},
    {"propellers", &Recipe::propellers}, {"balls", &Recipe::balls}, {"keys", &Recipe::keys},
    {"doublekeys", &Recipe::doubleKeys}, {"ice", &Recipe::ice},     {"glue", &Recipe::glue},
    {"bombs", &Recipe::bombs},           {"gems", &Recipe::gems},   {"hungry", &Recipe::hungry}};

const std::map<std::string, Bends> BendsByName{{"square", Bends::Square}, {"curled", Bends::Curled}};

// False for an unknown name as well as for a value that doesn't fit; the constructor makes an
// exception of either.
bool readWord(const std::string& word, Recipe& recipe) {
    const std::size_t sign = word.find('=');
    if (sign == std::string::npos) return false;
    const std::string name = word.substr(0, sign);
    const char* value = word.c_str() + sign + 1;
    if (Counts.contains(name)) return std::sscanf(value, "%d", &(recipe.*Counts.at(name))) == 1;
    if (name == "room") return std::sscanf(value, "%f", &recipe.room) == 1;
    // Both ends are needed: "length=15" is refused.
    if (name == "length") return std::sscanf(value, "%d-%d", &recipe.shortest, &recipe.longest) == 2;
    if (name == "tangle") return std::sscanf(value, "%f", &recipe.tangle) == 1;
    // The constructor divides by the fold, so 0 must not get through.
    if (name == "fold") return std::sscanf(value, "%d", &recipe.fold) == 1 && recipe.fold > 0;
    if (name == "picture") return !(recipe.picture = value).empty();
    if (name != "bends" || !BendsByName.contains(value)) return false;
    recipe.bends = BendsByName.at(value);
    return true;
}

}  // namespace

Recipe::Recipe(const std::string& line) {
    std::istringstream words(line);
    if (!(words >> id >> seed >> snakes) || snakes < 1)
        throw std::runtime_error("a recipe begins with number, seed and snakes: " + line);
    for (std::string word; words >> word;) {
        if (!readWord(word, *this)) throw std::runtime_error("no recipe knows " + word);
    }
    // 14 snakes with fold=3 leave 2 over and are refused; 15 make three groups of 5.
    if (snakes % fold > 0) throw std::runtime_error("each fold needs as many snakes: " + line);
    if (fold == 4) throw std::runtime_error("four likenesses may make a hooked cross: " + line);
    if (balls > 0 && glue > 0)
        throw std::runtime_error("a ball would run over a glued pair that rests in its track: " + line);
}
