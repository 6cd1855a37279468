/*
 * Finds which parts of a picture must be drawn again by rehearsing the drawing and comparing its
 * steps with those kept from last time. The places where they differ join the copied areas named
 * by the caller, are cut to what is seen, and only there does the drawing run for real. A new size
 * forgets the kept steps, so that each step counts as new.
 */
#include "engine/render/kept_picture.h"

bool KeptPicture::resize(Vector2Int size) {
    if (target_.size() == size) return false;
    target_ = GpuTarget(size, {.depth = hasDepth_});
    steps_.clear();
    fingerprint_ = 0;
    return true;
}

// Adds where the steps lie that only one of two drawings has, or that have changed places.
static void addDifference(const std::vector<Redrawing::Step>& before,
                          const std::vector<Redrawing::Step>& after, std::vector<Rect>& areas) {
    // Steps A B C followed by A C D give the places of B and D. When A B becomes B A, only A's
    // place is added, twice.
    auto next = before.begin();
    for (const Redrawing::Step& step : after) {
        const auto same = std::find_if(next, before.end(),
                                       [&](const Redrawing::Step& it) { return it.print == step.print; });
        if (same == before.end()) {
            areas.push_back(step.place);
            continue;
        }
        for (; next != same; ++next) areas.push_back(next->place);
        ++next;
    }
    for (; next != before.end(); ++next) areas.push_back(next->place);
}

bool KeptPicture::draw(const std::function<void(const GpuTarget&)>& drawing, const std::vector<Rect>& copied,
                       Rect seen) {
    const std::uint64_t fingerprint = Gpu::rehearse([&] { drawing(target_); });
    std::vector<Redrawing::Step> steps = Redrawing::takeSteps();
    changed_ = copied;
    if (std::exchange(fingerprint_, fingerprint) != fingerprint) addDifference(steps_, steps, changed_);
    // When the seen part itself changes, it replaces the list, as the differences found then lie
    // within it or out of sight.
    if (std::exchange(seen_, seen) != seen) changed_ = {seen};
    const Rect whole = shared(seen, {0, 0, float(target_.size().x), float(target_.size().y)});
    for (Rect& area : changed_) area = shared(area, whole);
    changed_ = gathered(changed_);
    steps_ = std::move(steps);
    if (changed_.empty()) return false;
    Redrawing::draw(target_, changed_, [&] { drawing(target_); });
    return true;
}
