#include "engine/canvas/awareness.h"

#include "engine/canvas/picture.h"
#include "engine/canvas/scroll_area.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/window.h"

namespace {

int clicks = 0;

struct Pressed : Behaviour, PointerClickHandler {
    FIELDS(Behaviour)
    bool isDear = false;
    void OnPointerClick(const PointerEvent&) override { ++clicks; }
    bool mustBeSeen() const override { return isDear; }
};

// A screen with a button in the middle, above which a finger waits.
struct Screen {
    Screen() {
        Window::size({1080, 1920});
        window.add<Picture>();
        window.active(false);
        wait(1);
    }
    ~Screen() {
        World::clear();
        UserInput::forget();
        Awareness::forget();
    }

    static SceneObject& box(SceneObject& parent, Vector2 size, Vector2 position = {}) {
        SceneObject& made = SceneObject::create("box", &parent);
        auto& rect = made.add<UiRect>();
        rect.sizeDelta(size);
        rect.anchoredPosition(position);
        return made;
    }
    static SceneObject& button(SceneObject& parent, Vector2 position = {}) {
        SceneObject& made = box(parent, {200, 100}, position);
        made.add<Picture>();
        made.add<Pressed>();
        return made;
    }

    void wait(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / 60) Awareness::look(1.0 / 60);
    }
    static void input(InputEvent::Kind kind, Vector2 position) {
        UserInput::put({kind, 0, position});
        UserInput::deliver();
    }
    static bool answers(Vector2 position) {
        clicks = 0;
        input(InputEvent::PointerDown, position);
        input(InputEvent::PointerUp, position);
        return clicks == 1;
    }

    SceneObject& canvas = SceneObject::create("canvas");
    UiCanvas& sheet = canvas.add<UiCanvas>();
    SceneObject& old = button(canvas);
    SceneObject& window = box(canvas, {1000, 1000});
    Vector2 finger{540, 960};
};

}  // namespace

