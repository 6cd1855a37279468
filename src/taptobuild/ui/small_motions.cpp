/*
 * Small behaviours that work independently of each other. Some act once, when created, started or
 * linked; the flare and the filler adjust themselves as frames pass.
 */
#include "taptobuild/ui/small_motions.h"

#include "components/game.h"
#include "engine/animation/animator.h"
#include "engine/render/camera.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/scene_helpers.h"
#include "taptobuild/board/grid_service.h"

namespace TapToBuild {

void UiSimpleAppearAnimation::whenCreated() {
    Group->alpha(0);
    Tween::fade(Group, 1, 0.4f).delay(0.1f);
}

void ScaleUpDownEffectView::Link(Contexts& contexts, GameEntity& entity) {
    constexpr float Seconds = 0.2f;
    motion_.kill();
    EffectView::Link(contexts, entity);
    const Vector3 full = object().localScale();
    object().localScale({});
    // With a Duration of 1 the shrinking starts at 0.8. With 0.3 it would start at 0.1, so the
    // lower bound holds it back to 0.2, when the growing is done.
    motion_ = TweenSequence(this)
                  .append(Tween::scale(*this, full, Seconds))
                  .insert(std::max(Duration - Seconds, Seconds), Tween::scale(*this, 0, Seconds));
}

void FlareView::eachStep() {
    constexpr float DegreesPerSecond = 30;
    // The remainder keeps the angle within one turn, so it doesn't lose precision as it runs on.
    angle_ = std::fmod(angle_ - DegreesPerSecond * Clock::delta(), 360.0f);
    object().localAngles({0, 0, angle_});
}

void AnimatorFloatRandomizer::whenCreated() {
    get<StateAnimator>()->setNumber(FieldDefinition, RandomService::View.real(Randomise.x, Randomise.y));
}

void FillerView::eachLateStep() {
    // A window 800 high with 500 of content leaves 300; a longer list leaves 0, never a negative
    // height.
    if (List) rect().sizeDelta({0, std::max(List->rect().size().y - List->Content->size().y, 0.0f)});
    const bool fits = Picture->rect()->size().y <= rect().size().y;
    if (Picture->active() != fits) Picture->active(fits);
}

void UiPositionToGridLineSetter::whenStarted() {
    constexpr float Below = 150.0f / 1080;
    if (!isModeRunning()) return;
    // Three rows give 2.5 cells, half a cell past the third row's centre when rows count from 0.
    // Read once, so later camera changes don't move the object.
    const float line = game().camera().Value->worldToScreen({0, (GridLines - 0.5f) * CellSize, 0}).y;
    const Vector3 present = object().position();
    object().position({present.x, line - Below * screenSize().x, present.z});
}

}  // namespace TapToBuild
