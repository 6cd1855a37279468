// What analytics and crash reports may know of the player. Whoever was never asked has agreed.
#pragma once

struct VimbelConsentService {
    static bool analyticsOptIn();
    static bool crashlyticsOptIn();
    static bool AdjustOptIn();
};

// Tells both services of the player's choices, when they have come up.
void applyAnalyticsConsent();
// Lets the publisher find the player in both, and says in crash reports which networks' code was on board.
void introduceToAnalytics();
