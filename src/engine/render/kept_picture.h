// A picture on the graphics card that is drawn again only where it would come out differently.
#pragma once

#include "engine/graphics/redrawing.h"

class KeptPicture {
public:
    // A flat picture needs no depths.
    explicit KeptPicture(bool hasDepth = true) : hasDepth_(hasDepth) {}

    const GpuTarget& target() const { return target_; }
    bool resize(Vector2Int size);  // false: it had that size

    // The drawing is rehearsed first, so it may run twice; the second time only where the picture changes.
    // Where something that it copies has changed, it must be told; and where the picture is seen at all.
    // False: it stays as it was.
    bool draw(const std::function<void(const GpuTarget&)>& drawing, const std::vector<Rect>& copied = {},
              Rect seen = Redrawing::Everywhere);
    const std::vector<Rect>& changed() const { return changed_; }  // by the last drawing, in pixels

private:
    bool hasDepth_;
    GpuTarget target_;
    std::vector<Redrawing::Step> steps_;
    std::uint64_t fingerprint_ = 0;  // of all of them
    Rect seen_;
    std::vector<Rect> changed_;
};
