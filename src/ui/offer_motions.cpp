/*
 * Endless looping motions that draw the eye to offers and buttons, started as each behaviour is
 * created, and a layout element that shrinks its content to fit. The shine helper returns its
 * sequence, so that a caller can still add a delay.
 */
#include "ui/offer_motions.h"

#include "engine/layouts.h"
#include "engine/material.h"
#include "framework/random_service.h"

Tween shineAgainAndAgain(Picture& picture, float duration, float pause) {
    static const MaterialKey location("_ShineLocation");
    // The tween names only its end value, 1, so the start must be set first.
    picture.ownMaterial().number(location, 0);
    return TweenSequence(&picture)
        .append(Tween::material(&picture, picture.material(), location, 1, duration))
        .interval(pause)
        .loops();
}

void GlowAnimation::whenCreated() {
    object().localAngles({0, 0, RandomStart ? float(RandomService::App.integer(0, 360)) : 0});
    Tween::spin(*this, {0, 0, 360}, Duration).ease(Ease::Linear).loops();
}

void OfferButtonAnimation::whenCreated() {
    const auto startDelay = [&] {
        return RandomService::View.real(StartBaseDelay, StartBaseDelay + StartRandomDelay);
    };
    if (ShineTarget) shineAgainAndAgain(*ShineTarget, ShineDuration, ShineRepeatTime).delay(startDelay());
    if (BounceTarget) {
        // The second tween reads the scale while the sequence is being built, before any bounce
        // has run, so each bounce returns to the original size.
        TweenSequence(this)
            .append(Tween::scale(BounceTarget, BounceScale, BounceDuration).ease(BounceCurve))
            .append(Tween::scale(BounceTarget, BounceTarget->localScale(), BounceDuration))
            .interval(BounceRepeatTime)
            .delay(startDelay())
            .loops();
    }
}

void DownscaleLayoutElement::whenResized() {
    const LayoutItem* item = get<LayoutItem>();
    const float preferred = item ? item->preferred().y : 0;
    // It only ever shrinks: 80 of a preferred 100 gives 0.8, while 120 of 100 gives 1. Without a
    // preferred height the scale is 1, which also avoids dividing by zero.
    object().localScale(One * (preferred > 0 ? std::min(rect().size().y / preferred, 1.0f) : 1));
}
