// What texts on canvases and texts in the scene have in common: words, a style, and how they fit their room.
//
// The style says how the text looks; whatever is set here stands over that. A text that doesn't fit becomes
// smaller, so a longer language breaks no screen. TextLayout tells which tags it may hold.
#pragma once

#include "engine/core/placement.h"
#include "engine/graphics/painting.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_style.h"

class StyledText {
public:
    const std::string& text() const { return text_; }
    void text(std::string text) { change(text_, std::move(text)); }
    // Brings its colour along.
    const std::shared_ptr<TextStyle>& style() const { return style_; }
    void style(std::shared_ptr<TextStyle> style);
    static std::shared_ptr<TextStyle> plainStyle();  // of texts that nobody gave one

    std::shared_ptr<FontAsset> font() const { return font_ ? font_ : style_ ? style_->font : nullptr; }
    void font(std::shared_ptr<FontAsset> font) { change(font_, std::move(font)); }
    const std::shared_ptr<FontAsset>& ownFont() const { return font_; }  // none: the style's
    // The largest size it may have; with shrinks() off, the size it has.
    float size() const { return size_.value_or(style_ ? style_->size : 46); }
    void size(float size) { change(size_, std::optional(size)); }
    bool shrinks() const { return shrinks_; }
    // Whether lines may end where nobody said so.
    bool wraps() const { return wraps_; }
    void wraps(bool wraps) { change(wraps_, wraps); }
    Align align() const { return align_; }
    void align(Align align) { change(align_, align); }
    float outline() const { return outline_.value_or(style_ ? style_->outline : 0); }
    void outline(float width) { change(outline_, std::optional(width)); }

    // Beyond what font and style say, in hundredths of the size.
    float characterSpacing() const { return characterSpacing_; }
    void characterSpacing(float spacing) { change(characterSpacing_, spacing); }
    float wordSpacing() const { return wordSpacing_; }
    void wordSpacing(float spacing) { change(wordSpacing_, spacing); }
    float paragraphSpacing() const { return paragraphSpacing_; }
    void paragraphSpacing(float spacing) { change(paragraphSpacing_, spacing); }

    // What a text has until its style or somebody else gave it a colour.
    static constexpr Color FromStyle{0, 0, 0, -1};

protected:
    ~StyledText() = default;
    virtual void textChanged() = 0;
    virtual void takeColor(Color ofStyle) = 0;
    void ensureStyle();

    Vector2 neededSize(float widest) const;  // at its full size
    float fittingSize(Vector2 room) const;
    void paintText(Painting& painting, Rect room, Color color) const;
    std::string linkAt(Rect room, Vector2 point) const;  // its id; empty beside all links

    std::string text_;
    std::shared_ptr<TextStyle> style_;
    std::shared_ptr<FontAsset> font_;
    std::optional<float> size_, outline_;
    float characterSpacing_ = 0, wordSpacing_ = 0, lineSpacing_ = 0, paragraphSpacing_ = 0;
    Align align_ = Align::Center;
    bool shrinks_ = true, wraps_ = true;

private:
    template <class T>
    void change(T& value, T to) {
        if (value == to) return;
        value = std::move(to);
        isRead_ = false;
        textChanged();
    }
    bool isEmpty() const { return text_.empty() || !style_ || !font(); }
    TextLayout& layout() const;
    Vector2 penAt(const TextLayout::Letter& letter, Rect room, float size) const;

    mutable TextLayout layout_;
    mutable bool isRead_ = false;
};
