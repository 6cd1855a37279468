// The adventure that is running: how long it lasts, how it ends, and its map.
//
// The map is a strip of entities far from the board. Its nodes zigzag forward from the base, and the board's
// camera travels there to look at it.
#pragma once

#include "features/modes/adventure/adventure_config.h"

class AdventureSnakeView;
class ViewCamera;

struct AdventureKeys {
    static constexpr const char* StartTime = "AdventureStartTimeKey";
    static constexpr const char* StartSeenAhead = "AdventureStartTimeSeenAhead";
    static constexpr const char* Level = "AdventureLevelsCompletedKey";
    static constexpr const char* Adventure = "AdventuresCompletedKey";
    static constexpr const char* IsCompleted = "IsAdventureCompletedKey";
    static constexpr const char* IsExpired = "IsAdventureExpiredKey";
    static constexpr const char* LevelWhenExpired = "AdventureLevelsCompletedWhenExpired";
    static constexpr const char* OfferShown = "AdventureMode.PopupShown";
};

struct AdventureModeService {
    static bool IsAdventureModeUnlocked();
    static const AdventureTheme& GetCurrentTheme();
    static void startClock();            // of the current one
    static std::int64_t GetTimeDelta();  // seconds left; below 0 once it has run out
    static std::int32_t GetCurrentAdventureID();
    static std::int32_t currentVariant();
    static std::int32_t levelReward();  // of the level that was played last

    // --- its end ---

    enum class Ending { Completed, Expired };

    // The next one begins at once. The end stays noted, also in the store, until its popup has paid.
    static void endAdventure(Ending ending);
    static bool hasUnpaidEnding();
    static const AdventureData& endedAdventure();  // the one before the current one
    static void showEnding();
    static void forgetEnding();

    static void showOffer();  // of the current theme

    // --- its map ---

    static void CreateAdventureMode();
    static void ClearAdventure();
    static SceneObject& GetContainer();
    static AdventureSnakeView* snakeView();  // none until the map has its views

    static void openMap();
    static void TravelToAdventureMode();
    static Vector3 GetAdventureCameraPosition(const ViewCamera& camera, float z);
    static void goHome();
};
