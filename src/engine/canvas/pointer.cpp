#include "engine/canvas/pointer.h"

#include <map>

#include "engine/canvas/awareness.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/platform/window.h"

namespace {

// The nearest object from here upwards with a running behaviour that handles the kind.
template <class Handler>
SceneObject* receiver(SceneObject* from) {
    for (SceneObject* object = from; object; object = object->parent()) {
        for (const Behaviour* behaviour : object->behaviours()) {
            if (behaviour->isRunning() && dynamic_cast<const Handler*>(behaviour)) return object;
        }
    }
    return nullptr;
}

// Handlers may add and remove behaviours of the object, or destroy it: what was there at first is told, as
// long as it lives.
template <class Handler, class Argument>
void tell(const Ref<SceneObject>& object, void (Handler::*operation)(Argument), Argument argument) {
    if (!object) return;
    std::vector<Ref<Behaviour>> all(object->behaviours().begin(), object->behaviours().end());
    for (const Ref<Behaviour>& behaviour : all) {
        if (!behaviour || !behaviour->isRunning()) continue;
        if (auto* handler = dynamic_cast<Handler*>(behaviour.get()))
            guarded(behaviour->type().name, [&] { (handler->*operation)(argument); });
    }
}

// What a click brings about shows only after the input: until then a second one would meet the old screen.
bool hasClickedInThisFrame = false;

// One pointer from its down to its up.
class Press {
public:
    Press(int pointer, Vector2 position) {
        event_.pointer = pointer;
        event_.position = event_.pressPosition = position;
        touched_ = event_.hit = UiCanvas::hit(position);
        drag_ = receiver<DragHandler>(event_.hit);
        if (stopsMotion())
            touched_ = nullptr;
        else if (Awareness::knows(event_.hit, position))
            begin();
    }

    void move(Vector2 position) { next_ = position; }

    // A finger that stays trembles.
    void endOfFrame() {
        if (next_)
            follow(*std::exchange(next_, {}));
        else
            lastMovement_ = {};
        if (!isHeard_ && !isDragging_) askAgain();
    }

    void up(Vector2 position) {
        if (next_ || position != event_.position) follow(position);
        if (isDragging_) {
            // A release seldom moves by itself; what counts is how the pointer moved when it was let go.
            event_.movement = lastMovement_;
            tell<EndDragHandler, const PointerEvent&>(drag_, &EndDragHandler::OnEndDrag, event_);
        }
        event_.movement = {};
        event_.hit = UiCanvas::hit(event_.position);
        tell<PointerUpHandler, const PointerEvent&>(up_, &PointerUpHandler::OnPointerUp, event_);
        if (isDragging_) return;
        const bool isClick = click_ && receiver<PointerClickHandler>(event_.hit) == click_.get() &&
                             Awareness::stakeOf(click_.get()) <= stake_;
        Awareness::tapped(touched_.get(), event_.pressPosition, isHeard_);
        if (isClick && !std::exchange(hasClickedInThisFrame, true)) {
            Awareness::clicked();
            tell<PointerClickHandler, const PointerEvent&>(click_, &PointerClickHandler::OnPointerClick,
                                                           event_);
        }
        leave();
    }

    void cancel() {
        click_ = nullptr;
        exit_ = nullptr;
        up(event_.position);
    }

private:
    void follow(Vector2 position) {
        advance(position);
        if (!isDragging_ && drag_ && length(event_.position - event_.pressPosition) >= dragDistance())
            beginDrag();
        if (isDragging_) {
            if (drag_) Awareness::moves(*drag_);
            tell<DragHandler, const PointerEvent&>(drag_, &DragHandler::OnDrag, event_);
        } else if (!drag_ && exit_ && receiver<PointerExitHandler>(event_.hit) != exit_.get()) {
            leave();
        }
    }

    // A finger that has come down to hold something still means nothing else.
    bool stopsMotion() {
        if (!drag_) return false;
        bool wasMoving = false;
        for (Behaviour* behaviour : drag_->behaviours()) {
            auto* handler = dynamic_cast<DragHandler*>(behaviour);
            if (handler && behaviour->isRunning()) wasMoving |= handler->catches();
        }
        return wasMoving;
    }

    void begin() {
        isHeard_ = true;
        up_ = receiver<PointerUpHandler>(event_.hit);
        click_ = receiver<PointerClickHandler>(event_.hit);
        stake_ = Awareness::stakeOf(click_.get());
        exit_ = receiver<PointerExitHandler>(event_.hit);
        tell<PointerDownHandler, const PointerEvent&>(receiver<PointerDownHandler>(event_.hit),
                                                      &PointerDownHandler::OnPointerDown, event_);
    }

    // What has come beneath the waiting finger since isn't what it came down for.
    void askAgain() {
        event_.hit = UiCanvas::hit(event_.position);
        if (event_.hit && event_.hit == touched_.get() && Awareness::knows(event_.hit, event_.position))
            begin();
    }

    static float dragDistance() { return 10 * Window::dotsPerInch() / 160; }

    void advance(Vector2 position) {
        event_.movement = lastMovement_ = position - event_.position;
        event_.position = position;
        event_.hit = UiCanvas::hit(position);
    }

    void beginDrag() {
        isDragging_ = true;
        if (!isHeard_) {
            tell<PointerDownHandler, const PointerEvent&>(drag_, &PointerDownHandler::OnPointerDown, event_);
            up_ = drag_;
        } else if (up_ != drag_) {
            tell<PointerUpHandler, const PointerEvent&>(up_, &PointerUpHandler::OnPointerUp, event_);
            up_ = nullptr;
        }
        tell<BeginDragHandler, const PointerEvent&>(drag_, &BeginDragHandler::OnBeginDrag, event_);
    }

    void leave() {
        tell<PointerExitHandler, const PointerEvent&>(std::exchange(exit_, nullptr),
                                                      &PointerExitHandler::OnPointerExit, event_);
    }

    PointerEvent event_;
    Ref<SceneObject> touched_, up_, click_, exit_, drag_;
    Stake stake_ = Stake::Nothing;  // when the finger came down: nobody means a click that costs more
    std::optional<Vector2> next_;
    Vector2 lastMovement_;
    bool isHeard_ = false, isDragging_ = false;
};

// Shared, because a handler may cancel everything while its press is at work.
std::map<int, std::shared_ptr<Press>> presses;

}  // namespace

void PointerEvents::down(int pointer, Vector2 position) {
    up(pointer, position);
    presses[pointer] = std::make_shared<Press>(pointer, position);
}

void PointerEvents::move(int pointer, Vector2 position) {
    if (const auto found = presses.find(pointer); found != presses.end()) found->second->move(position);
}

void PointerEvents::up(int pointer, Vector2 position) {
    if (auto ended = presses.extract(pointer)) ended.mapped()->up(position);
}

void PointerEvents::wheel(Vector2 position, Vector2 steps) {
    tell<WheelHandler, Vector2>(receiver<WheelHandler>(UiCanvas::hit(position)), &WheelHandler::OnWheel,
                                steps);
}

void PointerEvents::endOfInput() {
    const auto all = presses;
    for (const auto& [pointer, press] : all) press->endOfFrame();
    hasClickedInThisFrame = false;
}

void PointerEvents::cancel() {
    const auto ended = std::exchange(presses, {});
    for (const auto& [pointer, press] : ended) press->cancel();
}
