/*
 * Tests the phone's services (advertisements, store, consent, telemetry, notifications and the
 * debug console) against a simulated device. A test scripts the device's answers, calls a service
 * and lets frames pass; the listeners write what they are told into a diary, which the test
 * compares with the expected order. Answers arrive in later frames, so a diary read straight after
 * a call should still be empty. Restarting the engine over the same data folder stands for closing
 * and reopening the game.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "device/ad_mediation.h"
#include "device/app_store.h"
#include "device/consent_service.h"
#include "device/debug_console.h"
#include "device/debug_screen.h"
#include "device/device.h"
#include "device/notification_center.h"
#include "device/phone_screen.h"
#include "device/telemetry.h"
#include "device/vendor_call.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"

using testing::ElementsAre;
using testing::IsEmpty;

// A phone in nobody's hands, and a diary of what its services told.
struct DeviceTest : testing::Test {
    // Listeners append to it and news() empties it. It survives a restart, so read it before one
    // if the old entries shouldn't mix with the new.
    std::vector<std::string> diary;
    // Kept by restart(), which is how a test sees what the services remember. Only the constructor
    // and destructor delete it.
    const std::string folder = testing::TempDir() + "device";

    DeviceTest() {
        // Removes what an interrupted run may have left, before the engine reads it.
        std::filesystem::remove_all(folder);
        restart();
    }
    ~DeviceTest() override {
        // The engine stops first, so it can't write into the folder after it is deleted.
        Engine::stop();
        std::filesystem::remove_all(folder);
    }

    // Forgets the scripted answers but keeps the folder. The store tests define their products and
    // listeners again after it by calling open().
    void restart() {
        Device::forgetScript();
        Engine::start({.dataFolder = folder, .hasWindow = false}, Device::phone());
    }
    void frames(int count, double seconds = 0.02) {
        for (int i = 0; i < count; ++i) Engine::frame(seconds);
    }
    // Answers what was told since the last call. Four short frames let pending answers arrive;
    // then whole half seconds pass, so news(2) runs four more frames and 2.08 s in all.
    std::vector<std::string> news(double seconds = 0) {
        frames(4);
        for (double passed = 0; passed < seconds; passed += 0.5) Engine::frame(0.5);
        return std::exchange(diary, {});
    }
};

// Writes down when the game is paused and resumed, so that these moments can be checked in their
// place among the events. The pointer has to be set before the first pause.
struct PauseDiary : Behaviour {
    std::vector<std::string>* diary = nullptr;
    FIELDS(Behaviour)

protected:
    void whenPaused(bool paused) override { diary->push_back(paused ? "paused" : "resumed"); }
};

// Subscribes to all outcomes of the rewarded advertisement. The base has already started the
// engine by then, so the scene and the events are there to use.
struct AdTest : DeviceTest {
    AdTest() {
        SceneObject::create("diary").add<PauseDiary>().diary = &diary;
        AdEvents& events = AdMediation::events(AdKind::Rewarded);
        // Ties an event to a word in the diary, and on the way checks that each of these events
        // carries a revenue.
        const auto note = [this](Event<const AdFacts&>& event, const char* name) {
            event += [this, name](const AdFacts& facts) {
                EXPECT_GT(facts.revenue, 0);
                diary.push_back(name);
            };
        };
        note(events.loaded, "loaded");
        note(events.displayed, "displayed");
        note(events.paid, "paid");
        note(events.clicked, "clicked");
        note(events.rewarded, "rewarded");
        note(events.hidden, "hidden");
        events.loadFailed += [this](const std::string&, const AdFailure& failure) {
            diary.push_back("load failed " + std::to_string(failure.code));
        };
        events.displayFailed +=
            [this](const AdFailure&, const AdFacts&) { diary.push_back("display failed"); };
    }
};

TEST_F(AdTest, TellsEachOutcomeInItsOrder) {
    // Asked for too early, the load is kept: nothing is told until the service has started, and
    // then it is fulfilled without a second request.
    AdMediation::load(AdKind::Rewarded, "video");  // waits for the start
    EXPECT_THAT(news(), IsEmpty());
    AdMediation::start();
    EXPECT_THAT(diary, IsEmpty());
    EXPECT_THAT(news(), ElementsAre("loaded"));

    struct Case {
        const char* viewer;
        std::vector<std::string> news;
    };
    for (const Case& each : {
             // The game rests while the advertisement is on the screen, so paused and resumed
             // enclose the viewing, and the reward is told only after the game goes on. Skipping
             // brings no reward; a failed display pauses nothing.
             Case{"watch", {"displayed", "paid", "paused", "resumed", "rewarded", "hidden"}},
             Case{"click", {"displayed", "paid", "paused", "resumed", "clicked", "rewarded", "hidden"}},
             Case{"skip", {"displayed", "paid", "paused", "resumed", "hidden"}},
             Case{"fail", {"display failed"}},
         }) {
        Device::script("rewarded.show", each.viewer);
        ASSERT_TRUE(AdMediation::show(AdKind::Rewarded, "video"));
        EXPECT_FALSE(AdMediation::show(AdKind::Rewarded, "video")) << "one at a time";
        EXPECT_THAT(diary, IsEmpty()) << "nothing is told inside the call";
        // Twenty half seconds, enough for the advertisement to run to its end.
        EXPECT_EQ(news(10), each.news) << each.viewer;
        // Each showing uses up the loaded advertisement, even one that failed, so the next case
        // needs a new load.
        EXPECT_FALSE(AdMediation::isReady("video"));
        AdMediation::load(AdKind::Rewarded, "video");
        EXPECT_THAT(news(), ElementsAre("loaded"));
    }
}

TEST_F(AdTest, FindsNothingLateOrNever) {
    AdMediation::start();
    news();
    // A queue for five loads, one answer each. The first two fail with different codes. The third
    // comes after 3 s: nothing is there at 2.08 s, but it is by 4.16 s. The fourth is told as
    // loaded and yet isn't ready, and the last never answers.
    Device::script(Json::parse(
        R"({"rewarded.load": ["no fill", "fail", {"answer": "fill", "delay": 3}, "lapse", "silence"]})"));
    const auto load = [&](double seconds) {
        AdMediation::load(AdKind::Rewarded, "video");
        return news(seconds);
    };
    EXPECT_THAT(load(0), ElementsAre("load failed 204"));
    EXPECT_THAT(load(0), ElementsAre("load failed -5001"));
    EXPECT_THAT(load(2), IsEmpty());
    EXPECT_THAT(news(2), ElementsAre("loaded"));
    EXPECT_THAT(load(0), ElementsAre("loaded"));
    EXPECT_FALSE(AdMediation::isReady("video"));
    EXPECT_THAT(load(100), IsEmpty());
}

// With somebody at the screen, an advertisement stays until its button is pressed, over a resting game.
TEST_F(AdTest, PlayerClosesItByHand) {
    AdMediation::start();
    AdMediation::load(AdKind::Rewarded, "video");
    news();
    Device::hasPlayer(true);
    AdMediation::show(AdKind::Rewarded, "video");
    // Eight seconds pass without a word of hiding: with a player present, time alone doesn't close
    // it.
    EXPECT_THAT(news(8), ElementsAre("displayed", "paid", "paused"));
    const PhoneScreen* screen = World::find<PhoneScreen>();
    ASSERT_TRUE(screen);
    EXPECT_TRUE(screen->AdClose->object().activeInHierarchy());
    const Vector2 button = screen->AdClose->rect().screenRect().center();
    // A press needs both halves, with a frame between them so that the button sees the finger go
    // down before it is lifted.
    UserInput::put({.kind = InputEvent::PointerDown, .position = button});
    frames(1);
    UserInput::put({.kind = InputEvent::PointerUp, .position = button});
    EXPECT_THAT(news(), ElementsAre("resumed", "rewarded", "hidden"));
    EXPECT_FALSE(screen->Ad->object().active());
}

TEST_F(AdTest, BannerShowsOnceItIsThere) {
    // Shown before it is created and created before the start: the wish is remembered, and the
    // banner appears once the service is up.
    AdMediation::showBanner(true);
    AdMediation::createBanner("banner");
    news();
    EXPECT_FALSE(AdMediation::isBannerVisible());
    AdMediation::start();
    news();
    EXPECT_TRUE(AdMediation::isBannerVisible());
    AdMediation::destroyBanner();
    EXPECT_FALSE(AdMediation::isBannerVisible());
}

// A store with one product that can be bought again and one that is bought for good. The delivery
// handler reads verdict when it is called, so a test can change the answer between deliveries.
struct StoreTest : DeviceTest {
    AppStore::Verdict verdict = AppStore::Verdict::Complete;

    void open() {
        // The handlers are in place before start(), because starting can deliver purchases left
        // over from an earlier run. Delivery has a single handler, which must answer with a
        // verdict, while the others are events with any number of listeners.
        AppStore::deliver() = [this](const StoreProduct& product) {
            diary.push_back("got " + product.id);
            return verdict;
        };
        AppStore::failed() += [this](const StoreProduct&, StoreFault fault, const std::string&) {
            diary.push_back("failed " + std::to_string(int(fault)));
        };
        AppStore::started() +=
            [this](bool isUp, const std::string&) { diary.push_back(isUp ? "open" : "shut"); };
        AppStore::define("coins", ProductKind::Consumable);
        AppStore::define("noads", ProductKind::Lasting);
        AppStore::start();
    }
    // Checks that the call itself tells nothing and then answers what the following frames bring.
    std::vector<std::string> buy(const std::string& id) {
        AppStore::buy(id);
        EXPECT_THAT(diary, IsEmpty());
        return news();
    }
};

TEST_F(StoreTest, SellsRefusesAndRemembers) {
    // The scripted failure is used up by one start, so the second start below succeeds. Buying in
    // between is refused.
    Device::script("store.start", "fail");
    open();
    EXPECT_THAT(news(), ElementsAre("shut"));
    EXPECT_THAT(buy("coins"), ElementsAre("failed 0"));
    AppStore::start();
    EXPECT_THAT(news(), ElementsAre("open"));
    EXPECT_EQ(AppStore::find("coins")->priceText, "$" + AppStore::find("coins")->price);

    EXPECT_THAT(buy("coins"), ElementsAre("got coins"));
    EXPECT_THAT(buy("unheard of"), ElementsAre("failed 2"));
    Device::script("store.buy", "cancel");
    EXPECT_THAT(buy("coins"), ElementsAre("failed 4"));
    Device::script("store.buy", "PaymentDeclined");
    EXPECT_THAT(buy("coins"), ElementsAre("failed 5"));
    // The answer to this purchase is delayed by 1, and a second purchase is refused while the
    // first is under way. The first still completes afterwards.
    Device::script("store.buy", "buy", 1);
    AppStore::buy("noads");
    EXPECT_THAT(buy("coins"), ElementsAre("failed 1"));
    EXPECT_FALSE(Engine::isPaused());
    EXPECT_THAT(news(2), ElementsAre("got noads"));
    // A lasting product can't be bought twice, unlike the coins above.
    EXPECT_THAT(buy("noads"), ElementsAre("failed 6"));

    // After a restart the store delivers noads again by itself, but not the coins, which were used
    // up. Restoring delivers it once more before it reports success.
    restart();
    open();
    EXPECT_THAT(news(), ElementsAre("open", "got noads"));
    EXPECT_TRUE(AppStore::find("noads")->isOwned);
    AppStore::restore(
        [this](bool isGood, const std::string&) { diary.push_back(isGood ? "restored" : "lost"); });
    EXPECT_THAT(news(), ElementsAre("got noads", "restored"));
}

// The game dies inside the delivery, after the player has paid.
TEST_F(StoreTest, DeliversAgainWhatWasNeverAcknowledged) {
    // The child plays the game that dies, and shares only the folder with the parent. It ends with
    // _exit, which runs no destructors, so the folder stays as it was at that moment. Exit code 0
    // means that the delivery was reached, 1 that it never came.
    const pid_t game = ::fork();
    if (game == 0) {
        open();
        // Replaces the handler that open() has just set, so the process ends before any verdict is
        // given.
        AppStore::deliver() = [](const StoreProduct&) -> AppStore::Verdict { ::_exit(0); };
        frames(4);
        AppStore::buy("coins");
        frames(10);
        ::_exit(1);
    }
    int end = 0;
    ::waitpid(game, &end, 0);
    ASSERT_EQ(end, 0);

    // Pending leaves the purchase open, so it comes again at the next start. After Complete the
    // third start has nothing left to deliver.
    verdict = AppStore::Verdict::Pending;
    open();
    EXPECT_THAT(news(), ElementsAre("open", "got coins"));
    restart();
    verdict = AppStore::Verdict::Complete;
    open();
    EXPECT_THAT(news(), ElementsAre("open", "got coins"));
    restart();
    open();
    EXPECT_THAT(news(), ElementsAre("open"));
}

TEST_F(DeviceTest, ConsentIsAskedOnce) {
    const auto start = [&] {
        ConsentService::start({{"a", "analytics"}, {"c", "crashes"}}, [this](bool isUp, bool mustAsk) {
            diary.push_back(std::string(isUp ? "up" : "down") + (mustAsk ? ", must ask" : ""));
        });
        return news();
    };
    EXPECT_THAT(start(), ElementsAre("up, must ask"));
    // Answers queue up and are used in the order of the vendors: analytics gets the first, crashes
    // the second.
    Device::script("consent.detail", "deny");
    Device::script("consent.detail", "allow");
    ConsentService::askInDetail([this](const ConsentService::Result& result) {
        for (const DataConsent& each : result.consents)
            diary.push_back(each.vendor.name + (each.isGranted ? " yes" : " no"));
    });
    EXPECT_THAT(news(1), ElementsAre("analytics no", "crashes yes"));
    // The choice lies in the folder, so after the restart nobody has to be asked again.
    restart();
    EXPECT_THAT(start(), ElementsAre("up"));
}

TEST_F(DeviceTest, TelemetryKeepsOrderAndSilence) {
    Telemetry::always(Vendor::Attribution, "user", "7");
    Telemetry::send(Vendor::Attribution, "open", {{"step", 1}, {"step", 2}});
    Telemetry::collect(Vendor::Analytics, false);
    Telemetry::send(Vendor::Analytics, "unheard");
    std::string token;
    // The answer is written into token some frames later, so the variable has to live until news()
    // has run.
    callVendor(Vendor::Push, "token", {}, [&](const std::string& answer) { token = answer; });
    EXPECT_EQ(token, "");
    news();
    EXPECT_EQ(token.size(), 32u);
    ASSERT_EQ(Telemetry::log().size(), 2u);
    // The parameters are a list rather than a map: both values of step survive in their order, and
    // the constant user follows them.
    EXPECT_EQ(Json(Telemetry::log()[0].parameters).text(), R"({"step":1,"step":2,"user":"7"})");
}

TEST_F(DeviceTest, NotificationsOutliveTheGame) {
    const auto clock = std::make_shared<SteppedClock>(DateTime(2026, 3, 1, 12));
    Clock::source(clock);
    NotificationCenter::received() += [this](const PhoneNotification& each) { diary.push_back(each.title); };
    const auto schedule = [](int id, const char* title, double minutes) {
        PhoneNotification notification;
        notification.id = id;
        notification.title = title;
        notification.time = Clock::now() + TimeSpan::ofMinutes(minutes);
        NotificationCenter::schedule(std::move(notification));
    };
    NotificationCenter::askPermission(
        [this](bool isAllowed) { diary.push_back(isAllowed ? "allowed" : "denied"); });
    EXPECT_THAT(news(), ElementsAre("allowed"));
    schedule(1, "lives", 30);
    schedule(2, "race", 10);
    // The same id replaces the earlier notification: 30 minutes become 20, and "lives" is never
    // told.
    schedule(1, "more lives", 20);
    // At 11 minutes only the race, due at 10, has come.
    clock->utc += TimeSpan::ofMinutes(11);
    EXPECT_THAT(news(), ElementsAre("race"));

    // The clock jumps and the engine restarts with no frame between, so the second notification
    // falls due while the game isn't running. It counts as shown, but the listener isn't told.
    clock->utc += TimeSpan::ofMinutes(60);
    restart();
    EXPECT_THAT(news(), IsEmpty());
    ASSERT_EQ(NotificationCenter::shown().size(), 2u);
    EXPECT_EQ(NotificationCenter::openedWith(), nullptr);
    // A plain start has no notification to name; only the start after a tap answers which one
    // opened the game.
    NotificationCenter::tap(1);
    restart();
    ASSERT_TRUE(NotificationCenter::openedWith());
    EXPECT_EQ(NotificationCenter::openedWith()->title, "more lives");
    // The listener points at this test and the clock is shared by the whole process, so both are
    // taken back before the next test.
    NotificationCenter::received().clear();
    Clock::source(nullptr);
}

TEST_F(DeviceTest, ConsolePullsSwitches) {
    int level = 5;
    DebugConsole::option({"Level", "Next", [&] { ++level; }, [&] { return std::to_string(level); }});
    // Answers the debug screen if the key brought one up, and null in a build that isn't for
    // debugging.
    const auto pressKey = [&](bool isDeveloper) {
        Phone::isDebugBuild(isDeveloper);
        UserInput::put({.kind = InputEvent::KeyDown, .key = '`'});
        frames(3);
        return World::find<DebugScreen>();
    };
    EXPECT_FALSE(pressKey(false));
    const DebugScreen* screen = pressKey(true);
    ASSERT_TRUE(screen);
    screen->OptionsTab->click();
    screen->List->Content->object().getBelow<PressButton>()->click();
    EXPECT_EQ(level, 6);
    const auto text = [&](const char* part) {
        return screen->List->Content->object().below(part)->get<TextBox>()->text();
    };
    EXPECT_EQ(text("Value"), "6");

    // Opening the tab again lists this option first, in place of the one that counted. What its
    // action throws is caught and shown in the row instead of ending the game.
    DebugConsole::option({"Level", "Next", [] { throw std::logic_error("There is no level"); }});
    screen->OptionsTab->click();
    screen->List->Content->object().getBelow<PressButton>()->click();
    EXPECT_THAT(text("Category"), testing::HasSubstr("There is no level"));
    EXPECT_EQ(DebugConsole::number("12"), 12);
    // Only a whole number above zero passes: empty text, trailing letters, zero and a number too
    // large for 64 bits are all refused with the same exception.
    for (const char* typed : {"", "12x", "0", "99999999999999999999"})
        EXPECT_THROW(DebugConsole::number(typed), std::invalid_argument) << typed;
}
