/*
 * Late in each frame, gives the object the camera's rotation tipped by −90 degrees about x;
 * without a camera it stays as it is.
 */
#include "features/puzzle/obstacles/upright.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"

void Upright::eachLateStep() {
    if (game().hasCamera() && game().camera().Value)
        object().rotation(game().camera().Value->object().rotation() * Quaternion::euler({-90, 0, 0}));
}
