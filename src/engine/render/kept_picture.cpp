#include "engine/render/kept_picture.h"

bool KeptPicture::resize(Vector2Int size) {
    if (target_.size() == size) return false;
    target_ = GpuTarget(size, {.depth = hasDepth_});
    steps_.clear();
    fingerprint_ = 0;
    return true;
}

// Where the steps lie that only one of two drawings has, or that have changed places.
static Rect difference(const std::vector<Redrawing::Step>& before,
                       const std::vector<Redrawing::Step>& after) {
    Rect result;
    auto next = before.begin();
    for (const Redrawing::Step& step : after) {
        const auto same = std::find_if(next, before.end(),
                                       [&](const Redrawing::Step& it) { return it.print == step.print; });
        if (same == before.end()) {
            result = joined(result, step.place);
            continue;
        }
        for (; next != same; ++next) result = joined(result, next->place);
        ++next;
    }
    for (; next != before.end(); ++next) result = joined(result, next->place);
    return result;
}

bool KeptPicture::draw(const std::function<void(const GpuTarget&)>& drawing, Rect copied, Rect seen) {
    const std::uint64_t fingerprint = Gpu::rehearse([&] { drawing(target_); });
    std::vector<Redrawing::Step> steps = Redrawing::takeSteps();
    changed_ = copied;
    if (std::exchange(fingerprint_, fingerprint) != fingerprint)
        changed_ = joined(copied, difference(steps_, steps));
    if (std::exchange(seen_, seen) != seen) changed_ = seen;
    changed_ = shared(changed_, shared(seen, {0, 0, float(target_.size().x), float(target_.size().y)}));
    steps_ = std::move(steps);
    if (isEmpty(changed_)) return false;
    Redrawing::draw(target_, changed_, [&] { drawing(target_); });
    return true;
}
