/*
 * Paints a shape as a pile of boxes from back to front: shadow, outline, face, rim and gloss, or a
 * ring alone. paint() first settles the radius, edge height and cut that the layers share, then
 * hands the visible part of the face to paintGloss(). Shadow, outline and rim take only the alpha
 * of the tint, not its colour. y grows upwards.
 */
#include "engine/graphics/rounded_shape.h"

void RoundedShape::paint(Painting& painting, Rect rect, const Look& look) const {
    const float round = radius < 0 ? std::min(rect.width, rect.height) / 2 : radius;
    // A depth of 14 sunk by 4 leaves an edge of 10; sinking further than the depth leaves 0, not a
    // negative edge.
    const float thickness = std::max(depth - look.sunk, 0.0f);
    const float alpha = look.tint.a;
    // A shape that is filled in part is covered by itself, moved away by what is missing.
    const auto missing = [](float part) { return part < 0 ? 1 + part : part - 1; };
    // At a width of 200 a fill of 0.25 gives -150, so the left quarter stays covered; -0.25 gives
    // 150 and the right quarter.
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
        // The shadow starts from the foot of the edge, so it draws closer while the shape is
        // pressed.
        const float fall = drop + thickness;
        painting.box({rect.x, rect.y - fall, rect.width, rect.height},
                     {.top = color, .bottom = color, .radius = std::max(round, shadow / 2), .blur = shadow});
    }
    // This must come before the face, which then covers its middle. The radius grows with the box
    // to keep the line evenly wide around the corners.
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
    if (rim > 0) {
        const Color color = rimColor.withAlpha(rimColor.a * alpha);
        painting.box(rect, {.top = color, .bottom = color, .radius = round, .ring = rim});
    }
    if (gloss > 0 && look.fill.y == 1 && look.turn == 1) {
        const float width = rect.width * std::abs(look.fill.x);
        paintGloss(painting, {look.fill.x < 0 ? rect.max().x - width : rect.x, rect.y, width, rect.height},
                   round, alpha);
    }
}

// A band of light that fades downwards, inset far enough to stay within the round corners.
void RoundedShape::paintGloss(Painting& painting, Rect face, float round, float alpha) const {
    // A radius of 50 on a face 100 high gives an inset of 18 and a height of 42.
    const float inset = std::max(round * 0.36f, 6.0f), height = std::min(face.height * 0.42f, round * 1.6f);
    const Rect band{face.x + inset, face.max().y - height - std::min(face.height * 0.06f, 5.0f),
                    face.width - 2 * inset, height};
    // A bar that is barely filled has no room between the insets, and goes without the spark too.
    if (band.width <= 0) return;
    const Color light{1, 1, 1, gloss * alpha};
    painting.box(band, {.top = light, .bottom = light.withAlpha(light.a * 0.16f), .radius = round * 0.7f});
    if (!hasSpark) return;

    const Color spark{1, 1, 1, 0.85f * alpha};
    const Vector2 half = Vector2{0.22f, 0.11f} * round;
    const Vector2 middle{face.x + round * 0.62f, face.max().y - round * 0.46f};
    // Painted around the origin, so that each corner is an offset from the middle; the loop then
    // tilts it by about 32 degrees and moves it into place. The loop takes the last four vertices,
    // so nothing may be painted in between.
    painting.box({-half.x, -half.y, 2 * half.x, 2 * half.y},
                 {.top = spark, .bottom = spark, .radius = half.y});
    constexpr Vector2 Along{0.85f, 0.53f}, Across{-0.53f, 0.85f};
    for (PaintVertex& corner : std::span(painting.vertices()).last(4))
        corner.position = middle + Along * corner.position.x + Across * corner.position.y;
}
