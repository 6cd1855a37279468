/*
 * Checks which taps count when something has just appeared, moved or got a price beneath the
 * finger. Each test builds a screen, changes it, lets time pass in frames of 1/60 s and taps
 * through the real input queue; the shared click counter tells whether a button answered. Time
 * reaches Awareness only through wait(), so a test decides exactly how long a thing has been
 * visible. World, UserInput and Awareness outlive a screen, and its destructor resets them for the
 * next one.
 */
#include "engine/canvas/awareness.h"

#include "engine/canvas/picture.h"
#include "engine/canvas/scroll_area.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/window.h"

namespace {

int clicks = 0;

// Awareness can ask a button whether it hears and what is at stake. Both answers can be switched
// while a finger is down.
struct Pressed : Behaviour, PointerClickHandler {
    FIELDS(Behaviour)
    bool isReady = true;
    Stake atStake = Stake::Nothing;
    void OnPointerClick(const PointerEvent&) override { ++clicks; }
    bool hears() const override { return isReady; }
    Stake stake() const override { return atStake; }
};

// A screen with a button in the middle, above which a finger waits.
struct Screen {
    // The members below are built before this body, in their order, so the window is a later
    // sibling than the old button and lies over it. The second of waiting makes the old button a
    // familiar sight before a test begins.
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
    // At 200 by 100 the button reaches 100 to either side of its position and 50 up and down; the
    // tests choose their offsets by that.
    static SceneObject& button(SceneObject& parent, Vector2 position = {}, Stake stake = Stake::Nothing) {
        SceneObject& made = box(parent, {200, 100}, position);
        made.add<Picture>();
        made.add<Pressed>().atStake = stake;
        return made;
    }
    // It lies over the old button.
    void open(Stake stake = Stake::Nothing) {
        button(window, {}, stake);
        window.active(true);
        Awareness::opens(window);
    }

    // Counts down by whole frames, so a started frame is passed in full, and zero or less passes
    // none.
    void wait(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / 60) Awareness::look(1.0 / 60);
    }
    static void input(InputEvent::Kind kind, Vector2 position) {
        UserInput::put({kind, 0, position});
        UserInput::deliver();
    }
    // Counts from zero for each tap and asks for exactly one click, so a doubled click would fail
    // too.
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
    // The middle of the window, where a box without a position lies.
    Vector2 finger{540, 960};
};

}  // namespace

TEST(Awareness, WhatCouldHaveBeenSeenAnswers) {
    struct Case {
        const char* what;
        void (*happens)(Screen& screen);
        double answersAfter;
    };
    const Case cases[] = {
        {"nothing", [](Screen&) {}, 0},
        {"a window closes over it",
         [](Screen& s) {
             // Two seconds under cover are enough for the old button to count as new when it is
             // uncovered.
             s.window.active(true);
             s.wait(2);
             s.window.active(false);
         },
         0.2},
        {"a window opens by itself, which takes a while", [](Screen& s) { s.open(); }, 0.5},
        {"the player opens a window",
         [](Screen& s) {
             // A click reported just before the opening makes it the player's own doing, so there
             // is nothing to wait for.
             Awareness::clicked();
             s.open();
         },
         0},
        {"he opens one that sells something",
         [](Screen& s) {
             // The player's own click doesn't shorten the wait when much is at stake.
             Awareness::clicked();
             s.open(Stake::Much);
         },
         0.5},
        {"he closes a window, and another one opens over that",
         [](Screen& s) {
             // Once answered() is called, the click no longer excuses what opens, even though the
             // window came before that call. The next case has the two in the other order, with
             // the same result.
             Awareness::clicked();
             s.open();
             Awareness::answered();
         },
         0.5},
        {"he starts a level, which explains something",
         [](Screen& s) {
             Awareness::clicked();
             Awareness::answered();
             s.open();
         },
         0.5},
        {"a button slides in",
         [](Screen& s) {
             // It is well known 300 to the right, but not at the place where it arrives.
             SceneObject& sliding = Screen::button(s.canvas, {300, 0});
             s.wait(2);
             sliding.rect()->anchoredPosition({});
         },
         0.2},
        {"a button makes room for another one",
         [](Screen& s) {
             // The old button now spans -300 to -100 and leaves the middle to the newcomer.
             s.old.rect()->anchoredPosition({-200, 0});
             Screen::button(s.canvas);
         },
         0.2},
        {"a button fades in",
         [](Screen& s) {
             // At alpha 0 the two seconds don't count as having been seen; the wait begins when it
             // shows, even at 0.1.
             auto& group = Screen::button(s.canvas).add<UiGroup>();
             group.alpha(0);
             s.wait(2);
             group.alpha(0.1f);
         },
         0.2},
        {"a button pulses, and is touched at its rim",
         [](Screen& s) {
             // 104 is beyond the half width of 100 but within the 110 that the scale of 1.1 gives.
             // Growing in place is not a reason to wait.
             s.finger.x += 104;
             s.old.localScale(One * 1.1f);
         },
         0},
        {"a button has always been turned by an eighth",
         [](Screen& s) {
             // The turn is old by the time of the tap; only a change would make the button new.
             Screen::button(s.canvas).localAngles({0, 0, 45});
             s.wait(2);
         },
         0},
        {"the player pulls a list",
         [](Screen& s) {
             // The button starts 400 below the finger, and pulling the list up by 400 brings it
             // exactly there. Inertia is off so that it stays. The player has moved it himself, so
             // it answers at once.
             SceneObject& list = Screen::box(s.canvas, {1000, 1000});
             list.add<Picture>();
             auto& scroll = list.add<ScrollArea>();
             SceneObject& content = Screen::box(list, {1000, 3000});
             scroll.Content = content.rect();
             scroll.hasInertia = false;
             Screen::button(content, {0, -400});
             s.wait(2);
             Screen::input(InputEvent::PointerDown, s.finger);
             Screen::input(InputEvent::PointerMove, s.finger + Vector2{0, 400});
             Screen::input(InputEvent::PointerUp, s.finger + Vector2{0, 400});
         },
         0},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // Each case runs on two fresh screens, tapped 0.05 s before and 0.05 s after the expected
        // moment: for 0.2 that is at 0.15, ignored, and at 0.25, answered. Where the button
        // answers at once there is no earlier moment to try.
        for (const bool isEarly : {true, false}) {
            Screen screen;
            each.happens(screen);
            const double awaited = each.answersAfter + (isEarly ? -0.05 : 0.05);
            if (awaited < 0) continue;
            screen.wait(awaited);
            EXPECT_EQ(Screen::answers(screen.finger), !isEarly);
        }
    }
}

