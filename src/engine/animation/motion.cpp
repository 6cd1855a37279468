/*
 * Turns recipes into tweens and joins them in one sequence, which the caller keeps. For each part,
 * play finds the target, lets make build the tween, applies the recipe's options and inserts it at
 * its time. Callers pass the old tween to settle before they play again, so that the new one
 * starts from rest.
 */
#include "engine/animation/motion.h"

#include "engine/canvas/graphic.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/ui_group.h"

// One name for each TweenKind, in the order of the enum; a new kind needs its name at the same
// position.
const char* enumNames(TweenKind) {
    return "Move, MoveAnchored, Resize, Scale, Rotate, Spin, Fade, Color, Fill, PunchPosition, PunchScale, "
           "PunchAngles, ShakePosition, ShakeScale, ShakeAngles, Show, Hide";
}

template <class T>
static T& part(SceneObject& object) {
    // Throws instead of returning null, so that the guard in play gives up this one part and the
    // others still play.
    if (T* found = object.get<T>()) return *found;
    throw MissingObject(className<T>());
}

static Tween make(const TweenRecipe& recipe, SceneObject& object) {
    // Kinds that need less read less of it: Fade and Fill take x alone, MoveAnchored and Resize x
    // and y. Color reads the recipe's value again as a colour.
    const auto to = recipe.To.as<Vector3>();
    const float seconds = recipe.Seconds;
    switch (recipe.What) {
        case TweenKind::Move: return Tween::moveLocal(object, to, seconds);
        case TweenKind::MoveAnchored: return Tween::moveAnchored(object, to.xy(), seconds);
        case TweenKind::Resize: return Tween::resize(object, to.xy(), seconds);
        case TweenKind::Scale: return Tween::scale(object, to, seconds);
        case TweenKind::Rotate: return Tween::rotate(object, to, seconds);
        case TweenKind::Spin: return Tween::spin(object, to, seconds);
        case TweenKind::Fade:
            // A group takes precedence: the object's own Graphic is faded only when there is no
            // UiGroup.
            if (const auto* group = object.get<UiGroup>()) return Tween::fade(*group, to.x, seconds);
            return Tween::fade(part<Graphic>(object), to.x, seconds);
        case TweenKind::Color: return Tween::color(part<Graphic>(object), recipe.To.as<Color>(), seconds);
        case TweenKind::Fill: return Tween::fill(part<Picture>(object), to.x, seconds);
        case TweenKind::PunchPosition: return Tween::punchPosition(object, to, seconds, recipe.Vibrations);
        case TweenKind::PunchScale: return Tween::punchScale(object, to, seconds, recipe.Vibrations);
        case TweenKind::PunchAngles: return Tween::punchAngles(object, to, seconds, recipe.Vibrations);
        case TweenKind::ShakePosition: return Tween::shakePosition(object, to, seconds, recipe.Vibrations);
        case TweenKind::ShakeScale: return Tween::shakeScale(object, to, seconds, recipe.Vibrations);
        case TweenKind::ShakeAngles: return Tween::shakeAngles(object, to, seconds, recipe.Vibrations);
        // play turns these two into callbacks and never passes them here.
        case TweenKind::Show:
        case TweenKind::Hide: break;
    }
    return {};
}

// A part that can't move what it names is left out, with a word in the log.
Tween Motion::play(SceneObject& object) const {
    TweenSequence sequence(&object);
    for (const TweenRecipe& recipe : Parts) {
        SceneObject* target = recipe.Target.empty() ? &object : object.below(recipe.Target);
        if (!target) {
            logWarning("Motion", object.name() + " has no \"" + recipe.Target + "\" to move");
            continue;
        }
        if (recipe.What == TweenKind::Show || recipe.What == TweenKind::Hide) {
            const bool isShown = recipe.What == TweenKind::Show;
            // The callback runs later, when the target may be gone; hence the Ref and the test
            // inside.
            sequence.callAt(recipe.At, [target = Ref(target), isShown] {
                if (target) target->active(isShown);
            });
            continue;
        }
        guarded("Motion", [&] {
            Tween tween = make(recipe, *target);
            // Relies on the order of the enum: kinds before PunchPosition head for a goal and take
            // the easing, punches and shakes don't. A new kind has to be placed on the proper
            // side.
            if (recipe.What < TweenKind::PunchPosition) tween.ease(recipe.Easing);
            if (recipe.From) tween.from(*recipe.From);
            if (recipe.Relative) tween.relative();
            sequence.insert(recipe.At, tween);
        });
    }
    return Yoyo ? sequence.yoyo(Loops) : sequence.loops(Loops);
}

void Motion::settle(Tween& motion) {
    // Loops of -1 make the duration infinite, so there is no end to jump to and the motion goes
    // back to its start. The tween may also be one that never played, as on a player's first play.
    if (std::isinf(motion.duration()))
        motion.replay();
    else
        motion.complete();
    // Comes last, as the calls above still need the tween to move the object.
    motion.kill();
}
