/*
 * Lets the text box paint its line as usual, then hands the painted vertices, grouped by glyph, to
 * whoever listens to rebuilt.
 */
#include "engine/canvas/glyph_text.h"

Rect GlyphText::bounds() const {
    const Rect room = rect().rect();
    const Vector2 line = neededSize(TextLayout::Unlimited) * (shownSize() / size());
    const Vector2 margin = (room.size() - line) * fractionOf(align());
    return {room.x + margin.x, room.y + margin.y, line.x, line.y};
}

void GlyphText::paint(Painting& painting) {
    TextBox::paint(painting);
    const std::span<PaintVertex> corners = painting.vertices();
    if (corners.empty()) return;
    const Rect line = bounds();
    const float baseLine = line.y + line.height - font()->ascent() * shownSize();
    std::vector<Glyph> glyphs;
    // Four vertices in a row make one glyph. Each is a view into the painting, so moving its
    // corners changes what is drawn.
    for (std::size_t first = 0; first < corners.size(); first += 4)
        glyphs.push_back({corners.subspan(first).first<4>(), baseLine});
    rebuilt(glyphs);
}
