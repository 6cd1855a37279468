/*
 * Runs the app's services against a clock and a phone that the tests steer, and checks what a
 * player would notice of sessions, reminders, retries, connection, region, rating and time texts.
 * All tests but the last build on the App fixture, whose frames() moves time on and lets waiting
 * tasks continue. Device::script lays down how the phone will answer, so it has to come before the
 * call that asks. Several services are singletons, so a setting or reminder from one step is still
 * there in the next.
 */
#include "device/notification_center.h"
#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "framework/app.h"
#include "framework/helpers/time_helpers.h"
#include "framework/helpers/web_request.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/locale_service.h"
#include "framework/services/notification_service.h"
#include "framework/services/reachability_service.h"
#include "framework/services/sessions_service.h"

using testing::ElementsAre;
using testing::Pair;

TEST_F(App, SessionsCountReturnsButNotThoseFromAnAdvertisement) {
    // The text is no date, so the install time falls back to the present and this start counts as
    // the first session.
    Preferences::setText("Oskeln.App.Install", "soon");
    initAppInstall();
    initFirstSession();
    EXPECT_EQ(service.AppInstall, clock->utc);
    EXPECT_TRUE(service.IsFirstSession);

    const DateTime first = clock->utc;
    auto sessions = std::make_shared<SessionsService>();
    EXPECT_EQ(sessions->LastSessionStartTime(), DateTime());
    // Fifteen frames of 0.1 s make 1.5 s, yet the saved lengths stand at 1: time reaches the
    // preferences in whole seconds.
    for (int i = 0; i < 15; ++i) frames(1, 0.1);
    EXPECT_EQ(Preferences::getFloat("Oskeln.Session.TotalLength"), 1);  // the last full second
    EXPECT_EQ(Preferences::getFloat("Oskeln.Session.TotalLengthFirstSession"), 1);

    // This pause lies inside an advertisement, so coming back continues session 1. The same pause
    // without one, just below, begins session 2 and ends the first-session state.
    service.AppPausedService.IsShowingAd(true);
    service.AppPausedService.IsPaused(true);
    service.AppPausedService.IsPaused(false);
    service.AppPausedService.IsShowingAd(false);
    EXPECT_EQ(sessions->TotalSessions(), 1);
    service.AppPausedService.IsPaused(true);
    service.AppPausedService.IsPaused(false);
    EXPECT_EQ(sessions->TotalSessions(), 2);
    EXPECT_EQ(sessions->LastSessionStartTime(), first);
    EXPECT_FALSE(service.IsFirstSession);

    const DateTime second = sessions->SessionStartTime();
    // The old service goes before the next start is played through. The new one adds itself to the
    // saved count, 2 + 1 = 3, and takes the second start as the last one. The half second after
    // the last full one isn't carried over.
    sessions = nullptr;
    initAppInstall();
    initFirstSession();
    EXPECT_EQ(service.AppInstall, first);
    EXPECT_FALSE(service.IsFirstSession);
    const SessionsService next;
    EXPECT_EQ(next.TotalSessions(), 3);
    EXPECT_EQ(next.LastSessionStartTime(), second);
    EXPECT_NEAR(next.TotalSessionLength(), 1, 0.01);
}

TEST_F(App, SessionsCountOnFromWhatWasSet) {
    std::vector<int> heard;
    {
        SessionsService sessions;
        // Attached after the constructor has counted its own session, so 41 is the one change that
        // is heard.
        sessions.TotalSessionsChanged += [&](int count) { heard.push_back(count); };
        sessions.TotalSessions(41);
        sessions.SessionStartTime(DateTime(2026, 2, 1));
        sessions.TotalSessionLength(3600);
        sessions.TotalSessionLengthFirstSession(60);
    }
    EXPECT_THAT(heard, ElementsAre(41));
    // A new service goes on from the values set by hand as from its own: 41 + 1 = 42, and the
    // start that was set becomes the last one.
    const SessionsService next;
    EXPECT_EQ(next.TotalSessions(), 42);
    EXPECT_EQ(next.LastSessionStartTime(), DateTime(2026, 2, 1));
    EXPECT_EQ(next.TotalSessionLength(), 3600);
    EXPECT_EQ(next.TotalSessionLengthFirstSession(), 60);
}