TEST(Awareness, AFingerThatGoesOnTappingMeansWhatItPressedFirst) {
    struct Case {
        const char* what;
        Stake stake;
        double pause;  // between two taps
        int ignored;   // of ten taps on what has come
        int repeated;  // of ten more
    };
    // At a pause of 0.3 s the first three taps on a new button are ignored and the fourth counts.
    // At 0.25 s a price ignores all ten. After a rest and one answered tap, further quick taps buy
    // again for coins but not for gems; with pauses of 0.45 s gems answer too.
    for (const Case& each :
         {Case{"a button", Stake::Nothing, 0.3, 3, 10}, Case{"a price in coins", Stake::Coins, 0.25, 10, 10},
          Case{"a price in gems", Stake::Much, 0.25, 10, 0},
          Case{"a price in gems, and the finger rests", Stake::Much, 0.45, 1, 10}}) {
        SCOPED_TRACE(each.what);
        Screen screen;
        EXPECT_TRUE(Screen::answers(screen.finger));
        screen.open(each.stake);
        const auto answered = [&] {
            int count = 0;
            for (int taps = 0; taps < 10; ++taps) {
                screen.wait(each.pause);
                // The taps go 90 left and right of the middle, still on the button, so the series
                // must be recognised without hitting the same spot.
                const Vector2 wandering{taps % 2 ? 90.0f : -90.0f, 0};
                count += Screen::answers(screen.finger + wandering);
            }
            return count;
        };
        EXPECT_EQ(answered(), 10 - each.ignored);
        screen.wait(0.45);
        EXPECT_TRUE(Screen::answers(screen.finger)) << "after a rest";
        EXPECT_EQ(answered(), each.repeated);
    }
}

TEST(Awareness, ATapThatWasTooEarlyForAPriceIsNoReasonToWait) {
    for (const double reaction : {0.1, 0.3}) {
        Screen screen;
        Screen::button(screen.canvas, {}, Stake::Much);
        screen.wait(reaction);
        EXPECT_FALSE(Screen::answers(screen.finger));
        screen.wait(0.35);
        // A first tap after 0.3 s was meant for the price, and the next, at 0.65 s, buys. A first
        // tap after 0.1 s can't have been, and the next comes at 0.45 s, which is still too early.
        EXPECT_EQ(Screen::answers(screen.finger), reaction > 0.2) << "nobody meant it before he saw it";
    }
}

