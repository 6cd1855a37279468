/*
 * Bends a line of text by moving the corners of its glyphs each time that GlyphText rebuilds them.
 * CurveWarpText hooks bend into that rebuild and asks for a repaint whenever the shape has to
 * change. CityTitleWarpAdjustment sets the scaling from the title's width and then triggers the
 * same repaint.
 */
#include "features/meta/city/curved_text.h"

// The middle key lies at 0.25, so with the default scaling of 100 the middle glyph rises by 25.
Curve CurveWarpText::arch() {
    CurveKey left(0, 0, 0, 30), right(1, 0, -30, 0);
    left.OutWeight = right.InWeight = 0.01f;
    return Curve({left, CurveKey(0.5f, 0.25f), right});
}

void CurveWarpText::whenEnabled() {
    if (!Text) Text = get<GlyphText>();
    if (Text) Text->rebuilt += {this, &CurveWarpText::bend};
    WarpText();
}

void CurveWarpText::whenDisabled() {
    if (Text) Text->rebuilt -= {this, &CurveWarpText::bend};
    // With bend unhooked, this repaint lays the glyphs flat again.
    WarpText();
}

void CurveWarpText::WarpText() {
    if (Text) Text->repaint();
}

void CurveWarpText::bend(std::span<const GlyphText::Glyph> glyphs) {
    constexpr float Step = 0.0001f;  // over which the slope is measured
    const Rect bounds = Text->bounds();
    if (bounds.width <= 0) return;
    for (const GlyphText::Glyph& glyph : glyphs) {
        // Each glyph turns about the middle of its width on the baseline, so that letters with
        // descenders stay in line with the others.
        const Vector2 pivot{(glyph.corners[0].position.x + glyph.corners[2].position.x) / 2, glyph.baseLine};
        const float along = (pivot.x - bounds.x) / bounds.width;
        const float lift = VertexCurve(along) * YCurveScaling;
        const float tilt = std::atan2(VertexCurve(along + Step) * YCurveScaling - lift, bounds.width * Step);
        const Vector2 right{std::cos(tilt), std::sin(tilt)}, up{-right.y, right.x};
        for (PaintVertex& corner : glyph.corners) {
            const Vector2 arm = corner.position - pivot;
            corner.position = pivot + right * arm.x + up * arm.y + Vector2{0, lift};
        }
    }
}

void CityTitleWarpAdjustment::eachLateStep() {
    // A width of 1240 against 620 gives a fit of 0.5. The curve is read at 620, and its result
    // doubled, because the shrunken rect halves the bend too.
    const float width = TargetRect->size().x, fit = MostWidth / std::max(width, MostWidth);
    const float scaling = SizeEvalCurve(width * fit) / fit;
    if (std::exchange(TargetWarp->YCurveScaling, scaling) == scaling) return;
    TargetRect->object().localScale(One * fit);
    TargetWarp->WarpText();
}
