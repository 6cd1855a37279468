#include "features/modes/shared/map_pull.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"

static float placeUnder(Vector2 pixel) {
    const ViewCamera& camera = *game().camera().Value;
    return camera.screenToWorld({pixel.x, pixel.y, camera.object().position().y}).z;
}

void MapPull::begin() {
    ++fingers_;
    moved_ = momentum_ = 0;
}

float MapPull::follow(const PointerEvent& event) {
    const float way = placeUnder(event.position) - placeUnder(event.position - event.movement);
    moved_ += way;
    return way;
}

// Each 60th of a second counts as much as all before it, however long the frames are.
void MapPull::step() {
    const float sixtieths = 60 * std::max(Clock::unscaledDelta(), 0.001f);
    const float moved = std::exchange(moved_, 0.0f);
    if (isHeld()) momentum_ = lerp(moved / sixtieths, momentum_, std::exp2(-sixtieths));
}
