/*
 * Checks that a PNG 4096 pixels wide is read, while one 16000 high and a tiny SVG text declaring
 * 16000 by 16000 give nothing.
 */
#include "engine/graphics/pixels.h"

TEST(Pixels, FromOutsideAreReadUpToASize) {
    EXPECT_EQ(Pixels::read(Pixels({4096, 3}).png()).size, (Vector2Int{4096, 3}));
    EXPECT_FALSE(Pixels::read(Pixels({3, 16000}).png()));
    const std::string drawing = R"(<svg width="16000" height="16000"></svg>)";
    EXPECT_FALSE(Pixels::read({reinterpret_cast<const std::uint8_t*>(drawing.data()), drawing.size()}));
}
