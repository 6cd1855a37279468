// The name of a town follows the arch of its ribbon.
#pragma once

#include "engine/canvas/glyph_text.h"
#include "engine/core/curve.h"

// Lifts each glyph onto a curve and tilts it along the slope there, for as long as it is enabled.
class CurveWarpText final : public Behaviour {
public:
    Ref<GlyphText> Text;
    Curve VertexCurve = arch();  // from the text's left edge, at 0, to its right one, at 1
    float YCurveScaling = 100;
    FIELDS(Behaviour, Text, VertexCurve, YCurveScaling)

    void WarpText();  // anew, after a change of the curve or its scaling

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    static Curve arch();
    void bend(std::span<const GlyphText::Glyph> glyphs);
};

// A longer name needs a deeper bend to lie on the same arch as a short one.
class CityTitleWarpAdjustment final : public Behaviour {
public:
    Ref<UiRect> TargetRect;
    Ref<CurveWarpText> TargetWarp;
    Curve SizeEvalCurve;    // from the width to the scaling
    float MostWidth = 620;  // a name that is wider than its ribbon shrinks to this
    FIELDS(Behaviour, TargetRect, TargetWarp, SizeEvalCurve, MostWidth)

protected:
    void eachLateStep() override;
};
