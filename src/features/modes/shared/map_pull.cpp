#include "features/modes/shared/map_pull.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"

static float placeUnder(Vector2 pixel) {
    const ViewCamera& camera = *game().camera().Value;
    return camera.screenToWorld({pixel.x, pixel.y, camera.object().position().y}).z;
}

void MapPull::begin(Vector2 pixel) {
    pixel_ = pixel;
    momentum_ = 0;
    isHeld_ = true;
}

float MapPull::follow(Vector2 pixel) {
    hasMoved_ = true;
    momentum_ = placeUnder(pixel) - placeUnder(std::exchange(pixel_, pixel));
    return momentum_;
}

void MapPull::step() {
    if (isHeld_ && !std::exchange(hasMoved_, false)) momentum_ /= 2;
}
