// Every tween has a position in seconds since its start, delay included, and playTo() moves it there,
// forwards or backwards. A sequence moves its parts the same way, each to its own position, so sequences nest
// and turn round without special rules. The frame walks the list of those that run; what belongs to a
// sequence is taken out of it, and what has ended is let go after the walk, when no callback is under way any
// more.

#include "engine/scene/tween.h"

#include <limits>
#include <numbers>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/core/wait.h"
#include "engine/graphics/material.h"

// Moves values over time. Tween::make() and the TweenSequence constructor put a TweenState into
// `running`; Tween::step() walks that list and advances the active states that aren't parts,
// through TweenState::step() to playTo(), begin() and show(), which writes the value. A sequence's
// show() turns the time into a place within one loop and calls playTo() on its parts. finish()
// only marks a state as ended and wakes those who wait; Tween::step() drops it from the list after
// the walk, and release() lets go of its callbacks. step() ends a tween whose target or owner is
// gone instead of playing it.
struct TweenPart {
    double at;
    std::shared_ptr<TweenState> tween;  // or
    std::function<void()> call;
    bool isPassed = false;  // calls only
};

struct TweenState {
    // Bits of a mask. With only X set, show() reads the target and writes its present y and z
    // back, so something else may move those meanwhile.
    enum Axes : std::uint8_t { X = 1, Y = 2, Z = 4, All = 15 };

    // `read` and `write` touch the target; the owner is whom the tween moves it for.
    LifeLink target, owner;
    // These tell a tween that never had a target or owner from one that has lost it; only the
    // second is an orphan.
    bool hasTarget = false, hasOwner = false;
    std::function<TweenValue()> read;
    std::function<void(const TweenValue&)> write;
    std::function<TweenValue(double)> swing;  // away from the start and back, instead of a change
    TweenValue start, change, to;
    std::optional<TweenValue> from;
    Ease ease;
    std::uint8_t axes = All;
    bool isRelative = false, isAngle = false;

    std::vector<TweenPart> parts;  // of a sequence, by their time
    double joinAt = 0;
    bool isSequence = false;

    double delay = 0, length = 0;  // of one loop
    int loops = 1;                 // negative: for ever
    bool isYoyo = false, isRealTime = false;

    double position = 0;
    int loop = 0;  // a sequence's present one
    // The frame in which it was made or last replayed.
    std::int64_t sinceFrame = Clock::frame();
    bool isActive = true, isPaused = false, isPart = false;
    bool isPrepared = false, isBegun = false, isCompleted = false;

    std::string id;
    std::function<void()> whenStarted, whenCompleted;
    std::vector<std::function<void()>> replaced;  // perhaps by themselves, so they live to the next step
    WaitingList waiters;

    double end() const {
        // The delay counts once and not per loop: a delay of 1, a length of 2 and 3 loops end at
        // 7. Zero loops count as one.
        return loops < 0 ? std::numeric_limits<double>::infinity() : delay + length * std::max(loops, 1);
    }
    bool isOrphan() const { return (hasTarget && !target.isAlive()) || (hasOwner && !owner.isAlive()); }

    void replace(std::function<void()>& callback, std::function<void()> by) {
        if (callback) replaced.push_back(std::move(callback));
        callback = std::move(by);
    }
    void step(double seconds);
    void playTo(double at);
    void finish();
    void rewind();
    void rewindParts();
    void endOrphans();
    void release();

private:
    void prepare();
    void begin();
    void show(double time);
    void playParts(double time);
    void walkParts(double at, bool isBack);
};

namespace {

// Outlives every static object that a callback may still hold.
std::vector<std::shared_ptr<TweenState>>& running = *new std::vector<std::shared_ptr<TweenState>>;
bool isSilent = false;  // while seeking

void call(const std::function<void()>& callback) {
    if (callback && !isSilent) guarded("Tween", callback);
}

template <class F>
void eachNumber(F&& f) {
    f(&TweenValue::x, TweenState::X);
    f(&TweenValue::y, TweenState::Y);
    f(&TweenValue::z, TweenState::Z);
    f(&TweenValue::w, TweenState::All);
}

}  // namespace

// --- one tween ---

