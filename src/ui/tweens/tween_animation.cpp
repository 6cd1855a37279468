/*
 * Runs a set of tweens along a shared timeline, forwards or backwards, once or in loops. Starting
 * a run follows the links to get each tween's delay, fits the duration and puts the tweens into
 * their first state; each step then moves currentTime and passes it on with the signed step.
 * Crossing an end goes through finish, which reports it and sets up the next cycle. The order in
 * which tweens are set matters wherever several share a property.
 */
#include "ui/tweens/tween_animation.h"

#include <cfloat>

#include "engine/base/clock.h"

void TweenAnimation::whenCreated() {
    // Delays come first, because the duration is taken from ends that include them.
    RecalculateDelays();
    EnsureDuration();
    if (!playOnAwake) return;
    // Arrives at 0 as if running back from the stored time, so windows behind it return to their
    // first state.
    SetTime(0, -currentTime);
    Play();
}

// --- playing ---

void TweenAnimation::Play(Callback onFinished) {
    onFinished_ = std::move(onFinished);
    Play();
}

void TweenAnimation::PlayBackward(Callback onFinished) {
    onFinished_ = std::move(onFinished);
    PlayBackward();
}

void TweenAnimation::Resume() {
    enabled(true);
    EnsureDuration();
}

TweenAnimation& TweenAnimation::AddDelay(float seconds) {
    animationDelay_ = seconds;
    return *this;
}

// Where several tweens drive one property, the start state is that of the first and the end state that of the
// last; so the order in which they are set matters.
void TweenAnimation::play(int direction, bool animated, bool muteNonSelected) {
    // Tells a finish that is still under way that a new run has begun.
    ++plays_;
    if (HasDirtyTweens()) RecalculateDelays();
    EnsureDuration();
    muteNonSelectedTweens = muteNonSelected;
    directionMultiplier = direction;
    const bool isForward = direction > 0;
    const Tweens all = sorted(isForward ? Order::EarlyEndsFirst : Order::LateEndsFirst);
    if (animated) {
        currentTime = isForward ? 0 : duration;
        // Runs through the order from its back, so the last to write wins. Forwards, of two tweens
        // ending at 1 and 2, the one ending at 1 writes last and its start state shows.
        for (std::size_t i = all.size(); i-- > 0;) all[i]->SetFactor(isForward ? 0 : 1);
    } else {
        const float end = isForward ? duration : 0;
        setTime(all, end, end - currentTime);
        currentTime = end;
    }
    enabled(animated);
}

void TweenAnimation::eachStep() {
    const float step = (ignoreTimeScale ? Clock::unscaledDelta() : Clock::delta()) * timeSpeedMultiplier;
    // The delay passes at the animation's own speed: at speed 2, a delay of 1 takes half a second.
    // What the last step has left over is not carried into the motion.
    if (animationDelay_ > 0) {
        animationDelay_ -= step;
        return;
    }
    const float delta = step * float(directionMultiplier);
    currentTime += delta;
    if (directionMultiplier > 0 ? currentTime > duration : currentTime < 0)
        finish(delta);
    else
        SetTime(currentTime, delta);
}

void TweenAnimation::finish(float delta) {
    const bool isForward = directionMultiplier > 0;
    const float end = isForward ? duration : 0;
    // Cuts the step off at the end. With a duration of 2, a step of 0.2 from 1.9 to 2.1 becomes
    // one of 0.1 to 2.
    SetTime(end, delta - (currentTime - end));

    const std::uint32_t run = plays_;  // whoever hears of the end may begin another one
    (isForward ? OnPlayForwardFinished : OnPlayBackwardFinished)();
    if (run != plays_) return;
    // Emptied before the call, so it runs once and may itself set a new callback.
    if (const Callback callback = std::exchange(onFinished_, nullptr)) callback();
    if (run != plays_) return;

    startNextCycle();
    SetTime(currentTime, (isForward ? duration - currentTime : currentTime) * float(directionMultiplier));
}

void TweenAnimation::startNextCycle() {
    const bool isForward = directionMultiplier > 0;
    if (lootType == LoopType::None) {
        currentTime = std::clamp(currentTime, 0.0f, duration);
        enabled(false);
    } else if (lootType == LoopType::PingPong) {
        // Reflects the overshoot at the end: with a duration of 2, 2.1 becomes 1.9 on the way
        // back.
        currentTime = isForward ? 2 * duration - currentTime : -currentTime;
        directionMultiplier = -directionMultiplier;
    } else if (isForward) {
        // Rewinds everything before the next round. The tween that ends first is set last, so its
        // start state remains on a shared property.
        setTime(sorted(Order::LateEndsFirst), 0, -duration);
        currentTime -= duration;
    } else {
        setTime(sorted(Order::EarlyEndsFirst), duration, duration);
        currentTime += duration;
    }
    // After a very long step, brings the time down in pairs of rounds: with a duration of 1, 5.5
    // becomes 1.5. Without the check a duration of zero would loop forever.
    if (duration > FLT_TRUE_MIN) {
        while (currentTime > 2 * duration) currentTime -= 2 * duration;
    }
}

