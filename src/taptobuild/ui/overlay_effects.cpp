/*
 * Turns a request for a celebration into a view that plays once and removes itself. The request
 * travels as a short-lived entity of the mode; EffectUiView hears it, picks the template and links
 * the copy to a fresh Game entity. The copy then runs one sequence, to which subclasses add
 * through begin(), and closes when it completes.
 */
#include "taptobuild/ui/overlay_effects.h"

#include "components/game.h"
#include "components/tap_to_build.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/sequences.h"
#include "framework/services/taptic_feedback_service.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

static constexpr float BurstSeconds = 0.2f, ShrinkSeconds = 2;

void requestUiEffect(UiEffectType type) {
    TapToBuildEntity& request = mode().CreateEntity();
    // The request is an event, not a state: it is flagged for removal in the same call that makes
    // it.
    request.AddRequestUiEffect(type);
    request.isDestroyed(true);
}

void OverlayEffectView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    window_ = ModalService::Instance().GetTopModalEntity();
    if (entity.hasEffectPosition()) object().localPosition(entity.effectPosition().Value);
    UiGroup& group = *get<UiGroup>();
    group.alpha(0);
    TweenSequence motion(this);
    // Each join runs beside the append before it, so the word bursts and fades in for 0.2 seconds,
    // then shrinks and fades out for 2, which makes 2.2 in all.
    motion.append(Tween::punchScale(Label, One, BurstSeconds))
        .join(Tween::fade(group, 1, BurstSeconds))
        .append(Tween::scale(Label, 0.5f, ShrinkSeconds).ease(Ease::InQuad))
        .join(Tween::fade(group, 0, ShrinkSeconds).ease(Ease::InQuad));
    begin(motion);
    motion.whenCompleted([this] { Close(); });
}

void OverlayEffectView::begin(TweenSequence&) {
    Label->object().localAngles({0, 0, float(RandomService::View.integer(-10, 10))});
}

void OverlayEffectView::eachStep() {
    const GameEntity* window = ModalService::Instance().GetTopModalEntity();
    // Only the word is switched off; the sequence runs on and still closes the view.
    if (window && window != window_) Label->object().active(false);
}

void OverlayEffectView::whenDestroyed() {
    // Fetched before the base tears down, since the entity is needed afterwards. The check below
    // avoids destroying one that has already ended.
    GameEntity* entity = LinkedEntity();
    ZunderView::whenDestroyed();
    if (entity && entity->isEnabled()) entity->Destroy();
}

void LevelUpEffectView::begin(TweenSequence& motion) {
    OverlayEffectView::begin(motion);
    // Just after the burst of 0.2 seconds. The mode may have begun to quit by then, so it is asked
    // at that moment.
    motion.callAt(0.25f, [this] {
        if (isModeRunning()) mode().CreateEntity().AddPlayerLevelAnimation(object().position());
    });
}

// Doesn't call the base, so this word stays upright.
void BoostActiveEffectView::begin(TweenSequence&) {
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
}

void EffectUiView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyRequestUiEffectListener(*this);
}

void EffectUiView::OnAnyRequestUiEffect(TapToBuildEntity&, UiEffectType type) {
    // Must keep the order of UiEffectType, whose number is the index: NewLand is 1 and takes the
    // second entry. A number out of range or an unset template shows nothing.
    const std::array byType{LevelUp, NewLand, BoardComplete, BoostActive, ExpertDiscovered};
    const auto* wanted = tryGetAtIndex(byType, int(type));
    if (!wanted || !*wanted) return;
    object().makeLastSibling();
    wanted->instantiate(&object()).Link(Contexts::sharedInstance(), game().CreateEntity());
}

}  // namespace TapToBuild
