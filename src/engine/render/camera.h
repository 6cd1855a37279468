// Sees the scene.
#pragma once

#include "engine/scene/behaviour.h"

class ViewCamera : public Behaviour {
public:
    // By the visible angle from bottom to top, or else by half the visible height.
    bool isOrthographic = false;
    float fieldOfView = 60;
    float orthographicSize = 5;
    float nearest = 0.3f, farthest = 1000;
    Rect viewport{0, 0, 1, 1};  // the part of the window, in fractions
    // What lies behind everything; towards the lower edge it is multiplied by the tint. Where it is
    // see-through, cameras of a lower order show.
    Color backgroundColor = Color::hex(0x7fd8d0);
    Color lowerTint{0.62f, 0.84f, 0.88f};
    bool showsBackdrop = false;  // instead of that colour, while there is one
    int order = 0;               // higher ones are drawn over lower ones
    std::uint32_t layers = AllLayers;
    bool seesOwnSceneOnly = false;  // for a game that runs beside another, in the same space
    // Draws what stands lower along this axis over what stands higher, instead of near over far.
    Vector3 sortingAxis;

    float aspect() const;  // width by height
    Rect pixelArea() const;
    Matrix4 view() const;        // from the world to the eye's space
    Matrix4 projection() const;  // from there to the picture

    // Screen points are pixels; viewport points are fractions of what the camera shows. z is the distance
    // along the line of sight.
    Vector3 screenToWorld(Vector3 point) const;
    Vector3 viewportToWorld(Vector3 point) const;
    Vector3 worldToScreen(Vector3 point) const;
    Vector3 worldToViewport(Vector3 point) const;
    Ray screenRay(Vector2 pixel) const;
    bool sees(const Box& box, float slack = 0) const;

    FIELDS(Behaviour, isOrthographic, fieldOfView, orthographicSize, nearest, farthest, viewport,
           backgroundColor, lowerTint, showsBackdrop, order, layers, seesOwnSceneOnly, sortingAxis)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
};
