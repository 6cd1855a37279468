/*
 * Covers animations of scene objects: shows, presses, the TweenAnimation timeline and the Bezier
 * spline. Time passes in two ways: Engine::frame() steps the engine, while SetTime() moves a
 * timeline to a given time and is told the step that led there. Blink and Probe record the calls
 * they receive, so that tests can compare sequences. The World outlives a test, so those that make
 * objects clear it at the end, the Timeline tests through their destructor.
 */
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/scene/ui_rect.h"
#include "ui/motions/on_pressed_anim.h"
#include "ui/motions/presentation.h"
#include "ui/motions/ui_animation.h"
#include "ui/tweens/bezier_spline.h"
#include "ui/tweens/ease_factory.h"
#include "ui/tweens/property_tween.h"
#include "ui/tweens/tween_animation.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> heard;

struct Blink : UiAnimation {
    FIELDS(UiAnimation)
    void Initialize() override { heard.push_back("initialize"); }
    void StartAnimation() override { heard.push_back("start"); }
    void StopAnimation() override { heard.push_back("stop"); }
};

// Notes every factor that it is given.
struct Probe : TweenBase {
    FIELDS(TweenBase)
    std::vector<float> factors;
    void SetFactor(float factor) override { factors.push_back(factor); }
};

struct Timeline : testing::Test {
    ~Timeline() override { World::clear(); }

    template <class T = Probe>
    T& add(float delay, float duration) {
        const auto tween = std::make_shared<T>();
        tween->Delay(delay);
        tween->Duration(duration);
        animation.tweens.push_back(tween);
        return *tween;
    }

    SceneObject& object = SceneObject::create("animated");
    TweenAnimation& animation = object.add<TweenAnimation>();
};

}  // namespace

TEST(UiAnimation, PlaysWhenAskedForAndSeen) {
    SceneObject& object = SceneObject::create("button");
    object.active(false);
    auto& blink = object.add<Blink>();
    const auto after = [](auto&& call) {
        heard.clear();
        call();
        return heard;
    };
    EXPECT_THAT(after([&] { blink.Play(); }), ElementsAre("initialize", "stop")) << "nobody sees it yet";
    EXPECT_THAT(after([&] { object.active(true); }), ElementsAre("start"));
    EXPECT_THAT(after([&] { blink.Play(); }), ElementsAre());
    EXPECT_THAT(after([&] { object.active(false); }), ElementsAre("stop"));
    EXPECT_THAT(after([&] { object.active(true); }), ElementsAre()) << "it has to be asked for again";
    blink.SetForceDisabled(true);
    EXPECT_THAT(after([&] { blink.Play(); }), ElementsAre("stop"));
    blink.SetForceDisabled(false);
    // Play() alone does not start it once the ban is lifted: a Stop() has to come first.
    EXPECT_THAT(after([&] { blink.Play(); }), ElementsAre());
    blink.Stop();
    EXPECT_THAT(after([&] { blink.Play(); }), ElementsAre("start"));
    World::clear();
}

TEST(UiSequentialShowAnimation, BringsOneGroupAfterAnother) {
    SceneObject& parent = SceneObject::create("groups");
    auto& show = parent.add<UiSequentialShowAnimationView>();
    show.FinalDelay = 0;
    std::vector<UiGroup*> groups;
    for (int i = 0; i < 2; ++i) {
        SceneObject& object = SceneObject::create("group", &parent);
        object.add<UiRect>().anchoredPosition({0, 10});
        show.AnimationGroups.push_back(groups.emplace_back(&object.add<UiGroup>()));
    }
    int ends = 0;
    show.OnShowComplete += [&] { ++ends; };
    show.PlayShow();
    EXPECT_EQ(groups[0]->rect().anchoredPosition(), Vector2(0, -40));
    // After 0.35 s the first group is visible but cannot be touched yet, and the second has not
    // begun. The 13 frames further down make it 1 s, enough for both.
    for (int i = 0; i < 7; ++i) Engine::frame(0.05);
    EXPECT_TRUE(groups[0]->object().active());
    EXPECT_FALSE(groups[1]->object().active());
    EXPECT_FALSE(groups[0]->interactable());
    for (int i = 0; i < 13; ++i) Engine::frame(0.05);
    EXPECT_EQ(ends, 1);
    for (const UiGroup* each : groups) {
        EXPECT_EQ(each->rect().anchoredPosition(), Vector2(0, 10));
        EXPECT_TRUE(each->alpha() == 1 && each->interactable());
    }
    World::clear();
}