void TweenState::step(double seconds) {
    replaced.clear();
    if (isOrphan()) return finish();
    if (isPaused) return;
    if (sinceFrame == Clock::frame()) seconds = 0;  // time counts from the frame after the start
    playTo(std::min(position + seconds, end()));
    // Asked again here because whenCompleted may have called replay(), which clears the mark and
    // lets the tween go on.
    if (isCompleted) finish();
}

// Values given by from() are there from the first step on, even while the delay runs; of several, the
// earliest part's wins.
void TweenState::prepare() {
    isPrepared = true;
    // Each part is marked as prepared, so its own playTo() later doesn't show the value a second
    // time.
    for (std::size_t i = parts.size(); i-- > 0;) {
        if (parts[i].tween && !parts[i].tween->isOrphan()) parts[i].tween->prepare();
    }
    if (!from) return;
    start = *from;
    // With the change at zero it doesn't matter what the ease makes of 0; begin() works out the
    // real change.
    change = {};
    show(0);
}

void TweenState::begin() {
    isBegun = true;
    if (!isSequence && !swing) {
        // Read only now, after the delay, so the tween leaves from where its target stands by
        // then.
        start = from ? *from : read();
        eachNumber([&](double TweenValue::* number, int) {
            change.*number = isRelative ? to.*number : to.*number - start.*number;
            // Takes the shorter way round: from 350 to 10 the difference is -340 and becomes 20. A
            // relative turn is left alone, so spin() by 720 makes two full turns.
            if (isAngle && !isRelative) change.*number = std::remainder(change.*number, 360);
        });
    } else if (swing) {
        start = read();
    }
    call(whenStarted);
}

void TweenState::playTo(double at) {
    if (!isPrepared) prepare();
    // Asked before the position changes. Going back into the delay shows the start once; further
    // moves within the delay write nothing.
    const bool wasInDelay = position < delay;
    // Set before anything is shown, since playParts() compares it after each walk to see whether a
    // callback sent the sequence elsewhere.
    position = at;
    if (at < delay) {
        if (isBegun && !wasInDelay) show(0);
        return;
    }
    if (!isBegun) begin();
    if (!isActive) return;
    show(at - delay);
    // A callback may have killed or moved the tween, so this asks `position` and not `at`. Short
    // of the end the mark falls, and whenCompleted is called again when the end is reached anew.
    if (!isActive || position < end()) {
        isCompleted = false;
    } else if (!isCompleted) {
        isCompleted = true;
        call(whenCompleted);
    }
}

// How things stand at a time since the delay has passed.
void TweenState::show(double time) {
    if (isSequence) return playParts(time);
    double progress = 1;
    if (length > 0) {
        const double passed = time / length;
        // The loop is capped at the last one: with a length of 2 and 3 loops, time 6 gives loop 2
        // and progress 1, the end of the third loop and not the start of a fourth. For an endless
        // tween the cap changes nothing.
        const double last = loops < 0 ? passed : std::max(loops, 1) - 1;
        const double loop = std::min(std::floor(passed), last);
        progress = std::min(passed - loop, 1.);
        // Odd loops run back: at time 3.5 with a length of 2, loop 1 has progress 0.75, which
        // becomes 0.25.
        if (isYoyo && std::fmod(loop, 2) == 1) progress = 1 - progress;
    } else if (isYoyo && loops % 2 == 0) {
        // Without a length a tween is at its end at once, but an even number of turns to and fro
        // ends where it started.
        progress = 0;
    }
    const double part = ease(float(progress));
    const TweenValue away = swing ? swing(part) : change;
    const TweenValue now = axes == All ? TweenValue() : read();
    TweenValue value;
    eachNumber([&](double TweenValue::* number, int axis) {
        // A swing already gives the distance from the start, so it isn't scaled by `part` again.
        value.*number = axes & axis ? start.*number + away.*number * (swing ? 1 : part) : now.*number;
    });
    write(value);
}

void TweenState::rewindParts() {
    // Goes from the last part to the first: if one moves an object from 0 to 10 and the next from
    // 10 to 20, the first has to write its 0 last.
    for (std::size_t i = parts.size(); i-- > 0;) {
        parts[i].isPassed = false;
        if (parts[i].tween && parts[i].tween->isActive && !parts[i].tween->isOrphan())
            parts[i].tween->rewind();
    }
}

