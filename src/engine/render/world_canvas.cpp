/*
 * Shows a sheet of interface in the scene and converts between screen pixels and points on the
 * sheet's plane. toPixel(), toWorld() and touchRank() each ask camera() anew and have a plain
 * answer ready when there is none.
 */
#include "engine/render/world_canvas.h"

#include "engine/render/camera.h"
#include "engine/render/drawing.h"

// Flat, so that it keeps its place among the see-through things and throws no shadow.
void WorldCanvas::whenCreated() {
    static const auto flat = [] {
        const auto made = std::make_shared<Material>();
        made->shader = Shader::Flat;
        return made;
    }();
    material(flat);
}

void WorldCanvas::whenEnabled() {
    Drawable::whenEnabled();
    takesTouches(true);
}

void WorldCanvas::whenDisabled() {
    Drawable::whenDisabled();
    takesTouches(false);
}

// Elements may reach beyond the rectangle of their canvas, so it counts as a few times as large.
Box WorldCanvas::bounds() {
    // A rectangle of 320 by 120 gives 320 * 3 / 2 = 480 units to each side of the middle, in both
    // directions.
    constexpr float Reach = 3;
    const Rect own = rect().rect();
    const float extent = std::max(own.width, own.height) * Reach / 2;
    return object().matrix() * Box{{}, {extent, extent, 0}};
}

void WorldCanvas::draw() { drawSheet(Drawing::view()); }

const ViewCamera* WorldCanvas::camera() const { return Drawing::topmostCamera(object().layer()); }

Vector2 WorldCanvas::toPixel(Vector3 inWorld) const {
    const ViewCamera* eye = camera();
    return eye ? eye->worldToScreen(inWorld).xy() : inWorld.xy();
}

Vector3 WorldCanvas::toWorld(Vector2 pixel) const {
    const ViewCamera* eye = camera();
    if (!eye) return pixel;
    const Ray ray = eye->screenRay(pixel);
    const Vector3 normal = object().forward();
    const float slope = dot(ray.direction, normal);
    // The ray runs along the plane and has no single meeting point; dividing would give no usable
    // number.
    if (slope == 0) return ray.origin;
    return ray.origin + ray.direction * (dot(object().position() - ray.origin, normal) / slope);
}

std::pair<int, float> WorldCanvas::touchRank() const {
    const ViewCamera* eye = camera();
    if (!eye) return {order(), 0};
    // A sorting axis of zero stands for the camera's own forward direction. The sign is turned, so
    // of two sheets with equal order the nearer one gets the larger number.
    const Vector3 axis = eye->sortingAxis != Vector3{} ? eye->sortingAxis : eye->object().forward();
    return {order(), -dot(object().position(), axis)};
}
