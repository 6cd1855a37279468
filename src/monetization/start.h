// What the start of the application does for advertisements and purchases, step by step. None of it waits
// long for the world outside.
#pragma once

#include "engine/core/task.h"

void createAds();
Task<> showAppOpenAds();  // the player may see one while the game still loads
Task<> startAds();
void createIapService();
Task<> openStore();  // one attempt; after a failure it goes on trying by itself
