/*
 * Restarts one motion, settling the previous run first so that offsets don't add up.
 */
#include "engine/animation/feedback_player.h"

void FeedbackPlayer::play() {
    if (!isRunning()) return;
    stop();
    playing_ = Feedback.play(object());
}
