#include "engine/graphics/pixel_area.h"

static float sizeOf(Rect area) { return area.width * area.height; }

// Every further area costs about as much as drawing this many pixels.
constexpr float Worth = 4000;

std::vector<Rect> gathered(const std::vector<Rect>& areas) {
    std::vector<Rect> result;
    for (const Rect& area : areas) {
        if (isEmpty(area)) continue;
        Rect whole = widened(area);
        const auto belongs = [&](Rect other) {
            return overlap(whole, other) ||
                   sizeOf(joined(whole, other)) < sizeOf(whole) + sizeOf(other) + Worth;
        };
        // What has grown may reach others.
        for (auto near = result.begin(); (near = std::ranges::find_if(result, belongs)) != result.end();) {
            whole = joined(whole, *near);
            result.erase(near);
        }
        result.push_back(whole);
    }
    return result;
}
