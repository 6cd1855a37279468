/*
 * Measures, shrinks, paints and hit-tests a styled text on one cached layout. layout() reads the
 * text anew after a change, in ems, so that trying another size only needs another wrap. That
 * layout is shared state: neededSize(), fittingSize() and evenOut() leave it wrapped in their own
 * ways, and penAt() uses the lines it finds. So paintText() and linkAt() both call fittingSize()
 * and then evenOut() first, which makes links answer where they are seen.
 */
#include "engine/text/styled_text.h"

#include "engine/core/asset_library.h"

std::shared_ptr<TextStyle> StyledText::plainStyle() { return AssetLibrary::load<TextStyle>("Text"); }

void StyledText::ensureStyle() {
    // Sets the field past change(), so neither takeColor() nor textChanged() is called.
    if (!style_) style_ = plainStyle();
}

void StyledText::style(std::shared_ptr<TextStyle> style) {
    if (style) takeColor(style->color);
    change(style_, std::move(style));
}

TextLayout& StyledText::layout() const {
    // change() clears the mark. Style and font must exist here, which callers make sure of with
    // isEmpty().
    if (std::exchange(isRead_, true)) return layout_;
    // The style's spacing is in units of its own size, the text's in hundredths of an em: 2 at a
    // size of 40 and 5 here make 0.05 + 0.05.
    const float ofStyle = 1 / std::max(style_->size, 1.0f);
    layout_.read(text_, *font(),
                 {.character = characterSpacing_ / 100 + style_->characterSpacing * ofStyle,
                  .word = wordSpacing_ / 100,
                  .line = lineSpacing_ / 100 + style_->lineSpacing * ofStyle,
                  .paragraph = paragraphSpacing_ / 100});
    return layout_;
}

Vector2 StyledText::neededSize(float widest) const {
    if (isEmpty()) return {};
    layout().wrap(wraps_ ? widest / size() : TextLayout::Unlimited);
    return layout().size() * size();
}

// The largest size at which everything stays within the room and words stay whole.
float StyledText::fittingSize(Vector2 room) const {
    if (isEmpty()) return size();
    TextLayout& layout = this->layout();
    // Lets a room that was measured with neededSize() pass in spite of rounding.
    const float slack = 1 + 1e-3f;
    const auto fits = [&](float size) {
        layout.wrap(wraps_ ? room.x * slack / size : TextLayout::Unlimited);
        const Vector2 needed = layout.size() * size;
        return needed.x <= room.x * slack && needed.y <= room.y * slack && !layout.breaksWords();
    };
    float most = size();
    if (fits(most) || !shrinks_ || room.x <= 0 || room.y <= 0) return most;
    // Without wrapping, the lines don't depend on the size, so it follows directly: 10 ems in a
    // room 200 wide allow 20.
    if (!wraps_) return std::min({most, room.x / layout.size().x, room.y / layout.size().y});
    // Eight halvings between an eighth and the full size: from 48 it tries 27 first and ends with
    // a step below 0.17. A text too long even for the lower end gets that size all the same.
    float least = most / 8;
    for (int i = 0; i < 8; ++i) {
        const float middle = (least + most) / 2;
        (fits(middle) ? least : most) = middle;
    }
    // The last try may have been another size; this wraps the layout for the one returned.
    fits(least);
    return least;
}

// Whether a line ends between two characters that belong together.
static bool breaksPhrases(const TextLayout& layout) {
    using Letter = TextLayout::Letter;
    const std::vector<Letter>& letters = layout.letters();
    for (std::size_t i = 1; i < letters.size(); ++i) {
        const Letter &last = letters[i - 1], &next = letters[i];
        // Forced line ends and spaces cut off at the end have line -1, so only breaks within
        // running text count.
        if (last.line >= 0 && next.line > last.line && !next.beginsPhrase && last.kind != Letter::Space)
            return true;
    }
    return false;
}

// Makes centred lines about equally long, as long as there are no more of them: no word is left alone in the
// last one. Lines that end inside a phrase, as in Chinese, stay as they are.
static void evenOut(TextLayout& layout, Align align) {
    const std::size_t count = layout.lines().size();
    if (count < 2 || fractionOf(align).x != 0.5f || breaksPhrases(layout)) return;
    // wrap() counts the spacing behind a line's last letter, which size() leaves out. In the
    // search, enough only takes widths that keep the number of lines and break no phrase.
    float tooNarrow = 0, enough = layout.size().x + layout.spacing().character;
    for (int i = 0; i < 7; ++i) {
        const float middle = (tooNarrow + enough) / 2;
        layout.wrap(middle);
        (layout.lines().size() == count && !breaksPhrases(layout) ? enough : tooNarrow) = middle;
    }
    layout.wrap(enough);
}

// Where a letter begins on its base line.
Vector2 StyledText::penAt(const TextLayout::Letter& letter, Rect room, float size) const {
    const Vector2 align = fractionOf(align_);
    // y runs upwards. Centred in a room of 100 from 0, a text 40 high has its top at 50 + 20 = 70.
    const float top = room.y + room.height * align.y + layout_.size().y * size * (1 - align.y);
    const TextLayout::Line& line = layout_.lines()[std::size_t(letter.line)];
    return {room.x + (room.width - line.width * size) * align.x + letter.x * size,
            top - line.baseLine * size};
}

