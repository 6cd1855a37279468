// One line of text whose glyphs can be moved after they were laid out: along an arch, in a wave.
//
// Every rebuild begins with straight glyphs, so what a listener does to them never adds up.
#pragma once

#include "engine/canvas/text_box.h"
#include "engine/core/event.h"

class GlyphText final : public TextBox {
public:
    // Shadow, outline and face of a letter are a glyph each; a space has none.
    struct Glyph {
        std::span<PaintVertex, 4> corners;  // bottom left, top left, top right, bottom right
        float baseLine;
    };

    GlyphText() { wraps_ = false; }
    FIELDS(TextBox)

    // After another text, style or size, and after repaint().
    Event<std::span<const Glyph>> rebuilt;

    Rect bounds() const;  // of the straight line, in own units

protected:
    void paint(Painting& painting) override;
};
