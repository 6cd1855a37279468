// Going on with a lost level, for a video or for coins.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct AdCallParameters;

namespace LevelService {

// What a video gives back and what coins do: never more lives than the level began with.
std::int32_t GetLivesToRecoverWithRv();
std::int32_t GetLivesToRecoverWithCoins();
std::int32_t GetSecondsToRecoverWithRv();
std::int32_t GetSecondsToRecoverWithCoins();
std::int32_t GetLivesRecoveryCoinCost();  // it rises with each time in the same try
void RecoverLivesWithRv(std::function<void()> onSuccess, const AdCallParameters& parameters);
// False when the coins are short; the player is taken to the store then.
bool RecoverLivesWithCoins(const std::function<void()>& onSuccess, const std::string& location,
                           const std::string& subLocation);

}  // namespace LevelService
