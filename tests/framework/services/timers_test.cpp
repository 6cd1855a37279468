/*
 * Drives the shared TimerService by frames, and TimerView by the texts it shows and the timers it
 * owns. The service outlives each test, so a test destroys the timers it leaves running and takes
 * back its hooks, or the next one would find them.
 */
#include "framework/services/timers.h"

#include "framework/app.h"

using testing::ElementsAre;

TEST_F(App, ACountdownLoopsAndStandsStillWhileThePlayerIsElsewhere) {
    TimerService& timers = TimerService::Instance();
    std::vector<std::string> diary;
    // Two runs of 0.3 s: the first ends in "loop", the second in "complete" and "stopped". The
    // percentage is what remains, so 0.2 s in it is 0.1 / 0.3.
    const auto timer = timers.CreateCountdownTimer("offer", 0.3f, 2);
    timer->OnLoopComplete += [&] { diary.push_back("loop"); };
    timer->OnCountdownComplete += [&] { diary.push_back("complete"); };
    timer->OnStopped += [&] { diary.push_back("stopped"); };
    timer->Start();
    frames(2, 0.1);
    EXPECT_NEAR(timer->CountdownPercent(), 1 / 3.0, 0.01);

    bool isPopupOpen = true;
    timers.IsModalUiOpen = [&] { return isPopupOpen; };
    frames(5, 0.1);
    isPopupOpen = false;
    service.AppPausedService.IsShowingAd(true);
    frames(5, 0.1);
    EXPECT_NEAR(timer->Seconds(), 0.1f, 0.01);
    // The advertisement is still on, so from here the timer runs in spite of it.
    timer->IsPausedDuringAds = false;
    frames(20, 0.1);
    EXPECT_THAT(diary, ElementsAre("loop", "complete", "stopped"));
    service.AppPausedService.IsShowingAd(false);
    // The hook refers to a local variable and mustn't outlive it.
    timers.IsModalUiOpen = nullptr;

    const auto newer = timers.CreateStopwatch("offer");
    const auto other = timers.CreateStopwatch();
    EXPECT_THAT(timers.AllTimers(), ElementsAre(newer, other));
    newer->Start();
    // The delay ends in the second frame, which adds nothing yet; the third and fourth make 0.2 s.
    // The other timer has counted just the first frame.
    other->Start(0.15f);
    other->OnStarted += [&] { newer->Destroy(); };  // gone before its turn in this very frame
    frames(4, 0.1);
    EXPECT_NEAR(newer->Seconds(), 0.1f, 0.01);
    EXPECT_NEAR(other->Seconds(), 0.2f, 0.01);
    other->Destroy();
}

TEST(TimerView, UnitsShowWhatTheLargerOnesLeave) {
    TimerView& view = SceneObject::create("view").add<TimerView>();
    EXPECT_EQ(view.text(90061), "1d 1h 01m 01s");
    EXPECT_EQ(view.text(59.5f), " 00m 59s");
    // Hidden minutes go back into the seconds: 125 s isn't 2m 5s but 125s.
    view.ShowMinutes = DigitDisplayType::HideAlways;
    EXPECT_EQ(view.text(125), " 125s");
}

TEST(TimerView, WithoutAnIdHasATimerOfItsOwn) {
    TimerService& timers = TimerService::Instance();
    const auto other = timers.CreateStopwatch();
    TimerView& view = SceneObject::create("view").add<TimerView>();
    view.Setup(0, 30);
    EXPECT_EQ(other->State(), TimerState::Stopped);
    EXPECT_EQ(timers.AllTimers().size(), 2);
    view.object().destroyNow();
    EXPECT_THAT(timers.AllTimers(), ElementsAre(other));
    other->Destroy();
}
