// What the player has brought in, kept between runs.
#pragma once

class LtvManager {
public:
    static float LifeTimeRevenue();     // of advertisements
    static float IapLifetimeRevenue();  // of purchases
    static bool IsBuyer();              // whatever the player paid in this run, or more than nothing before
    static int ConversionValue();       // -1 until there is one

    static void UpdateRevenue(float revenue);
    static void UpdateIAPRevenue(float revenue);
    static void UpdateConversionValue(int value);
};