TEST(EaseFactory, GathersSpeedAndLosesIt) {
    const Ease ease = EaseFactory::EaseAttackDecay(0.25f, 0.25f);
    const float expected[][2] = {{0, 0}, {0.25f, 0.125f}, {0.5f, 0.5f}, {0.75f, 0.875f}, {1, 1}};
    for (const auto& [time, value] : expected) EXPECT_NEAR(ease(time), value, 1e-5f) << time;
    EXPECT_EQ(EaseFactory::EaseAttackDecay(0, 0)(0.3f), 0.3f);
    EXPECT_THROW(EaseFactory::EaseAttackDecay(0.6f, 0.6f), std::invalid_argument);
}

TEST(OnPressedAnim, EachKeepsItsOwnSize) {
    const auto data = std::make_shared<ScaleDownOnPressedAnimData>();
    std::vector<OnPressedAnim*> both;
    for (const float size : {1.0f, 2.0f}) {
        SceneObject& object = SceneObject::create("pressed");
        object.localScale(One * size);
        both.push_back(&object.add<OnPressedAnim>());
        both.back()->Data = data;
    }
    for (OnPressedAnim* each : both) each->OnPointerDown({});
    Engine::frame(0.05);
    both[0]->OnPointerDown({});  // again, before it is back
    for (int i = 0; i < 4; ++i) Engine::frame(0.05);
    // Each shrinks to 0.88 of its own size, so the second gets 2 * 0.88 = 1.76 although both share
    // one data object. The repeated press must not take the half-shrunk size as its base, or the
    // first would end up smaller.
    EXPECT_NEAR(both[0]->object().localScale().x, 0.88f, 1e-4f);
    EXPECT_NEAR(both[1]->object().localScale().x, 1.76f, 1e-4f);
    for (OnPressedAnim* each : both) each->OnPointerUp({});
    for (int i = 0; i < 4; ++i) Engine::frame(0.05);
    EXPECT_EQ(both[0]->object().localScale(), One);
    EXPECT_EQ(both[1]->object().localScale(), One * 2);
    World::clear();
}

TEST_F(Timeline, PlaysEachTweenInItsWindowThereAndBack) {
    Probe& first = add(0, 1);
    Probe& second = add(0.5f, 1);
    // The digits tell who has called: 1 for the forward event, 10 for the backward event, 100 for
    // the callback given to Play().
    int ends = 0;
    animation.OnPlayForwardFinished += [&] { ++ends; };
    animation.OnPlayBackwardFinished += [&] { ends += 10; };
    animation.Play();
    EXPECT_EQ(animation.duration, 1.5f);
    // Drops whatever Play() has set itself, so that only the SetTime() calls count.
    first.factors.clear();
    second.factors.clear();
    // The times are 0, 0.5, 1 and 1.5. The first tween is half way at 0.5 and done at 1; the
    // second begins at 0.5, so it is half way at 1 and done at 1.5.
    for (int i = 0; i < 4; ++i) animation.SetTime(0.5f * float(i), 0.5f);
    EXPECT_THAT(first.factors, ElementsAre(0.5f, 1, 1));
    EXPECT_THAT(second.factors, ElementsAre(0.5f, 1));
    animation.Play([&] { ends += 100; });
    for (int i = 0; i < 40; ++i) Engine::frame(0.05);
    // One event and one callback: reaching the end through SetTime() before has raised nothing.
    EXPECT_EQ(ends, 101);
    EXPECT_TRUE(animation.IsInEndState());
    animation.PlayBackward();
    for (int i = 0; i < 40; ++i) Engine::frame(0.05);
    EXPECT_EQ(ends, 111);
    EXPECT_TRUE(animation.IsInStartState());
    EXPECT_EQ(first.factors.back(), 0);
}

TEST_F(Timeline, ALongFrameSkipsNoEnd) {
    Probe& tween = add(0.2f, 0.1f);
    auto& call = add<TweenCallback>(0.25f, 0);
    std::string calls;
    call.Forward += [&] { calls += '>'; };
    call.Backward += [&] { calls += '<'; };
    // This step jumps over the tween's whole window, 0.2 to 0.3, and over the callback at 0.25.
    // The tween must still land on its end value and the callback fire once; the negative step
    // below does the same backwards.
    animation.SetTime(1, 1);
    EXPECT_EQ(tween.factors.back(), 1);
    animation.SetTime(0, -1);
    EXPECT_EQ(tween.factors.back(), 0);
    EXPECT_EQ(calls, "><");
}

TEST_F(Timeline, LoopsAndTurnsRound) {
    add(0, 1);
    const auto after = [&](LoopType type) {
        animation.lootType = type;
        animation.Play();
        // 1.1 s on a timeline of 1 s leave 0.1 s over: Loop counts them from the start, PingPong
        // back from the end.
        for (int i = 0; i < 11; ++i) Engine::frame(0.1);
        return animation.currentTime;
    };
    EXPECT_NEAR(after(LoopType::Loop), 0.1f, 1e-4f);
    EXPECT_NEAR(after(LoopType::PingPong), 0.9f, 1e-4f);
    EXPECT_EQ(animation.directionMultiplier, -1);
}

