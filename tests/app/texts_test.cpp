/*
 * Checks the reading of text tables, the fallback between them, and the formats for times and
 * amounts. Most cases are written out here; EveryLanguageSaysEverything loads the real tables
 * instead and fails as soon as a translation lacks a key or a placeholder.
 */
#include "engine/core/asset_library.h"
#include "framework/helpers/rich_text.h"
#include "framework/text/localization.h"
#include "framework/text/time_formatter.h"

TEST(TextTable, ReadsWhatPeopleWrite) {
    // Covers a byte order mark, both kinds of line ending, an indented comment, a blank line and a
    // value with an equals sign in it. "most" stands here twice and the later 3 wins, also inside
    // Life.Amount, which comes before it. No key is called "amount", so that placeholder stays.
    const TextTable table(
        "\xEF\xBB\xBF# begun by an editor that marks its files\n"
        "Life.Amount = You have ${amount} of ${most}\r\n"
        "   # a comment\n"
        "   \n"
        "most=three=3\n"
        "Long =One\\nand \\\n"
        "   the rest\n"
        "most = 3\n"
        "Lost = this never ends \\");
    EXPECT_EQ(table["Life.Amount"], "You have ${amount} of 3");
    // A written \n becomes a line break, and a backslash at the end of a line joins the next one
    // without its indentation.
    EXPECT_EQ(table["Long"], "One\nand the rest");
    // There is no line left to join, so the entry is dropped.
    EXPECT_FALSE(table.has("Lost"));
    EXPECT_THROW(TextTable("a = b\nno text"), std::invalid_argument);
}

TEST(Localization, FallsBackToTheBaseTableAndThenToTheKey) {
    // The base table comes first, the language second.
    const Localization texts(std::make_shared<TextTable>("a = one\nb = two"),
                             std::make_shared<TextTable>("a = eins"));
    EXPECT_EQ(texts["a"], "eins");
    EXPECT_EQ(texts["b"], "two");
    EXPECT_EQ(texts["c"], "c");
}

static std::set<std::string> placeholders(const std::string& text) {
    std::set<std::string> names;
    for (std::size_t at = 0; (at = text.find("${", at)) != std::string::npos; ++at) {
        // "${amount} of ${most}" yields "${amount" and "${most". The missing brace does no harm,
        // as both sides are cut alike, and a set ignores order and repetition, which translations
        // may change.
        names.insert(text.substr(at, text.find('}', at) - at));
    }
    return names;
}

TEST(Localization, EveryLanguageSaysEverything) {
    const auto base = AssetLibrary::load<TextTable>("base");
    for (const char* language : {"German", "French", "Japanese"}) {
        const auto table = AssetLibrary::load<TextTable>(language);
        // Equal counts, together with every base key being present, rule out surplus keys as well.
        EXPECT_EQ(table->entries().size(), base->entries().size()) << language;
        for (const auto& [key, text] : base->entries()) {
            ASSERT_TRUE(table->has(key)) << language << " lacks " << key;
            EXPECT_EQ(placeholders(table->entries().at(key)), placeholders(text)) << language << " " << key;
        }
    }
}

TEST(TimeFormatter, ShowsTheLargestUnits) {
    const struct {
        std::int64_t seconds;
        const char *two, *three;
    } cases[] = {{0, "", ""},
                 {-5, "", ""},
                 {59, "59s", "59s"},
                 {60, "1m 0s", "1m 0s"},
                 {3600, "1h 0m", "1h 0m 0s"},
                 {86399, "23h 59m", "23h 59m 59s"},
                 {90061, "1d 1h", "1d 1h 1m"}};
    for (const auto& [seconds, two, three] : cases) {
        EXPECT_EQ(TimeFormatter::FormatTimeDynamic2Elements(seconds), two);
        EXPECT_EQ(TimeFormatter::FormatTimeDynamic3Elements(seconds), three);
    }
    // Without a place for days the hours run past 24: 90001 is 25 * 3600 + 1.
    EXPECT_EQ(TimeFormatter::FormatTimeHMS(90001, "{0} {1} {2}"), "25h 0m 1s");
    // A unit of zero vanishes, but the text around it stays.
    EXPECT_EQ(TimeFormatter::FormatTimeHMSDynamic(90001, "{0}|{1}|{2}"), "25h||1s");
    EXPECT_EQ(TimeFormatter::FormatTimeDHMS(300 * 86400 + 61, "{0} {1} {2} {3}"), "300d 0h 1m 1s");
    EXPECT_EQ(TimeFormatter::FormatTimeDHMSDynamic(61, "{0}{1}{2}{3}"), "1m1s");
    EXPECT_EQ(TimeUtils::DaysToSeconds(0.01f), 864);
    EXPECT_EQ(EndOfMonth(DateTime(2024, 2, 10)), DateTime(2024, 2, 29, 23, 59, 59, 999));
}

TEST(RichText, PutsSignsBeforeAmounts) {
    EXPECT_EQ(RichTextUtils::GetCoinText(RichTextUtils::GetSignedNumber(0)), "<sprite name=\"coin\"> +0");
    // -6.7 is rounded to -7; cutting it off would give -6.
    EXPECT_EQ(RichTextUtils::GetRvText(RichTextUtils::GetSignedNumber(-6.7f)), "<sprite name=\"rv\"> -7");
}