void TweenState::rewind() {
    rewindParts();
    // isBegun stays set, so a replay uses the start and change of the first run and doesn't call
    // whenStarted again.
    if (isBegun && !isSequence && position >= delay) show(0);
    position = 0;
    loop = 0;
    isCompleted = false;
}

void TweenState::finish() {
    // Lets only the first call through. whenCompleted isn't called here, so kill() ends a tween
    // without it.
    if (!std::exchange(isActive, false)) return;
    for (TweenPart& part : parts) {
        if (part.tween) part.tween->finish();
    }
    waiters.wakeAll();
}

// An endless sequence with nothing left to move would run for ever unseen.
void TweenState::endOrphans() {
    if (isActive && isOrphan()) return finish();
    bool hadTweens = false, hasTweens = false;
    for (TweenPart& part : parts) {
        if (!part.tween) continue;
        part.tween->endOrphans();
        hadTweens = true;
        // A part that has played to its end is still active, since another loop may play it again.
        // A sequence of calls alone never sets hadTweens and goes on.
        hasTweens |= part.tween->isActive;
    }
    if (loops < 0 && hadTweens && !hasTweens) finish();
}

// Callbacks may hold the very handle that holds them.
void TweenState::release() {
    // The handle keeps the state alive and the state keeps the callback, a ring that only emptying
    // the callbacks breaks. Parts have left `running`, so their sequence has to release them.
    for (TweenPart& part : parts) {
        if (part.tween) part.tween->release();
    }
    parts.clear();
    read = {};
    write = {};
    whenStarted = whenCompleted = {};
}

// --- sequences ---

// Loop after loop, so that every callback on the way is called. One of them may send the sequence elsewhere.
void TweenState::playParts(double time) {
    const double here = position;
    if (time < loop * length) loop = int(time / length);  // a sequence around this one goes back
    while (true) {
        const bool isBack = isYoyo && loop % 2 == 1;
        // With a length of 2, 3 loops and a jump from 0 to 5, the first two rounds walk to 2 and
        // the third to 1.
        const double within = std::min(time - loop * length, length);
        walkParts(isBack ? length - within : within, isBack);
        const bool isLast = loops >= 0 && loop + 1 >= loops;
        // A time exactly at the end of a loop stays in that loop, so its end is shown before the
        // next one starts.
        if (!isActive || position != here || isLast || time <= (loop + 1) * length) return;
        ++loop;
        // A yoyo walks back over its parts as they stand. Otherwise they have to return to their
        // starts, and the calls have to count as not passed.
        if (!isYoyo) rewindParts();
        if (length <= 0) return;  // without a length, one loop a frame
    }
}

void TweenState::walkParts(double at, bool isBack) {
    for (std::size_t i = 0; i < parts.size() && isActive; ++i) {
        TweenPart& part = parts[isBack ? parts.size() - 1 - i : i];
        if (!part.tween) {
            // Reaching the time counts in both directions: a call at 1 flips at exactly 1 forwards
            // and again at exactly 1 on the way back, and each flip calls it.
            const bool isPassed = isBack ? at > part.at : at >= part.at;
            if (part.isPassed != isPassed) {
                part.isPassed = isPassed;
                call(part.call);
            }
            continue;
        }
        TweenState& tween = *part.tween;
        if (!tween.isActive) continue;
        if (tween.isOrphan()) {
            tween.finish();
            continue;
        }
        const double own = std::clamp(at - part.at, 0., tween.end());
        // A part that rests at its start or end isn't played again, so it doesn't overwrite what
        // another part does to the same target. The second condition begins a part whose own time
        // is still 0, which may have no length at all.
        if (own != tween.position || (!tween.isBegun && at >= part.at)) tween.playTo(own);
    }
}

static void addPart(TweenState& sequence, TweenPart part) {
    if (sequence.isBegun) return logWarning("Tween", "A sequence that runs takes no more parts");
    sequence.joinAt = part.at;
    // Goes behind parts of the same time, so on the way forwards these take their turns in the
    // order in which they were added.
    const auto after = std::find_if(sequence.parts.begin(), sequence.parts.end(),
                                    [&](const TweenPart& each) { return each.at > part.at; });
    sequence.parts.insert(after, std::move(part));
}