TEST_F(Timeline, WhoeverHearsOfTheEndMayPlayAgain) {
    add(0, 0.1f);
    int ends = 0;
    animation.Play([&] {
        ++ends;
        // This runs inside the end of the first run, which must have settled its own state before
        // it calls listeners, or it would wipe out the run begun here.
        animation.PlayBackward([&] { ++ends; });
    });
    for (int i = 0; i < 8; ++i) Engine::frame(0.05);
    EXPECT_EQ(ends, 2);
    EXPECT_TRUE(animation.IsInStartState());
}

TEST_F(Timeline, LinkedTweensFollowEachOtherButNeverInACircle) {
    Probe& a = add(0.1f, 1);
    Probe& b = add(0.2f, 1);
    Probe& c = add(0, 1);
    EXPECT_TRUE(animation.SetTweenLink(a, b));
    EXPECT_TRUE(animation.SetTweenLink(b, c));
    EXPECT_FALSE(animation.SetTweenLink(c, a));
    EXPECT_FALSE(animation.SetTweenLink(a, a));
    animation.RecalculateDelays();
    // a ends at 0.1 + 1 = 1.1, b waits 0.2 more and ends at 2.3, and c follows without a delay of
    // its own.
    EXPECT_FLOAT_EQ(c.TotalDelay(), 2.3f);
    // Writing the guid directly goes past the check in SetTweenLink, so RecalculateDelays() has to
    // come to an end by itself.
    a.LinkedTweenGuid = c.tweenGuid();  // as content may have it
    animation.RecalculateDelays();
    EXPECT_LT(c.TotalDelay(), 10);
}

TEST_F(Timeline, DrivesTheNamedProperty) {
    const auto tween = std::make_shared<PropertyTween>();
    read(*tween, Json::parse(R"({"what": "TweenLocalPosition", "startValue": [1, 2, 3], "endValue": [3, 9, 5],
                                 "skipY": true, "duration": 1, "curveRepeats": 2})"));
    tween->target = &object;
    object.localPosition({7, 7, 7});
    animation.tweens.push_back(tween);
    animation.SetTime(0.25f, 0.25f);
    // Two repeats turn a quarter of the time into a factor of 0.5: x is half way from 1 to 3 and z
    // from 3 to 5, while the skipped y keeps its 7.
    EXPECT_EQ(object.localPosition(), Vector3(2, 7, 4));
    animation.SetTime(1, 0.75f);
    // The last repeat ends on the end value instead of wrapping round to the start.
    EXPECT_EQ(object.localPosition(), Vector3(3, 7, 5));
    EXPECT_THROW(read(*tween, Json::parse(R"({"what": "TweenMood"})")), JsonError);
}

TEST(BezierSpline, IsTravelledAtAnEvenSpeed) {
    SceneObject& object = SceneObject::create("line");
    auto& line = object.add<BezierSpline>();
    line.SetControlPoint(1, {0, 0, 0});  // the parameter would start slowly
    line.AddCurve({12, 0, 0}, {14, 0, 0}, {20, 0, 0});
    for (const float t : {0.0f, 0.1f, 0.5f, 0.75f, 1.0f}) EXPECT_NEAR(line.GetWorldPoint(t).x, t * 20, 0.05f);
    // Past 1 only the fraction counts, so 1.25 is the same as 0.25 and 2 is the start again, while
    // 1 itself is still the end.
    EXPECT_EQ(line.GetWorldPoint(1.25f), line.GetWorldPoint(0.25f));
    EXPECT_EQ(line.GetWorldPoint(2), Vector3());
    EXPECT_NEAR(line.GetWorldDirection(0.5f).x, 1, 1e-4f);

    line.Loop(true);
    EXPECT_EQ(line.CurveCount(), 3);
    // A closed line shares its ends, so moving point 0 takes the last point with it.
    line.SetControlPoint(0, {0, 1, 0});
    EXPECT_EQ(line.Points().back(), Vector3(0, 1, 0));
    line.Loop(false);
    EXPECT_EQ(line.CurveCount(), 2);
    line.RemoveCurve(0);
    // One curve of four points is the least that remains, so this second call removes nothing.
    line.RemoveCurve(0);
    EXPECT_EQ(line.ControlPointCount(), 4);
    World::clear();
}

TEST(BezierSpline, OfNoLengthStaysAtItsAnchor) {
    auto& line = SceneObject::create("point").add<BezierSpline>();
    for (int i = 0; i < 4; ++i) line.SetControlPoint(i, {1, 2, 3});
    line.RecalculateCurveLengths();
    // All points coincide, so the length is 0 and cannot serve as a divisor; the answer is the
    // anchor itself.
    EXPECT_EQ(line.GetWorldPoint(0.5f), Vector3(1, 2, 3));
    World::clear();
}
