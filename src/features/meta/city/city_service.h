// Where coins go: the player raises the elements of a town stage by stage, and a finished town pays a reward
// and opens the next.
//
// Element entities describe the current town alone. There is at most one town on the screen; it stands in
// front, or behind the menu where the map shows no road.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class GameEntity;

enum class CityViewMode : std::int32_t {
    Build,
    BackgroundView,  // behind the menu, without its controls
    View             // a visit from the history
};

struct CityBuildingService {
    // --- which town ---
    static std::int32_t CityIndex();                    // at or beyond the number of keys once all are built
    static const std::vector<std::string>& CityKeys();  // empty where there is no town
    static std::int32_t GetNormalizedCityIndex();       // the last town then
    static bool CheckIndexOverflowed();
    static bool IsCityBuildingUnlocked();
    static bool IsCityBuildingAvailable() { return IsCityBuildingUnlocked() && !CheckIndexOverflowed(); }

    static std::string GetCitySimpleName(std::int32_t index = GetNormalizedCityIndex());
    static std::string GetCityName(std::int32_t index = GetNormalizedCityIndex());  // behind its number
    static std::string GetFutureCityName(std::int32_t index);                       // beyond the keys

    // --- how far it is built ---
    static GameEntity& element(std::int32_t index);  // made at level 0 when it isn't there yet
    static std::optional<std::int32_t> costOf(std::int32_t element, std::int32_t level);  // none at the top
    static bool IsCityEmpty();
    static bool IsUpgradePossible();
    static bool IsCityCompleted();
    static float GetCurrentCityProgress();  // from 0 to 1

    // False, and nothing changed, when the coins are short or the element is finished.
    static bool TryToUpgradeCityElement(std::int32_t index);
    // Pays the reward and steps to the next town at once, so that both are stored together. Tells the reward.
    static std::int32_t finishCity();
    static void ClearCityElementsSaveData();

    // --- the screens ---
    static bool IsCityOpen();
    static void OpenCityBuilder();
    static void CloseCityBuilder(bool forceClose);  // unforced, it may stay behind the menu
    static void HandleCityNoMoreContent();
    static void OpenCityHistory(bool enterCityEnabled);
    static void OpenMoreContentSoonPopup();

    // While a town is open, the current one changes its mode, and any other isn't shown.
    static void CreateCity(std::int32_t index, CityViewMode mode, bool forceCompleted);
    static void CreateCurrentCity();
    static void CreateViewCurrentCity();
    static void CreateViewCompletedCity(std::int32_t index);
    static void ClearAndCreateNextCity();
    static void DestroyCity();
};

// Reports count towns from 1.
struct CityTrackingExtension {
    static void TrackCityStarted(std::int32_t cityIndex);
    static void TrackCityElementUpgrade(std::int32_t cityIndex, std::int32_t element, std::int32_t level,
                                        std::int32_t cost);
    static void TrackCityNoContent(std::int32_t cityIndex);
};
