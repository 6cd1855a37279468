// The settings of the puzzle.
#pragma once

#include "features/skins/skin_data.h"
#include "framework/configs.h"

// How snakes slide.
struct SnakeMovementConfig : Record {
    std::int32_t Speed = 30;        // units a second
    std::int32_t WiggleCount = 10;  // how often a snake that leaves swings from side to side, and how far
    float WiggleSpread = 1;
    FIELDS(Record, Speed, WiggleCount, WiggleSpread)
};

struct ScriptableCoilvaneConfig : Config {
    // The camera climbs by these steps until a level fits, and then a little further.
    float DynamicCameraStep = 1, DynamicCameraPadding = 36;

    // Snakes
    ::SnakeMovementConfig SnakeMovementConfig;
    float SnakeColliderDistance = 2, SnakeColliderSizeMultiplier = 1.5f;
    float TouchAreaSize = 2;  // how far beside a snake a finger may come down
    float SnakeHitFailDelay = 1;
    std::int32_t BonusCurrencyPerSnake = 5;
    std::shared_ptr<::SnakeSkinCatalog> SnakeSkinCatalog;
    std::shared_ptr<::AccessoryCatalog> AccessoryCatalog;

    // The templates of what stands on a board
    std::string SnakePrefab = "Snake", CarnivorePrefab = "CarnivoreSnake", FrozenSnakePrefab = "FrozenSnake";
    std::string TubePrefab = "Tube", SnakeLockPrefab = "SnakeLock", GemPrefab = "Gem", GluePrefab = "Glue";
    std::string TrapPrefab = "Trap", SpikeBallPrefab = "SpikeBall", PropellerPrefab = "Propeller";
    std::string BombPrefab = "Bomb";

    // Golden snakes: after so many won levels; so many others lie in the way of one
    bool GoldenSnakeEnabled = true;
    std::int32_t GoldenSnakeMinimumLevel = 10, DefaultGoldenSnakeHitCount = 2, GoldenSnakeCoins = 50;
    std::string GoldSparklePrefab = "GoldSparkle";

    FIELDS(Config, DynamicCameraStep, DynamicCameraPadding, SnakeMovementConfig, SnakeColliderDistance,
           SnakeColliderSizeMultiplier, TouchAreaSize, SnakeHitFailDelay, BonusCurrencyPerSnake,
           SnakeSkinCatalog, AccessoryCatalog, SnakePrefab, CarnivorePrefab, FrozenSnakePrefab, TubePrefab,
           SnakeLockPrefab, GemPrefab, GluePrefab, TrapPrefab, SpikeBallPrefab, PropellerPrefab, BombPrefab,
           GoldenSnakeEnabled, GoldenSnakeMinimumLevel, DefaultGoldenSnakeHitCount, GoldenSnakeCoins,
           GoldSparklePrefab)

    const char* remote() const override {
        return "DynamicCameraPadding, BonusCurrencyPerSnake, GoldenSnakeEnabled, GoldenSnakeMinimumLevel, "
               "DefaultGoldenSnakeHitCount, GoldenSnakeCoins";
    }
};
