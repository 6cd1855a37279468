// For tests in which the builder pays: with gems, with money, with a video.
#pragma once

#include "device/ad_mediation.h"
#include "engine/canvas/scroll_area.h"
#include "play/console.h"
#include "play/taptobuild/builder.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"

namespace building {

// On an empty board, once videos and prices are there.
inline void enterToShop(Player& player, int level = 1) {
    plainBoard();
    enter(player, level);
    player.wait(2);
}

inline void setBalance(Currency currency, const BigInteger& amount) { SetCurrency(currency, amount); }
inline std::int64_t tickets() { return balance(Currency::Ticket); }
inline std::int64_t stamina() { return balance(Currency::Stamina); }

// And waits until what it opens has arrived and answers.
inline void press(Player& player, std::string_view name) {
    player.tap(name);
    player.wait(0.7);
}

// The button of a cell, scrolled into sight.
inline void pressIn(Player& player, std::string_view cellName, std::string_view button = "Button") {
    const SceneObject* cell = player.find(cellName);
    ASSERT_TRUE(cell) << cellName;
    if (ScrollArea* list = cell->getAbove<ScrollArea>()) list->show(*cell->rect());
    player.tap(cell->below(button)->rect()->screenRect().center());
    player.wait(0.7);
}

inline bool isEntryShown(Player& player, std::string_view name) {
    const SceneObject* entry = player.find(name);
    return entry && entry->child("Content")->active();
}

inline void sitThroughVideo(Player& player) {
    player.wait(1);
    ASSERT_TRUE(player.waitUntil([] { return !AdMediation::onScreen(); }, 60));
    player.wait(1);
}

// The device's date jumps; no frame passes.
inline void skipSeconds(double seconds) {
    const DateTime now = Clock::utcNow();
    const auto clock =
        std::make_shared<SteppedClock>(now + TimeSpan::ofSeconds(seconds), Clock::zoneOffset(now));
    clock->seconds = Clock::monotonicSeconds() + 1;
    Clock::source(clock);
}

}  // namespace building
