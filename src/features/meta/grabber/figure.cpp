/*
 * Turns drags into moves of the hand's body and draws the arm behind it. While HandAnimating is
 * off, drags and physics steps feed the body's position to the arm; once a rule sets it, drags are
 * ignored and each step shortens the arm and puts the hand at its end. When the arm is home, the
 * figure clears the flag itself and starts a fresh arm. The hand's position is published to the
 * game each time the arm is shown.
 */
#include "features/meta/grabber/figure.h"

#include "engine/base/clock.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "features/meta/grabber/grabber_data.h"
#include "features/meta/grabber/grabber_rules.h"

namespace Grabber {

void GrabberView::Link(Contexts& contexts, GameEntity& entity) {
    GameElementView::Link(contexts, entity);
    entity.AddAnyGrabberInputListener(*this);
    entity.AddActiveItemListener(*this);
    entity.AddActiveItemRemovedListener(*this);
    entity.AddAnyHandAnimatingListener(*this);
    entity.AddAnyHandAnimatingRemovedListener(*this);

    object().position(entity.position3().Value);
    // Read after the figure has been placed, and kept, because each later reset brings the hand
    // back here.
    initialHandPosition_ = hand_->position();
    lineRenderer_->enabled(true);
    ResetLine();
}

void GrabberView::Unlink() {
    if (GameEntity* entity = LinkedEntity(); entity && entity->hasAnyGrabberInputListener())
        entity->RemoveAnyGrabberInputListener(*this);
    GameElementView::Unlink();
}

// Frames may come faster than physics steps, so a move adds to the one that is still waiting.
void GrabberView::OnAnyGrabberInput(GameEntity&, const Vector3& previous, const Vector3& current) {
    if (game().isHandAnimating()) return;
    // Twice the orthographic size is the view's height in units. With a size of 5 and a window
    // 2000 pixels high, a drag of 100 pixels moves the hand 0.5 units at a sensitivity of 1.
    const float unitsPerPixel = 2 * game().camera().Value->orthographicSize / float(Window::size().y);
    const Vector3 move = (current - previous) * unitsPerPixel * Configs::Grabber->JoystickSensitivity;
    // Longer moves turn the hand further: at a speed of 100 and 60 frames a second, a move of 0.3
    // turns it halfway, and 0.6 or more all the way.
    pointHand(lerp(hand_->up(), normalized(move), clamp01(length(move) * rotationSpeed_ * Clock::delta())));
    rigidbody2D_->moveTo(rigidbody2D_->destination() + move.xy());
    growArm();
}

void GrabberView::OnActiveItem(GameEntity&, std::int32_t) {
    const GameEntity* item = heldItem();
    handView_->enabled(!item || !item->isArmoredHandPowerup());
}

void GrabberView::OnActiveItemRemoved(GameEntity&) { handView_->enabled(true); }

void GrabberView::OnAnyHandAnimating(GameEntity&) {
    // What the hand holds at this moment picks the face. A bomb empties the hand before it sets
    // the flag, so it gives the hit face; an item other than a gem leaves the face as it is.
    const GameEntity* item = heldItem();
    if (!item) {
        face_->sprite(hitFace_);
    } else if (item->isTarget()) {
        face_->sprite(celebrationFace_);
        winAnimaiton_->Play();
        winParticles_->play();
    }
}

void GrabberView::OnAnyHandAnimatingRemoved(GameEntity&) {
    if (!game().isLevelComplete()) face_->sprite(normalFace_);
}

std::vector<std::string> GrabberView::faults() const {
    // The field starts at 1, so a figure that doesn't set it is reported here.
    if (segments_ >= 2) return {};
    return {"the arm needs at least 2 segments"};
}

// The hand also moves without a drag in that frame: a step after the last one, and when something pushes it.
void GrabberView::eachStep() {
    // Before Link the arm has no points, and back() below needs one.
    if (!LinkedEntity()) return;
    if (game().isHandAnimating())
        pullBack();
    else if (distance(hand_->position(), arm_.points().back()) > 1e-3f)
        growArm();
    const GameEntity* item = heldItem();
    handView_->sprite(item && item->hasFollow() ? closedHand_ : openHand_);
}

void GrabberView::ResetLine() {
    // A pulled-back curve no longer fits its bend points, so the arm is made anew instead of being
    // extended.
    arm_ = Arm({trashold_, segments_, smooth_}, anchor_->position(), initialHandPosition_);
    hand_->position(initialHandPosition_);
    pointHand(initialHandPosition_ - anchor_->position());
    showArm();
}

void GrabberView::growArm() {
    // The body's real position, not its destination, so the arm follows only the way that solids
    // allowed.
    arm_.AddPoint(rigidbody2D_->position());
    showArm();
}

void GrabberView::pullBack() {
    // A move still waiting from a drag would carry the hand off the curve.
    rigidbody2D_->cancelMove();
    arm_.pullBack(Clock::delta() * Configs::Grabber->HandSpeed);
    if (arm_.isHome()) {
        game().isHandAnimating(false);
        return ResetLine();
    }
    const std::vector<Vector3>& curve = arm_.visiblePoints();
    hand_->position(curve.back());
    // The last piece points outwards, so the hand keeps facing away from the shoulder as it goes
    // home.
    pointHand(curve.back() - curve.end()[-2]);
    showArm();
}

void GrabberView::pointHand(Vector3 direction) {
    // Without a direction the hand keeps its angle; atan2 of two zeros would turn it upright.
    if (normalized(direction) == Vector3()) return;
    // The angle is counted from straight up: (0, 1) gives 0, (1, 0) gives -90 and (-1, 0) gives
    // 90.
    hand_->angles({0, 0, std::atan2(-direction.x, direction.y) * RadiansToDegrees});
}

void GrabberView::showArm() {
    game().ReplaceHandPosition(hand_->position());
    lineRenderer_->points(arm_.visiblePoints());
}

}  // namespace Grabber
