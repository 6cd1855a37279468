/*
 * Runs the file store and the preferences on a real folder below the test's temporary directory.
 * The fixture empties that folder around each test, because folder and preferences are shared by
 * the whole process. Most preference tests set values, save or step, and load again, so that a
 * load plays the part of a restart. In between, some of them cut, garble or replace the files. The
 * last one forks a writer and kills it in the middle of its work.
 */
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"

using testing::ElementsAre;

struct Storage : testing::Test {
    void SetUp() override {
        Files::folder(testing::TempDir() + "storage");
        // What a broken-off run has left must go before the load, or its values would turn up in
        // this test.
        std::filesystem::remove_all(Files::folder());
        Preferences::load();
    }
    void TearDown() override {
        Preferences::close();
        std::filesystem::remove_all(Files::folder());
    }
};

TEST_F(Storage, TellsAbsentFromEmptyAndStaysInItsFolder) {
    EXPECT_EQ(Files::read("a"), std::nullopt);
    EXPECT_TRUE(Files::write("a", ""));
    EXPECT_EQ(Files::read("a"), "");
    // The length is given because the bytes begin with a zero, at which a plain literal would end.
    const std::string bytes("\0\n\xFF", 3);
    EXPECT_TRUE(Files::write("offers/b.png", bytes, Files::Care::Durable));
    EXPECT_TRUE(Files::write("offers/b.png", bytes));
    EXPECT_EQ(Files::read("offers/b.png"), bytes);
    EXPECT_THAT(Files::list(), ElementsAre("a", "offers/b.png"));
    EXPECT_THAT(Files::list("offers"), ElementsAre("offers/b.png"));

    // Two names climb out, one of them by way of a folder inside, one is absolute and one is
    // empty. Writing, reading and removing must each refuse them.
    for (const std::string name : {"../outside", "offers/../../outside", "/tmp/outside", ""}) {
        EXPECT_FALSE(Files::write(name, "x")) << name;
        EXPECT_EQ(Files::read(name), std::nullopt) << name;
        EXPECT_FALSE(Files::remove(name)) << name;
    }
    EXPECT_TRUE(Files::remove("a"));
    EXPECT_FALSE(Files::exists("a"));
}

TEST_F(Storage, AValueOfTheWrongKindIsNamedInTheLogOnce) {
    std::vector<std::string> lines;
    const int sink =
        addLogSink([&](LogLevel, std::string_view, std::string_view text) { lines.emplace_back(text); });
    Preferences::setText("coins", "many");
    // The text under "coins" is asked for twice as an int and gives the fallback both times, but
    // one log line. A key that is absent is no mistake and gives none.
    for (const char* key : {"coins", "coins", "absent"}) EXPECT_EQ(Preferences::getInt(key, 5), 5);
    removeLogSink(sink);
    EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("coins")));
}

TEST_F(Storage, PreferencesKeepTheirKindAndReadingCreatesNothing) {
    EXPECT_EQ(Preferences::getInt("coins", 5), 5);
    EXPECT_FALSE(Preferences::has("coins"));
    // The lowest int, infinity, and a key and a text with quotes and line breaks have to come back
    // unchanged from a text file.
    Preferences::setInt("coins", -2147483648);
    Preferences::setFloat("share", 0.1f);
    Preferences::setFloat("limit", INFINITY);
    Preferences::setText("a \"key\"\n", "two\nlines \xC3\xA9");
    // A float isn't converted: asking for an int gives the fallback.
    EXPECT_EQ(Preferences::getInt("share", 3), 3);
    Preferences::saveNow();
    Preferences::load();
    EXPECT_EQ(Preferences::getInt("coins"), -2147483648);
    EXPECT_EQ(Preferences::getFloat("share"), 0.1f);
    EXPECT_EQ(Preferences::getFloat("limit"), INFINITY);
    EXPECT_EQ(Preferences::getText("a \"key\"\n"), "two\nlines \xC3\xA9");
    Preferences::removeAll();
    // Without this save the load would bring the removed values back.
    Preferences::saveNow();
    Preferences::load();
    EXPECT_FALSE(Preferences::has("coins"));
}

TEST_F(Storage, AFrameIsSafeWhenItEndsAndReachesTheTableByItself) {
    Preferences::setInt("coins", 1);
    Preferences::setInt("gift", 1);
    Preferences::step();
    Preferences::load();  // waits for the other thread
    // Nothing has called save: step() alone has brought the value into the file.
    EXPECT_THAT(Files::read("preferences.txt").value_or(""), testing::HasSubstr("coins"));

    Preferences::setInt("coins", 2);
    Preferences::step();
    Preferences::remove("gift");
    Preferences::step();
    // No step follows this change, so the load drops it and finds the 2 of the last finished
    // frame. The removal of "gift" was followed by a step and holds.
    Preferences::setInt("coins", 3);
    Preferences::load();
    EXPECT_EQ(Preferences::getInt("coins"), 2);
    EXPECT_FALSE(Preferences::has("gift"));
}

