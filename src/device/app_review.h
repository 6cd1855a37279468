// The store's wish for a few stars, and the game's own page in the store.
//
// Scripts: "review.request": ready, fail. "review.launch": five stars, not now, fail.
#pragma once

#include <functional>

class AppReview {
public:
    // First ask whether the store would show its prompt, then have it shown. Nobody learns what the player
    // did.
    static void request(std::function<void(bool isReady)> hear);
    static void launch(std::function<void(bool wasShown)> hear);

    // From now on addresses of the store ("market://details?id=…") open a page that the phone shows.
    static void servePages();
};
