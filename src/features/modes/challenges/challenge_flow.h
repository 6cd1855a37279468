// The ways into a challenge and out of it, whichever button the player takes.
//
// From the tap until the level is asked for, an entity carries ChallengeStarting and further taps come to
// nothing. What was tapped is noted at once, so the start outlives the card and a change of tabs.
#pragma once

#include "engine/canvas/picture.h"
#include "ui/views/zunder_view.h"

struct ChallengeFlow {
    static void openScreen();  // on the normal challenges

    static void play(const GameEntity& challenge);
    // These cost a life, or a video where there are no lives.
    static void playAgain(const GameEntity& challenge);
    static void retry(const GameEntity& challenge);

    static void markAsLost();  // the one being played, unless it was completed before
    static void leave();       // for the screen, with the map or the normal level behind it
};

// Covers the change from the screen to the board.
class ChallengeFadeView final : public ZunderView {
public:
    static constexpr float Lifting = 0.35f;  // seconds from its end until the board stands there

    Ref<Picture> Image;
    FIELDS(ZunderView, Image)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
};
