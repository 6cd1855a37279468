// Interstitials that nobody in the game asks for: after completed levels, or in a fixed rhythm. Only where
// the publisher's server wants them, and never to a new player.
#pragma once

#include <optional>

#include "engine/scene/delayed_call.h"
#include "framework/config/config.h"
#include "monetization/ad_call_parameters.h"
#include "monetization/subscriptions.h"

class FullScreenAd;

struct AutoInterstitialsConfig : Config {
    bool Enabled = false;
    std::string Logic = "level_based";                        // or "incremental"
    std::int32_t FirstDelay = 1200, FirstBannerDelay = 1200;  // seconds of play in all before the first one
    std::int32_t Interval = 30;                               // seconds between two; below 10: no rhythm
    std::int32_t FirstAfterStart = 90;                        // seconds; of the rhythm
    std::int32_t FirstLevel = 1, LevelFrequency = 2;          // after this level, and so many apart; -1: any
    FIELDS(Config, Enabled, Logic, FirstDelay, FirstBannerDelay, Interval, FirstAfterStart, FirstLevel,
           LevelFrequency)

    // In the first days a player sees neither interstitials nor banners, whoever asks for them.
    bool sparesPlayer() const;

    const char* remote() const override {
        return "Enabled = oskeln_ads_enabled,"
               "Logic = oskeln_ads_display_logic,"
               "FirstDelay = oskeln_ads_first_interstitial_delay,"
               "FirstBannerDelay = oskeln_ads_first_banner_delay,"
               "Interval = oskeln_ads_interstitial_display_interval,"
               "FirstAfterStart = oskeln_ads_interstitial_first_int_display_after_start,"
               "FirstLevel = oskeln_ads_interstitial_first_level_to_display,"
               "LevelFrequency = oskeln_ads_interstitial_level_frequency";
    }
};

// How much is missing until the player has played so long in all.
float secondsOfPlayUntil(std::int32_t total);

class AutoInterstitials {
public:
    using Show = std::function<void(InterstitialAdSource)>;

    AutoInterstitials(FullScreenAd& interstitial, Show show);
    AutoInterstitials(const AutoInterstitials&) = delete;

private:
    void whenDisplayed();  // also one that the game asked for
    void OnLevelCompleted();
    void showInRhythm(float seconds);
    bool isTimeReady() const;
    bool isLevelReady(int level) const;

    FullScreenAd& interstitial_;
    const Show show_;
    const double firstTime_;  // in real seconds since the start
    std::optional<double> lastTime_;
    int lastLevel_ = 0;
    TimerHandle next_;
    Subscriptions<AutoInterstitials> handlers_{*this};
};
