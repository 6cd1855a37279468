/*
 * Turns a request for flying particles into pictures that travel along curves to the counter. A
 * flight takes its pictures from the pool, gives each a random bow and delay, and runs them on one
 * tween whose value is a time common to them. As each picture lands, an entity announces it to
 * listeners such as the counter; when the tween completes, the pictures go back to the pool.
 */
#include "features/economy/coins/flying_currency_view.h"

#include "components/game.h"
#include "engine/core/asset_library.h"
#include "engine/scene/template.h"
#include "features/economy/coins/currency.h"
#include "framework/audio/sound_api.h"
#include "framework/helpers/random_service.h"
#include "ui/tweens/bezier.h"

struct FlyingCurrencyView::Flight {
    struct Coin {
        Ref<Picture> picture;
        Vector3 bow;
        float delay = 0;
    };
    Vector3 start, end;
    std::vector<Coin> coins;
};

void FlyingCurrencyView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    // The template itself never flies; it stays hidden and serves newParticle as the original.
    Particle->object().active(false);
    entity.AddAnyStartFlyingParticlesListener(*this);
}

Ref<Picture> FlyingCurrencyView::newParticle() { return &copyOf(*Particle, &object()); }

void FlyingCurrencyView::OnAnyStartFlyingParticles(GameEntity&, const FlyingParticleType& type,
                                                   const Vector2& start, std::int32_t amount) {
    const auto targets = GetEntitiesWithTargetFlyingParticles(game(), type);
    // With no counter to fly to, nothing is shown. The purse doesn't depend on it, as the coins
    // are added elsewhere.
    if (targets.empty() || amount < 1) return;
    object().makeLastSibling();
    const Vector2 end = targets.back().targetFlyingParticles().ScreenPosition();
    const PrefabCurrencyConfig& config = *Configs::Currency;
    const auto sprite = AssetLibrary::load<Sprite>("FlyingParticle" + type.toString());

    // Shared by both callbacks of the tween, which keep it alive after this method returns.
    const auto flight = std::make_shared<Flight>();
    flight->start = {start.x, start.y, 0};
    flight->end = {end.x, end.y, 0};
    // Scales with the distance: 1000 pixels at 0.35 let a coin bow up to 350 to either side on
    // each axis.
    const float bow = distance(flight->start, flight->end) * config.FlyingMoneyCurveDistance;
    Random& random = RandomService::View;
    for (std::int32_t i = 0; i < amount; ++i) {
        const Vector3 aside{random.real(-bow, bow), random.real(-bow, bow), 0};
        // The first coin starts at once, so no other can arrive before it; move relies on that for
        // the sound.
        const float delay = i == 0 ? 0 : random.real(0, config.FlyingMoneyDelay);
        const Ref<Picture> picture = pool_.Get();
        picture->sprite(sprite);
        picture->useNativeSize();
        picture->object().active(false);  // until its turn has come
        flight->coins.push_back({picture, flight->start + aside, delay});
    }
    // The value runs to the latest possible delay plus one whole flight, by default 1.45, so that
    // even the last coin gets to its end.
    Tween::value<float>(this, 0, config.FlyingMoneyDelay + 1, config.FlyingMoneyDuration,
                        [this, flight](float time) { move(*flight, time); })
        .ease(Ease::OutQuad)
        .whenCompleted([this, flight] {
            for (Flight::Coin& coin : flight->coins) pool_.Push(coin.picture);
        });
}

void FlyingCurrencyView::move(Flight& flight, float time) {
    for (Flight::Coin& coin : flight.coins) {
        // Each coin's own progress from 0 to 1: with a delay of 0.2, a time of 0.7 puts it at 0.5.
        const float t = time - coin.delay;
        SceneObject& picture = coin.picture->object();
        const bool isFlying = t > 0 && t < 1;
        // An active picture that has passed its end has just landed. It is switched off below, so
        // this happens once per coin.
        if (picture.active() && !isFlying && t > 0) {
            // Their sound is that of many, and the first to arrive brings it.
            if (&coin == &flight.coins.front()) SoundAPI::PlaySfx(SoundType::CoinsCollect, 0.25f);
            game().CreateEntity().isFlyingParticleEnded(true);
        }
        picture.active(isFlying);
        // Both inner control points are the same, which pulls the path towards one side. Clamping
        // holds the coin at its start or end outside its flight.
        picture.position(Bezier::GetPoint(flight.start, coin.bow, coin.bow, flight.end, clamp01(t)));
    }
}
