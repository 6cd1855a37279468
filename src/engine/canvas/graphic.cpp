/*
 * Paints again only after repaint() or when the rectangle has changed, and counts each repainting.
 */
#include "engine/canvas/graphic.h"

#include "engine/scene/ui_rect.h"

std::uint32_t Graphic::painted() {
    const Rect own = rect().rect();
    if (isStale_ || paintedRect_ != own) {
        isStale_ = false;
        paintedRect_ = own;
        painting_.clear();
        paint(painting_);
        ++painted_;
    }
    return painted_;
}
