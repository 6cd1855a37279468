/*
 * Endless motions for offers, started when their objects are created, plus a layout helper that
 * rescales its object when it is resized. The button's glint and hop are independent: each needs
 * its own target and begins after its own random delay.
 */
#include "ui/motions/offer_motions.h"

#include "engine/canvas/layouts.h"
#include "engine/graphics/material.h"
#include "engine/scene/delayed_call.h"
#include "framework/helpers/random_service.h"

Tween shineAgainAndAgain(Picture& picture, float duration, float pause) {
    static const MaterialKey location("_ShineLocation");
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
    if (ShineTarget) startLater([this] { shineAgainAndAgain(*ShineTarget, ShineDuration, ShineRepeatTime); });
    if (BounceTarget) startLater([this] { bounce(); });
}

// Each after a time of its own, so that offers side by side don't move in step.
void OfferButtonAnimation::startLater(std::function<void()> motion) {
    const float seconds = RandomService::Game.real(StartBaseDelay, StartBaseDelay + StartRandomDelay);
    callLater(this, seconds, std::move(motion)).realTime();
}

void OfferButtonAnimation::bounce() {
    // The default curve ends at 0, so a hop finishes at the scale it began with and the loop has
    // no jump.
    TweenSequence(this)
        .append(Tween::scale(BounceTarget, BounceScale, BounceDuration).ease(BounceCurve))
        .interval(BounceRepeatTime)
        .loops();
}

void DownscaleLayoutElement::whenResized() {
    const LayoutItem* item = get<LayoutItem>();
    const float preferred = item ? item->preferred().y : 0;
    // A height of 80 where 100 is preferred gives a scale of 0.8; more room than asked for leaves
    // it at 1. Without a preferred height the division is skipped.
    object().localScale(One * (preferred > 0 ? std::min(rect().size().y / preferred, 1.0f) : 1));
}
