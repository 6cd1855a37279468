/*
 * Steps tweens, sequences, delayed calls and a content-driven animator through the engine in
 * frames of a tenth of a second, then checks where the object stands and which callbacks ran. The
 * callbacks add words to one shared list, which heard() hands over and empties, so an expectation
 * covers what was said since the last call. The easing, curve and gradient tests need no frames
 * and evaluate their functions directly. The fixture clears the world and stops tweens and waits
 * after a test, so that nothing still running reaches the next one.
 */
#include "engine/scene/tween.h"

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/core/curve.h"
#include "engine/core/gradient.h"
#include "engine/core/task.h"
#include "engine/engine.h"
#include "engine/scene/delayed_call.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> said;
std::function<void()> saying(std::string what) {
    return [what] { said.push_back(what); };
}
std::vector<std::string> heard() { return std::exchange(said, {}); }

struct TweenTest : testing::Test {
    Hold<SceneObject> object{&SceneObject::create("object")};  // to be looked at after its death

    // The list outlives a single test, so words left over from an earlier one are thrown away
    // here.
    TweenTest() { heard(); }
    ~TweenTest() override {
        World::clear();
        Tween::stopAll();
        Wait::stopAll();
    }
    static void frames(int count) {
        while (count-- > 0) Engine::frame(0.1);
    }
    float x() const { return object->localPosition().x; }
    // Linear easing keeps the place proportional to time: with 0.2 seconds, one frame brings x to
    // 5 and the second to 10.
    Tween slide(float seconds) { return Tween::moveLocal(*object, {10, 0, 0}, seconds).ease(Ease::Linear); }
};

}  // namespace

TEST_F(TweenTest, TellsHowItEnds) {
    struct Case {
        const char* what;
        std::function<void(Tween&)> act;  // after a tenth of a second
        std::vector<std::string> said;
        float x;
    };
    // Lets the callback replay only after the first completion; without the count it would restart
    // the tween each time it ended.
    int runs = 0;
    const Case cases[] = {
        {"left alone", [](Tween&) {}, {"completed", "waiter"}, 10},
        {"killed", [](Tween& tween) { tween.kill(); }, {"waiter"}, 5},
        {"completed",
         [](Tween& tween) {
             // The second call must change nothing, as "completed" is expected once.
             tween.complete();
             tween.complete();
         },
         {"completed", "waiter"},
         10},
        {"target dead", [&](Tween&) { object->destroy(); }, {"waiter"}, 5},
        {"restarted in its callback",
         [&](Tween& tween) {
             // This handler takes the place of the one set in the loop below, so it says the word
             // itself. Two runs give two words, and the waiter resumes only after the second.
             tween.whenCompleted([&, tween]() mutable {
                 saying("completed")();
                 if (++runs == 1) tween.replay();
             });
         },
         {"completed", "completed", "waiter"},
         10},
        {"killed in its callback",
         [](Tween& tween) { tween.whenCompleted([tween]() mutable { tween.kill(); }); },
         {"waiter"},
         10},
        {"killed with its target", [&](Tween&) { Tween::killAll(*object); }, {"waiter"}, 5},
        {"killed by its id", [](Tween&) { Tween::killAll("slide"); }, {"waiter"}, 5},
    };
    // The waiter is expected to resume however the tween ends, by completion, kill or death of its
    // target. The tween is passed by value, so the handle lives in the coroutine's own frame while
    // it is suspended.
    const auto await = [](Tween tween) -> Task<> {
        co_await tween;
        saying("waiter")();
    };
    for (const Case& each : cases) {
        // One case destroys the object, so each case gets a new one; the hold keeps the old one
        // readable for x() until then.
        object = Hold(&SceneObject::create("object"));
        Tween tween = slide(0.2f).id("slide");
        tween.whenCompleted(saying("completed"));
        await(tween);
        frames(1);
        EXPECT_FLOAT_EQ(x(), 5) << each.what;
        each.act(tween);
        // The longest case needs three frames: one for the rest of the slide and two for its
        // replay.
        frames(4);
        EXPECT_EQ(heard(), each.said) << each.what;
        EXPECT_FLOAT_EQ(x(), each.x) << each.what;
        EXPECT_FALSE(tween.isActive()) << each.what;
    }
}