void TweenAnimation::SetTime(float time, float deltaTime) { setTime(tweens, time, deltaTime); }

void TweenAnimation::setTime(const Tweens& tweens, float time, float deltaTime) const {
    for (const auto& tween : tweens) {
        if (tween->isSelected || !muteNonSelectedTweens) tween->UpdateTween(time, deltaTime);
    }
}

TweenAnimation::Tweens TweenAnimation::sorted(Order order) const {
    Tweens result = tweens;
    // Tweens with equal ends keep their order in the list, which then decides who writes last.
    std::stable_sort(result.begin(), result.end(), [order](const auto& a, const auto& b) {
        return order == Order::EarlyEndsFirst ? a->End() < b->End() : a->End() > b->End();
    });
    return result;
}

void TweenAnimation::EnsureDuration() {
    // A custom duration can be longer than the tweens need but never shorter: 5 stays 5 when the
    // last ends at 3, and otherwise becomes 3.
    float needed = allowCustomAnimationDuration ? duration : 0;
    for (const auto& tween : tweens) needed = std::max(needed, tween->End());
    duration = needed;
}

// --- links ---

bool TweenAnimation::HasDirtyTweens() const {
    return std::any_of(tweens.begin(), tweens.end(), [](const auto& tween) { return tween->IsDirty; });
}

void TweenAnimation::RecalculateDelays() {
    for (const auto& tween : tweens) followLinks(*tween);
}

// Adds up delay and duration of each tween along the chain. If A has delay 1 and duration 2, and
// B, linked to A, has 0.5 and 1, then C, linked to B, gets 4.5. As it uses no computed delays of
// others, the order of calls doesn't matter. A link to an unknown tween is cleared silently.
void TweenAnimation::followLinks(TweenBase& tween) const {
    tween.LinkedTweenDelay = 0;
    tween.IsDirty = false;
    std::vector<const TweenBase*> way;
    for (TweenBase* each = &tween; !each->LinkedTweenGuid.empty();) {
        way.push_back(each);
        TweenBase* before = GetTweenById(each->LinkedTweenGuid);
        if (before && std::find(way.begin(), way.end(), before) == way.end()) {
            tween.LinkedTweenDelay += before->Delay() + before->Duration();
            each = before;
            continue;
        }
        if (before) logWarning("Tweens", "A circle of linked tweens in " + object().name() + " was cut");
        each->LinkedTweenGuid.clear();
    }
}

TweenBase* TweenAnimation::GetTweenById(std::string_view guid) const {
    for (const auto& tween : tweens) {
        if (!guid.empty() && tween->tweenGuid() == guid) return tween.get();
    }
    return nullptr;
}

bool TweenAnimation::SetTweenLink(TweenBase& main, TweenBase& dependant) {
    const auto indexOf = [&](const TweenBase& tween) {
        const auto at = std::find_if(tweens.begin(), tweens.end(),
                                     [&](const auto& each) { return each.get() == &tween; });
        return std::to_string(at - tweens.begin());
    };
    RecalculateDelays();  // leaves no circle
    // Climbs from main through its links; meeting dependant, or starting at it, means that the new
    // link would close a circle.
    for (const TweenBase* each = &main; each; each = GetTweenById(each->LinkedTweenGuid)) {
        if (each != &dependant) continue;
        logError("Tweens", "Circular tween link detected. Tween at index " + indexOf(main) +
                               " is already linked to tween at index " + indexOf(dependant) + ".");
        return false;
    }
    dependant.LinkedTweenGuid = main.tweenGuid();
    dependant.IsDirty = true;
    return true;
}

// --- one inside another ---

float ChildAnimationTween::Duration() const {
    ChildAnimation->EnsureDuration();
    const float speed = ChildAnimation->timeSpeedMultiplier;
    // The time it takes on the outer timeline: 4 seconds at speed 2 take 2. A speed of zero gives
    // no length instead of a division by zero.
    return speed == 0 ? 0 : ChildAnimation->duration / speed;
}

void ChildAnimationTween::Duration(float seconds) {
    TweenBase::Duration(seconds);
    ChildAnimation->duration = seconds;
}

void ChildAnimationTween::SetFactor(float factor) {
    const float time = Duration() * factor;
    // Moves the child by hand, without its finish events or loops. The step is taken from the
    // child's old time, so currentTime must change afterwards.
    ChildAnimation->SetTime(time, time - ChildAnimation->currentTime);
    ChildAnimation->currentTime = time;
}