TEST_F(Storage, ADamagedSaveFallsBackOnTheOneBefore) {
    // The older save has coins 1, level 1 and "owed"; the newer has 2, 2 and no "owed". An empty
    // or cut-off file gives way to the older save as a whole. If one line is garbled, only that
    // value comes from the older save: coins stay 2, level is 1, and "owed" isn't revived, since
    // the newer save was right to lack it.
    const struct {
        const char* what;
        void (*damage)(std::string& content);
        int coins, level;
        bool isOwed;  // what only the save before had
    } cases[] = {
        {"empty", [](std::string& content) { content.clear(); }, 1, 1, true},
        {"cut off", [](std::string& content) { content.resize(content.find("level")); }, 1, 1, true},
        {"one value garbled", [](std::string& content) { content[content.find("level")] = 'b'; }, 2, 1},
    };
    for (const auto& each : cases) {
        for (const int value : {1, 2}) {
            Preferences::setInt("coins", value);
            Preferences::setInt("level", value);
            Preferences::setInt("owed", 25);
            if (value == 2) Preferences::remove("owed");
            Preferences::saveNow();
        }
        // The second mishap hits the save that was made after the recovery. It must end like the
        // first, so that save must not have left the damaged file as the one to fall back on.
        for (const char* mishap : {"first", "second"}) {
            SCOPED_TRACE(std::string(each.what) + " at the " + mishap + " mishap");
            std::string content = *Files::read("preferences.txt");
            each.damage(content);
            Files::write("preferences.txt", content);
            Files::remove("preferences.journal.txt");  // as after a power cut
            Preferences::load();
            EXPECT_EQ(Preferences::getInt("coins"), each.coins);
            EXPECT_EQ(Preferences::getInt("level"), each.level);
            EXPECT_EQ(Preferences::has("owed"), each.isOwed);
            // The garbled line reads "bevel" instead of "level" and must not pass for a key of its
            // own.
            EXPECT_FALSE(Preferences::has("bevel"));
            Preferences::saveNow();
        }
    }
}

TEST_F(Storage, ASaveWithoutAReadableLineIsPutAside) {
    for (const std::string& lost : {std::string("{\"coins\": 1}"), std::string(3, '\0')}) {
        Files::write("preferences.txt", lost);
        // Both saves are spoilt, so there is nothing to fall back on.
        Files::write("preferences.previous.txt", lost);
        Preferences::load();
        EXPECT_FALSE(Preferences::has("coins"));
        Preferences::setInt("coins", 2);
        Preferences::saveNow();
        Preferences::load();
        EXPECT_EQ(Preferences::getInt("coins"), 2);
    }
    // Each round has its own numbered folder, so the second loss doesn't overwrite what was kept
    // of the first.
    EXPECT_EQ(Files::read("unreadable save 1/preferences.txt"), "{\"coins\": 1}");
    EXPECT_TRUE(Files::exists("unreadable save 2/preferences.previous.txt"));
}

TEST_F(Storage, ASaveThatCannotBeReadIsNoNewPlayer) {
    // A file inside "preferences.txt" makes that name a folder, which exists but can't be read as
    // a save.
    Files::write("preferences.txt/in the way", "");
    EXPECT_THROW(Preferences::load(), std::runtime_error);
    Preferences::setInt("coins", 0);
    // Saving is refused after the failed load, or the fresh 0 would replace the player's real
    // values.
    EXPECT_FALSE(Preferences::saveNow());
}

TEST_F(Storage, OneGameAtATimeHasTheFolder) {
    EXPECT_TRUE(Files::lockFolder());
    EXPECT_FALSE(Files::lockFolder());
}

// Another process changes two values together, over and over, until it is killed.
TEST_F(Storage, PreferencesSurviveBeingKilledAtAnyMoment) {
    // The padding is set between the two numbers and makes the save large, which gives the kill
    // more chances to fall inside a write.
    const std::string padding(20000, 'x');
    int last = 0;
    for (int round = 0; round < 12; ++round) {
        int ready[2];
        ASSERT_EQ(::pipe(ready), 0);
        const pid_t child = ::fork();
        if (child == 0) {
            // The child goes on from the values the parent has loaded and never leaves this loop
            // except by being killed or by _exit, so it can't run on into the parent's part of the
            // test.
            for (int i = last + 1;; ++i) {
                Preferences::setInt("coins", i);
                Preferences::setText("padding", padding);
                Preferences::setInt("spent", i);
                Preferences::save();
                Preferences::step();
                // Only the first pass reports. From then on the parent may expect a value above
                // last.
                if (i == last + 1 && ::write(ready[1], "!", 1) != 1) ::_exit(1);
            }
        }
        char sign;
        ASSERT_EQ(::read(ready[0], &sign, 1), 1);
        // The delay grows from 0 to 781 microseconds over the twelve rounds, so the kill hits
        // different moments.
        std::this_thread::sleep_for(std::chrono::microseconds(round * 71));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        ::close(ready[0]);
        ::close(ready[1]);

        Preferences::load();
        EXPECT_GT(Preferences::getInt("coins"), last);
        // Equal numbers show that a frame's changes were kept together or not at all.
        EXPECT_EQ(Preferences::getInt("coins"), Preferences::getInt("spent"));
        EXPECT_EQ(Preferences::getText("padding"), padding);
        last = Preferences::getInt("coins");
    }
}
