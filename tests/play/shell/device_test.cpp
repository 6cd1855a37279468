#include <fstream>

#include "components/coilvane.h"
#include "device/device.h"
#include "device/notification_center.h"
#include "ecs/contexts.h"
#include "framework/services/notification_service.h"
#include "play/player.h"

static bool isPlaying() { return Contexts::sharedInstance().coilvane.hasGameFeaturesAfterLoadingMainScene(); }

TEST(Start, GetsThereThroughDamageAndSilence) {
    Profile profile;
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
        ASSERT_FALSE(NotificationCenter::waiting().empty());
        EXPECT_EQ(NotificationCenter::waiting()[0].title, "Lives");
        ASSERT_TRUE(player.waitUntil(&isPlaying));
        EXPECT_TRUE(NotificationCenter::waiting().empty());
        EXPECT_TRUE(NotificationService::Instance().IsEventScheduled(7));
    });
}
