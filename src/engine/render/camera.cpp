/*
 * Turns a camera's place, lens and share of the window into matrices, and converts points between
 * window pixels, viewport fractions and the world. Sizes and proportions come from pixelArea(),
 * which asks the window anew at each call, so nothing is stored that a resize could outdate.
 * Drawing knows the camera only while it is enabled.
 */
#include "engine/render/camera.h"

#include "engine/platform/window.h"
#include "engine/render/drawing.h"

void ViewCamera::whenEnabled() { Drawing::add(*this); }
void ViewCamera::whenDisabled() { Drawing::remove(*this); }

Rect ViewCamera::pixelArea() const {
    const Vector2 size{float(Window::size().x), float(Window::size().y)};
    return {viewport.x * size.x, viewport.y * size.y, viewport.width * size.x, viewport.height * size.y};
}

float ViewCamera::aspect() const {
    const Rect area = pixelArea();
    return area.height > 0 ? area.width / area.height : 1;
}

Matrix4 ViewCamera::view() const {
    // The scale is One, so a scaled object does not stretch what its camera sees.
    return inverse(Matrix4::placed(object().position(), object().rotation(), One));
}

Matrix4 ViewCamera::projection() const {
    if (!isOrthographic) return Matrix4::perspective(fieldOfView, aspect(), nearest, farthest);
    const float width = orthographicSize * aspect();
    return Matrix4::orthographic(-width, width, -orthographicSize, orthographicSize, nearest, farthest);
}

Vector3 ViewCamera::viewportToWorld(Vector3 point) const {
    // Half the visible height at that depth: 60 degrees and z 10 give 10 * tan(30 degrees), about
    // 5.77, so y 1 lies 5.77 above the line of sight. Without perspective the depth plays no part.
    const float height =
        isOrthographic ? orthographicSize : point.z * std::tan(fieldOfView * DegreesToRadians / 2);
    const Vector3 seen{(point.x * 2 - 1) * height * aspect(), (point.y * 2 - 1) * height, point.z};
    return object().position() + object().rotation() * seen;
}

Vector3 ViewCamera::worldToViewport(Vector3 point) const {
    const Vector3 seen = inverse(object().rotation()) * (point - object().position());
    const float height =
        isOrthographic ? orthographicSize : seen.z * std::tan(fieldOfView * DegreesToRadians / 2);
    return {seen.x / (height * aspect()) / 2 + 0.5f, seen.y / height / 2 + 0.5f, seen.z};
}

Vector3 ViewCamera::screenToWorld(Vector3 point) const {
    const Rect area = pixelArea();
    return viewportToWorld({(point.x - area.x) / area.width, (point.y - area.y) / area.height, point.z});
}

Vector3 ViewCamera::worldToScreen(Vector3 point) const {
    const Rect area = pixelArea();
    const Vector3 seen = worldToViewport(point);
    return {area.x + seen.x * area.width, area.y + seen.y * area.height, seen.z};
}

Ray ViewCamera::screenRay(Vector2 pixel) const {
    const Vector3 start = screenToWorld({pixel.x, pixel.y, nearest});
    // A second point on the same line of sight, one unit deeper, gives the direction with or
    // without perspective.
    const Vector3 end = screenToWorld({pixel.x, pixel.y, nearest + 1});
    return {start, normalized(end - start)};
}

// A box is out of sight when it lies wholly beyond one of the six sides of what the camera sees.
bool ViewCamera::sees(const Box& box, float slack) const {
    const Quaternion toEye = inverse(object().rotation());
    const Vector3 center = toEye * (box.center - object().position());
    // How far the box reaches along a direction of the eye's space.
    const auto reach = [&](Vector3 direction) {
        // The box is aligned with the world's axes, so the direction is turned back into the world
        // before the extents are weighed by it.
        const Vector3 d = object().rotation() * direction;
        return std::abs(d.x) * box.extents.x + std::abs(d.y) * box.extents.y + std::abs(d.z) * box.extents.z +
               slack;
    };
    const float depth = reach(Forward);
    if (center.z + depth < nearest || center.z - depth > farthest) return false;
    const float height = isOrthographic ? orthographicSize : std::tan(fieldOfView * DegreesToRadians / 2);
    for (const auto& [across, half] : {std::pair{Right, height * aspect()}, std::pair{Up, height}}) {
        for (const float sign : {1.0f, -1.0f}) {
            const Vector3 outward =
                isOrthographic ? across * sign : normalized(across * sign - Forward * half);
            // With perspective the four side planes pass through the eye, and the dot product
            // alone is the distance; otherwise they stand half away from it.
            if (dot(outward, center) - (isOrthographic ? half : 0) > reach(outward)) return false;
        }
    }
    return true;
}
