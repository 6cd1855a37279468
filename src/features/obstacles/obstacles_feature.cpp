/*
 * Registers the systems that answer events around obstacles. Keys, bombs, ice and glue share one
 * feature and gems have their own, so a game that wants all of them must add both.
 */
#include "features/obstacles/obstacles_feature.h"

#include "features/obstacles/bomb.h"
#include "features/obstacles/frozen_snake.h"
#include "features/obstacles/gem.h"
#include "features/obstacles/glue.h"
#include "features/obstacles/snake_lock.h"

// Taps on glued snakes are answered earlier, among the taps.
ObstaclesFeature::ObstaclesFeature(Contexts& contexts) {
    Add<SnakeWithKeyFreedReactiveSystem>(contexts);
    Add<BumpSnakeWithBombSystem>(contexts);
    Add<BombExplodeSystem>(contexts);
    Add<FrozenBreakSystem>(contexts);
    Add<GluedSnakeBumpedSystem>(contexts);
    Add<GluedSnakeDeadSystem>(contexts);
}

GemsFeature::GemsFeature(Contexts& contexts) {
    Add<GemsLevelCleanUp>(contexts);
    Add<FreeSnakeWithGemSystem>(contexts);
}