TEST_F(App, RemindersReachThePhoneWhenThePlayerLeaves) {
    NotificationService& reminders = NotificationService::Instance();
    reminders.Init();
    const auto waiting = [] {
        std::vector<std::pair<std::string, int>> titles;
        // The badge is read without asking whether there is one. That holds here because the
        // service numbers the reminders that came without a badge before the phone gets them.
        for (const auto& each : NotificationCenter::waiting()) titles.emplace_back(each.title, *each.badge);
        return titles;
    };
    const auto schedule = [&](int id, const char* title, double minutes) {
        reminders.ScheduleNotification({.Id = id,
                                        .Title = title,
                                        .TrackingId = "test",
                                        .DeliveryTime = Clock::now() + TimeSpan::ofMinutes(minutes)});
    };
    // The phone gets them by delivery time, not in this order, and the badges count along: 10
    // minutes is 1, 30 is 2, 60 is 3. Id 3 comes twice, and the later one replaces the earlier.
    // 0.02 minutes are 1.2 s, too near to be handed over.
    schedule(1, "hour", 60);
    schedule(2, "soon", 10);
    schedule(3, "half", 30);
    schedule(3, "half again", 30);
    schedule(4, "too soon", 0.02);
    EXPECT_THAT(waiting(), ElementsAre());

    // Until the focus goes, the service keeps the reminders to itself; losing it is what hands
    // them to the phone.
    service.FocusChanged(false);
    EXPECT_THAT(waiting(), ElementsAre(Pair("soon", 1), Pair("half again", 2), Pair("hour", 3)));
    EXPECT_EQ(NotificationCenter::waiting()[0].data, "ln_test");

    // A new start finds what lies ahead, with all that the file doesn't say.
    clock->utc += TimeSpan::ofMinutes(20);
    // After 20 minutes id 2, due at 10, is past, while 3 and 1 have 10 and 40 minutes left. Init
    // also takes them back from the phone. With 3 cancelled the badges are counted afresh, so
    // "hour" falls from 3 to 1.
    reminders.Init();
    EXPECT_THAT(waiting(), ElementsAre());
    EXPECT_FALSE(reminders.IsEventScheduled(2));
    reminders.CancelNotification(3);
    service.FocusChanged(false);
    EXPECT_THAT(waiting(), ElementsAre(Pair("hour", 1)));
    EXPECT_EQ(NotificationCenter::waiting()[0].smallIcon, "small");
    EXPECT_EQ(NotificationCenter::waiting()[0].channel, NotificationCenter::channels()[0].id);

    // Read once, before the loop below overwrites the file in every round.
    const std::string whole = *Files::read("notifications.bin");
    // The length is given because the literal holds zero bytes, and without it the string would
    // end at the first of them.
    EXPECT_EQ(whole.substr(0, 15), std::string("\1\1\0\0\0\1\1\0\0\0\4hour", 15));
    // Cuts the file at every length from empty to one byte short. Init has to survive each cut and
    // mustn't bring back a reminder from half a file.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        Files::write("notifications.bin", whole.substr(0, length));
        reminders.Init();
        EXPECT_FALSE(reminders.IsEventScheduled(1)) << length;
    }
}

TEST_F(App, RemindersWaitWhereTheModeSays) {
    NotificationService& reminders = NotificationService::Instance();
    reminders.Init();
    // The modes behave like sums of flags. With 1 a reminder reaches the phone only when the
    // player leaves, with 2 his return takes it off the phone, and 4 keeps what was taken off. So
    // 6 puts it back on the phone, while 7 holds it in the service until he leaves again.
    const struct {
        int mode;
        std::array<int, 3> withPhone;  // while the player plays, when he has left, when he is back
        bool isKept;
    } cases[] = {{0, {1, 1, 1}, true}, {1, {0, 1, 1}, true},  {2, {1, 1, 0}, false},
                 {6, {1, 1, 1}, true}, {3, {0, 1, 0}, false}, {7, {0, 1, 0}, true}};
    for (const auto& [mode, withPhone, isKept] : cases) {
        // The service and the phone carry over from case to case, and a leftover reminder would be
        // counted in the next one.
        reminders.CancelAllNotifications();
        reminders.Mode = OperatingMode(mode);
        std::array<int, 3> seen;
        const auto look = [&](int when) {
            seen[std::size_t(when)] = int(NotificationCenter::waiting().size());
        };
        reminders.ScheduleNotification(
            {.Id = 7, .BadgeNumber = 5, .DeliveryTime = Clock::now() + TimeSpan::ofMinutes(60)});
        look(0);
        service.FocusChanged(false);
        // A badge given by the caller stays as it is instead of being numbered. Every row has 1 in
        // the middle, so there is a first entry to read.
        EXPECT_EQ(NotificationCenter::waiting()[0].badge, 5);
        look(1);
        service.FocusChanged(true);
        look(2);
        EXPECT_EQ(seen, withPhone) << mode;
        EXPECT_EQ(reminders.IsEventScheduled(7), isKept) << mode;
    }
}

TEST_F(App, ThePlayersAnswerAboutRemindersIsReportedOnce) {
    startTracking(false, false);
    Device::script("notifications.permission", "allow");
    // The second round asks again after the permission is given, and must add no second report.
    for (int i = 0; i < 2; ++i) {
        const Task<> check = NotificationService::Instance().CheckPermission();
        // No frame has run yet, so the flag has to be up before the check first waits.
        EXPECT_TRUE(service.AppPausedService.IsCheckingNotificationPermissions);
        frames(5);
        EXPECT_TRUE(check.isDone());
    }
    EXPECT_TRUE(NotificationService::Instance().HasPermissions());
    EXPECT_THAT(reports(), ElementsAre("notification_permission"));
}

