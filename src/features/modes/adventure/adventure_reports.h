// What analytics learns of adventures. Their levels go into the same funnel as normal ones, under a
// progression of their own for each adventure. All of it is about the adventure and the level that are
// current.
#pragma once

struct AdventureTracking {
    static void TrackAdventureLevelStart(int levelIndex);  // the first one starts the adventure too
    static void TrackAdventureLevelComplete();             // with its moves, where they are counted
    static void TrackAdventureLevelRetry();
    static void TrackAdventureLevelEnd();   // lost, and given up
    static void TrackAdventureLevelQuit();  // left before it was decided

    static void TrackAdventureComplete();
    static void TrackAdventureExpire();
};
