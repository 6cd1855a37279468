// Text on a canvas.
//
// Its style says how it looks; whatever is set here stands over that. A text that doesn't fit its rectangle
// becomes smaller, so a longer language breaks no screen. TextLayout tells which tags it may hold.
#pragma once

#include "engine/graphic.h"
#include "engine/layouts.h"
#include "engine/text_layout.h"
#include "engine/text_style.h"

class TextBox : public Graphic, public SizedContent {
public:
    TextBox();

    const std::string& text() const { return text_; }
    void text(std::string text);
    const std::shared_ptr<TextStyle>& style() const { return style_; }
    void style(std::shared_ptr<TextStyle> style);

    std::shared_ptr<FontAsset> font() const { return font_ ? font_ : style_ ? style_->font : nullptr; }
    void font(std::shared_ptr<FontAsset> font) { change(font_, std::move(font)); }
    // The largest size it may have; with shrinks() off, the size it has.
    float size() const { return size_.value_or(style_ ? style_->size : 46); }
    void size(float size) { change(size_, std::optional(size)); }
    bool shrinks() const { return shrinks_; }
    void shrinks(bool shrinks) { change(shrinks_, shrinks); }
    float shownSize();  // after it became small enough
    // Whether lines may break where nobody said so.
    bool wraps() const { return wraps_; }
    void wraps(bool wraps) { change(wraps_, wraps); }
    Align align() const { return align_; }
    void align(Align align) { change(align_, align); }
    float outline() const { return outline_.value_or(style_ ? style_->outline : 0); }
    void outline(float width) { change(outline_, std::optional(width)); }
    // Beyond what font and style say, in hundredths of the size.
    TextSpacing spacing() const { return {characterSpacing_, wordSpacing_, lineSpacing_, paragraphSpacing_}; }
    void spacing(TextSpacing spacing);

    // What it needs at its full size.
    Vector2 preferredSize(float widest = 1e9f) const override;

    FIELDS(Graphic, text_, style_, font_, size_, shrinks_, wraps_, align_, outline_, characterSpacing_,
           wordSpacing_, lineSpacing_, paragraphSpacing_)

protected:
    void whenCreated() override;
    void paint(Painting& painting) override;

private:
    template <class T>
    void change(T& value, T to) {
        if (value == to) return;
        value = std::move(to);
        isRead_ = false;
        repaint();
        UiRect::touch();  // a layout may depend on it
    }
    TextLayout& layout() const;
    float fit(Vector2 room);

    std::string text_;
    std::shared_ptr<TextStyle> style_;
    std::shared_ptr<FontAsset> font_;
    std::optional<float> size_, outline_;
    float characterSpacing_ = 0, wordSpacing_ = 0, lineSpacing_ = 0, paragraphSpacing_ = 0;
    Align align_ = Align::Center;
    bool shrinks_ = true, wraps_ = true;
    mutable TextLayout layout_;
    mutable bool isRead_ = false;
};

// Paints laid-out text of this size with its upper left corner there, for text boxes and texts in the scene.
struct TextPaint {
    const TextStyle& style;
    Color color;
    float outline = 0;
    float size = 1;
    Align align = Align::Center;
};
void paintText(Painting& painting, const TextLayout& layout, Rect room, const TextPaint& paint);
