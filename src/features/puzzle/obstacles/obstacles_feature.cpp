#include "features/puzzle/obstacles/obstacles_feature.h"

#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/frozen_snake.h"
#include "features/puzzle/obstacles/gem.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/obstacles/snake_lock.h"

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