TweenSequence::TweenSequence(const Object* owner) {
    state_ = std::make_shared<TweenState>();
    state_->isSequence = true;
    this->owner(owner);
    running.push_back(state_);
}

TweenSequence& TweenSequence::insert(float at, const Tween& tween) {
    const std::shared_ptr<TweenState>& part = tween.state();
    // A tween belongs to one sequence at most; an empty handle, the sequence itself or a part
    // already taken is ignored without a message.
    if (!part || part == state_ || part->isPart) return *this;
    part->isPart = true;
    if (part->loops < 0) part->loops = 1;  // nothing would ever follow it
    // end() is read now, so the part's delay and loops have to be set before it is inserted: a
    // delay of 1 and 2 loops of 2, put at 3, make the sequence 8 long.
    state_->length = std::max(state_->length, at + part->end());
    addPart(*state_, {at, part, {}});
    return *this;
}
TweenSequence& TweenSequence::append(const Tween& tween) { return insert(float(state_->length), tween); }
TweenSequence& TweenSequence::join(const Tween& tween) { return insert(float(state_->joinAt), tween); }

TweenSequence& TweenSequence::interval(float seconds) {
    // A join() after this starts with the pause, an append() after the pause: at a length of 2,
    // interval(1) sets joinAt to 2 and the length to 3.
    state_->joinAt = state_->length;
    state_->length += seconds;
    return *this;
}

TweenSequence& TweenSequence::callAt(float at, std::function<void()> call) {
    state_->length = std::max(state_->length, double(at));
    addPart(*state_, {at, nullptr, std::move(call)});
    return *this;
}
TweenSequence& TweenSequence::call(std::function<void()> call) {
    return callAt(float(state_->length), std::move(call));
}

// --- what moves ---

Tween Tween::make(const Object* owner, Read read, Write write, TweenValue to, float seconds) {
    auto state = std::make_shared<TweenState>();
    state->target = LifeLink(owner);
    state->hasTarget = owner != nullptr;
    state->read = std::move(read);
    state->write = std::move(write);
    state->to = to;
    state->length = std::max(seconds, 0.f);
    // The list shares ownership, so the tween plays without being told to, even if the caller
    // drops the handle.
    running.push_back(state);
    return Tween(std::move(state));
}

namespace {

// The closures in place() keep a reference to a Place, so it has to be one of the constants below
// and not a temporary.
struct Place {
    TweenValue (*read)(const SceneObject&);
    void (*write)(SceneObject&, const TweenValue&);
};

constexpr Place Position{[](const SceneObject& o) { return TweenValue(o.position()); },
                         [](SceneObject& o, const TweenValue& v) { o.position(v.as<Vector3>()); }};
constexpr Place LocalPosition{[](const SceneObject& o) { return TweenValue(o.localPosition()); },
                              [](SceneObject& o, const TweenValue& v) { o.localPosition(v.as<Vector3>()); }};
constexpr Place Scale{[](const SceneObject& o) { return TweenValue(o.localScale()); },
                      [](SceneObject& o, const TweenValue& v) { o.localScale(v.as<Vector3>()); }};
constexpr Place Angles{[](const SceneObject& o) { return TweenValue(o.localAngles()); },
                       [](SceneObject& o, const TweenValue& v) { o.localAngles(v.as<Vector3>()); }};
constexpr Place Anchored{
    [](const SceneObject& o) { return TweenValue(o.rect()->anchoredPosition()); },
    [](SceneObject& o, const TweenValue& v) { o.rect()->anchoredPosition(v.as<Vector2>()); }};
constexpr Place Size{[](const SceneObject& o) { return TweenValue(o.rect()->sizeDelta()); },
                     [](SceneObject& o, const TweenValue& v) { o.rect()->sizeDelta(v.as<Vector2>()); }};

SceneObject& withRect(const TweenTarget& target) {
    // Asked before the tween is made, so a missing rectangle throws at the caller and not in the
    // middle of a frame.
    if (!target.object().rect()) throw MissingObject("UiRect");
    return target.object();
}

}  // namespace

