/*
 * Plays timers, tasks, tweens and curves with the App fixture, whose frames() moves time on by
 * hand. Most tests start something, step some frames and look how far it has come, so frame counts
 * and step lengths are part of what is checked.
 */
#include "framework/app.h"
#include "framework/helpers/task_helpers.h"
#include "framework/helpers/time_source_timer.h"
#include "framework/helpers/tween_helpers.h"
#include "ui/tweens/flat_curves.h"

TEST_F(App, AStopwatchThatRestsKeepsItsWaitersWaiting) {
    TimeSourceTimer timer(&scaledTime);
    const Task<> waiting = timer.StartAndAwaitReach(TimeSpan::ofSeconds(0.25));
    frames(2, 0.1);
    timer.Pause();
    frames(10, 0.1);
    timer.Resume();
    // Only the 0.2 s before the pause count. The goal is 0.25 s, so one more frame of 0.1 s
    // reaches it.
    EXPECT_NEAR(timer.Time().totalSeconds(), 0.2, 1e-6);
    EXPECT_FALSE(waiting.isDone());
    frames(1, 0.1);
    EXPECT_TRUE(waiting.isDone());
    // Without a time source there is nothing to wait for, and even a day is over at once.
    EXPECT_TRUE(TimeSourceTimer().AwaitSpan(TimeSpan::ofDays(1)).isDone());
}

TEST_F(App, ATaskThatRunsIsNotBegunAgainAndItsFailureIsHeard) {
    int runs = 0, failures = 0;
    const auto fail = [&]() -> Task<> {
        ++runs;
        co_await Wait::frame();
        throw std::runtime_error("no luck");
    };
    SingleInstanceTask task(
        [&] { return FireAndForget(fail(), [&](const std::exception&) { ++failures; }); });
    task.Execute();
    // The first run is still waiting for its frame, so this call starts nothing. The third comes
    // after the failure has ended that run, and starts the second.
    task.Execute();
    frames(3);
    task.Execute();
    frames(3);
    EXPECT_EQ(runs, 2);
    EXPECT_EQ(failures, 2);
}

TEST_F(App, APopRisesHoldsAndStopsWhereItIsCancelled) {
    SceneObject& token = SceneObject::create("token");
    Vector3StartEndTweenConfiguration pop;
    pop.Start.Value = One * 2;
    pop.Start.Delay = 0.1f;
    pop.SustainTime = 1;
    pop.End.Duration = 0.4f;
    const Tween motion = DOScale(token, pop);
    EXPECT_NEAR(motion.duration(), 2, 1e-5);

    const Cancellation cancellation;
    const Task<> playing = PlayAsync(motion, cancellation);
    // The last 0.4 s begin at 1.6 s, so 1.8 s is half way through them: the scale has come down
    // from 2 to 1 and stays there.
    frames(18, 0.1);
    cancellation.cancel();
    frames(5, 0.1);
    EXPECT_TRUE(playing.isDone());
    EXPECT_NEAR(token.localScale().x, 1, 0.01);
}

TEST_F(App, GrowingAboutAPointMovesAwayFromIt) {
    SceneObject& thing = SceneObject::create("thing");
    thing.localPosition({2, 0, 0});
    EXPECT_TRUE(
        PlayAsync(DOScaleFromPosition(thing, {1, 0, 0}, One * 3, 1, Space::World), nullptr, true).isDone());
    // The distance to the fixed point triples: 1 + (2 - 1) * 3 = 4.
    EXPECT_EQ(thing.position(), Vector3(4, 0, 0));
    thing.localScale({});
    ScaleFromOrigin(thing, {}, One);
    EXPECT_EQ(thing.position(), Vector3(4, 0, 0));
}

TEST_F(App, AFlatCurveKeepsItsKnotsSmoothAndKnowsItsLength) {
    auto& curve = SceneObject::create("curve").add<flat::BezierSpline>();
    EXPECT_NEAR(curve.SplineLength(), 3.44f, 0.01);
    EXPECT_NEAR(curve.GetTForDistance(curve.SplineLength() / 2), 0.5f, 1e-4);
    EXPECT_EQ(curve.GetTForDistance(99), 1);
    EXPECT_EQ(curve.QuantizedDistances().size(), 35u);

    curve.AddCurve();
    curve.SetControlPointMode(3, BezierControlPointMode::Mirrored);
    curve.SetControlPoint(2, {1, 0, 0});
    curve.SetControlPoint(3, {3, 1, 0});
    // The handles move with the knot: point 2 goes from (1, 0, 0) to (1, 1, 0), and point 4
    // mirrors it across (3, 1, 0).
    EXPECT_EQ(curve.GetControlPoint(4), Vector3(5, 1, 0));
    EXPECT_EQ(curve.GetLocalPoint(0.5f), Vector3(3, 1, 0));
    EXPECT_EQ(curve.GetLocalPoint(2), Vector3(6, 0, 0));
}
