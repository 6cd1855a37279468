/*
 * Slants a picture by shifting its corners in proportion to their distance from a pivot; a
 * rectangle without area is left alone.
 */
#include "ui/tweens/shear_image.h"

void ShearImage::bend(std::vector<PaintVertex>& corners) {
    const Rect room = rect().rect();
    if (room.width <= 0 || room.height <= 0) return;
    const Vector2 pivot = room.min() + room.size() * shearPivot_;
    for (PaintVertex& corner : corners) {
        corner.position.x += shear_.x * (corner.position.y - pivot.y) / room.height;
        corner.position.y += shear_.y * (corner.position.x - pivot.x) / room.width;
    }
}
