#include "engine/render/kept_picture.h"

bool KeptPicture::resize(Vector2Int size) {
    if (target_.size() == size) return false;
    target_ = GpuTarget(size, {.depth = hasDepth_});
    fingerprint_ = 0;
    return true;
}

bool KeptPicture::draw(const std::function<void(const GpuTarget&)>& drawing) {
    const std::uint64_t fingerprint = Gpu::rehearse([&] { drawing(target_); });
    if (std::exchange(fingerprint_, fingerprint) == fingerprint) return false;
    drawing(target_);
    return true;
}