std::string StyledText::linkAt(Rect room, Vector2 point) const {
    if (isEmpty()) return {};
    const float size = fittingSize(room.size());
    evenOut(layout_, align_);
    for (const TextLayout::Letter& letter : layout_.letters()) {
        if (letter.link < 0 || letter.line < 0) continue;
        const Vector2 fromPen = (point - penAt(letter, room, size)) / size;  // in ems
        const bool isInColumn = fromPen.x >= 0 && fromPen.x <= letter.width(layout_.spacing());
        if (isInColumn && fromPen.y >= -0.3f && fromPen.y <= 1)
            return layout_.links()[std::size_t(letter.link)];
    }
    return {};
}

// --- painting ---

namespace {

constexpr float CapitalHeight = 0.7f;  // in ems

// One pass over the letters: a shadow, an outline, or the faces.
struct Pass {
    float width = 0;  // beyond the letters' own outline
    float blur = 0;
    float drop = 0;
    // none: the letter's own or else the text's, and only then with the style's lower tint
    std::optional<Color> color;
};

// A width around a letter, as a change of the distance that counts as its outline.
float distanceOf(float width, float letterSize) {
    // The field changes by 0.5 over Reach: a width of 2 at letters of 32 is 0.0625 em, a change of
    // 0.2. The cap keeps the threshold above 0, where the whole quad would be filled.
    return std::min(width / letterSize / FontAsset::Reach / 2, 0.48f);
}

}  // namespace

void StyledText::paintText(Painting& painting, Rect room, Color color) const {
    if (isEmpty()) return;
    // The style's measures shrink with the text: a style of size 40 painted at 20 halves outline,
    // drop and blur.
    const float size = fittingSize(room.size()), scaled = size / std::max(style_->size, 1e-3f);
    evenOut(layout_, align_);
    const TextLayout& layout = this->layout();
    const auto startOf = [&](const TextLayout::Letter& letter) { return penAt(letter, room, size); };
    const auto faded = [&](Color of) { return of.withAlpha(of.a * color.a); };
    const auto paint = [&](const Pass& pass) {
        for (const TextLayout::Letter& letter : layout.letters()) {
            if (!letter.glyph.font || letter.line < 0) continue;
            const FontAsset::Face& face = letter.glyph.font->face(letter.glyph.glyph);
            if (!face.page) continue;
            const float letterSize = size * letter.scale;
            const Vector2 start = startOf(letter) + letter.glyph.offset * letterSize - Vector2{0, pass.drop};
            const Rect box{start.x + face.box.x * letterSize, start.y + face.box.y * letterSize,
                           face.box.width * letterSize, face.box.height * letterSize};
            const float bold = letter.isBold ? letterSize * 0.012f : 0;
            const Color shown = pass.color ? *pass.color : letter.color ? faded(*letter.color) : color;
            painting.glyph(box, *face.page, face.part, shown,
                           0.5f - distanceOf(pass.width + bold, letterSize),
                           distanceOf(pass.blur, letterSize));
            if (pass.color || style_->lowerTint == Color{}) continue;
            // Takes the last four vertices for the corners of the glyph just added, so nothing may
            // be painted in between. The tint is full at the base line and gone at the height of
            // capitals.
            for (PaintVertex& corner : std::span(painting.vertices()).last(4)) {
                const float height = (corner.position.y - start.y) / (CapitalHeight * letterSize);
                corner.color = lerp(shown * style_->lowerTint, shown, clamp01(height));
            }
        }
    };
    const float outline = this->outline() * scaled, rim = style_->rim * scaled;
    // Back to front: white rim, shadow, outline, letters. The rim comes twice, so that the dropped
    // shadow has one too.
    for (const float drop : {style_->drop * scaled, 0.0f}) {
        if (rim > 0) paint({.width = outline + rim, .drop = drop, .color = faded({1, 1, 1, 1})});
    }
    if (style_->drop > 0 || style_->blur > 0)
        paint({outline, style_->blur * scaled, style_->drop * scaled, faded(style_->shadowColor)});
    if (outline > 0) paint({.width = outline, .color = faded(style_->outlineColor)});
    paint({.width = style_->weight * scaled});

    // The pieces of a line overlap a little, so that no seam shows.
    for (const TextLayout::Letter& letter : layout.letters()) {
        if (!letter.isUnderlined || letter.line < 0) continue;
        const Vector2 start = startOf(letter);
        const Color shown = letter.color ? faded(*letter.color) : color;
        const float width = letter.width(layout.spacing()) * size;
        painting.box({start.x - 1, start.y - 0.2f * size, width + 2, 0.06f * size},
                     {.top = shown, .bottom = shown});
    }

    // A picture is a little higher than the line's capitals and stands in their middle.
    for (const TextLayout::Letter& letter : layout.letters()) {
        if (!letter.glyph.picture) continue;
        const float letterSize = size * letter.scale, height = letterSize * 1.1f;
        const Vector2 natural = letter.glyph.picture->size();
        const Vector2 start = startOf(letter) + letter.glyph.offset * letterSize;
        // Keeps the picture's proportions: 64 by 32 at letters of 40 becomes 88 by 44.
        const Vector2 shown{height * natural.x / natural.y, height};
        const Vector2 middle = start + Vector2{letter.glyph.advance, CapitalHeight} * letterSize / 2;
        // Of the colours, only the text's alpha reaches a picture, so it fades along with the
        // letters.
        const Color white{1, 1, 1, color.a};
        painting.picture({middle.x - shown.x / 2, middle.y - shown.y / 2, shown.x, shown.y},
                         letter.glyph.picture->texture(), {0, 0, 1, 1}, white, white);
    }
}
