#include "engine/canvas/graphic.h"

#include "engine/scene/ui_rect.h"

std::uint32_t Graphic::painted() {
    const Vector2 size = rect().size();
    if (isStale_ || paintedSize_ != size) {
        isStale_ = false;
        paintedSize_ = size;
        painting_.clear();
        paint(painting_);
        ++painted_;
    }
    return painted_;
}
