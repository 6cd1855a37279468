#include "engine/canvas/awareness.h"

#include <deque>

#include "engine/canvas/ui_canvas.h"
#include "engine/platform/window.h"

namespace {

constexpr double SeenAfter = 0.2, WeighedAfter = 0.5, NoticedAfter = 1;  // seconds
constexpr double RestSeconds = 0.4;                                      // ends a row of taps
constexpr double ArrivalSeconds = 1;                                     // of what was called
constexpr double BetweenLooks = 0.05;
constexpr float FingerWidth = 0.05f;  // half of it, in widths of the window
constexpr float Rim = 0.2f;           // buttons pulse and bob: a touch there is also judged further inside

struct Look {
    double time;
    std::vector<UiCanvas::Touchable> things;  // from the topmost down
};

// Taps in one place without a rest.
struct Row {
    Ref<SceneObject> meant;  // what heard the latest of them; none: something that has gone, or the scene
    bool isOnScene = false;
    Rect place;
    double lastTap = 0;
};

struct State {
    double now = 0;  // goes on while the game rests under an advertisement
    std::deque<Look> looks;
    Ref<SceneObject> moved, opened;
    double movedAt = 0, openedAt = 0, clickedAt = -1;
    bool wasCalled = false;  // what was opened
    std::vector<Row> rows;   // one for each thumb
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

// The scene has none.
std::vector<const PointerClickHandler*> clickHandlers(const SceneObject* thing) {
    std::vector<const PointerClickHandler*> all;
    if (!thing) return all;
    for (const Behaviour* behaviour : thing->behaviours()) {
        if (const auto* handler = dynamic_cast<const PointerClickHandler*>(behaviour)) all.push_back(handler);
    }
    return all;
}

// The row that a touch there would go on with.
Row* rowOn(Vector2 pixel) {
    const float finger = FingerWidth * float(Window::size().x);
    std::vector<Row>& rows = state().rows;
    std::erase_if(rows, [](const Row& each) { return state().now - each.lastTap >= RestSeconds; });
    const auto found = std::ranges::find_if(rows, [&](const Row& each) {
        const Vector2 way = pixel - each.place.center(),
                      most = each.place.size() / 2 + Vector2{finger, finger};
        return std::abs(way.x) < most.x && std::abs(way.y) < most.y;
    });
    return found == rows.end() ? nullptr : &*found;
}

// Whether a touch would have pressed it then; none: the scene.
bool wasThere(const SceneObject* thing, const Look& look, Vector2 pixel) {
    const auto topmost = std::ranges::find_if(
        look.things, [&](const UiCanvas::Touchable& each) { return each.contains(pixel); });
    if (topmost == look.things.end()) return !thing;
    return thing && topmost->isShown && topmost->object && pressedBy(topmost->object.get()) == thing;
}

bool hasStoodThere(const SceneObject* thing, Vector2 pixel, double seconds) {
    const State& s = state();
    const Vector2 inside = thing && thing->rect() && !rowOn(pixel)
                               ? lerp(pixel, thing->rect()->screenRect().center(), Rim)
                               : pixel;
    for (auto look = s.looks.rbegin(); look != s.looks.rend(); ++look) {
        if (!wasThere(thing, *look, pixel) && !wasThere(thing, *look, inside)) return false;
        if (look->time <= s.now - seconds) return true;
    }
    return true;  // for as long as is remembered
}

bool answersAtOnce(const SceneObject* thing) {
    const State& s = state();
    const auto isBelow = [&](const Ref<SceneObject>& called, double since) {
        return called && s.now - since < ArrivalSeconds && thing->isBelow(*called);
    };
    return !thing || isBelow(s.moved, s.movedAt) || (s.wasCalled && isBelow(s.opened, s.openedAt));
}

bool couldBeSeen(const SceneObject* thing, Vector2 pixel) {
    if (answersAtOnce(thing)) return true;
    const Ref<SceneObject>& window = state().opened;
    const bool isNews = window && thing->isBelow(*window) && Awareness::isNews(*window);
    return !isNews && hasStoodThere(thing, pixel, SeenAfter);
}

}  // namespace

bool Awareness::knows(const SceneObject* touched, Vector2 pixel) {
    const SceneObject* thing = pressedBy(touched);
    if (touched && !thing) return true;
    const auto handlers = clickHandlers(thing);
    if (!handlers.empty() && std::ranges::none_of(handlers, &PointerClickHandler::hears)) return false;
    const Stake stake = stakeOf(thing);
    if (const Row* row = rowOn(pixel)) {
        const bool isMeant = thing ? row->meant.get() == thing : row->isOnScene;
        if (isMeant && stake != Stake::Much) return true;
        return stake == Stake::Nothing && hasStoodThere(thing, pixel, NoticedAfter);
    }
    return stake == Stake::Much ? hasStoodThere(thing, pixel, WeighedAfter) : couldBeSeen(thing, pixel);
}

Stake Awareness::stakeOf(const SceneObject* pressed) {
    Stake most = Stake::Nothing;
    for (const PointerClickHandler* handler : clickHandlers(pressed)) most = std::max(most, handler->stake());
    return most;
}

bool Awareness::knows(const SceneObject& button) {
    return knows(&button, button.rect()->screenRect().center());
}

void Awareness::moves(const SceneObject& object) {
    state().moved = const_cast<SceneObject*>(&object);
    state().movedAt = state().now;
}

void Awareness::opens(const SceneObject& window) {
    State& s = state();
    s.opened = const_cast<SceneObject*>(&window);
    s.openedAt = s.now;
    s.wasCalled = s.clickedAt == s.now;
}

bool Awareness::isNews(const SceneObject& window) {
    const State& s = state();
    return s.opened == &window && !s.wasCalled && s.now - s.openedAt < WeighedAfter;
}

void Awareness::answered() {
    State& s = state();
    s.clickedAt = -1;
    if (s.openedAt == s.now) s.wasCalled = false;
}

void Awareness::tapped(const SceneObject* touched, Vector2 pixel, bool wasHeard) {
    State& s = state();
    const SceneObject* thing = pressedBy(touched);
    Row* row = rowOn(pixel);
    if (!row) {
        if (!wasHeard && couldBeSeen(thing, pixel)) return;  // it was meant, only too early for a price
        row = &s.rows.emplace_back();
        row->place = {pixel.x, pixel.y, 0, 0};
    }
    row->lastTap = s.now;
    if (!wasHeard || (touched && !thing)) return;  // what covers a button for a while changes no mind
    const bool isButton = !clickHandlers(thing).empty() && thing->rect();
    row->meant = const_cast<SceneObject*>(thing);
    row->isOnScene = !touched;
    row->place = isButton ? thing->rect()->screenRect() : Rect{pixel.x, pixel.y, 0, 0};
}

void Awareness::clicked() { state().clickedAt = state().now; }

void Awareness::look(double seconds) {
    std::deque<Look>& looks = state().looks;
    const double now = state().now += seconds;
    if (!looks.empty() && now - looks.back().time < BetweenLooks) return;
    while (looks.size() > 1 && looks[1].time <= now - NoticedAfter) looks.pop_front();
    looks.push_back({now, UiCanvas::touchables()});
}

void Awareness::forget() { state() = {}; }