static Tween place(const TweenTarget& target, const Place& place, TweenValue to, float seconds) {
    SceneObject& object = target.object();
    return Tween::make(
        &object, [&object, &place] { return place.read(object); },
        [&object, &place](const TweenValue& value) { place.write(object, value); }, to, seconds);
}

Tween Tween::move(TweenTarget target, Vector3 to, float seconds) {
    return place(target, Position, to, seconds);
}
Tween Tween::moveLocal(TweenTarget target, Vector3 to, float seconds) {
    return place(target, LocalPosition, to, seconds);
}
Tween Tween::moveAnchored(TweenTarget target, Vector2 to, float seconds) {
    return place(withRect(target), Anchored, to, seconds);
}
Tween Tween::resize(TweenTarget target, Vector2 sizeDelta, float seconds) {
    return place(withRect(target), Size, sizeDelta, seconds);
}
Tween Tween::scale(TweenTarget target, Vector3 to, float seconds) {
    return place(target, Scale, to, seconds);
}
Tween Tween::rotate(TweenTarget target, Vector3 angles, float seconds) {
    Tween tween = place(target, Angles, angles, seconds);
    tween.state_->isAngle = true;
    return tween;
}
Tween Tween::spin(TweenTarget target, Vector3 degrees, float seconds) {
    return place(target, Angles, degrees, seconds).relative();
}

Tween Tween::material(const Object* owner, std::shared_ptr<Material> material, const MaterialKey& key,
                      float to, float seconds) {
    // The closures share ownership of the material, so it lasts as long as the tween holds them,
    // while the life of `owner` decides whether the tween goes on.
    return property<float>(
        owner, [material, key] { return material->number(key); }, to, seconds,
        [material, key](float value) { material->number(key, value); });
}

// --- values in content ---

TweenValue TweenValue::fromJson(const Json& json) {
    // One number fills all four, so 2 given to a scale is 2 on every axis.
    if (json.isNumber()) return {json.asNumber(), json.asNumber(), json.asNumber(), json.asNumber()};
    if (const auto color = parseColor(json.asText())) return *color;
    if (!json.isList() || json.size() > 4) throw JsonError("\"" + json.text() + "\" is nowhere to move to");
    return {json[0].asNumber(), json[1].asNumber(), json[2].asNumber(), json[3].asNumber()};
}
Json TweenValue::toJson() const { return Json::list({x, y, z, w}); }

// --- knocks and trembles ---

static Tween swinging(Tween tween, std::function<TweenValue(double)> swing) {
    tween.state()->swing = std::move(swing);
    // The swing gets the eased progress as its time, so any other ease set afterwards bends that
    // time.
    return tween.ease(Ease::Linear);
}

// 10 vibrations for 0.5 seconds make 5, and a very short tween still gets 2. They are half waves
// in punch() and steps in shake().
static int swings(int vibrations, float seconds) { return std::max(2, int(float(vibrations) * seconds)); }

static Tween punch(const TweenTarget& target, const Place& what, Vector3 strength, float seconds,
                   int vibrations, float elasticity) {
    const int count = swings(vibrations, seconds);
    return swinging(place(target, what, {}, seconds), [=](double time) {
        // A sine of `count` half waves that fades to nothing at time 1. The negative halves are
        // scaled by elasticity, so 0 keeps the target from swinging past its start.
        const double swing = std::sin(time * count * std::numbers::pi) * (1 - time);
        return TweenValue(strength * float(swing < 0 ? swing * elasticity : swing));
    });
}

// From one random place to the next, ever nearer to the middle.
static Tween shake(const TweenTarget& target, const Place& what, Vector3 strength, float seconds,
                   int vibrations) {
    const int count = swings(vibrations, seconds);
    // With one seed per tween a place depends on its step alone, so a seek or another loop finds
    // the same places again.
    const std::uint64_t seed = Random::global()();
    return swinging(place(target, what, {}, seconds), [=](double time) {
        const auto placeAt = [&](int step) {
            Random random(seed + std::uint64_t(step));
            return step <= 0 || step >= count
                       ? Vector3()
                       : Vector3(random.real(-1, 1), random.real(-1, 1), random.real(-1, 1)) * strength;
        };
        const int step = int(time * count);
        const float part = float(time * count - step);
        const Vector3 from = placeAt(step), to = placeAt(step + 1);
        // The factor runs from 0 through 0.5 in the middle to 1 and is flat at both ends, so there
        // is no jerk where one step meets the next.
        return TweenValue((from + (to - from) * (part * part * (3 - 2 * part))) * float(1 - time));
    });
}

