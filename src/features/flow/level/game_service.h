// A lost level goes on: whoever died is back, and what killed them is gone.
#pragma once

struct GameService {
    // Gives a move or a life where those are what was lacking.
    static void Revive();

    // The challenge or the boss that is being played, from its beginning and with its limits full again.
    static void RestartChallenge();
    static void RestartBoss();
};