TEST(Awareness, AFingerPressesAtOnceOnlyWhatItCouldHaveSeen) {
    struct Case {
        const char* what;
        void (*happens)(Screen& screen);
        bool answersAtOnce;
    };
    const auto uncover = [](Screen& s) {
        s.window.active(true);
        s.wait(2);
        s.window.active(false);
    };
    const Case cases[] = {
        {"nothing", [](Screen&) {}, true},
        {"a window closes over it", uncover, false},
        {"a window opens by itself",
         [](Screen& s) {
             Screen::button(s.window);
             s.window.active(true);
         },
         false},
        {"the player opens a window",
         [](Screen& s) {
             Screen::button(s.window);
             Awareness::clicked();
             s.window.active(true);
             Awareness::opens(s.window);
         },
         true},
        {"he opens one that sells something",
         [](Screen& s) {
             Screen::button(s.window).get<Pressed>()->isDear = true;
             Awareness::clicked();
             s.window.active(true);
             Awareness::opens(s.window);
         },
         false},
        {"he closes a window, and another one opens over that",
         [](Screen& s) {
             Screen::button(s.window);
             Awareness::clicked();
             s.window.active(true);
             Awareness::opens(s.window);
             Awareness::answered();
         },
         false},
        {"he starts a level, which explains something",
         [](Screen& s) {
             Screen::button(s.window);
             Awareness::clicked();
             Awareness::answered();
             s.window.active(true);
             Awareness::opens(s.window);
         },
         false},
        {"a button slides in",
         [](Screen& s) {
             SceneObject& sliding = Screen::button(s.canvas, {300, 0});
             s.wait(2);
             sliding.rect()->anchoredPosition({});
         },
         false},
        {"a button makes room for another one",
         [](Screen& s) {
             s.old.rect()->anchoredPosition({-200, 0});
             Screen::button(s.canvas);
         },
         false},
        {"a button fades in",
         [](Screen& s) {
             auto& group = Screen::button(s.canvas).add<UiGroup>();
             group.alpha(0);
             s.wait(2);
             group.alpha(0.1f);
         },
         false},
        {"a button pulses, and is touched at its rim",
         [](Screen& s) {
             s.finger.x += 104;
             s.old.localScale(One * 1.1f);
         },
         true},
        {"the player scrolls a list",
         [](Screen& s) {
             SceneObject& list = Screen::box(s.canvas, {1000, 1000});
             list.add<Picture>();
             auto& scroll = list.add<ScrollArea>();
             SceneObject& content = Screen::box(list, {1000, 3000});
             scroll.Content = content.rect();
             Screen::button(content, {0, -400});
             s.wait(2);
             Screen::input(InputEvent::PointerDown, s.finger);
             Screen::input(InputEvent::PointerMove, s.finger + Vector2{0, 400});
             Screen::input(InputEvent::PointerUp, s.finger + Vector2{0, 400});
         },
         true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        Screen screen;
        each.happens(screen);
        screen.wait(0.3);
        EXPECT_EQ(Screen::answers(screen.finger), each.answersAtOnce);
        screen.wait(0.3);
        EXPECT_TRUE(Screen::answers(screen.finger)) << "a moment later";
    }
}

TEST(Awareness, TheSceneAnswersAtOnceButWhereAFingerGoesOnTapping) {
    Screen screen;
    EXPECT_TRUE(Screen::answers(screen.finger));
    screen.wait(0.3);
    screen.old.active(false);
    EXPECT_FALSE(Awareness::knows(nullptr, screen.finger));
    EXPECT_TRUE(Awareness::knows(nullptr, screen.finger + Vector2{0, 300}));
    screen.wait(0.15);
    EXPECT_TRUE(Awareness::knows(nullptr, screen.finger));
    Screen::answers(screen.finger);
    EXPECT_TRUE(Awareness::knows(nullptr, screen.finger)) << "the game asks when the finger is up again";
}

TEST(Awareness, AFingerThatGoesOnTappingMeansWhatItPressedFirst) {
    struct Case {
        const char* what;
        bool isDear, isCalled;
        double pause;  // between two taps
        int ignored;   // of ten taps on what has come
    };
    for (const Case& each : {Case{"a button", false, false, 0.35, 5}, Case{"a price", true, false, 0.35, 10},
                             Case{"a price, and the finger rests", true, false, 0.7, 0},
                             Case{"a window that the first tap opened", false, true, 0.35, 5}}) {
        SCOPED_TRACE(each.what);
        Screen screen;
        EXPECT_TRUE(Screen::answers(screen.finger));
        SceneObject& next = Screen::button(screen.window);
        next.get<Pressed>()->isDear = each.isDear;
        next.rect()->sizeDelta({600, 100});
        screen.window.active(true);
        if (each.isCalled) Awareness::call(screen.window);
        int ignored = 0;
        for (int taps = 0; taps < 10; ++taps) {
            screen.wait(each.pause);
            const Vector2 wandering{taps % 2 ? 140.0f : -140.0f, 0};
            ignored += !Screen::answers(screen.finger + wandering);
        }
        EXPECT_EQ(ignored, each.ignored);
        screen.wait(0.7);
        EXPECT_TRUE(Screen::answers(screen.finger)) << "after a rest";
        EXPECT_EQ(Screen::answers(screen.finger), !each.isDear) << "and again";
    }
}

TEST(Awareness, ASecondTapOnAButtonThatHasGoneDoesntReachTheFieldAroundIt) {
    Screen screen;
    SceneObject& field = Screen::box(screen.canvas, {1000, 1900}, {0, -800});
    field.add<Picture>();
    field.add<Pressed>();
    screen.old.makeLastSibling();
    screen.wait(1);
    EXPECT_TRUE(Screen::answers(screen.finger));
    screen.old.active(false);
    screen.wait(0.1);
    EXPECT_FALSE(Screen::answers(screen.finger));
}

TEST(Awareness, AnImpatientFingerNeedNotRestUnlessAPriceCameRightBeforeIt) {
    for (const bool isDear : {false, true}) {
        for (const double reaction : {0.0, 0.3, 0.45}) {
            Screen screen;
            Screen::button(screen.window).get<Pressed>()->isDear = isDear;
            screen.window.active(true);
            screen.wait(reaction);
            EXPECT_FALSE(Screen::answers(screen.finger));
            screen.wait(0.55);
            EXPECT_EQ(Screen::answers(screen.finger), !isDear || reaction > 0.4);
        }
    }
}
