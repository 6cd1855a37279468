/*
 * Checks the phone services through what they take from outside: the locale variable, the files in
 * the current folder and the openers registered for an address prefix. All three are process-wide,
 * so what one test sets would reach the next.
 */
#include <cstdlib>
#include <filesystem>

#include "engine/base/files.h"
#include "engine/platform/phone.h"

TEST(Phone, KnowsItsLanguage) {
    struct Case {
        const char *locale, *language, *country;
    };
    // "C" names no country and falls back to English and US, while xx_DE keeps its country
    // although its language is unknown.
    for (const Case& each :
         {Case{"de_AT.UTF-8", "German", "AT"}, Case{"nb_NO", "Norwegian", "NO"},
          Case{"zh_TW.UTF-8", "ChineseTraditional", "TW"}, Case{"C.UTF-8", "English", "US"},
          Case{"xx_DE", "Unknown", "DE"}, Case{"sr_RS@latin", "SerboCroatian", "RS"}}) {
        ::setenv("LC_ALL", each.locale, 1);
        EXPECT_EQ(Phone::language(), each.language) << each.locale;
        EXPECT_EQ(Phone::country(), each.country) << each.locale;
    }
    ::unsetenv("LC_ALL");
    EXPECT_EQ(Phone::languages().size(), 44u);
    EXPECT_EQ(Phone::languages()[10], "English");
}

TEST(Phone, IsTheSameAtTheNextStart) {
    Files::folder(testing::TempDir() + "phone");
    const std::string id = Phone::deviceId();
    EXPECT_FALSE(id.empty());
    EXPECT_GT(Phone::installTime(), 0);
    Files::folder(testing::TempDir() + "other phone");
    EXPECT_NE(Phone::deviceId(), id);
    std::filesystem::remove_all(Files::folder());
    // Back in the first folder the first id returns, so it is read from there and not from memory.
    Files::folder(testing::TempDir() + "phone");
    EXPECT_EQ(Phone::deviceId(), id);
    std::filesystem::remove_all(Files::folder());
}

TEST(Phone, OpensOnlyWhatIsMeantForIt) {
    std::vector<std::string> opened;
    Phone::opener("market:", [&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "https://a b"})
        EXPECT_FALSE(Phone::open(address)) << address;
    EXPECT_TRUE(Phone::open("market://details?id=game"));
    EXPECT_THAT(opened, testing::ElementsAre("market://details?id=game"));
    // The registered handler refers to the local list and must not outlive it.
    Phone::opener("market:", {});
}
