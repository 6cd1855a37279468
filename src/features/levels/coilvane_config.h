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
    std::string SnakePrefab = "Snake", TubePrefab = "Tube";

    FIELDS(Config, DynamicCameraStep, DynamicCameraPadding, SnakeMovementConfig, SnakeColliderDistance,
           SnakeColliderSizeMultiplier, TouchAreaSize, SnakeHitFailDelay, BonusCurrencyPerSnake,
           SnakeSkinCatalog, AccessoryCatalog, SnakePrefab, TubePrefab)

    const char* remote() const override { return "DynamicCameraPadding, BonusCurrencyPerSnake"; }
};
