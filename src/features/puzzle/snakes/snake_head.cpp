/*
 * Runs the look of a snake's head and of the face that pops up beside it. Emoji sets a sprite,
 * grows it from nothing and shrinks it away after a delay, while SnakeHead triggers it on bumps,
 * trapping and leaving the board. turnFaceTo carries its roll from one call to the next in top_
 * and also hands the face its view rotation. The mesh and tongue pose stored in whenCreated are
 * what loosen and ReviveSnake later go back to.
 */
#include "features/puzzle/snakes/snake_head.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/coins/coin_service.h"

// --- faces ---

const std::shared_ptr<Sprite>& Emoji::randomHappy() const {
    // The function returns a reference, so the empty case needs a pointer that outlives the call.
    static const std::shared_ptr<Sprite> none;
    return HappySprites.empty() ? none : Random::global().pick(HappySprites);
}

void Emoji::make(const std::shared_ptr<Sprite>& face) {
    if (Image) Image->sprite(face);
    ShowFor(0.5f);
}

void Emoji::perhaps(const std::shared_ptr<Sprite>& face) {
    if (Image) Image->sprite(face);
    // Roughly three in ten calls get past this; the sprite has been swapped either way.
    if (Random::global().integer(0, 100) > 29) return;
    callLater(this, Random::global().real(0, 0.5f), [this] { ShowFor(0.5f); });
}

void Emoji::MakeRandomHappy() { make(randomHappy()); }
void Emoji::TryMakeHappy() { perhaps(randomHappy()); }

void Emoji::ShowFor(float duration) {
    // A shrink still running from Hide would otherwise fight the new growth.
    Tween::killAll(object());
    object().localScale({});
    object().active(true);
    Tween::scale(*this, 1, 0.2f).ease(Ease::OutBack);
    // The 0.2 covers the growth: with a duration of 0.5 the shrinking starts at 0.7 seconds and
    // ends near 0.9.
    callLater(&object(), duration + 0.2f, [this] { Hide(); });
}

void Emoji::Hide() {
    Tween::scale(*this, 0, 0.2f).whenCompleted([this] { object().active(false); });
}

// Faces look at the player, wherever the head goes.
void Emoji::eachLateStep() { object().rotation(view); }

// --- the head ---

void SnakeHead::whenCreated() {
    stiffMesh_ = Renderer->mesh();
    if (Tongue) {
        tonguePlace_ = Tongue->localPosition();
        tongueRotation_ = Tongue->localRotation();
    }
    SetSize(1);
    showEyes(true);
}

void SnakeHead::wear(const std::shared_ptr<Sprite>& crest) {
    if (!Crest) return;
    Crest->sprite(crest);
    Crest->enabled(crest != nullptr);
}

void SnakeHead::loosen(bool isLoose) {
    if (LooseMesh) Renderer->mesh(isLoose ? LooseMesh : stiffMesh_);
}

// It rolls over until its eyes are on the viewer's side, and rather at the upper edge of the screen. Where it
// points at the viewer a small turn of the level asks for a large roll, which takes its time.
void SnakeHead::turnFaceTo(const SceneObject& viewer) {
    constexpr float Upright = 0.35f;
    constexpr float Fastest = 400;  // degrees a second
    constexpr float Nod = 14;       // back over its neck, where it points away from the viewer
    constexpr Vector3 Neck{0, 0, -2};
    const Vector3 toward = normalized(viewer.position() - object().position()), ahead = object().forward();
    // Drops the part along the head's direction, leaving only what a roll can change. If the head
    // points straight at the viewer, toward cancels out and the viewer's up alone decides.
    const auto across = [&](Vector3 way) { return normalized(way - ahead * dot(way, ahead)); };
    const Vector3 before = across(top_), wished = across(toward + viewer.up() * Upright);
    const float roll = std::atan2(dot(cross(before, wished), ahead), dot(before, wished)) * RadiansToDegrees,
                most = Fastest * float(Clock::delta());
    // With no usable earlier top the wished one is taken at once. Otherwise a frame of 1/60 second
    // allows about 6.7 degrees, so half a turn takes some 27 frames.
    top_ = before == Vector3{} ? wished : Quaternion::about(ahead, std::clamp(roll, -most, most)) * before;

    // The inverse brings the world rotation into the head's own space. The nod grows from 0 when
    // the head is side-on to the full 14 degrees when it points straight away.
    const Quaternion turn = inverse(object().rotation()) * Quaternion::look(ahead, top_) *
                            Quaternion::about(Right, -Nod * clamp01(-dot(toward, ahead)));
    Renderer->object().localRotation(turn);
    // Shifts the drawing so that it turns about Neck instead of its own origin.
    Renderer->object().localPosition(Neck - turn * Neck);
    if (Emoji) Emoji->view = viewer.rotation();
    showDepth(distance(viewer.position(), object().position()) - length(viewer.position()));
}

// Flat drawings get darker and bluer towards the back of a knot, as round bodies do by themselves.
void SnakeHead::showDepth(float behindMiddle) {
    static const MaterialKey reach = "_FadeoutDistance", overlay = "_OverlayAmount";
    // With a reach of 10 the divisor is 9: 4.5 behind the middle gives depth 1 and overlay 0.4,
    // 4.5 in front gives 0. The lower bound prevents division by zero.
    const float depth = 0.5f + behindMiddle / std::max(0.9f * Material::global().number(reach), 0.001f);
    for (Drawable* flat : {Crest.get(), Tongue ? Tongue->getBelow<SpriteView>() : nullptr})
        if (flat) flat->ownValues.set(overlay, 0.4f * clamp01(depth));
}

void SnakeHead::SetAnimated(bool animated) {
    if (Feedback) Feedback->enabled(animated);
}

void SnakeHead::HideTongue() {
    if (Tongue) Tongue->localPosition({});
}

void SnakeHead::PlayBump() {
    if (HitAnimator) {
        HitAnimator->enabled(true);
        HitAnimator->play("Bump_Animation");
    }
    if (HitParticles) HitParticles->play();
    if (Emoji) Emoji->MakeAngry();
    // A second bump restarts the wait: after bumps at 0 and 0.5 seconds the animator stops at
    // 1.25, not at 0.75.
    bump_.kill();
    bump_ = callLater(this, 0.75f, [this] {
        if (HitAnimator) HitAnimator->enabled(false);
    });
}

void SnakeHead::PlayTrapped() {
    if (Emoji) Emoji->MakeSad();
}

void SnakeHead::showEyes(bool alive) { Renderer->picture = alive ? LiveEyes : DeadEyes; }

void SnakeHead::KillSnake() {
    SetAnimated(false);
    if (Tongue) {
        Tongue->localPosition({0, 0, 1.7f});
        Tongue->localAngles({0, -35, 0});
    }
    showEyes(false);
}

void SnakeHead::ReviveSnake() {
    if (HitAnimator) HitAnimator->enabled(false);
    if (Feedback) {
        Feedback->enabled(true);
        Feedback->play();
    }
    // Undoes the pose set by KillSnake, and the shift made by HideTongue too.
    if (Tongue) {
        Tongue->localPosition(tonguePlace_);
        Tongue->localRotation(tongueRotation_);
    }
    showEyes(true);
}

void SnakeHead::PlayLeaveScreen(std::int32_t coinsAmount) {
    const Vector3 above = object().position() + Vector3(0, 3, 0);
    if (coinsAmount == 1)
        CoinService::TryCreate(above);
    else
        CoinService::TryCreateMultiple(coinsAmount, above);
    if (Emoji) Emoji->TryMakeHappy();
}
