/*
 * Finds how high the camera must stand to see a level, and converts between a distance and the
 * size of what is seen there. The search climbs until the bounds fit; the conversions rest on the
 * tangent of half the field of view. A camera and the bounds must be set before the position is
 * asked for.
 */
#include "features/puzzle/board/camera_service.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"

Vector3 CameraService::CalculateDynamicCameraPosition() {
    const ViewCamera& camera = *game().camera().Value;
    const DynamicCameraBoundsComponent& bounds = board().dynamicCameraBounds();
    const bool isInSpace = board().isPlexen3DEnabled();
    const Vector3 low = bounds.MinPoint, high = bounds.MaxPoint;

    // Half of what is seen for each unit of height; of the lower half, 15 percent of the screen stay free.
    const float up = std::tan(camera.fieldOfView * DegreesToRadians / 2), right = up * camera.aspect();
    // At least 1, since a step of zero would keep the search below from ever ending.
    const float step = std::max(Configs::Coilvane->DynamicCameraStep, 1.0f);
    float height = isInSpace ? 50 : 100;
    const auto fits = [&] {
        // The 0.7 is the free strip: 15 percent of the screen is 30 percent of its lower half. At
        // height 100 with up at 0.5, the level must lie between -35 and 50 in z.
        return -height * right < low.x && -0.7f * height * up < low.z && height * right > high.x &&
               height * up > high.z;
    };
    while (!fits() && height < camera.farthest) height += step;
    // Added after the search, so the result can lie beyond camera.farthest.
    const float padding =
        isInSpace ? Configs::Plexen3D->DynamicCameraPadding : Configs::Coilvane->DynamicCameraPadding;
    return {0, height + padding, 0};
}

static float halfSlope(const ViewCamera& camera) {
    return std::tan(camera.fieldOfView * DegreesToRadians / 2);
}

float CameraExtension::GetDistanceFromFrustumWidth(const ViewCamera& camera, float frustumWidth) {
    // A width of 20 at an aspect of 0.5 is a height of 40.
    return GetDistanceFromFrustumHeight(camera, frustumWidth / camera.aspect());
}

float CameraExtension::GetDistanceFromFrustumHeight(const ViewCamera& camera, float frustumHeight) {
    return frustumHeight * 0.5f / halfSlope(camera);
}

float CameraExtension::GetFrustumHeightFromDistance(const ViewCamera& camera, float distance) {
    return 2 * distance * halfSlope(camera);
}

float CameraExtension::GetFrustumWidthFromDistance(const ViewCamera& camera, float distance) {
    return GetFrustumHeightFromDistance(camera, distance) * camera.aspect();
}

float CameraExtension::GetDistanceOffsetWithAngleAndHeight(const ViewCamera& camera, float angle,
                                                           float height) {
    return 0.2f * GetFrustumHeightFromDistance(camera, height) +
           std::atan((90 - angle) * DegreesToRadians) * height;
}
