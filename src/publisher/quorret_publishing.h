// The publisher's partner in publishing, who hears of the terms, the economy and every advertisement.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class QuorretPublishing {
public:
    enum class AdFormat { None, Banner, Interstitial, Rewarded };

    // Who the game and the player are to the partner; both go with all that it is told from then on.
    static void QuorretGameId(const std::string& id);
    static void DravinUserId(const std::string& id);
    // Early: before the publisher's server has answered.
    static void Init(bool isEarlyInit);

    static void LogAdjustInitializedEvent();
    static void LogShowTosEvent();
    static void LogAcceptTosEvent();
    static void LogGameEconomyEvent(std::string_view action, std::string_view currency, std::int64_t amount,
                                    std::int64_t startingBalance, std::int64_t endingBalance);

    static void LogAdLoadEvent(std::string_view impressionId);
    static void LogAdLoadedEvent(std::string_view impressionId, std::string_view creativeId, int loadMs);
    static void LogAdLoadedDetailsEvent(std::string_view adUnitId, std::string_view impressionId,
                                        std::string_view networkName, AdFormat format, double revenue);
    static void LogAdLoadFailedEvent(std::string_view impressionId, int loadMs, std::string_view errorCode,
                                     std::string_view errorMessage);
    static void LogAdClickEvent(std::string_view impressionId, std::string_view creativeId, int loadMs);
    static void LogAdFailedEvent(std::string_view impressionId, std::string_view creativeId, int loadMs,
                                 std::string_view errorCode, std::string_view errorMessage);
    static void LogAdImpressionEvent(std::string_view adUnitId, std::string_view impressionId,
                                     AdFormat format, std::string_view networkAdaptor,
                                     std::string_view networkPlacementId, double revenue,
                                     std::string_view revenueAccuracy);
};
