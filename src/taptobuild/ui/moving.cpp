/*
 * Moves board objects by tweening their position component, and converts lengths between screen
 * and world. Both forms of Move end in fly(), which names the tween after the entity so that a
 * later move can find and replace it. The conversions all rest on one formula, built on the
 * camera's orthographic size, which is half the height of the view.
 */
#include "taptobuild/ui/moving.h"

#include "engine/platform/phone.h"
#include "engine/render/camera.h"
#include "framework/helpers/scene_helpers.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

static constexpr float MoveSeconds = 0.3f;
static constexpr float ReferenceWidth = 1080;

std::string TweenService::idOf(const TapToBuildEntity& entity) {
    return "TapToBuild " + std::to_string(entity.creationIndex());
}

static Tween fly(TapToBuildEntity& entity, Vector3 from, Vector3 to, float seconds,
                 TweenService::Arrived onComplete) {
    const std::string id = TweenService::idOf(entity);
    Tween::killAll(id);
    entity.isFlying(true);
    // The callbacks outlast this call, so they hold a handle that can be tested instead of a
    // reference to an entity that may have gone.
    const EntityHandle object(entity);
    Tween flight = Tween::value<Vector3>(nullptr, from, to, seconds, [object](Vector3 position) {
        if (object) object->ReplaceTapToBuildPosition3(position);
    });
    flight.id(id).whenCompleted([object, onComplete = std::move(onComplete)] {
        if (!object) return;
        // Cleared before the callback, which may start the next move; the other way round, that
        // move's flag would be lost.
        object->isFlying(false);
        if (onComplete) onComplete();
    });
    whileOpen().keep(flight);
    return flight;
}

Tween TweenService::Move(TapToBuildEntity& entity, Vector3 oldPosition, Vector3 newPosition,
                         Arrived onComplete) {
    // Put back at once, so the object doesn't stand at its destination until the first step of the
    // tween.
    entity.ReplaceTapToBuildPosition3(oldPosition);
    return fly(entity, oldPosition, newPosition, MoveSeconds, std::move(onComplete));
}

Tween TweenService::Move(TapToBuildEntity& entity, Vector2Int newGridPosition, float duration,
                         Arrived onComplete) {
    return fly(entity, entity.tapToBuildPosition3().Value,
               GridService::GridToWorldWithElevation(newGridPosition), duration, std::move(onComplete));
}

float UiService::ScreenPixelsToPoints(const ViewCamera& camera, float pixels) {
    // On a screen 720 wide, 90 screen pixels are 60 device pixels.
    return DevicePixelsToPoints(camera, pixels * screenSize().x / ReferenceWidth);
}

float UiService::PointsToScreenPixels(const ViewCamera& camera, float points) {
    return points / ScreenPixelsToPoints(camera, 1);
}

float UiService::DevicePixelsToPoints(const ViewCamera& camera, float pixels) {
    return DevicePixelsToPoints(pixels, camera.orthographicSize);
}

float UiService::DevicePixelsToPoints(float pixels, float orthographicSize) {
    // With a size of 10 the view is 20 points high, so 100 of 2000 pixels make 1 point.
    return pixels / screenSize().y * orthographicSize * 2;
}

float UiService::CameraOrthographicSize(const ViewCamera& camera) {
    // Eight columns and an offset of 1 give 10; at an aspect of 0.5 the view is 20 cells high, and
    // half of that, 10 cells, is the size.
    const float columns = float(loadedBoard().Width) + 2 * Configs::TapToBuildBoard->GridSideOffset;
    return columns / camera.aspect() * CellSize / 2;
}

float UiService::lowerEdgeOfEntries(const ViewCamera& camera) {
    constexpr float Pixels = 340;
    // Measured down from the top of the safe area: 170 device pixels on a screen 540 wide.
    const float edge = Phone::safeArea().max().y - Pixels * screenSize().x / ReferenceWidth;
    return camera.screenToWorld({0, edge}).y;
}

}  // namespace TapToBuild
