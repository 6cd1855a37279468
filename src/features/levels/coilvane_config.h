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

    // Which levels are played: another set than the usual one, for comparisons between players
    bool OverrideLevelSetEnabled = false;
    std::int32_t OverrideLevelSet = 0;

    // Moves and time, on the levels from this number to that one
    bool LevelMovesEnabled = true, LevelTimesEnabled = false;
    std::int32_t LevelMovesMinimumLevel = 11, LevelMovesMaximumLevel = 100'000, LevelMovesToRecover = 5;
    std::int32_t LevelTimesMinimumLevel = 11, LevelTimesMaximumLevel = 100'000;

    // Coins: for a won level by its difficulty, for going on with a lost one, and the first ones
    std::int32_t NormalLevelReward = 25, HardLevelReward = 40, VeryHardLevelReward = 60;
    std::int32_t MovesRevivePrice = 100, CaughtRevivePrice = 150, TimeRevivePrice = 100;
    std::int32_t InitCurrency = 100;

    bool SkipEnabled = true;
    std::string SkipPopupRef = "SkipLevelPopup";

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
           SnakeSkinCatalog, AccessoryCatalog, OverrideLevelSetEnabled, OverrideLevelSet, LevelMovesEnabled,
           LevelTimesEnabled, LevelMovesMinimumLevel, LevelMovesMaximumLevel, LevelMovesToRecover,
           LevelTimesMinimumLevel, LevelTimesMaximumLevel, NormalLevelReward, HardLevelReward,
           VeryHardLevelReward, MovesRevivePrice, CaughtRevivePrice, TimeRevivePrice, InitCurrency,
           SkipEnabled, SkipPopupRef, SnakePrefab, CarnivorePrefab, FrozenSnakePrefab, TubePrefab,
           SnakeLockPrefab, GemPrefab, GluePrefab, TrapPrefab, SpikeBallPrefab, PropellerPrefab, BombPrefab,
           GoldenSnakeEnabled, GoldenSnakeMinimumLevel, DefaultGoldenSnakeHitCount, GoldenSnakeCoins,
           GoldSparklePrefab)

    const char* remote() const override {
        return "DynamicCameraPadding, BonusCurrencyPerSnake, OverrideLevelSetEnabled, OverrideLevelSet, "
               "LevelMovesEnabled, LevelTimesEnabled, LevelMovesMinimumLevel, LevelMovesMaximumLevel, "
               "LevelMovesToRecover, NormalLevelReward, HardLevelReward, VeryHardLevelReward, InitCurrency, "
               "SkipEnabled, GoldenSnakeEnabled, GoldenSnakeMinimumLevel, DefaultGoldenSnakeHitCount, "
               "GoldenSnakeCoins";
    }
};
