// What the game does for those who come back, and to bring them back.
#include "device/notification_center.h"
#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/meta/notifications/notifications_config.h"
#include "framework/services/notification_service.h"
#include "play/kept.h"

using namespace results;

// Day 1 is the clock's present day. The clock is moved before begin, so the start already sees the
// wanted date.
static void beginOnDay(Player& player, int day) {
    Configs::Coilvane->DailyGiftEnabled = true;
    Clock::source(std::make_shared<SteppedClock>(Clock::utcNow().addDays(day - 1)));
    begin(player);
}

// It holds 100 coins.
static void openGift(Player& player) {
    ASSERT_TRUE(player.sees("Daily gift"));
    // With the minimum above the maximum the gift is still 100, which keeps the sums in the tests
    // exact.
    Configs::Coilvane->DailyGiftMin = 100;
    Configs::Coilvane->DailyGiftMax = 20;
    player.tap("Take it");
    player.wait(5);
}

TEST(DailyGift, IsTakenInTheFrameThatPaysIt) {
    play(Profile(), [](Player& player) {
        Configs::Coilvane->DailyGiftMinSession = 1;
        beginOnDay(player, 1);
        openGift(player);
        player.tap("RvButton");
        // The saved state is watched over 12 seconds. Only two states may appear, balance and
        // count before and after the gift: after a kill, a "rich 0" could pay it again, and a
        // "poor 1" would have lost it.
        const auto states = keptWithin(player, 12, [](const Kept& kept) {
            return (kept.coins() == "100" ? "poor " : "rich ") + kept.text("DailyGift.DailyGiftRedeemCount");
        });
        EXPECT_THAT(states, testing::ElementsAre("poor 0", "rich 1"));
    });
}

TEST(DailyGift, ComesOnceADayFromTheThirdStartOn) {
    Profile profile;
    const auto findsNone = [&](int day) {
        play(profile, [&](Player& player) {
            beginOnDay(player, day);
            EXPECT_FALSE(player.sees("Daily gift")) << day;
        });
    };
    // Each run counts as a start, so these two leave the gift for the third. Left untaken there,
    // it is offered again at the fourth and gone at the fifth.
    findsNone(1);
    findsNone(1);
    play(profile, [](Player& player) {
        beginOnDay(player, 1);
        openGift(player);  // and leaves it lying
    });
    play(
        profile,
        [](Player& player) {
            beginOnDay(player, 1);
            const std::int32_t before = coins();
            openGift(player);
            // The second tap must not pay again: the balance grows by 100 once.
            player.tap("CancelButton");
            player.tap("CancelButton");
            player.wait(3);
            EXPECT_EQ(coins(), before + 100);
            EXPECT_EQ(reported("currency_receive").substr(0, 11), "daily_gift ");
            EXPECT_FALSE(player.sees("Daily gift"));
        },
        EndOfRun::Killed);
    findsNone(1);
    const auto startDay2 = [](Player& player) {
        // The day changes in a run that is killed before begin. The new day has been noticed by
        // then, but the gift must still be on offer at the next start.
        Clock::source(std::make_shared<SteppedClock>(Clock::utcNow().addDays(1)));
        ASSERT_TRUE(player.waitUntil([] { return board().isInitializedOnNewDay(); }));
    };
    play(profile, startDay2, EndOfRun::Killed);
    play(profile, [](Player& player) {
        beginOnDay(player, 2);
        game().isCoinMultiplierEnabled(true);
        const std::int32_t before = coins();
        openGift(player);
        const auto& bar = *player.find("Multiplier")->get<InteractiveCoinMultiplierView>();
        EXPECT_EQ(bar.CancelButtonCoinLabel->text(), "200");
        player.tap("RvButton");
        // The label is read right after the tap and must equal the coins paid once the video is
        // over.
        const std::string promised = bar.RvButtonCoinLabel->text();
        player.wait(12);
        EXPECT_EQ(toText(coins() - before), promised);
        EXPECT_FALSE(player.sees("Daily gift"));
    });
    findsNone(2);
}

TEST(ChurnNotifications, ArePlannedOnLeavingAndWithdrawnAtTheNextStart) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(900));
        // Leaving twice must not pile up reminders: five wait afterwards, not ten.
        player.minimise(24 * 3600);
        player.minimise(60);
    });
    play(profile, [](Player& player) {
        // Read before begin, since begin withdraws them.
        const std::vector<PhoneNotification> waiting = NotificationCenter::waiting();
        ASSERT_EQ(waiting.size(), 5u);
        EXPECT_EQ(waiting[0].id, 900);
        EXPECT_EQ(waiting[0].title, "Your snakes miss you");
        EXPECT_EQ(waiting[0].data, "ln_Continue");
        EXPECT_EQ(waiting[0].time, DateTime(2026, 3, 5, 19)) << "he was last here on the third";
        Configs::Notifications->AllowLocalNotifications = false;  // which must not save them
        begin(player);
        for (int id = 900; id <= 904; ++id)
            EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(id));
    });
}

TEST(ChurnNotifications, OneWhoseIdHasNoNameIsReportedByItsNumber) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        // 120 has no name in the enumeration, so the data carries the number in its place.
        Configs::Notifications->ChurnNotifications.at(0).NotificationId = NotificationIds(120);
        player.minimise(60);
    });
    play(profile, [](Player&) {
        const std::vector<PhoneNotification> waiting = NotificationCenter::waiting();
        const auto found = std::ranges::find(waiting, 120, &PhoneNotification::id);
        ASSERT_NE(found, waiting.end());
        EXPECT_EQ(found->data, "ln_120");
    });
}