TEST_F(App, WhatFailsIsTriedAgainAFewTimes) {
    for (const int retries : {2, 3}) {
        int attempts = 0;
        // The first three attempts fail and the fourth returns 7. Two retries make 3 attempts and
        // end in the exception; three make 4 and just reach the value.
        const auto attempt = [&]() -> Task<int> {
            if (++attempts < 4) throw std::runtime_error("no luck");
            co_return 7;
        };
        const Task<int> task = RetryOnException<int>(attempt, retries, [](int i) { return 0.1f * i; });
        frames(60);
        ASSERT_TRUE(task.isDone());
        EXPECT_EQ(attempts, retries + 1);
        if (retries == 2)
            EXPECT_THAT([&] { task.result(); },
                        testing::ThrowsMessage<RetryException>("Error after 3 tries."));
        else
            EXPECT_EQ(task.result(), 7);
    }
}

TEST_F(App, ABusyHostIsAHost) {
    // Atomic, so that it can change while the server is answering.
    std::atomic<int> status = 500;
    const LocalServer server(
        [&](const LocalServer::Request&) { return LocalServer::Answer{.status = status}; });
    ScriptableAppConfig& config = *Configs::App;
    config.ReachabilityHost = server.url();
    config.ReachabilityShowOfflinePopup = true;
    // Without a pause between checks, several of them fit into a short test.
    config.ReachabilityOfflineInterval = 0;
    ReachabilityService& reachability = ReachabilityService::Instance();
    reachability.StartCheckingReachability();
    // At least three failed checks have gone out by now, yet the popup came once: it follows the
    // change of state, not each check.
    ASSERT_TRUE(framesUntil([&] { return server.requests().size() > 2; }));
    EXPECT_THAT(popups->diary, ElementsAre("offline"));
    // 429 is still a refusal, but it shows that the host can be reached, so it counts as online
    // where 500 doesn't.
    status = 429;
    ASSERT_TRUE(framesUntil([&] { return reachability.Reachability() == Reachability::Online; }));
    EXPECT_THAT(popups->diary, ElementsAre("offline", "online"));
}

TEST_F(App, TheServerKnowsBestWhereThePlayerIs) {
    // The names differ in case, and both spellings must be found. The server's answer refers to
    // this map, so a header added later is in the next answer.
    LocalServer::Headers headers{{"X-Client-Region", "DE"}, {"x-client-lat-long", "52.52,13.40"}};
    const LocalServer server(
        [&](const LocalServer::Request&) { return LocalServer::Answer{.headers = headers}; });
    Configs::App->RegionHost = server.url("");
    LocaleService& locale = LocaleService::Instance();
    const auto load = [&] {
        const Task<> loading = locale.Load();
        return framesUntil([&] { return loading.isDone(); });
    };
    ASSERT_TRUE(load());
    // Region and position alone don't do: without the sub-region the phone's own country is used.
    EXPECT_EQ(locale.SubRegion(), Phone::country());  // half an answer is none
    headers["x-client-sub-region"] = "DEBY";
    ASSERT_TRUE(load());
    EXPECT_EQ(locale.SubRegion(), "DEBY");
    EXPECT_FLOAT_EQ(locale.Longitude(), 13.4f);
    EXPECT_TRUE(locale.NeedsGdprConsent());
    EXPECT_FALSE(locale.NeedsCcpaConsent());
    // Nobody is expected to answer there. The failed load still ends, and the region learned
    // before stays.
    Configs::App->RegionHost = "http://localhost:1";
    ASSERT_TRUE(load());
    EXPECT_EQ(locale.Region(), "DE");
}

TEST_F(App, ARatingEndsWhateverTheStoreDoes) {
    AppRatingService rating;
    // Each round has 60 frames of 0.1 s, so even a store that stays silent must be given up within
    // 6 s. All three answers close the waiting popup and leave the app marked as rated.
    for (const char* answer : {"fail", "silence", "ready"}) {
        Device::script("review.request", answer);
        bool isOver = false;
        rating.RateOrganically("level_complete", true, [&] { isOver = true; });
        frames(60, 0.1);
        EXPECT_TRUE(isOver) << answer;
        EXPECT_TRUE(rating.IsAppRated());
    }
    EXPECT_THAT(popups->diary, ElementsAre("wait", "go on", "wait", "go on", "wait", "go on"));
}

TEST(TimeHelpers, ShowTheTwoLargestUnits) {
    // Parts of a unit are cut off, not rounded: 59.9 s shows 59, and 86399 s stays at 23h 59m.
    // 90000 s are 86400 + 3600, hence 1d 1h. Below zero the two differ: -5 becomes 0s in one and
    // loses just its sign in the other.
    const struct {
        double seconds;
        const char *readable, *twoDigits;
    } cases[] = {{-5, "0s", "00m 05s"},     {0, "0s", "00m 00s"},          {59.9, "59s", "00m 59s"},
                 {60, "1m 0s", "01m 00s"},  {86399, "23h 59m", "23h 59m"}, {86400, "1d 0h", "1d 00h"},
                 {90000, "1d 1h", "1d 01h"}};
    for (const auto& [seconds, readable, twoDigits] : cases) {
        EXPECT_EQ(GetReadableTimeSpan(TimeSpan::ofSeconds(seconds)), readable);
        EXPECT_EQ(ToStringWithMostRelevantPairDHMS(TimeSpan::ofSeconds(seconds)), twoDigits);
    }
}
