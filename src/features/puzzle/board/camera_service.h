// Where the camera must stand to see a whole level, and the arithmetic of what a camera sees at a distance.
#pragma once

#include "engine/render/camera.h"

struct CameraService {
    // High enough above the origin for the bounds of the present level. The lowest part of the screen stays
    // free for buttons.
    static Vector3 CalculateDynamicCameraPosition();
    // What brings the middle of a box to the origin.
    static Vector3 CalculateMinMaxOffset(Vector3 min, Vector3 max) { return -(min + max) / 2; }
};

struct CameraExtension {
    static float GetDistanceFromFrustumWidth(const ViewCamera& camera, float frustumWidth);
    static float GetDistanceFromFrustumHeight(const ViewCamera& camera, float frustumHeight);
    static float GetFrustumHeightFromDistance(const ViewCamera& camera, float distance);
    static float GetFrustumWidthFromDistance(const ViewCamera& camera, float distance);
    static float GetDistanceOffsetWithAngleAndHeight(const ViewCamera& camera, float angle, float height);
};
