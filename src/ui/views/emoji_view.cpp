/*
 * Shows a random face and loops its movement while enabled. motion builds a single round, which
 * whenEnabled repeats; the success face extends the base round.
 */
#include "ui/views/emoji_view.h"

#include "engine/base/random.h"

void EmojiView::whenEnabled() {
    if (!Emojis.empty()) Image->sprite(Random::global().pick(Emojis));
    motion_.kill();
    motion_ = motion().loops();
}

TweenSequence EmojiView::motion() {
    Image->object().localScale(One);
    TweenSequence motion(this);
    motion.append(Tween::scale(Image, {1.05f, 0.95f, 1}, SqueezeInDuration))
        .append(Tween::scale(Image, One, SqueezeOutDuration));
    return motion;
}

TweenSequence SuccessEmojiView::motion() {
    // A round killed midway leaves the image moved or turned, so each start goes back to rest.
    Image->rect().anchoredPosition(home_);
    Image->object().localRotation({});
    TweenSequence motion = EmojiView::motion();
    motion.interval(RotationDelay);
    // The shorter list decides: three rotations with two durations make two turns.
    for (std::size_t i = 0; i < std::min(JumpRotations.size(), JumpRotationDurations.size()); ++i)
        motion.append(Tween::rotate(Image, {0, 0, JumpRotations[i]}, JumpRotationDurations[i]));
    // Placed at 0, so the jump runs alongside the squeeze, not after the turns.
    motion.insert(0,
                  Tween::moveAnchored(Image, home_ + Vector2{0, JumpHeight}, JumpDuration).ease(JumpCurve));
    return motion;
}
