// What stands around the levels and may ask for the player at any time. A test that is about something else
// plays without these; it names those that it wants:
//
//     Profile profile({"SagaMap", "League"});
//     Profile profile(Extras::all());               // the game as it is shipped
#pragma once

#include <set>
#include <string>

struct Extras {
    using Names = std::set<std::string>;

    static Names all();
    // Between the start of the engine and that of the game.
    static void switchOffAllBut(const Names& wanted);
};
