/*
 * Checks packing, Base64, digests and identifiers against known results, and that bad input to the
 * decoders gives an empty optional instead of an exception.
 */
#include "engine/base/codec.h"

#include <thread>

TEST(Codec, PacksAndUnpacks) {
    const std::string text(300000, 'a');
    const std::string packed = gzip(text);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(gunzip(packed), text);
    EXPECT_EQ(gunzip(gzip("")), "");
    // The second argument limits the unpacked size, and 300000 bytes exceed 1000.
    EXPECT_EQ(gunzip(packed, 1000), std::nullopt);
    EXPECT_EQ(gunzip(packed.substr(0, packed.size() / 2)), std::nullopt);
    EXPECT_EQ(gunzip("not packed"), std::nullopt);
}

TEST(Codec, WritesBinaryAsText) {
    struct Case {
        std::string data, text, url;
    };
    // Lengths from none to three cover each kind of padding. The last case needs the two
    // characters that differ between the alphabets.
    for (const Case& each : {Case{"", "", ""}, Case{"f", "Zg==", "Zg"}, Case{"fo", "Zm8=", "Zm8"},
                             Case{"foo", "Zm9v", "Zm9v"}, Case{"\xFB\xFF\xFE", "+//+", "-__-"}}) {
        EXPECT_EQ(toBase64(each.data), each.text);
        EXPECT_EQ(toBase64Url(each.data), each.url);
        EXPECT_EQ(fromBase64(each.text), each.data);
        EXPECT_EQ(fromBase64(each.url), each.data);
    }
    EXPECT_EQ(fromBase64("Zg*="), std::nullopt);
    // A fifth character carries six bits, too few for a byte.
    EXPECT_EQ(fromBase64("Zm9vZ"), std::nullopt);
}

// The second case of RFC 4231.
TEST(Codec, Signs) {
    EXPECT_EQ(toHex(hmacSha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(toHex(sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Codec, MakesFreshIdentifiers) {
    EXPECT_THAT(newGuid(),
                testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_NE(newGuid(), newGuid());
    const std::string earlier = newUlid();
    // 26 characters of five bits hold 130, two more than needed, so the first one stops at 7.
    EXPECT_THAT(earlier, testing::MatchesRegex("[0-7][0-9A-HJKMNP-TV-Z]{25}"));
    // The text starts with the time in milliseconds; within the same one, the order isn't certain.
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    EXPECT_LT(earlier, newUlid());
}
