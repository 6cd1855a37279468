// What the next start would find if the game were killed now. What belongs together must be there together,
// whatever the frame:
//
//     player.tap("ClaimButton");
//     const auto both = [](const Kept& kept) { return kept.text("Gems") + " " + kept.text("Videos"); };
//     EXPECT_THAT(keptWithin(player, 3, both), ElementsAre("10 3", "20 2"));
#pragma once

#include "engine/base/save_file.h"
#include "play/results.h"

class Kept {
public:
    std::string text(const std::string& key) const {
        const auto found = values_.find(key);
        return found == values_.end() ? "" : found->second.text;
    }
    int number(const std::string& key) const { return std::atoi(text(key).c_str()); }
    // With those that the next start pays.
    std::string coins() const {
        return toText(number("Game.Currency.GC") + number("Game.CurrencyOwed.Promised") +
                      number("Game.CurrencyOwed.UnderWay"));
    }

private:
    const SaveFile::Values values_ = SaveFile().loaded();
};

// The states that follow each other in so many seconds.
inline std::vector<std::string> keptWithin(Player& player, double seconds,
                                           const std::function<std::string(const Kept&)>& describe) {
    std::vector<std::string> states{describe(Kept())};
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
        player.wait(1.0 / 60);
        if (const std::string state = describe(Kept()); state != states.back()) states.push_back(state);
    }
    return states;
}
