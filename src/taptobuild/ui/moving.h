// How board objects travel, and how lengths on the screen compare to lengths on the board.
#pragma once

#include "engine/scene/tween.h"

namespace TapToBuild {

// The object is flying until it has arrived. A move ends, without its callback, with the object's entity or
// the mode, and a new move takes the place of the one before.
struct TweenService {
    using Arrived = std::function<void()>;

    static Tween Move(TapToBuildEntity& entity, Vector3 oldPosition, Vector3 newPosition,
                      Arrived onComplete = {});
    static Tween Move(TapToBuildEntity& entity, Vector2Int newGridPosition, float duration,
                      Arrived onComplete = {});
    // The id of all that move this entity, for Tween::killAll.
    static std::string idOf(const TapToBuildEntity& entity);
};

constexpr float BannerPixels = 150;  // kept free below the board

// Screen pixels are those of a screen 1080 wide, device pixels the real ones; points are units of the world.
struct UiService {
    static float ScreenPixelsToPoints(const ViewCamera& camera, float pixels);
    static float PointsToScreenPixels(const ViewCamera& camera, float points);
    static float DevicePixelsToPoints(const ViewCamera& camera, float pixels);
    static float DevicePixelsToPoints(float pixels, float orthographicSize);
    // At which the loaded board, with the free cells beside it, is as wide as the screen.
    static float CameraOrthographicSize(const ViewCamera& camera);
    // The height in the world from which on the counters and entries lie over the board.
    static float lowerEdgeOfEntries(const ViewCamera& camera);
};

}  // namespace TapToBuild
