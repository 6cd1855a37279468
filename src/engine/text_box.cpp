/*
 * Finds the size at which a box's text fits its rectangle and paints the letters and pictures. The
 * text is shaped once after a change, when layout() is next asked; later calls just break the
 * lines anew. Measuring and painting share that one layout, so its lines are those of whoever
 * wrapped last. That is why paint() has fit() run before paintText() reads them.
 */
#include "engine/text_box.h"

#include "engine/asset_library.h"

// An alpha of -1 marks a colour nobody has set; whenCreated() puts the style's in its place.
static constexpr Color FromStyle{0, 0, 0, -1};

static const std::shared_ptr<TextStyle>& plainStyle() {
    static const auto style = AssetLibrary::load<TextStyle>("Text");
    return style;
}

TextBox::TextBox() : Graphic(false) { color(FromStyle); }

void TextBox::whenCreated() {
    if (!style_) style_ = plainStyle();
    if (style_ && color() == FromStyle) color(style_->color);
}

void TextBox::text(std::string text) { change(text_, std::move(text)); }

void TextBox::style(std::shared_ptr<TextStyle> style) {
    // Read before the move below empties the parameter. It replaces a colour set earlier, so a
    // box's own colour has to be set after its style.
    if (style) color(style->color);
    change(style_, std::move(style));
}

void TextBox::spacing(TextSpacing spacing) {
    change(characterSpacing_, spacing.character);
    change(wordSpacing_, spacing.word);
    change(lineSpacing_, spacing.line);
    change(paragraphSpacing_, spacing.paragraph);
}

TextLayout& TextBox::layout() const {
    const std::shared_ptr<FontAsset> font = this->font();
    // Without a font the exchange isn't reached, so the text stays unread. From here on style_ is
    // needed even if the box has its own font; callers check it first.
    if (!font || std::exchange(isRead_, true)) return layout_;
    // Turns the style's units into ems: at a style size of 50, a characterSpacing of 5 is 0.1 em.
    const float ofStyle = 1 / std::max(style_->size, 1.0f);
    layout_.read(text_, *font,
                 {.character = characterSpacing_ / 100 + style_->characterSpacing * ofStyle,
                  .word = wordSpacing_ / 100,
                  .line = lineSpacing_ / 100 + style_->lineSpacing * ofStyle,
                  .paragraph = paragraphSpacing_ / 100});
    return layout_;
}

Vector2 TextBox::preferredSize(float widest) const {
    if (text_.empty() || !style_) return {};
    TextLayout& layout = this->layout();
    layout.wrap(wraps_ ? widest / size() : 1e9f);
    return {std::ceil(layout.size().x * size()), std::ceil(layout.size().y * size())};
}

// The largest size at which everything stays within the room and words stay whole.
float TextBox::fit(Vector2 room) {
    TextLayout& layout = this->layout();
    const auto fits = [&](float size) {
        // Half a unit of slack keeps rounding from breaking a line that just fits.
        layout.wrap(wraps_ ? (room.x + 0.5f) / size : 1e9f);
        const Vector2 needed = layout.size() * size;
        return needed.x <= room.x + 1 && needed.y <= room.y + 1 && !layout.breaksWords();
    };
    float most = size();
    if (fits(most) || !shrinks_ || room.x <= 0 || room.y <= 0) return most;
    // Unwrapped lines don't depend on the size, so the tighter ratio decides: 8 ems in 240 units
    // give 30.
    if (!wraps_) return std::min({most, room.x / layout.size().x, room.y / layout.size().y});
    // The upper end is known not to fit. From 40 the first try is 24, and eight halvings narrow 32
    // units to 0.125. If no try fits, the lower end is returned and the text overflows.
    float least = std::min(most, 8.0f);
    for (int i = 0; i < 8; ++i) {
        const float middle = (least + most) / 2;
        (fits(middle) ? least : most) = middle;
    }
    // The last try may have been too large, so the lines are broken again for the size returned.
    fits(least);
    return least;
}

