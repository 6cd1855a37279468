#include "engine/canvas/awareness.h"

#include <deque>

#include "engine/canvas/pointer.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/platform/window.h"

namespace {

constexpr double KnownAfter = 0.5, BetweenLooks = 0.05;  // seconds
constexpr double ArrivalSeconds = 1;                     // of what was called
constexpr double ReactionSeconds = 0.4;                  // nobody aims at a price that came later by itself
constexpr double RestSeconds = 0.6, RestOnScene = 0.4;   // end a row of taps
constexpr double RememberedSeconds = 2;                  // what has stood for longer is known
constexpr Vector2 TapSpread{0.35f, 0.12f};  // of one finger, in widths of the window: it wanders sideways
constexpr float Rim = 0.2f;  // buttons pulse and bob: a touch of the rim is also judged further inside

struct Look {
    double time;
    std::vector<UiCanvas::Touchable> things;  // from the topmost down
};

struct State {
    double now = 0;  // goes on while the game rests under an advertisement
    std::deque<Look> looks;
    Ref<SceneObject> called, uninvited;
    double calledAt = -ArrivalSeconds, uninvitedAt = 0, clickedAt = -1;
    Vector2 tappedPixel;
    double tappedAt = -RestSeconds, aimedAt = 0;  // the last tap, and the first of those in one place
    bool hasPressed = false;                      // anything since then
};

State& state() {
    static State& instance = *new State;
    return instance;
}

bool takesPresses(const Behaviour* behaviour) {
    return dynamic_cast<const PointerClickHandler*>(behaviour) ||
           dynamic_cast<const PointerDownHandler*>(behaviour);
}

// What a touch of this graphic presses, be it switched on or not; none: nothing.
const SceneObject* pressedBy(const SceneObject* graphic) {
    while (graphic && std::ranges::none_of(graphic->behaviours(), takesPresses)) graphic = graphic->parent();
    return graphic;
}

// Whether a touch would have pressed it then; none: the scene.
bool wasThere(const SceneObject* thing, const Look& look, Vector2 pixel) {
    const auto topmost = std::ranges::find_if(
        look.things, [&](const UiCanvas::Touchable& each) { return each.pixels.contains(pixel); });
    if (topmost == look.things.end()) return !thing;
    return thing && topmost->isShown && topmost->object && pressedBy(topmost->object.get()) == thing;
}

bool mustBeSeen(const SceneObject* thing) {
    return thing && std::ranges::any_of(thing->behaviours(), [](const Behaviour* behaviour) {
               const auto* handler = dynamic_cast<const PointerClickHandler*>(behaviour);
               return handler && handler->mustBeSeen();
           });
}

bool isCalled(const SceneObject& thing) {
    const State& s = state();
    return s.called && s.now - s.calledAt < ArrivalSeconds && thing.isBelow(*s.called);
}

// In one place, without a rest.
bool isStillTapping(Vector2 pixel, bool isOnScene) {
    const State& s = state();
    const Vector2 way = pixel - s.tappedPixel, spread = TapSpread * float(Window::size().x);
    return s.now - s.tappedAt < (isOnScene ? RestOnScene : RestSeconds) && std::abs(way.x) < spread.x &&
           std::abs(way.y) < spread.y;
}

}  // namespace

bool Awareness::knows(const SceneObject* touched, Vector2 pixel) {
    const SceneObject* thing = pressedBy(touched);
    if (touched && !thing) return true;
    const State& s = state();
    const bool isDear = mustBeSeen(thing), wasCalled = thing && isCalled(*thing);
    const bool isTapping = isStillTapping(pixel, !thing), hasPressedHere = isTapping && s.hasPressed;
    if (isDear && hasPressedHere) return false;
    const bool answersAtOnce = !thing || (wasCalled && !isDear);
    // From when on it must have stood there.
    double since = answersAtOnce ? s.now : s.now - KnownAfter;
    if (isTapping && isDear && !wasCalled) since = std::min(since, s.aimedAt - ReactionSeconds);
    if (hasPressedHere) since = std::min(since, s.aimedAt);
    if (since == s.now) return true;
    const Vector2 inside = thing && thing->rect() && !hasPressedHere
                               ? lerp(pixel, thing->rect()->screenRect().center(), Rim)
                               : pixel;
    for (auto look = s.looks.rbegin(); look != s.looks.rend(); ++look) {
        if (!wasThere(thing, *look, pixel) && !wasThere(thing, *look, inside)) return false;
        if (look->time <= since) return true;
    }
    return true;  // it has stood there for as long as is remembered
}

bool Awareness::knows(const SceneObject& button) {
    return knows(&button, button.rect()->screenRect().center());
}

void Awareness::call(const SceneObject& object) {
    state().called = const_cast<SceneObject*>(&object);
    state().calledAt = state().now;
}

void Awareness::opens(const SceneObject& window) {
    State& s = state();
    if (s.clickedAt == s.now) return call(window);
    s.uninvited = const_cast<SceneObject*>(&window);
    s.uninvitedAt = s.now;
}

bool Awareness::isNews(const SceneObject& window) {
    return state().uninvited == &window && state().now - state().uninvitedAt < KnownAfter;
}

void Awareness::answered() {
    State& s = state();
    s.clickedAt = -1;
    if (s.calledAt == s.now) s.called = nullptr;
}

void Awareness::tapped(Vector2 pixel, bool isOnScene) {
    State& s = state();
    if (!isStillTapping(pixel, isOnScene)) {
        s.aimedAt = s.now;
        s.hasPressed = false;
    }
    s.hasPressed |= isOnScene;
    s.tappedPixel = pixel;
    s.tappedAt = s.now;
}

void Awareness::clicked() {
    state().clickedAt = state().now;
    state().hasPressed = true;
}

void Awareness::look(double seconds) {
    std::deque<Look>& looks = state().looks;
    const double now = state().now += seconds;
    if (!looks.empty() && now - looks.back().time < BetweenLooks) return;
    while (looks.size() > 1 && looks[1].time <= now - RememberedSeconds) looks.pop_front();
    looks.push_back({now, UiCanvas::touchables()});
}

void Awareness::forget() { state() = {}; }
