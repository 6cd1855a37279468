// Bonus levels, bosses and levels in space are one family. What tells them apart stands in one row each;
// their start, their displays, their popups and their reports all read it.
#pragma once

#include <cstdint>
#include <span>
#include <string>

class CustomLevelProvider;

// How a special level is lost, and what the popup says and does then.
struct SpecialLevelLoss {
    // Snakes that are caught come before any other reason.
    bool (*areSnakesCaught)();
    std::string (*caughtTitle)(), (*caughtOffer)();

    bool raisesPrice = true;  // of the next way on in the same try

    bool isReportedBeforeAd = false;  // or else as the player leaves
    void (*leave)();
};

struct SpecialLevelKind {
    const char* kind;               // a LevelKind
    std::string name;               // for advertisements and events
    const char* coinSource;         // for reports of coins
    const char *hud, *offer;        // templates; the offer is that between normal levels
    const char* scenery = nullptr;  // a template that stands behind a level without a board

    std::string (*title)(const std::string& number);
    std::int32_t (*played)();  // how many were won
    void (*setPlayed)(std::int32_t);
    void (*request)();  // the one that is due
    bool (*create)(std::int32_t row);
    std::int32_t (*offeredReward)();  // none where it depends on the play
    std::int32_t (*earnedReward)();   // of the level just played
    bool (*needsVideo)();             // to be played at all
    bool (*hasMultiplierBar)();
    std::int32_t (*movesAllowed)() = nullptr;  // in the level just played; none without such a limit
    std::int32_t firstOffer = 0;               // the number from which analytics counts the offers
    SpecialLevelLoss loss;

    static std::span<const SpecialLevelKind> all();
    static const SpecialLevelKind& of(std::string_view kind);  // throws for any other

    bool isPlayed() const;
    // Builds the level of that row. One that can't be played gives way to what would come after it.
    void start(std::int32_t row) const;

    void reportOffer(bool isAccepted) const;
    void reportEnd(const std::string& result) const;  // "complete", "fail" or "quit"
    // An event of this kind's own, such as "extra_time", about the level being played. The log knows it by
    // the operation's name.
    void report(const char* operation, const std::string& event) const;
};
