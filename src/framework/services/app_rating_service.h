// Asks the player to rate the game.
#pragma once

#include <functional>
#include <string>

#include "engine/core/task.h"

// The store's page of this game or of another one.
void OpenPlayStore(std::string_view appId);

class AppRatingService {
public:
    // The game has asked by itself once; nobody needs to ask again.
    bool IsAppRated() const;

    // The player wants to: the game's page in the store opens. The trigger says where he said so.
    void RateUserInitiated(const std::string& trigger);
    // The game wants him to: the store shows its own small dialog. Where it can't, its page may open instead.
    // The call comes when all that is over, whatever the player did.
    void RateOrganically(const std::string& trigger, bool doStoreFallback,
                         std::function<void()> onComplete = {});
    void UpdateApp() { openStore(); }

private:
    Task<> review(bool doStoreFallback, std::function<void()> onComplete);
    void openStore();
};
