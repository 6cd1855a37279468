/*
 * Plays the rocket effect: one sequence brings in the large rocket and dims the board, then split
 * sends a copy to each marked snake. Every copy runs its own sequence of waiting, flying and
 * exploding, with delays taken from the marks. The snakes are not touched here;
 * BoosterRocketSystem drives them off by its own timing, so the durations on both sides must fit
 * together.
 */
#include "features/puzzle/boosters/rockets_view.h"

#include "components/coilvane.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "framework/audio/audio.h"
#include "framework/helpers/random_service.h"
#include "ui/tweens/bezier.h"

// Also undoes an earlier flight, since Explode leaves the picture flattened and switched off.
void RocketView::SetupLaunch(Vector3 position, float scale, bool useBlaze) {
    object().position(position);
    object().localScale(One);
    Rocket->localScale(One * scale);
    Rocket->active(true);
    Explosion->stop();
    (useBlaze ? Trail : Blaze)->stop();
    (useBlaze ? Blaze : Trail)->play();
}

Tween RocketView::fly(const Path& path, float seconds) {
    const auto at = [path](float part) { return Bezier::GetPoint(path[0], path[1], path[2], path[3], part); };
    return Tween::value<float>(this, 0, 1, seconds, [this, at](float part) {
        object().position(at(part));
        // The nose points to where the rocket will be a twentieth of the way later. Past 0.95 that
        // point would lie beyond the end of the curve, so the last heading is kept.
        if (part <= 0.95f) object().lookAt(at(part + 0.05f));
    });
}

Tween RocketView::swell(float seconds) {
    constexpr float Smallest = 0.4f, Added = 0.3f;
    const auto show = [this](float v) {
        // From -0.6 to 0 the length grows from 0.4 to 1, holds until 0.3 and falls to 0.7 at 0.6.
        // The fourth power narrows the girth mainly at both ends, to about 0.61 at the last.
        const float length = v <= 0 ? v + 1 : clamp01(1 - v + Added), girth = length * (1 - v * v * v * v);
        object().localScale({girth, girth, length});
    };
    return Tween::value<float>(this, Smallest - 1, 1 - Smallest, seconds, show).ease(Ease::OutCubic);
}

Tween RocketView::Explode(bool explode) {
    return TweenSequence(this).append(Tween::scale(Rocket, 0, 0.05f).onlyZ()).call([this, explode] {
        Trail->stop();
        Blaze->stop();
        if (explode) Explosion->play();
        Rocket->active(false);
    });
}

void RocketsView::whenCreated() {
    EffectView::whenCreated();
    // Read once, before Link sets the alpha to zero; a later reading would take the dimmed or
    // empty value for the full one.
    initialAlpha_ = Fade->color().a;
}

void RocketsView::Link(Contexts& contexts, GameEntity& entity) {
    EffectView::Link(contexts, entity);
    const Vector3 stand = object().localPosition();
    // The last two control points lie straight behind the goal, so the rocket arrives along its
    // forward direction.
    const RocketView::Path path{stand + Vector3{-15, -5, -10}, stand - Forward * 10, stand - Forward * 5,
                                stand};
    Rocket->SetupLaunch(path[0], 2, true);
    Fade->color(Fade->color().withAlpha(0));
    // The steps add up to 0.6 + 0.15 + 0.15 + 0.15, so the split comes at 1.05 seconds. The board
    // brightens again from 1.6 on, while the small rockets are still in the air.
    arrival_ = TweenSequence(this)
                   .append(Rocket->fly(path, 0.6f).ease(Ease::OutBack))
                   .append(Tween::scale(Rocket, 0.9f, 0.15f).onlyZ())
                   .append(Tween::scale(Rocket, 1, 0.15f).onlyZ())
                   .interval(0.15f)
                   .call([this] { split(); })
                   .insert(0, Tween::fade(Fade, initialAlpha_, 0.15f))
                   .insert(1.6f, Tween::fade(Fade, 0, 0.15f));
}

void RocketsView::split() {
    for (CoilvaneEntity& marked : board().GetEntities(CoilvaneMatcher::SnakeMarkedWithRocket())) {
        const Vector3 head = marked.snake().SnakeController->forwardRay().origin;
        // Turns 0, 1 and 2 start after 0, 0.25 and 0.5 seconds, the same steps as the shots.
        launchAt(head + Up * 2, Interval * float(marked.snakeMarkedWithRocket().Value));
    }
    Rocket->Explode(false);
}

// In a wide bow, to the left or to the right.
void RocketsView::launchAt(Vector3 target, float delay) {
    constexpr float Flight = 0.8f;
    RocketView& rocket = copyOf(*Rocket, Rocket->object().parent());
    copies_.emplace_back(&rocket);
    const Vector3 start = rocket.object().position();
    const float side = float(randomSign(RandomService::Game));
    // For a target 20 away the inner points lie 7 and 13 along the line, pushed 15 and 10 to the
    // chosen side.
    const RocketView::Path path{start, lerp(start, target, 0.35f) + Vector3{15 * side, 5, 5},
                                lerp(start, target, 0.65f) + Vector3{10 * side, 5, 10}, target};
    rocket.SetupLaunch(start, 1, false);
    // Keeps the copy out of sight during its delay. It must follow SetupLaunch, which sets the
    // scale to one.
    rocket.object().localScale({});
    TweenSequence(&rocket)
        .interval(delay)
        .call([sound = Launch] { CreatePooledAudio(audio(), sound); })
        .append(rocket.fly(path, Flight).ease(Ease::InQuad))
        .join(rocket.swell(Flight))
        .append(rocket.Explode(true))
        .call([sound = Explosion] { CreatePooledAudio(audio(), sound); });
}

// The level may end in the middle of it, and the view is used again.
void RocketsView::OnDestroyed(GameEntity& entity) {
    // Stopped first, or a split still to come would launch copies after the clearing below.
    arrival_.kill();
    Rocket->Blaze->clear();
    // The list is emptied as it is walked, so the next use of this view starts without old copies.
    for (const Ref<RocketView>& copy : std::exchange(copies_, {})) copy->object().destroy();
    EffectView::OnDestroyed(entity);
}
