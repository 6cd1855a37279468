// Two people on their way through the first levels: one who knows the game and is quick, and one who taps on
// without looking. Each tap of the first is to be heard, and none of the second's presses what he didn't
// mean. Then the screens of the map, where nobody should have to wait for a button that rests.
#include "engine/base/random.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "play/map.h"
#include "play/whole/sight.h"
#include "ui/controls/ui_button.h"

namespace {

constexpr int LastLevel = 30;
constexpr double Frame = 1.0 / 60;
constexpr double Quickest = 0.25, Slowest = 0.4;  // from seeing to tapping, in seconds
constexpr double Fading = 0.15;                   // until what a closing window uncovers can be seen

struct Aim {
    std::string path;  // none: a snake
    Vector2 place;
    bool isPrice = false;
};

// Climbs from whatever is hit to the nearest ancestor that is a button, so a label or picture
// inside a button leads to the button itself. Null when nothing is hit or nothing above it is a
// button.
const UiButtonBase* buttonAt(Vector2 place) {
    const SceneObject* hit = UiCanvas::hit(place);
    while (hit && !hit->get<UiButtonBase>()) hit = hit->parent();
    return hit ? hit->get<UiButtonBase>() : nullptr;
}

// Steps the game frame by frame, lets look() choose an aim, and taps it once it has stayed the
// same for as long as a person needs to react.
class Hand {
public:
    explicit Hand(bool isCareless) : isCareless_(isCareless) {}

    void playTo(int level) {
        std::optional<Aim> last;
        // Here seen is how long the present aim has held. It starts again when the aim vanishes,
        // changes its path or jumps, and also after a tap, because last is then empty: even the
        // same button gets a new reaction time.
        for (double seen = 0; !sight::isOnMap() || LevelService::CompletedLevels() < level; seen += Frame) {
            ASSERT_LT(time_, 1500) << sight::describe();
            frame();
            const std::optional<Aim> aim = look();
            const bool isOther = !aim || !last || aim->path != last->path || isFar(aim->place, last->place);
            if (isOther) seen = 0;
            last = aim;
            if (isOther) reaction_ = Fading + random_.real(Quickest, Slowest);
            // With the fading counted in, a tap comes 0.4 to 0.55 seconds after the aim appears.
            // Where something is at stake it is 0.8 to 0.95.
            if (!aim || seen < reaction_ + (aim->isPrice ? Slowest : 0)) continue;
            tap(*aim);
            last.reset();
        }
    }

    int taps = 0, unheard = 0;

private:
    // The other place is that of the frame before, so a button that glides slowly stays the same
    // aim and one that jumps doesn't.
    static bool isFar(Vector2 a, Vector2 b) { return length(a - b) > 25; }

    void frame() {
        Engine::frame(Frame);
        time_ += Frame;
    }
    void wait(double seconds) {
        for (; seconds > 0; seconds -= Frame) frame();
    }

    std::optional<Aim> look() {
        if (sight::isOnBoard()) {
            const std::vector<Vector2> heads = sight::heads();
            // A hit at the head means that something of the UI lies over it and would take the tap
            // instead of the snake.
            if (heads.empty() || sight::isAnySliding() || UiCanvas::hit(heads[0])) return {};
            return Aim{"", heads[0]};
        }
        std::vector<sight::Button> buttons = sight::buttons();
        std::erase_if(buttons, [](const sight::Button& it) {
            // The added slash lets the last name of a path match as a whole too:
            // "/Map/PlayLevelButton" becomes "/Map/PlayLevelButton/".
            if (sight::isOnMap()) return !sight::has(it.path + "/", {"/PlayLevelButton/"});
            const bool isElsewhere =
                sight::has(it.path, {"/Hud/", "SagaGameUi", "AdVisit", "Banner"}) ||
                (sight::has(it.path, {"Store", "Purse", "Settings", "Pause"}) && sight::appeal(it) != 2);
            return it.costsMoney || it.showsVideo || isElsewhere;
        });
        if (buttons.empty()) return {};
        // The division is in whole numbers, so ten presses lower a button by one: an appeal of 3
        // counts as 2 after the tenth. A button that leads nowhere thus gives way to the others in
        // time.
        const sight::Button& best = *std::ranges::max_element(
            buttons, {}, [&](const auto& it) { return sight::appeal(it) - pressed_[it.path] / 10; });
        return Aim{best.path, best.place, buttonAt(best.place)->Stakes != Stake::Nothing};
    }