Tween Tween::punchPosition(TweenTarget target, Vector3 strength, float seconds, int vibrations,
                           float elasticity) {
    return punch(target, LocalPosition, strength, seconds, vibrations, elasticity);
}
Tween Tween::punchScale(TweenTarget target, Vector3 strength, float seconds, int vibrations,
                        float elasticity) {
    return punch(target, Scale, strength, seconds, vibrations, elasticity);
}
Tween Tween::punchAngles(TweenTarget target, Vector3 strength, float seconds, int vibrations,
                         float elasticity) {
    return punch(target, Angles, strength, seconds, vibrations, elasticity);
}
Tween Tween::shakePosition(TweenTarget target, Vector3 strength, float seconds, int vibrations) {
    return shake(target, LocalPosition, strength, seconds, vibrations);
}
Tween Tween::shakeScale(TweenTarget target, Vector3 strength, float seconds, int vibrations) {
    return shake(target, Scale, strength, seconds, vibrations);
}
Tween Tween::shakeAngles(TweenTarget target, Vector3 strength, float seconds, int vibrations) {
    return shake(target, Angles, strength, seconds, vibrations);
}

// --- options ---

template <class F>
Tween& Tween::with(F&& set) {
    // An empty handle or an ended tween ignores whatever goes through here, replay() included;
    // within whenCompleted the tween is still active, so replay() works there.
    if (isActive()) set(*state_);
    return *this;
}

Tween& Tween::ease(Ease ease) {
    return with([&](TweenState& tween) { tween.ease = std::move(ease); });
}
Tween& Tween::delay(float seconds) {
    return with([&](TweenState& tween) { tween.delay = std::max(seconds, 0.f); });
}
Tween& Tween::loops(int times) {
    return with([&](TweenState& tween) {
        tween.loops = times == std::numeric_limits<int>::max() ? -1 : times;
        tween.isYoyo = false;
    });
}
Tween& Tween::yoyo(int times) {
    // loops() clears isYoyo, so it has to come first.
    loops(times);
    return with([&](TweenState& tween) { tween.isYoyo = true; });
}
Tween& Tween::relative() {
    return with([](TweenState& tween) { tween.isRelative = true; });
}
Tween& Tween::from(TweenValue value) {
    return with([&](TweenState& tween) { tween.from = value; });
}
Tween& Tween::onlyX() {
    return with([](TweenState& tween) { tween.axes = TweenState::X; });
}
Tween& Tween::onlyY() {
    return with([](TweenState& tween) { tween.axes = TweenState::Y; });
}
Tween& Tween::onlyZ() {
    return with([](TweenState& tween) { tween.axes = TweenState::Z; });
}
Tween& Tween::realTime() {
    return with([](TweenState& tween) { tween.isRealTime = true; });
}
Tween& Tween::owner(const Object* owner) {
    return with([&](TweenState& tween) {
        tween.owner = LifeLink(owner);
        tween.hasOwner = owner != nullptr;
    });
}
Tween& Tween::id(std::string_view id) {
    return with([&](TweenState& tween) { tween.id = id; });
}
Tween& Tween::whenStarted(std::function<void()> call) {
    return with([&](TweenState& tween) { tween.replace(tween.whenStarted, std::move(call)); });
}
Tween& Tween::whenCompleted(std::function<void()> call) {
    return with([&](TweenState& tween) { tween.replace(tween.whenCompleted, std::move(call)); });
}

// --- control ---

void Tween::kill() {
    with([](TweenState& tween) { tween.finish(); });
}

void Tween::complete() {
    with([](TweenState& tween) {
        if (tween.isOrphan()) return tween.finish();
        // An endless tween has no end to go to. The second test stops a whenCompleted that calls
        // complete() on its own tween.
        if (tween.loops < 0 || tween.isCompleted) return;
        tween.playTo(tween.end());
        if (tween.isCompleted) tween.finish();
    });
}

