// Things done to scene objects in more than one stroke, or to many of them at once.
#pragma once

#include "engine/scene/behaviour.h"
#include "framework/helpers/directions.h"

class ScrollArea;

template <class T>
T& getOrAdd(SceneObject& object) {
    T* present = object.get<T>();
    return present ? *present : object.add<T>();
}

// --- places ---

void resetPlace(SceneObject& object);  // at its parent's origin, unturned, in its natural size
void SetParentAndReset(SceneObject& object, SceneObject* parent);
// Its place within its parent, and that of its rectangle where both have one.
void copyPlace(SceneObject& object, const SceneObject& from);
void LookAt(SceneObject& object, CardinalDirection direction);

// Gives it that scale so that the origin seems to stay where it is. It is taken to be scaled evenly.
enum class Space { Parent, World };
void ScaleFromOrigin(SceneObject& object, Vector3 origin, Vector3 scale, Space space = Space::Parent);

// The ground that its colliders and those below it cover, seen from above.
Rect getFootprint(const SceneObject& object);

// --- layers ---

void SetLayerRecursive(SceneObject& object, Layer layer);
constexpr bool ContainsLayer(std::uint32_t mask, Layer layer) { return (mask & maskOf(layer)) != 0; }

// --- lists of objects or behaviours; those that are gone are passed over ---

inline SceneObject& objectOf(SceneObject& object) { return object; }
inline SceneObject& objectOf(const Behaviour& behaviour) { return behaviour.object(); }

void SetAllActive(const auto& list, bool active) {
    for (const auto& each : list) {
        if (each) objectOf(*each).active(active);
    }
}
void SetAllEnabled(const auto& behaviours, bool enabled) {
    for (const auto& each : behaviours) {
        if (each) each->enabled(enabled);
    }
}
template <class T>
void ClearAndDestroy(std::vector<Ref<T>>& list, bool isNow = false) {
    for (const Ref<T>& each : std::exchange(list, {})) {
        if (!each) continue;
        if (isNow)
            objectOf(*each).destroyNow();
        else
            objectOf(*each).destroy();
    }
}

// --- the screen ---

Vector2 screenSize();  // in pixels
// Between pixels and fractions of the screen.
inline Vector2 fromScreenToViewportPosition(Vector2 pixel) { return pixel / screenSize(); }
inline Vector2 FromViewportToScreenPosition(Vector2 fraction) { return fraction * screenSize(); }

// The position of a scroll area at which something inside stands at that fraction of its window, as far as
// it scrolls; 0 along a side that doesn't. For those who want to glide there: ScrollArea::show() jumps.
Vector2 GetElementNormalizedPosition(const ScrollArea& area, const SceneObject& element, Vector2 inWindow);
