// What the game reports to the publisher.
//
//     Vimbel::LevelStarted(level, levelId);
//     Vimbel::Event("tutorial_done", level, Params::New().Set("step", 3));
//
// Each report goes into the queue and arrives sooner or later. Without the publisher's core nothing is sent,
// but the counters of levels go on.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "engine/core/event.h"

// Up to eight values of each kind, and a free text. A value set again keeps its place.
class Params {
public:
    static Params New() { return {}; }
    Params& Set(std::string_view key, std::string_view value) { return set(Text, key, value); }
    Params& Set(std::string_view key, const char* value) { return set(Text, key, value); }
    Params& Set(std::string_view key, int value) { return set(Integer, key, value); }
    Params& Set(std::string_view key, double value) { return set(Real, key, value); }
    Params& setCustomData(std::string text);

    // Writes all slots, the empty ones too: the server knows them by number.
    void addTo(Json& record) const;
    std::string text() const;  // for the log

private:
    enum Kind { Text, Integer, Real };
    Params& set(Kind kind, std::string_view key, Json value);

    std::array<std::vector<std::pair<std::string, Json>>, 3> values_;
    std::string customData_;
};

class Vimbel {
public:
    static void LevelStarted(int level, std::string_view originalLevelId, const Params& parameters = {});
    static void LevelCompleted(int level, std::string_view originalLevelId, const Params& parameters = {});
    static void LevelFailed(int level, std::string_view originalLevelId, const Params& parameters = {});

    // Level -1 is none. Without an id the level that is being played lends its own.
    static void Event(std::string_view type, int level = -1, const Params& parameters = {},
                      std::string_view originalLevelId = {});
    static void CustomEvent(std::string_view type, int level, std::string_view originalLevelId,
                            std::int64_t levelTime, const Params& parameters);
    static void AdEvent(std::string_view type, int level, std::string_view originalLevelId,
                        std::int64_t levelTime, const Params& parameters);
    static void AdEventV2(std::string_view type, std::string json);
    static void RewardedEvent(std::string_view eventType, int level, std::string_view type,
                              std::string_view source, std::string_view item, std::string_view adUuid,
                              int result, std::string_view mediationInfo);
    static void InterstitialEvent(std::string_view eventType, int level, std::string_view source,
                                  std::string_view adUuid, int result, std::string_view mediationInfo);
    // A currency changed by `amount` to `finalAmount`.
    static void Transaction(std::string_view type, int level, std::int64_t amount, std::int64_t finalAmount,
                            std::string_view source);

    static ::Event<>& OnLevelCompleted();

    static void RequestRateUs(int level);
    // Takes the speaker back after an advertisement had it, on phones that the server knows to need it.
    static void ResetSoundWithDelay();
    static void ShowAlertDialog(std::string title, std::string message);
    // A mail to the publisher, with what it takes to find the player.
    static void ShowSupportView(std::string_view subject, std::string_view body);
};
