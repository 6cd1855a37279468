/*
 * Lays out short texts in a real font and checks on which line each letter falls and how high it
 * sits. Letters are read first and wrapped afterwards, as wrapping only assigns lines.
 */
#include "engine/text/text_layout.h"

#include "engine/core/asset_library.h"

TEST(TextLayout, NoJapaneseLineBeginsWithAClosingMark) {
    TextLayout layout;
    layout.read("続きです。次", *AssetLibrary::load<FontAsset>("Quicksand"), {});
    layout.wrap(4.5f);  // each character is one wide
    std::vector<int> lines;
    for (const TextLayout::Letter& letter : layout.letters()) lines.push_back(letter.line);
    // Four letters would fit, but the full stop would then open the second line, so the letter
    // before it moves down too.
    EXPECT_EQ(lines, (std::vector{0, 0, 0, 1, 1, 1}));
}

TEST(TextLayout, JapaneseLinesEndWithAPhrase) {
    const struct {
        const char* text;
        std::vector<int> firstOfLine;
    } cases[] = {{"次に、お菓子の家が3匹分です。", {0, 3, 9}}, {"4日 15時間 4分", {0, 8}}};
    for (const auto& [text, expected] : cases) {
        TextLayout layout;
        layout.read(text, *AssetLibrary::load<FontAsset>("Quicksand"), {});
        layout.wrap(6.5f);
        std::vector<int> firstOfLine;
        for (int i = 0; i < int(layout.letters().size()); ++i) {
            // A letter whose line equals the number of lines found so far opens the next one. This
            // relies on no line being without letters.
            if (layout.letters()[std::size_t(i)].line == int(firstOfLine.size())) firstOfLine.push_back(i);
        }
        EXPECT_EQ(firstOfLine, expected) << text;
    }
}

TEST(TextLayout, LettersRiseByEmsOfTheWholeText) {
    TextLayout layout;
    layout.read("a<voffset=0.2em>a<size=50%>a</size></voffset>a", *AssetLibrary::load<FontAsset>("Quicksand"),
                {});
    std::vector<float> rises;
    for (const TextLayout::Letter& letter : layout.letters())
        rises.push_back(letter.glyph.offset.y * letter.scale);
    // The third letter is half as large, yet must rise as far as the second, so offset and scale
    // are multiplied before comparing.
    EXPECT_EQ(rises, (std::vector{0.0f, 0.2f, 0.2f, 0.0f}));
}
