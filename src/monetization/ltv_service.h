// What the player has been worth so far: revenue of advertisements and of purchases, and a few counters that
// features offer for whoever wants to know how far the player is.
#pragma once

#include <functional>
#include <map>

#include "engine/core/event.h"
#include "framework/helpers/singleton.h"

enum class LtvParam {
    IdleCollect,
    IdleUpgrades,
    SkinsUnlocked,
    Retries,
    LevelStarts,
    LevelStartsFirstSession,
    LevelCompletes,
    LevelCompletesFirstSession,
    MaxLevel
};

class LtvService : public Singleton<LtvService> {
public:
    Event<double, double> LtvChanged;  // both sums, advertisements first

    double AdLtv() const;
    double IapLtv() const;
    // Each reports the new total. A negative amount is a mistake and throws.
    void IncreaseAdLtv(float amount);
    void IncreaseIapLtv(float amount);
    void TrackLtv() const;

    void RegisterRetrievingFunction(LtvParam param, std::function<int()> read) {
        counters_[param] = std::move(read);
    }
    int RetrieveValue(LtvParam param, int fallback) const {
        const auto found = counters_.find(param);
        return found == counters_.end() ? fallback : found->second();
    }

private:
    friend class Singleton<LtvService>;
    LtvService() = default;
    void increase(const char* key, const char* name, float amount);

    std::map<LtvParam, std::function<int()>> counters_;
};
