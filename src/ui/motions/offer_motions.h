// What makes an offer worth a look: a glow that turns behind it, a glint and a hop now and then.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/core/curve.h"
#include "engine/scene/tween.h"

// A glint crosses the picture in so many seconds, and again after each pause.
Tween shineAgainAndAgain(Picture& picture, float duration, float pause);

class GlowAnimation final : public Behaviour {
public:
    bool RandomStart = false;
    float Duration = 15;  // seconds for a whole turn
    FIELDS(Behaviour, RandomStart, Duration)

protected:
    void whenCreated() override;
};

class OfferButtonAnimation final : public Behaviour {
public:
    RefOrNone<SceneObject> BounceTarget;
    RefOrNone<Picture> ShineTarget;
    // Seconds
    float ShineDuration = 3, ShineRepeatTime = 5, BounceDuration = 0.5f, BounceRepeatTime = 2;
    float StartBaseDelay = 0, StartRandomDelay = 2;
    Vector3 BounceScale{1.1f, 1.1f, 1.1f};
    Ease BounceCurve = Curve::through({{0, 0}, {0.4f, 1}, {1, 0}});  // there and back
    FIELDS(Behaviour, BounceTarget, ShineTarget, ShineDuration, ShineRepeatTime, BounceDuration,
           BounceRepeatTime, StartBaseDelay, StartRandomDelay, BounceScale, BounceCurve)

protected:
    void whenCreated() override;

private:
    void startLater(std::function<void()> motion);
    void bounce();
};

// Shrinks its content when there is less room than its LayoutItem asks for.
class DownscaleLayoutElement final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenEnabled() override { whenResized(); }
    void whenResized() override;
};
