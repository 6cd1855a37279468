/*
 * Plays the throw as one tween sequence: Link sizes and fades the ball, lets it grow and fly, and
 * burst ends it. The sequence is kept in throw_ so that OnDestroyed can kill it before its
 * callback reaches a view that is gone.
 */
#include "features/puzzle/boosters/snow_ball_view.h"

#include "components/game.h"
#include "engine/render/camera.h"
#include "features/economy/rewards/booster_service.h"
#include "features/puzzle/obstacles/obstacle_effects.h"

void SnowBallView::Link(Contexts& contexts, GameEntity& entity) {
    const float time = Configs::Boosters->SnowBallTravelTime;
    Duration = time + ExplosionParticles->duration;
    EffectView::Link(contexts, entity);
    SnowBallBody->localScale({});
    Fade->color(Fade->color().withAlpha(0.8f));
    ConcentrationParticles->play();
    // With a travel time of 2 s the ball grows for 0.5 s, flies for 1.5 s and bursts at 2 s. The
    // fade is inserted at 1.8 s, beside the flight, so it doesn't put off the burst.
    throw_ =
        TweenSequence(this)
            .append(Tween::scale(SnowBallBody, 1, time / 4))
            .append(
                Tween::move(*this, clockPlace(), time * 3 / 4).ease(Configs::Boosters->SnowBallTravelEase))
            .call([this] { burst(); })
            .insert(time * 0.9f, Tween::fade(Fade, 0, time / 10));
}

// The camera stands higher over a larger board, so the clock has no place of its own in the world.
Vector3 SnowBallView::clockPlace() const {
    const ViewCamera& camera = *game().camera().Value;
    // Viewport height counts from below, so an Offset of 0.1 means 0.9. The depth is the ball's
    // own, which keeps the target as far from the camera as the ball is now.
    return camera.viewportToWorld({0.5f, 1 - Offset, camera.worldToViewport(object().position()).z});
}

void SnowBallView::burst() {
    ConcentrationParticles->stop();
    SnowBallBody->localScale({});
    ExplosionParticles->play();
    playEventSound(AssetLibrary::load<SoundAsset>("ice_crack"), 0.5f);
}

void SnowBallView::OnDestroyed(GameEntity& entity) {
    throw_.kill();
    EffectView::OnDestroyed(entity);
}
