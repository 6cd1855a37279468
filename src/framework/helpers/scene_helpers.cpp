/*
 * Places and scales scene objects, measures the ground they cover and finds scroll positions.
 * resetPlace() and copyPlace() write values relative to the parent, so SetParentAndReset() changes
 * the parent first and then resets the place. Nothing is kept here between calls.
 */
#include "framework/helpers/scene_helpers.h"

#include "engine/canvas/scroll_area.h"
#include "engine/physics/collider.h"
#include "engine/platform/window.h"
#include "framework/helpers/geometry.h"

void resetPlace(SceneObject& object) {
    object.localPosition({});
    object.localRotation({});
    object.localScale(One);
}

void SetParentAndReset(SceneObject& object, SceneObject* parent) {
    object.parent(parent, false);
    resetPlace(object);
}

void copyPlace(SceneObject& object, const SceneObject& from) {
    object.localPosition(from.localPosition());
    object.localRotation(from.localRotation());
    object.localScale(from.localScale());
    // Anchors, pivot and size exist only on rectangles, so the copy ends here unless both objects
    // have one.
    if (!object.rect() || !from.rect()) return;
    UiRect& rect = *object.rect();
    rect.pivot(from.rect()->pivot());
    rect.anchorMin(from.rect()->anchorMin());
    rect.anchorMax(from.rect()->anchorMax());
    rect.anchoredPosition(from.rect()->anchoredPosition());
    rect.sizeDelta(from.rect()->sizeDelta());
}

void LookAt(SceneObject& object, CardinalDirection direction) { object.rotation(ToRotationZ(direction)); }

// Of something without a size nobody can tell how far it would lie from the origin: it stays where it is.
void ScaleFromOrigin(SceneObject& object, Vector3 origin, Vector3 scale, Space space) {
    // Read before it is overwritten, since the distance to the origin changes by new scale over
    // old: from 2 to 1 the factor is 0.5, and the object moves halfway to the origin.
    const float before = object.localScale().x;
    object.localScale(scale);
    if (before == 0) return;
    const float factor = scale.x / before;
    if (space == Space::World)
        object.position(lerp(origin, object.position(), factor));
    else
        object.localPosition(lerp(origin, object.localPosition(), factor));
}

Rect getFootprint(const SceneObject& object) {
    std::vector<Box> boxes;
    for (const Collider* collider : object.allBelow<Collider>()) boxes.push_back(collider->worldBox());
    return ToRectXZ(GetBounds(boxes));
}

void SetLayerRecursive(SceneObject& object, Layer layer) {
    object.layer(layer);
    for (SceneObject* child : object.children()) SetLayerRecursive(*child, layer);
}

Vector2 screenSize() { return ToVector2(Window::size()); }

Vector2 GetElementNormalizedPosition(const ScrollArea& area, const SceneObject& element, Vector2 inWindow) {
    const Vector2 place =
        area.Content->object().toLocal(element.position()).xy() - area.Content->rect().min();
    // An element 500 along the content, in a window of 400 at fraction 0.5, gives a start of 300;
    // with 600 hidden that is 0.5. Results stay within 0 and 1.
    const Vector2 start = place - area.rect().size() * inWindow, hidden = area.hidden();
    return {GetNormalizedFactor(start.x, 0, hidden.x), GetNormalizedFactor(start.y, 0, hidden.y)};
}