float TextBox::shownSize() { return text_.empty() || !style_ ? size() : fit(rect().size()); }

void TextBox::paint(Painting& painting) {
    if (text_.empty() || !style_ || !font()) return;
    const Rect room = rect().rect();
    paintText(painting, layout(), room,
              {.style = *style_,
               .color = color(),
               .outline = outline(),
               .size = fit(room.size()),
               .align = align_});
}

void paintText(Painting& painting, const TextLayout& layout, Rect room, const TextPaint& paint) {
    const TextStyle& style = paint.style;
    const float size = paint.size, scaled = size / std::max(style.size, 1.0f), alpha = paint.color.a;
    const Vector2 align = fractionOf(paint.align);
    // Heights grow upwards: with align.y at 0.5, a text 40 high in a room of 100 has its top at 50
    // + 20 = 70.
    const float top = room.y + room.height * align.y + layout.size().y * size * (1 - align.y);
    const auto startOf = [&](const TextLayout::Letter& letter) {
        const TextLayout::Line& line = layout.lines()[std::size_t(letter.line)];
        return Vector2{room.x + (room.width - line.width * size) * align.x + letter.x * size,
                       top - line.baseLine * size};
    };
    // As a change of the distance that counts as the outline.
    const auto widened = [&](float width, float letterSize) {
        // A width of half the Reach moves the threshold from 0.5 to 0.25. The cap keeps it from
        // reaching 0, where the letter's whole box would be filled.
        return 0.5f - std::min(width / letterSize / FontAsset::Reach / 2, 0.48f);
    };
    const auto letters = [&](Vector2 shift, float width, float blur, auto&& colorOf) {
        for (const TextLayout::Letter& letter : layout.letters()) {
            if (!letter.glyph.font) continue;
            const FontAsset::Face& face = letter.glyph.font->face(letter.glyph.glyph);
            if (!face.page) continue;
            const float letterSize = size * letter.scale;
            const Vector2 start = startOf(letter) + letter.glyph.offset * letterSize + shift;
            const Rect box{start.x + face.box.x * letterSize, start.y + face.box.y * letterSize,
                           face.box.width * letterSize, face.box.height * letterSize};
            const float bold = letter.isBold ? letterSize * 0.012f : 0;
            painting.glyph(box, *face.page, face.part, colorOf(letter), widened(width + bold, letterSize),
                           std::min(blur / letterSize / FontAsset::Reach / 2, 0.45f));
        }
    };
    const float outline = paint.outline * scaled;
    const auto plain = [&](Color color) {
        return [=](const auto&) { return color.withAlpha(color.a * alpha); };
    };
    // Painted from back to front: shadow, outline, letters. At half the style's size a drop of 6
    // falls 3.
    if (style.drop > 0 || style.blur > 0)
        letters({0, -style.drop * scaled}, outline, style.blur * scaled, plain(style.shadowColor));
    if (outline > 0) letters({}, outline, 0, plain(style.outlineColor));
    letters({}, 0, 0, [&](const TextLayout::Letter& letter) {
        return letter.color ? letter.color->withAlpha(letter.color->a * alpha) : paint.color;
    });
    for (const TextLayout::Letter& letter : layout.letters()) {
        if (!letter.glyph.picture) continue;
        // A picture is a little higher than the line's capitals and stands in their middle.
        const Vector2 natural = letter.glyph.picture->size();
        // At size 40 a picture of 200 by 100 becomes 44 high and 88 wide.
        const float height = size * letter.scale * 1.1f, width = height * natural.x / natural.y;
        const Vector2 start = startOf(letter);
        const float room = letter.glyph.advance * size * letter.scale;
        const float middle = start.y + 0.35f * size * letter.scale;
        painting.picture({start.x + (room - width) / 2, middle - height / 2, width, height},
                         letter.glyph.picture->texture(), {0, 0, 1, 1}, Color{1, 1, 1, alpha},
                         Color{1, 1, 1, alpha});
    }
}
