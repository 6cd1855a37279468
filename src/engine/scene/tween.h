// Motions: values that travel from where they are to where they should be.
//
//     Tween::fade(group, 1, 0.3f);
//     Tween::scale(*this, 1.1f, 0.6f).ease(Ease::InOutSine).yoyo();
//
//     TweenSequence(this)
//         .append(Tween::moveAnchored(panel, {0, 40}, 0.3f).ease(Ease::OutBack))
//         .join(Tween::fade(panel, 1, 0.2f))
//         .interval(0.5f)
//         .call([this] { OkButton->interactable(true); });
//
// A tween starts by itself in the next step 4, also on an inactive object, and reads its start value when its
// delay has passed. The first argument says whom it belongs to: it ends with that object, so its callbacks
// may use it freely. A sequence ends with its owner; a part whose own object is gone is passed over.
//
// kill() ends a tween where it is and never calls whenCompleted; complete() jumps to the end and does. Tasks
// that await a tween go on either way, and when its object dies. A handle costs nothing to keep: it reads as
// inactive after the end, and everything asked of it does nothing.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>

#include "engine/core/ease.h"
#include "engine/scene/behaviour.h"

class Json;
class Material;
class MaterialKey;
struct TweenState;

// Up to four numbers on their way.
struct TweenValue {
    double x = 0, y = 0, z = 0, w = 0;

    TweenValue() = default;
    TweenValue(double x) : x(x) {}
    TweenValue(double x, double y, double z = 0, double w = 0) : x(x), y(y), z(z), w(w) {}
    TweenValue(Vector2 v) : x(v.x), y(v.y) {}
    TweenValue(Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    TweenValue(Color c) : x(c.r), y(c.g), z(c.b), w(c.a) {}

    template <class V>
    V as() const {
        if constexpr (std::is_integral_v<V>)
            return V(std::llround(x));
        else if constexpr (std::is_arithmetic_v<V>)
            return V(x);
        else if constexpr (std::is_same_v<V, Vector2>)
            return {float(x), float(y)};
        else if constexpr (std::is_same_v<V, Vector3>)
            return {float(x), float(y), float(z)};
        else
            return V{float(x), float(y), float(z), float(w)};
    }

    // A number for all directions, a list, or a colour's text.
    static TweenValue fromJson(const Json& json);
    Json toJson() const;
};

// Whatever stands for a scene object: itself, one of its behaviours, or a reference to either.
class TweenTarget {
public:
    TweenTarget(SceneObject& object) : object_(&object) {}
    TweenTarget(const Behaviour& behaviour) : object_(&behaviour.object()) {}
    template <class T>
    TweenTarget(const Ref<T>& ref) : TweenTarget(*ref) {}

    SceneObject& object() const { return *object_; }

private:
    SceneObject* object_;
};

class Tween {
public:
    Tween() = default;  // none

    static Tween move(TweenTarget target, Vector3 to, float seconds);  // in the world
    static Tween moveLocal(TweenTarget target, Vector3 to, float seconds);
    static Tween moveAnchored(TweenTarget target, Vector2 to, float seconds);
    static Tween resize(TweenTarget target, Vector2 sizeDelta, float seconds);
    static Tween scale(TweenTarget target, Vector3 to, float seconds);
    static Tween scale(TweenTarget target, float to, float seconds) {
        return scale(target, One * to, seconds);
    }
    // To these local angles, the short way round; or by so many degrees, also several times round.
    static Tween rotate(TweenTarget target, Vector3 angles, float seconds);
    static Tween spin(TweenTarget target, Vector3 degrees, float seconds);

    // A knock that swings out, and a tremble that calms down; both end where they began. Elasticity 0 swings
    // to one side only.
    static Tween punchPosition(TweenTarget target, Vector3 strength, float seconds, int vibrations = 10,
                               float elasticity = 1);
    static Tween punchScale(TweenTarget target, Vector3 strength, float seconds, int vibrations = 10,
                            float elasticity = 1);
    static Tween punchAngles(TweenTarget target, Vector3 strength, float seconds, int vibrations = 10,
                             float elasticity = 1);
    static Tween shakePosition(TweenTarget target, Vector3 strength, float seconds, int vibrations = 10);
    static Tween shakeScale(TweenTarget target, Vector3 strength, float seconds, int vibrations = 10);
    static Tween shakeAngles(TweenTarget target, Vector3 strength, float seconds, int vibrations = 10);

    // A named value of a material, for all who wear it.
    static Tween material(const Object* owner, std::shared_ptr<Material> material, const MaterialKey& key,
                          float to, float seconds);

    // Whatever has an alpha or a colour, a colour, a fill.
    template <class T>
    static Tween fade(const T& target, float alpha, float seconds);
    template <class T>
    static Tween color(const T& target, Color to, float seconds);
    template <class T>
    static Tween fill(const T& target, float amount, float seconds);

