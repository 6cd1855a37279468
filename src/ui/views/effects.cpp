/*
 * Creates effect entities and runs the views that show them. CreateEffect only records what was
 * asked for; Link then places the object, restarts its particles and sets the timer that closes
 * it. Because views are pooled, Link has to set everything anew that an earlier use may have
 * changed.
 */
#include "ui/views/effects.h"

#include "components/game.h"
#include "engine/scene/delayed_call.h"

static constexpr int SparkCount = 30;

GameEntity& CreateEffect(GameContext& game, std::string asset, const EffectPlace& place) {
    GameEntity& effect = game.CreateEntity();
    effect.AddAsset(asset);
    if (place.position) effect.AddEffectPosition(*place.position);
    if (place.rotation) effect.AddEffectRotation(*place.rotation);
    if (place.scale) effect.AddEffectScale(*place.scale);
    if (place.color) effect.AddEffectColor(*place.color);
    if (place.parent) effect.AddParent(place.parent);
    effect.isPooled(true);
    return effect;
}

void EffectView::whenCreated() {
    // The template's own place, kept for later uses: an effect that names no position must not
    // stand where the previous one stood.
    initialPosition_ = object().localPosition();
    initialRotation_ = object().localRotation();
    initialScale_ = object().localScale();
}

void EffectView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    object().localPosition(entity.hasEffectPosition() ? entity.effectPosition().Value : initialPosition_);
    object().localRotation(entity.hasEffectRotation() ? entity.effectRotation().Value : initialRotation_);
    object().localScale(entity.hasEffectScale() ? entity.effectScale().Value : initialScale_);
    // Particles that burst out as it came to life did so before it had its place.
    for (ParticleEmitter* emitter : object().allBelow<ParticleEmitter>()) {
        emitter->clear();
        if (emitter->playsAtStart) emitter->play();
    }
    // Closes after Duration whether or not the rings are done, so it has to cover the longest of
    // them: a Delay of 0.2 and a ScaleDuration of 0.6 need at least 0.8.
    end_ = callLater(this, Duration, [this] { Close(); });
}

// The object that an effect stood on may go before the effect is used again.
void EffectView::OnDestroyed(GameEntity& entity) {
    // If the view closes early, a timer left running could close it again in the middle of its
    // next use.
    end_.kill();
    object().parent(nullptr, false);
    ZunderView::OnDestroyed(entity);
}

void EffectView::whenDestroyed() {
    // Taken before the base class cleans up, so this doesn't depend on the link outlasting that
    // call. An entity that is still enabled then ends with its view.
    GameEntity* entity = LinkedEntity();
    ZunderView::whenDestroyed();
    if (entity && entity->isEnabled()) entity->Destroy();
}

void EffectRing::whenCreated() { get<SpriteView>()->color(Color().withAlpha(0)); }

void EffectRing::Play(Color color) {
    SpriteView& ring = *get<SpriteView>();
    object().localScale(StartScale);
    ring.color(color.withAlpha(0.3f));
    Tween::scale(*this, EndScale, ScaleDuration).delay(Delay);
    // Runs beside the scaling and lasts as long: with 0.6 seconds it brightens for 0.15 and fades
    // for 0.45.
    TweenSequence(this)
        .append(Tween::fade(ring, 1, ScaleDuration / 4))
        .append(Tween::fade(ring, 0, ScaleDuration * 3 / 4))
        .delay(Delay);
}

void RingEffect::Link(Contexts& contexts, GameEntity& entity) {
    // Has to come before the sparks, as it clears the emitters below this object and would wipe
    // out a burst already emitted.
    EffectView::Link(contexts, entity);
    for (const Ref<EffectRing>& ring : Rings)
        ring->Play(entity.hasEffectColor() ? entity.effectColor().Value : Color());
    if (Sparks) Sparks->emit(SparkCount);
}