TEST_F(TweenTest, ASequencePlaysItsPartsInTime) {
    const auto build = [&] {
        // Each build starts from the origin, or the first slide would begin where the previous
        // sequence ended.
        object->localPosition({});
        // The slide fills 0 to 0.2, with the scaling joined to its start and over at 0.1. "there"
        // comes at 0.2, the pause lasts until 0.3, and the relative move adds 5 to the 10 reached,
        // ending at 0.5. "early" is placed at 0.1 by its own time, though it is added last.
        return TweenSequence(object.get())
            .append(slide(0.2f))
            .join(Tween::scale(*object, 2, 0.1f).whenCompleted(saying("scaled")))
            .call(saying("there"))
            .interval(0.1f)
            .append(Tween::moveLocal(*object, {5, 0, 0}, 0.2f).relative().ease(Ease::Linear))
            .callAt(0.1f, saying("early"));
    };
    TweenSequence once = build();
    once.whenCompleted(saying("completed"));
    std::vector<float> way;
    // The sequence takes five frames; the sixth shows that it stays at its end.
    for (int i = 0; i < 6; ++i) {
        frames(1);
        way.push_back(x());
    }
    EXPECT_THAT(way, testing::Pointwise(testing::FloatNear(1e-4f), {5.f, 10.f, 10.f, 12.5f, 15.f, 15.f}));
    EXPECT_THAT(heard(), ElementsAre("scaled", "early", "there", "completed"));

    // Jumping to the end still runs the inner callbacks in order of time. "completed" is missing
    // because this build was given no such handler.
    build().complete();
    EXPECT_FLOAT_EQ(x(), 15);
    EXPECT_THAT(heard(), ElementsAre("scaled", "early", "there"));

    Tween twice = build().loops(2);
    // Six frames are 0.6 seconds, which is 0.1 into the second round of 0.5.
    frames(6);
    EXPECT_NEAR(x(), 5, 1e-4f);  // from the start again
    frames(5);
    EXPECT_FALSE(twice.isActive());
    EXPECT_THAT(heard(), ElementsAre("scaled", "early", "there", "scaled", "early", "there"));

    Tween back = build().yoyo();
    // After 0.5 seconds forward and 0.4 back, the sequence stands at 0.1, where x is 5.
    frames(9);
    EXPECT_NEAR(x(), 5, 1e-4f);
    back.seek(0.3);
    EXPECT_NEAR(x(), 10, 1e-4f);
    back.pause();
    // Had it gone on from 0.3, two frames would have carried x to 15.
    frames(2);
    EXPECT_NEAR(x(), 10, 1e-4f);
}

TEST_F(TweenTest, TimeCountsFromTheFrameAfterTheStart) {
    struct Starter : Behaviour {
        void whenStarted() override {
            // The starting place applies at once, even while the delay runs. The frame in which
            // the tween is made does not count, so the second frame only uses up the delay and x
            // is still 2.
            Tween::moveLocal(*this, {10, 0, 0}, 0.1f).ease(Ease::Linear).delay(0.1f).from({2, 0, 0});
            callLater(this, 0, saying("now"));
            callLater(nullptr, 0.1f, saying("later"));
            callLater(this, 0.1f, saying("never"));
        }
    };
    object->add<Starter>();
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("now"));
    EXPECT_FLOAT_EQ(x(), 2);
    frames(1);
    EXPECT_FLOAT_EQ(x(), 2);
    EXPECT_THAT(heard(), ElementsAre("later", "never"));
}

TEST_F(TweenTest, MovesOnlyWhatItIsToldTo) {
    // From 0 to -10 the half-way angle is -5, read as 355; the long way round would give 175.
    Tween::rotate(*object, {0, 0, -10}, 0.2f).ease(Ease::Linear);
    // Two tweens share one position, each writing its own axis. After one frame x is half-way at
    // 5, y has arrived at 9 and z is untouched.
    slide(0.2f).onlyX();
    Tween::moveLocal(*object, {9, 9, 9}, 0.1f).onlyY();
    int count = 0;
    // The goal is above 2^24 and odd, so a float cannot hold it; the last value has to arrive as
    // an exact integer.
    Tween::value(object.get(), 0, 20'000'001, 0.2f, [&](int value) { count = value; });
    frames(1);
    EXPECT_NEAR(object->localAngles().z, 355, 1e-3f);  // the short way
    EXPECT_EQ(object->localPosition(), Vector3(5, 9, 0));
    // Tweens go on while their target is inactive.
    object->active(false);
    frames(1);
    EXPECT_EQ(count, 20'000'001);
    EXPECT_EQ(object->localPosition(), Vector3(10, 9, 0));

    const auto isAway = [&] { return length(object->localPosition() - Vector3(10, 9, 0)) > 0.01f; };
    for (bool isShake : {false, true}) {
        if (isShake)
            Tween::shakePosition(*object, {3, 3, 0}, 0.35f);
        else
            Tween::punchPosition(*object, {3, 0, 0}, 0.35f);
        // Away from rest after 0.1 seconds, and back after 0.4, which is past the 0.35 that both
        // effects last.
        frames(1);
        EXPECT_TRUE(isAway());
        frames(3);
        EXPECT_FALSE(isAway());
    }
}

