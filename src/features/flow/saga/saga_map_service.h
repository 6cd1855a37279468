// The map as the player's home, and the one owner of the round "map, offer, level, result".
//
// The player stands on a node. Winning its level, or declining a special one, moves him to the next; the
// count of completed levels then follows the node's number. Until he has come far enough for the map, levels
// follow each other directly, and the nodes are only counted.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "components/values.h"

enum class LevelTypeEnum : std::int32_t;
class SceneObject;

struct SagaMapService {
    using Action = std::function<void()>;
    static constexpr const char* CurrentLevelKey = "Coilvane.Saga.CurrentLevel";

    static std::int32_t CurrentLevel();  // the node that is played next, from 0
    static bool SagaMapEnabled();
    static bool MainMenuEnabled();  // the player has come far enough for the map
    static bool EnabledWithMenuEnabled() { return SagaMapEnabled() && MainMenuEnabled(); }
    static bool MainMenuAvailable();
    // A kind that is switched off plays as a normal level.
    static LevelTypeEnum GetLevelTypeEnum(std::int32_t level);
    static std::string GetLevelType(std::int32_t level);

    // --- from the map to a level ---
    // A mode says how the nodes of its kind start. Until then they start as normal levels.
    static void startNodesWith(std::string_view kind, void (*start)());
    static void TryPlayNextLevel();  // a special one is offered first
    static void ForcePlayNextLevel() { PlayLevel(CurrentLevel()); }
    static void PlayLevel(std::int32_t level);

    // --- and back ---
    // Where there is no map, the level that is due is the player's home.
    static void GoToMainMenu();
    // After a won level: the first action where the map is home, else the second. Either may be empty.
    static void CompleteNextLevelWrapper(const Action& sagaAction, const Action& normalAction);
    // The same for a level that is left.
    static void GameModeBackWrapper(const Action& sagaAction, const Action& normalAction);
    static void skipLevel();  // the special one that was offered

    static void IncrementLevel();
    static void DecrementCurrentLevel();
    // Where the next start finds the player; this run goes on as it is.
    static void storeProgress(std::int32_t node);

    // --- the road: a window of nodes around the current one ---
    static void BuildSagaMap();
    static void RefreshSagaMap();
    static void CleanUpSagaMap();
    static SceneObject& GetContainer();
    // How far along the road a node lies; the one on which the map was first shown lies at 0.
    static float placeOnRoad(std::int32_t level);

    // Under this name the city hides the menu, which then takes its time to slide away.
    static Identity CityUIBlocker() { return &cityBlocker_; }

private:
    static inline char cityBlocker_ = 0;
};