    // Any number, vector or colour: from one value to another, or from what is there when it starts.
    template <class V>
    static Tween value(const Object* owner, V from, std::type_identity_t<V> to, float seconds,
                       std::function<void(std::type_identity_t<V>)> write) {
        return make(owner, [from] { return TweenValue(from); }, writer<V>(std::move(write)), to, seconds);
    }
    template <class V>
    static Tween property(const Object* owner, std::function<std::type_identity_t<V>()> read, V to,
                          float seconds, std::function<void(std::type_identity_t<V>)> write) {
        return make(
            owner, [read = std::move(read)] { return TweenValue(read()); }, writer<V>(std::move(write)), to,
            seconds);
    }

    Tween& ease(Ease ease);
    Tween& delay(float seconds);
    // So many times in all, each from the start again; yoyo goes there and back. Without a number: for ever.
    Tween& loops(int times = -1);
    Tween& yoyo(int times = -1);
    Tween& relative();              // the target value counts from the start value
    Tween& from(TweenValue value);  // there at once, and starts from there
    Tween& onlyX();                 // leaves the other directions to others
    Tween& onlyY();
    Tween& onlyZ();
    Tween& realTime();  // goes on when the game's time is slowed down or stopped
    Tween& owner(const Object* owner);
    Tween& id(std::string_view id);

    Tween& whenStarted(std::function<void()> call);  // the delay has passed
    Tween& whenCompleted(std::function<void()> call);

    void kill();
    void complete();  // one that goes on for ever has no end to jump to
    void pause();
    void play();
    void replay();              // from the start, delay included; also from whenCompleted
    void seek(double seconds);  // calls nothing

    bool isActive() const;
    double duration() const;  // all loops, without the delay; infinite for ever
    explicit operator bool() const { return isActive(); }

    // All that move this object or belong to it, or bear this id.
    static void killAll(const Object& target);
    static void killAll(std::string_view id);
    static void completeAll(const Object& target);

    // For the frame, and for whoever ends objects: ends the tweens of those that are dead.
    static void step();
    static void endOrphans();
    static void stopAll();

    // For those that make tweens of their own kind.
    using Read = std::function<TweenValue()>;
    using Write = std::function<void(const TweenValue&)>;
    static Tween make(const Object* owner, Read read, Write write, TweenValue to, float seconds);
    explicit Tween(std::shared_ptr<TweenState> state) : state_(std::move(state)) {}
    const std::shared_ptr<TweenState>& state() const { return state_; }

protected:
    template <class V>
    static Write writer(std::function<void(V)> write) {
        return [write = std::move(write)](const TweenValue& value) { write(value.as<V>()); };
    }
    template <class F>
    Tween& with(F&& set);

    std::shared_ptr<TweenState> state_;
};

// Several tweens, one after another or side by side. Build it in one go; options come after the parts.
class TweenSequence : public Tween {
public:
    explicit TweenSequence(const Object* owner);

    TweenSequence& append(const Tween& tween);  // after all that is there
    TweenSequence& join(const Tween& tween);    // together with the last one appended
    TweenSequence& insert(float at, const Tween& tween);
    TweenSequence& interval(float seconds);
    TweenSequence& call(std::function<void()> call);
    TweenSequence& callAt(float at, std::function<void()> call);
};

// --- what has properties of its own ---

template <class T>
const T& tweened(const T& target) {
    return target;
}
template <class T>
T& tweened(const Ref<T>& target) {
    return *target;
}

template <class T>
Tween Tween::fade(const T& target, float alpha, float seconds) {
    auto* it = &const_cast<std::remove_cvref_t<decltype(tweened(target))>&>(tweened(target));
    if constexpr (requires { it->alpha(alpha); }) {
        return property<float>(
            it, [it] { return it->alpha(); }, alpha, seconds, [it](float a) { it->alpha(a); });
    } else {
        return property<float>(
            it, [it] { return it->color().a; }, alpha, seconds,
            [it](float a) { it->color(it->color().withAlpha(a)); });
    }
}

template <class T>
Tween Tween::color(const T& target, Color to, float seconds) {
    auto* it = &const_cast<std::remove_cvref_t<decltype(tweened(target))>&>(tweened(target));
    return property<Color>(it, [it] { return it->color(); }, to, seconds, [it](Color c) { it->color(c); });
}

template <class T>
Tween Tween::fill(const T& target, float amount, float seconds) {
    auto* it = &const_cast<std::remove_cvref_t<decltype(tweened(target))>&>(tweened(target));
    return property<float>(it, [it] { return it->fill(); }, amount, seconds, [it](float a) { it->fill(a); });
}