void Tween::pause() {
    with([](TweenState& tween) { tween.isPaused = true; });
}
void Tween::play() {
    with([](TweenState& tween) { tween.isPaused = false; });
}

void Tween::replay() {
    with([](TweenState& tween) {
        if (tween.isOrphan()) return tween.finish();
        tween.rewind();
        tween.isPaused = false;
        tween.sinceFrame = Clock::frame();
    });
}

void Tween::seek(double seconds) {
    with([&](TweenState& tween) {
        if (tween.isOrphan()) return tween.finish();
        // Calls on the way are marked as passed without being made, and the next step doesn't make
        // up for them. The old value is put back, not false, so that a seek within a seek stays
        // silent to its end.
        const bool wasSilent = std::exchange(isSilent, true);
        // Seconds count from the end of the delay; negative ones lead back into it, at most to its
        // start.
        tween.playTo(std::clamp(tween.delay + seconds, 0., tween.end()));
        tween.isCompleted = false;  // the next step finds out, and says so
        isSilent = wasSilent;
    });
}

bool Tween::isActive() const { return state_ && state_->isActive; }
// All loops together without the delay, so infinite for an endless tween.
double Tween::duration() const { return state_ ? state_->end() - state_->delay : 0; }

// Callbacks may start more, which aren't meant.
template <class F>
static void eachRunning(F&& act) {
    const std::size_t count = running.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Parts are left out, so killAll() and completeAll() don't find a part by its target; they
        // reach it only through its sequence. The handle made here keeps the state alive during
        // the call.
        if (running[i]->isActive && !running[i]->isPart) act(Tween(running[i]));
    }
}

static bool isOf(const Tween& tween, const Object& target) {
    return tween.state()->target.id() == target.id() || tween.state()->owner.id() == target.id();
}

void Tween::killAll(const Object& target) {
    eachRunning([&](Tween tween) {
        if (isOf(tween, target)) tween.kill();
    });
}
void Tween::killAll(std::string_view id) {
    eachRunning([&](Tween tween) {
        if (tween.state_->id == id) tween.kill();
    });
}
void Tween::completeAll(const Object& target) {
    eachRunning([&](Tween tween) {
        if (isOf(tween, target)) tween.complete();
    });
}

// --- the frame ---

void Tween::step() {
    // After a long hitch, tweens in real time go on by at most 0.1 seconds.
    const float realDelta = std::min(Clock::unscaledDelta(), 0.1f);
    const std::size_t count = running.size();
    for (std::size_t i = 0; i < count; ++i) {
        TweenState& tween = *running[i];  // stays where it is, whatever callbacks add to the list
        if (tween.isActive && !tween.isPart)
            tween.step(double(tween.isRealTime ? realDelta : Clock::delta()));
    }
    static std::vector<std::shared_ptr<TweenState>> ended;
    std::erase_if(running, [](std::shared_ptr<TweenState>& tween) {
        if (tween->isActive && !tween->isPart) return false;
        // Parts leave the list without a release, as their sequence still plays them. Ended ones
        // are moved aside, because release() destroys captures, and a destructor might start a
        // tween while erase_if() is still at work on the list.
        if (!tween->isPart) ended.push_back(std::move(tween));
        return true;
    });
    for (const auto& tween : ended) tween->release();
    ended.clear();
}

void Tween::endOrphans() {
    const std::size_t count = running.size();
    for (std::size_t i = 0; i < count; ++i) {
        if (!running[i]->isPart) running[i]->endOrphans();
    }
}

void Tween::stopAll() {
    const auto all = std::exchange(running, {});
    for (const auto& tween : all) {
        // Set directly and not through finish(), so coroutines that wait for these tweens aren't
        // woken.
        tween->isActive = false;
        tween->release();
    }
}

// --- waiting for one ---

TweenWait::TweenWait(const Tween& tween) : tween_(tween.state()) {}
// begin() relies on this test and uses tween_ unchecked. Those who wait are woken by finish(), so
// a killed tween lets them go on just like a completed one.
bool TweenWait::await_ready() const { return !tween_ || !tween_->isActive; }
void TweenWait::begin(Coroutine& coroutine) { tween_->waiters.add(*this, coroutine); }
