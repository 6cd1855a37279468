/*
 * Registers the systems that react to obstacles, in two separate features: one for keys, bombs,
 * ice and glued snakes that bump or die, the other for counting and freeing gems.
 */
#include "features/puzzle/obstacles/obstacles_feature.h"

#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/frozen_snake.h"
#include "features/puzzle/obstacles/gem.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/obstacles/snake_lock.h"

// Taps on glued snakes are answered earlier, among the taps.
ObstaclesFeature::ObstaclesFeature() {
    Add<SnakeWithKeyFreedReactiveSystem>();
    Add<BumpSnakeWithBombSystem>();
    Add<BombExplodeSystem>();
    Add<FrozenBreakSystem>();
    Add<GluedSnakeBumpedSystem>();
    Add<GluedSnakeDeadSystem>();
}

GemsFeature::GemsFeature() {
    Add<GemsLevelCleanUp>();
    Add<FreeSnakeWithGemSystem>();
}
