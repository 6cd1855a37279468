// Drawing again only what has changed of a picture.
//
// A rehearsal (Gpu::rehearse) notes what a drawing does, step by step, and which pixels each step may touch.
// Where the steps are the same as the last time, the picture may stay.
#pragma once

#include "engine/graphics/gpu.h"
#include "engine/graphics/pixel_area.h"

class Redrawing {
public:
    struct Step {
        std::uint64_t print;  // the same for all that look the same; copies count as that whatever they copy
        Rect place;
    };
    static std::vector<Step> takeSteps();  // of the last rehearsal

    // Draws on this target only within these areas, which hold whole pixels and don't overlap.
    static void draw(const GpuTarget& target, const std::vector<Rect>& areas,
                     const std::function<void()>& drawing);

    static constexpr Rect Everywhere{0, 0, 1e6f, 1e6f};
    // A promise that what follows touches no other pixels; false: none of these is drawn.
    static bool within(Rect pixels);
    // The same for a flat rectangle that the matrix brings into the picture.
    static bool within(Rect flat, const Matrix4& toPicture);
    // Notes that other pixels are copied here, whatever they are; false: this is no rehearsal.
    static bool notesCopy();
    // What the triangles look like that are drawn next. Without it any change of their mesh counts.
    static void expect(std::uint64_t print);
};
