/*
 * Serves a two-frame GIF, put together in memory, as content and plays it in a picture. Time
 * passes only in shownAfter(), which begins a clock frame of 0.06 s and then steps the world, so
 * the sums of steps below decide which frame must show.
 */
#include "engine/canvas/film.h"

#include "engine/base/clock.h"
#include "engine/content.h"

namespace {

using namespace std::string_literals;

// One pixel, first red for 0.1 s and then blue for 0.2 s.
std::string blinkingGif() {
    const auto frame = [](char hundredths, char pixel) {
        // The s suffix keeps the zero bytes, at which a plain literal would end.
        return "\x21\xf9\x04\0"s + hundredths + "\0\0\0\x2c\0\0\0\0\1\0\1\0\0\2\2"s + pixel + "\1\0"s;
    };
    return "GIF89a\1\0\1\0\x80\0\0\xff\0\0\0\0\xff"s + frame(10, '\x44') + frame(20, '\x4c') + ";";
}

TEST(Film, PlaysToItsEndOrRoundAndRound) {
    const Content content(Content::Files{{"films/blink.gif", blinkingGif()}});
    const auto film = AssetLibrary::load<Film>("blink");
    ASSERT_TRUE(film);
    ASSERT_EQ(film->frames.size(), 2u);
    SceneObject& object = SceneObject::create("screen");
    object.add<UiRect>();
    auto& picture = object.add<MovingPicture>();
    int ends = 0;
    picture.ended += [&] { ++ends; };
    const auto shownAfter = [&](int steps) {
        for (int i = 0; i < steps; ++i) {
            Clock::beginFrame(0.06);
            World::step();
        }
        return picture.sprite() == film->frames[0].sprite ? "red" : "blue";
    };

    picture.film(film);
    EXPECT_STREQ(shownAfter(9), "red") << "it waits to be played";
    picture.play();
    EXPECT_STREQ(shownAfter(1), "red");
    // 0.12 s is past the 0.1 s of the first frame.
    EXPECT_STREQ(shownAfter(1), "blue");
    EXPECT_EQ(ends, 0);
    EXPECT_STREQ(shownAfter(9), "blue") << "the last frame stays";
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(picture.isPlaying());

    picture.loops = true;
    // Looping, 0.36 s are one round of 0.3 s and 0.06 s of the next: red again, and one more end.
    picture.play();
    EXPECT_STREQ(shownAfter(6), "red") << "again";
    EXPECT_EQ(ends, 2);
    picture.stop();
    EXPECT_STREQ(shownAfter(9), "red");
    object.destroyNow();
}

}  // namespace
