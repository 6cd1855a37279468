#include "engine/text/text_layout.h"

#include "engine/core/asset_library.h"

TEST(TextLayout, NoJapaneseLineBeginsWithAClosingMark) {
    TextLayout layout;
    layout.read("続きです。次", *AssetLibrary::load<FontAsset>("Quicksand"), {});
    layout.wrap(4.5f);  // each character is one wide
    std::vector<int> lines;
    for (const TextLayout::Letter& letter : layout.letters()) lines.push_back(letter.line);
    EXPECT_EQ(lines, (std::vector{0, 0, 0, 1, 1, 1}));
}
