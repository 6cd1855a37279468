// A picture on the graphics card that is drawn again only when it would come out differently.
#pragma once

#include "engine/graphics/gpu.h"

class KeptPicture {
public:
    // A flat picture needs no depths.
    explicit KeptPicture(bool hasDepth = true) : hasDepth_(hasDepth) {}

    const GpuTarget& target() const { return target_; }
    bool resize(Vector2Int size);  // false: it had that size

    // The drawing is rehearsed first, so it may run twice. False: the picture stays as it was.
    bool draw(const std::function<void(const GpuTarget&)>& drawing);

private:
    bool hasDepth_;
    GpuTarget target_;
    std::uint64_t fingerprint_ = 0;
};