TEST(Awareness, AFingerThatComesDownTooEarlyAndStaysIsHeardAsSoonAsSomethingAnswers) {
    Screen screen;
    Pressed& price = *Screen::button(screen.canvas, {}, Stake::Much).get<Pressed>();
    price.isReady = false;
    clicks = 0;
    Screen::input(InputEvent::PointerDown, screen.finger);
    for (const bool isReady : {false, true}) {
        price.isReady = isReady;
        screen.wait(0.6);
        // wait() passes time to Awareness alone, so a move of one or two pixels gives UserInput
        // something to deliver in each round. The first finds the button deaf, the second finds it
        // ready.
        Screen::input(InputEvent::PointerMove, screen.finger + Vector2{isReady ? 1.0f : 2.0f, 0});
    }
    Screen::input(InputEvent::PointerUp, screen.finger);
    EXPECT_EQ(clicks, 1);
}

TEST(Awareness, WhatGetsItsPriceBeneathTheFingerIsntBought) {
    Screen screen;
    clicks = 0;
    for (const Stake stake : {Stake::Much, Stake::Nothing}) {
        Screen::input(InputEvent::PointerDown, screen.finger);
        // The stake changes between down and up. First a price appears, and the release buys
        // nothing; then the price goes again, and the release clicks. The counter isn't reset
        // between the rounds, so it reads 0 and then 1.
        screen.old.get<Pressed>()->atStake = stake;
        Screen::input(InputEvent::PointerUp, screen.finger);
        EXPECT_EQ(clicks, stake == Stake::Nothing);
        screen.wait(1);
    }
}

TEST(Awareness, TheNextOfTwoPricesIsAnotherPlace) {
    Screen screen;
    // With a width of 200, this leaves a gap of 20 between the buttons. A second tap after 0.2 s
    // is refused as a repetition, but not on the neighbour.
    const Vector2 beside{220, 0};
    Screen::button(screen.canvas, {}, Stake::Much);
    Screen::button(screen.canvas, beside, Stake::Much);
    screen.wait(1);
    EXPECT_TRUE(Screen::answers(screen.finger));
    screen.wait(0.2);
    EXPECT_FALSE(Screen::answers(screen.finger));
    EXPECT_TRUE(Screen::answers(screen.finger + beside));
}

TEST(Awareness, TwoThumbsThatGoOnTappingPressNothingThatCameMeanwhile) {
    Screen screen;
    const Vector2 beside{300, 0};
    Screen::button(screen.canvas, beside);
    screen.wait(1);
    // Even taps go to the middle, odd ones 300 to the right, so each thumb comes back to its place
    // every 0.3 s.
    const auto tap = [&](int taps) {
        return Screen::answers(screen.finger + (taps % 2 ? beside : Vector2{}));
    };
    EXPECT_TRUE(tap(0));
    EXPECT_TRUE(tap(1));
    // The button beside was created after the window and would otherwise lie over it.
    screen.window.makeLastSibling();
    screen.open(Stake::Much);
    Screen::button(screen.window, beside, Stake::Much);
    for (int taps = 0; taps < 20; ++taps) {
        screen.wait(0.15);
        EXPECT_FALSE(tap(taps));
    }
}

TEST(Awareness, AWindowThatThePlayerHasOpenedOnceIsNewsWhenItOpensByItself) {
    Screen screen;
    Awareness::clicked();
    screen.open();
    screen.wait(2);
    screen.window.active(false);
    screen.wait(2);
    screen.window.active(true);
    Awareness::opens(screen.window);
    // 0.3 s is less than the 0.5 s that a window opening by itself has to wait; having been opened
    // by a click earlier doesn't shorten that.
    screen.wait(0.3);
    EXPECT_TRUE(Awareness::isNews(screen.window));
    EXPECT_FALSE(Screen::answers(screen.finger));
}

TEST(Awareness, ASecondTapOnWhatHasGoneReachesNothingAroundIt) {
    for (const bool isOnScene : {true, false}) {
        Screen screen;
        if (!isOnScene) {
            // The field reaches from 1750 below the middle to 150 above it, so it holds both the
            // finger and the place 300 below.
            SceneObject& field = Screen::box(screen.canvas, {1000, 1900}, {0, -800});
            field.add<Picture>();
            field.add<Pressed>();
            // The field came later and would cover the button.
            screen.old.makeLastSibling();
            screen.wait(1);
        }
        EXPECT_TRUE(Screen::answers(screen.finger));
        screen.wait(0.3);
        screen.old.active(false);
        const auto answers = [&](Vector2 place) {
            // On the bare scene there is no button to count clicks, so Awareness is asked directly
            // about the place with no object.
            return isOnScene ? Awareness::knows(nullptr, place) : Screen::answers(place);
        };
        EXPECT_FALSE(answers(screen.finger));
        EXPECT_TRUE(answers(screen.finger + Vector2{0, -300}));
        // After this rest the same place no longer stands for the button that has gone.
        screen.wait(0.45);
        EXPECT_TRUE(answers(screen.finger));
    }
}