    // What would hear a press there; a snake: "", as in Aim.
    static std::optional<std::string> heardBy(Vector2 place) {
        const SceneObject* hit = UiCanvas::hit(place);
        const UiButtonBase* button = buttonAt(place);
        // Empty means that the press would be lost. If nothing of the UI is hit but the place is
        // known, the path stays "" and the press belongs to the board.
        if ((hit && !button) || !Awareness::knows(hit, place)) return {};
        std::string path;
        for (const SceneObject* above = button ? &button->object() : nullptr; above; above = above->parent())
            path.insert(0, "/" + above->name());
        return path;
    }

    void press(Vector2 place) {
        UserInput::put({.kind = InputEvent::PointerDown, .position = place});
        wait(0.06);
        UserInput::put({.kind = InputEvent::PointerUp, .position = place});
        frame();
    }

    void tap(const Aim& aim) {
        ++taps;
        ++pressed_[aim.path];
        // This has to be asked before the press, which may change what lies there. The further
        // presses of a careless player don't count as taps or as unheard.
        if (!heardBy(aim.place)) {
            ++unheard;
            std::printf("Unheard: %s, after %d levels\n", aim.path.c_str(), LevelService::CompletedLevels());
        }
        press(aim.place);
        // The upper bound is left out, so there are three more presses at most.
        for (int more = isCareless_ ? random_.integer(0, 4) : 0; more > 0; --more) {
            wait(random_.real(0.05f, 0.25f));
            const Vector2 place = aim.place + Vector2{random_.real(-25, 25), random_.real(-15, 15)};
            const std::optional<std::string> heard = heardBy(place);
            // A press that nothing hears passes, since the aim is then compared with itself. One
            // that something else hears fails; after a tap at a snake that is any button, as the
            // path must be "".
            EXPECT_EQ(heard.value_or(aim.path), aim.path) << "after " << LevelService::CompletedLevels();
            press(place);
        }
    }

    bool isCareless_;
    Random random_{7};
    double time_ = 0, reaction_ = 0;
    std::map<std::string, int> pressed_;
};

}  // namespace

TEST(FirstTaps, OfAQuickPlayerAreHeardAndACarelessOnePressesOnlyWhatHeMeant) {
    for (const bool isCareless : {false, true}) {
        SCOPED_TRACE(isCareless ? "careless" : "quick");
        play(Profile(Extras::all()), [&](Player& player) {
            ASSERT_TRUE(player.waitUntil([] { return LevelService::IsPlayingLevel(); }));
            Hand hand(isCareless);
            hand.playTo(LastLevel);
            EXPECT_GT(hand.taps, 300);
            // In whole numbers: 301 taps allow 5 unheard ones.
            EXPECT_LE(hand.unheard, hand.taps / 60);
        });
    }
}

TEST(FirstTaps, AreHeardOnEachScreenAsSoonAsItsButtonsRest) {
    struct Rest {
        Vector2 place;
        double since = 0;
        bool isHeard = false;
    };
    play(Profile(Extras::all()), [](Player& player) {
        saga::goHome(player, 45);
        const auto goBack = [&] {
            for (int tries = 0; tries < 12 && !sight::isOnMap(); ++tries) {
                player.pressBack();
                player.wait(1.2);
            }
        };
        player.wait(6);
        for (const char* screen :
             {"Store", "Wardrobe", "Challenges", "Calendar", "Pass", "NoAds", "Settings"}) {
            SCOPED_TRACE(screen);
            goBack();
            player.tap(screen);
            std::map<std::string, Rest> rests;
            for (double time = 0; time < 3; time += Frame) {
                player.wait(Frame);
                for (const sight::Button& button : sight::buttons()) {
                    const UiButtonBase* touched = buttonAt(button.place);
                    if (!touched) continue;
                    Rest& rest = rests[button.path];
                    // The place is kept from when the rest began, so slow creeping adds up, and
                    // beyond 3 units the rest starts anew and must be heard again.
                    if (length(rest.place - button.place) > 3) rest = {button.place, time};
                    rest.isHeard |= Awareness::knows(touched->object());
                    const double most = touched->Stakes == Stake::Much ? 0.6 : 0.3;
                    // A button that comes to rest at 0.5 seconds must be known before 0.8, or
                    // before 1.1 if much is at stake. Having been known once during a rest is
                    // enough.
                    ASSERT_TRUE(rest.isHeard || time - rest.since < most) << button.path;
                }
            }
            EXPECT_GT(rests.size(), 1u);
        }
    });
}
