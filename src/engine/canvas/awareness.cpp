#include "engine/canvas/awareness.h"

#include <deque>

#include "engine/canvas/pointer.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/platform/window.h"

namespace {

constexpr double KnownAfter = 0.5, BetweenLooks = 0.05;  // seconds
constexpr double ArrivalSeconds = 1;                     // of what was called
constexpr double ReactionSeconds = 0.25;                 // nobody aims at a price that has come later
constexpr double PatienceSeconds = 1.5, LongestTapping = 10;
constexpr float FingerWidth = 0.1f;  // of the window's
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
    double tappingSince = 0, tappedAt = -KnownAfter;
    bool isAimed = false;     // the first of these taps was heard
    bool hasPressed = false;  // a button since then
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

bool isCalled(const SceneObject* thing) {
    const State& s = state();
    if (!s.called || state().now - s.calledAt > ArrivalSeconds) return false;
    return thing ? thing->isBelow(*s.called) : !s.called->rect();
}

// How long a finger has been tapping there without a rest.
std::optional<double> tappingSeconds(Vector2 pixel) {
    const State& s = state();
    const bool isThere = distance(pixel, s.tappedPixel) < FingerWidth * float(Window::size().x);
    if (!isThere || s.now - s.tappedAt >= KnownAfter) return {};
    return s.now - s.tappingSince;
}

// For how long it must have stood there.
double neededSeconds(const SceneObject* thing, Vector2 pixel) {
    const std::optional<double> tapping = tappingSeconds(pixel);
    if (mustBeSeen(thing)) {
        const double reaction = tapping && !state().isAimed ? ReactionSeconds : 0;
        return std::max(tapping.value_or(0) + reaction, KnownAfter);
    }
    return std::max(std::min(tapping.value_or(0), PatienceSeconds), isCalled(thing) ? 0 : KnownAfter);
}

}  // namespace

bool Awareness::knows(const SceneObject* touched, Vector2 pixel) {
    const SceneObject* thing = pressedBy(touched);
    if (touched && !thing) return true;
    const bool hasPressedHere = tappingSeconds(pixel) && state().hasPressed;
    if (mustBeSeen(thing) && hasPressedHere) return false;
    const double needed = neededSeconds(thing, pixel);
    if (needed == 0) return true;
    const Vector2 inside =
        thing && thing->rect() ? lerp(pixel, thing->rect()->screenRect().center(), Rim) : pixel;
    const double before = state().now - needed;
    const std::deque<Look>& looks = state().looks;
    for (auto look = looks.rbegin(); look != looks.rend(); ++look) {
        if (!wasThere(thing, *look, pixel) && !wasThere(thing, *look, inside)) return false;
        if (look->time <= before) break;
    }
    return true;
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
    const bool bringsBoard = s.called && !s.called->rect() && s.calledAt == s.now;
    if (s.clickedAt == s.now && !bringsBoard) return call(window);
    s.uninvited = const_cast<SceneObject*>(&window);
    s.uninvitedAt = s.now;
}

bool Awareness::isNews(const SceneObject& window) {
    return state().uninvited == &window && state().now - state().uninvitedAt < KnownAfter;
}

void Awareness::closes() {
    State& s = state();
    s.clickedAt = -1;
    const bool isWindow = s.called && s.called->rect();  // a new board stays called
    if (isWindow && s.calledAt == s.now) s.called = nullptr;
}

void Awareness::tapped(Vector2 pixel, bool isHeard) {
    State& s = state();
    if (!tappingSeconds(pixel)) {
        s.tappingSince = s.now;
        s.isAimed = isHeard;
        s.hasPressed = false;
    }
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
    const double tapping = tappingSeconds(state().tappedPixel).value_or(0);
    const double oldest = now - std::clamp(tapping + ReactionSeconds, KnownAfter, LongestTapping);
    while (looks.size() > 1 && looks[1].time <= oldest) looks.pop_front();
    looks.push_back({now, UiCanvas::touchables()});
}

void Awareness::forget() { state() = {}; }
