// Breaks a text into lines and says where each letter goes.
//
// The text may hold tags: <b>bold</b>, <u>underlined</u>, <color=#ff4d6d>red</color>, <size=80%>small</size>,
// <voffset=0.2em>raised</voffset>, <link="id">words that lead somewhere</link>, and pictures that stand in
// the line: <sprite name="coin">. What is no such tag is text. Measures are in ems; a line begins at 0 and
// the first one's upper edge is at 0, from where it goes down.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/text/font_asset.h"

// Beyond what the font says, in ems.
struct TextSpacing {
    float character = 0, word = 0, line = 0, paragraph = 0;

    bool operator==(const TextSpacing&) const = default;
};

class TextLayout {
public:
    struct Letter {
        ShapedGlyph glyph;
        std::optional<Color> color;
        float scale = 1;
        bool isBold = false, isUnderlined = false;
        int link = -1;  // among links()
        enum Kind : std::uint8_t {
            Part,
            Whole,
            Space,
            LineEnd
        } kind = Part;              // of a word, or a word by itself
        bool beginsPhrase = false;  // without a space before it, as in Japanese

        int line = -1;  // a space at the end of a line stands in none
        float x = 0;
        float width(const TextSpacing& spacing) const;
    };
    struct Line {
        float width = 0, baseLine = 0;
    };

    // Shapes the text; everything after that is arithmetic.
    void read(std::string_view text, const FontAsset& font, const TextSpacing& spacing);
    // Lays the letters out in lines no wider than this.
    void wrap(float width);
    static constexpr float Unlimited = 1e9f;

    const std::vector<Letter>& letters() const { return letters_; }
    const std::vector<Line>& lines() const { return lines_; }
    const std::vector<std::string>& links() const { return links_; }
    const TextSpacing& spacing() const { return spacing_; }
    Vector2 size() const { return size_; }
    bool breaksWords() const { return breaksWords_; }  // because one was too wide for a line

private:
    void endLine(std::size_t first, std::size_t end);

    TextSpacing spacing_;
    float lineHeight_ = 0, ascent_ = 0;
    std::vector<Letter> letters_;
    std::vector<std::shared_ptr<Sprite>> pictures_;
    std::vector<std::string> links_;
    std::vector<Line> lines_;
    Vector2 size_;
    bool breaksWords_ = false;
};
