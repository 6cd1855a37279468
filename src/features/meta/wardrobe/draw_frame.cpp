/*
 * Makes a frame chase one cell after another, then sparkle and fade. jumpTo sets cell_,
 * eachLateStep closes the gap to it, and vanish clears it so that the next jump starts afresh.
 */
#include "features/meta/wardrobe/draw_frame.h"

#include "engine/base/clock.h"

void SkinDrawFrame::jumpTo(const SceneObject& cell) {
    if (cell_ == &cell) return;
    motion_.complete();  // the end of a celebration lets go of its cell
    if (!cell_) {
        object().active(true);
        object().position(cell.position());
        Group->alpha(1);
    }
    cell_ = &cell;
    motion_ = Tween::punchScale(*this, One * 0.12f, 0.2f, 1);
}

void SkinDrawFrame::celebrate() {
    constexpr float Stay = 1.2f, Fade = 0.4f;  // seconds
    motion_.complete();
    Sparks->play();
    motion_ = TweenSequence(this)
                  .append(Tween::punchScale(*this, One * 0.25f, 0.6f, 4))
                  .insert(Stay, Tween::fade(Group, 0, Fade))
                  .whenCompleted([this] { vanish(); });
}

void SkinDrawFrame::vanish() {
    motion_.kill();
    cell_ = nullptr;
    object().localScale(One);
    object().active(false);
}

// The cells may be scrolling.
void SkinDrawFrame::eachLateStep() {
    // At 60 frames a second a step covers 25 / 60, about 0.42 of the gap; from 0.04 seconds on,
    // the clamp lands it exactly on the cell.
    constexpr float Haste = 25;
    if (cell_)
        object().position(lerp(object().position(), cell_->position(), clamp01(Haste * Clock::delta())));
}
