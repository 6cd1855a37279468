/*
 * Starts the game under bad conditions: damaged files, services scripted to silence, senseless
 * stored values and reminders left from an earlier run. Where a test plays several times it keeps
 * one Profile, so each run meets what the run before it stored.
 */
#include <fstream>

#include "components/coilvane.h"
#include "device/device.h"
#include "device/notification_center.h"
#include "ecs/contexts.h"
#include "engine/base/preferences.h"
#include "framework/services/notification_service.h"
#include "play/map.h"
#include "play/whole/sight.h"

static bool isPlaying() { return board().hasGameFeaturesAfterLoadingMainScene(); }

TEST(Start, GetsThereThroughDamageAndSilence) {
    Profile profile;
    // Written before the first run, so the start itself has to cope with the contents.
    for (const char* name : {"/preferences.txt", "/notifications.bin"}) {
        std::ofstream(profile.folder() + name) << "\1\xFF\xFF\xFF\x7F nothing that anybody wrote";
    }
    play(profile, [](Player& player) {
        for (const char* question : {"Analytics.start", "OnlineServices.start"}) {
            Device::script(question, "silence");
        }
        EXPECT_TRUE(player.waitUntil(&isPlaying, 1.5));
    });
}

TEST(Start, NoStoredValueStopsIt) {
    constexpr std::int32_t Largest = 2'000'000'000;  // that the game can still count on from
    const struct {
        std::int32_t integer;
        float number;
        const char* text;
    } senseless[] = {{-1, NAN, "{"}, {Largest, -1, "null"}, {-Largest, 3e38f, ""}};
    // A first run as far as level 45, with all extras, leaves many stored values for the damage to
    // hit.
    const Profile profile(Extras::all());
    play(profile, [](Player& player) { saga::goHome(player, 45); });
    for (const auto& each : senseless) {
        const auto damage = [&each](Player&) {
            // Each entry keeps its kind and loses its value: in the first round every integer
            // becomes -1, every float NaN and every text "{".
            for (const Preferences::Entry& entry : Preferences::all()) {
                switch (entry.kind) {
                    case Preferences::Entry::Integer: Preferences::setInt(entry.key, each.integer); break;
                    case Preferences::Entry::Float: Preferences::setFloat(entry.key, each.number); break;
                    case Preferences::Entry::Text: Preferences::setText(entry.key, each.text); break;
                }
            }
            // The run ends by a kill, so the values are written out now and not left to an orderly
            // end.
            Preferences::saveNow();
        };
        play(profile, damage, EndOfRun::Killed);
        play(profile, [&each](Player& player) {
            // The home screen or a level will do, since the damaged values may decide which comes;
            // there only have to be buttons.
            EXPECT_TRUE(player.waitUntil([] { return saga::isHome() || LevelService::IsPlayingLevel(); }));
            player.wait(1);
            EXPECT_FALSE(sight::buttons().empty()) << each.text;
        });
    }
}

TEST(Reminders, AreWithThePhoneOnlyWhileThePlayerIsAway) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(&isPlaying));
        NotificationService::Instance().ScheduleNotification(
            {.Id = 7, .Title = "Lives", .DeliveryTime = Clock::now().addDays(0.5)});
        player.wait(0.1);
        EXPECT_TRUE(NotificationCenter::waiting().empty());
    });
    play(profile, [](Player& player) {
        // Checked before the first wait: the reminder is still with the phone until the start
        // takes it back. The service keeps it scheduled under its Id all the same.
        ASSERT_FALSE(NotificationCenter::waiting().empty());
        EXPECT_EQ(NotificationCenter::waiting()[0].title, "Lives");
        ASSERT_TRUE(player.waitUntil(&isPlaying));
        EXPECT_TRUE(NotificationCenter::waiting().empty());
        EXPECT_TRUE(NotificationService::Instance().IsEventScheduled(7));
    });
}
