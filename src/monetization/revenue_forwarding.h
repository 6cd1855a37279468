// Tells the social network of players who are worth much: what their advertisements bring is passed on as a
// purchase, first when it reaches a threshold within moments of the first start, and from then on each time a
// part of the threshold has come together.
#pragma once

void forwardRevenue(double revenue);  // US dollars

// Hands one amount to the engine's own advertising network.
struct ZunderAdsRevenueForwarding {
    static void Send(double revenue);
};
