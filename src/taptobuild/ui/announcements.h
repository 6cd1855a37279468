// What the mode tells of its own accord comes one after the other: words over the board, and windows.
//
//     announcements().window([] { CreateGamePopup("GiftPopup"); });
//
// A word waits while a window stands over the board, another word or the clouds between two boards. A window
// waits, besides, until the finger has rested for a moment, so that it comes between no two taps. What the
// player opens himself waits for nobody. He may have bought something there, so an offer looks again whether
// it still holds when its turn comes.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

class Announcements {
public:
    using Tell = std::function<void()>;

    void word(Tell show) { waiting_.push_back({false, std::move(show)}); }
    void window(Tell open) { waiting_.push_back({true, std::move(open)}); }
    void step();  // each frame
    void clear() { waiting_.clear(); }

private:
    struct Waiting {
        bool isWindow;
        Tell tell;
    };

    std::vector<Waiting> waiting_;
    double disturbedAt_ = 0;
};

// Those of the open mode.
Announcements& announcements();

class AnnouncementsFeature final : public Feature {
public:
    AnnouncementsFeature();
};

}  // namespace TapToBuild
