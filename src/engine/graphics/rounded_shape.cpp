#include "engine/graphics/rounded_shape.h"

void RoundedShape::paint(Painting& painting, Rect rect, const Look& look) const {
    const float round = radius < 0 ? std::min(rect.width, rect.height) / 2 : radius;
    const float thickness = std::max(depth - look.sunk, 0.0f);
    const float alpha = look.tint.a;
    // A shape that is filled in part is covered by itself, moved away by what is missing.
    const auto missing = [](float part) { return part < 0 ? 1 + part : part - 1; };
    const Vector2 cut = Vector2{missing(look.fill.x), missing(look.fill.y)} * rect.size();
    if (isRing) {
        const Color color = lineColor * look.tint;
        painting.box(
            rect,
            {.top = color, .bottom = color, .radius = round, .ring = line, .turn = look.turn, .cut = cut});
        return;
    }
    if (shadow > 0) {
        const Color color = shadowColor.withAlpha(shadowColor.a * alpha);
        const float fall = drop + thickness;
        painting.box({rect.x, rect.y - fall, rect.width, rect.height},
                     {.top = color, .bottom = color, .radius = std::max(round, shadow / 2), .blur = shadow});
    }
    if (line > 0) {
        const Color color = lineColor.withAlpha(lineColor.a * alpha);
        painting.box(
            {rect.x - line, rect.y - line, rect.width + 2 * line, rect.height + 2 * line},
            {.top = color, .bottom = color, .radius = round + line, .depth = thickness, .edge = color});
    }
    painting.box(rect, {.top = top * look.tint,
                        .bottom = bottom * look.lowerTint,
                        .radius = round,
                        .turn = look.turn,
                        .cut = cut,
                        .depth = thickness,
                        .edge = edge * look.tint});
}