TEST(Ease, ShapesRunFromZeroToOne) {
    // Own marks the end of the built-in shapes and is left out, so a shape added before it is
    // tested too.
    for (int shape = Ease::Linear; shape < Ease::Own; ++shape) {
        const Ease ease(Ease::Shape{std::uint8_t(shape)});
        const auto name = ease.toJson().asText();
        EXPECT_NEAR(ease(0), 0, 1e-3f) << name;
        EXPECT_NEAR(ease(1), 1, 1e-3f) << name;
        if (name.starts_with("InOut")) {
            EXPECT_NEAR(ease(0.5f), 0.5f, 1e-3f) << name;
        }
        // No step of a hundredth may change the value by 0.2 or more, which would be a visible
        // jump.
        for (float t = 0; t < 1; t += 0.01f)
            EXPECT_LT(std::abs(ease(t + 0.01f) - ease(t)), 0.2f) << name << t;
    }
    // This shape overshoots its goal by a tenth before it settles at 1.
    EXPECT_NEAR(Ease(Ease::OutBack)(0.58f), 1.1f, 0.01f);
}

TEST(Curve, PassesItsKeysAndIsLevelBeyondThem) {
    const Curve line = Curve::linear(1, 10, 3, 20);
    EXPECT_FLOAT_EQ(line(0), 10);
    EXPECT_FLOAT_EQ(line(1.5f), 12.5f);
    EXPECT_FLOAT_EQ(line(4), 20);
    // Smoothstep: 3 * 0.0625 - 2 * 0.015625 = 0.15625.
    EXPECT_FLOAT_EQ(Curve::easeInOut()(0.25f), 0.15625f);
    CurveKey left{0, 0, 0, 1}, right{1, 1, 1, 1};
    left.OutWeight = right.InWeight = 0.8f;  // weights bend the time, not a straight line
    EXPECT_NEAR(Curve({left, right})(0.3f), 0.3f, 1e-4f);
    const Curve drawn = Curve::fromJson(Json::parse("[[0, 0], [0.5, 2], [1, 2]]"));
    EXPECT_FLOAT_EQ(drawn(0.5f), 2);
    // Between two keys of equal value the curve must not swing above them.
    EXPECT_LE(drawn(0.75f), 2);
    EXPECT_FLOAT_EQ(Curve::fromJson(drawn.toJson())(0.3f), drawn(0.3f));

    // Colours without places are spread evenly, at 0, 0.5 and 1, so 0.25 is half-way from black to
    // red.
    const Gradient gradient = Gradient::fromJson(Json::parse(R"(["#000000", "#ff0000", "#ffffff"])"));
    EXPECT_EQ(gradient(0.25f), Color(0.5f, 0, 0));
    EXPECT_EQ(Gradient::fromJson(gradient.toJson())(0.6f), gradient(0.6f));
}

TEST_F(TweenTest, AnimatorsPlayWhatContentSays) {
    SceneObject& jaw = SceneObject::create("Jaw", object.get());
    auto& animator = object->add<StateAnimator>();
    // Idle swings without end, so after 0.2 of its 0.4 seconds the scale is 1.5. Capture lasts 0.2
    // seconds, after which the animator returns to the start state.
    read(animator, Json::parse(R"({"Start": "Idle", "States": {
        "Idle": {"Loops": -1, "Yoyo": true, "Parts": [{"What": "Scale", "To": 2, "Seconds": 0.4, "Easing": "Linear"}]},
        "Capture": {"Parts": [{"Target": "Jaw", "What": "Move", "To": [0, 3, 0], "Seconds": 0.2},
                              {"Target": "Jaw", "What": "PunchScale", "To": 0.5, "Seconds": 0.2},
                              {"Target": "Jaw", "What": "Hide", "At": 0.2}]}
    }})"));
    animator.play("Idle");
    frames(2);
    EXPECT_FLOAT_EQ(object->localScale().x, 1.5f);
    animator.trigger("Capture");
    // A name without a state leaves the current one playing.
    animator.trigger("Unknown");
    EXPECT_EQ(animator.state(), "Capture");
    EXPECT_EQ(object->localScale(), One);  // at rest again
    frames(2);
    EXPECT_EQ(jaw.localPosition(), Vector3(0, 3, 0));
    // A punch comes back to where it began, while the move and the hiding last beyond their state.
    EXPECT_NEAR(jaw.localScale().x, 1, 1e-4f);
    EXPECT_FALSE(jaw.active());
    EXPECT_EQ(animator.state(), "Idle");
    // Disabling empties the state, and a trigger does not start one while the animator is off.
    animator.enabled(false);
    animator.trigger("Capture");
    EXPECT_EQ(animator.state(), "");
}
