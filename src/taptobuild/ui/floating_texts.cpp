/*
 * Makes short texts that rise and fade over the game. The functions create an effect entity on the
 * game's canvas, and the words or the place travel as its components. The view reads them when it
 * is linked, starts its motion and, for the hit text and the text built on it, marks the entity
 * destroyed at the end.
 */
#include "taptobuild/ui/floating_texts.h"

#include "components/game.h"
#include "components/tap_to_build.h"
#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

static constexpr double RepeatSeconds = 1.5;
static constexpr float Rise = 50;

TapToBuildEntity& createOnGameCanvas(const std::string& asset, std::optional<Vector3> position) {
    // Needs a game canvas whose view exists already; neither is checked.
    const Ref<::IView> canvas = game().gameCanvasEntity()->view().Value;
    return CreateEffect(asset, {.position = position, .parent = canvas});
}

void ShowFloatingText(const std::string& message, bool vibrate) {
    static std::string lastMessage;
    static double lastShown = 0;
    // Before the check for repeats, so a message that isn't shown again still shakes the device.
    if (vibrate) TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
    const double now = Clock::monotonicSeconds();
    // Only the latest message counts, and a refused repeat doesn't renew the time: shown at 0, the
    // same words are dropped at 1 second and shown again at 2.
    if (message == lastMessage && std::abs(now - lastShown) <= RepeatSeconds) return;
    lastMessage = message;
    lastShown = now;
    createOnGameCanvas("FloatingText", {}).AddVisualAsset(message);
}

void showFloatingHitText(Vector3 pixel) { createOnGameCanvas("FloatingHitText", pixel); }

static TweenSequence riseAndFade(const Behaviour& view, UiGroup& group, float seconds) {
    group.alpha(0);
    TweenSequence motion(&view);
    // With 1 second in all, it rises by 50 and fades in until 0.5, stays until 0.7 and is gone at
    // 1. The rise starts from where the view stands, so the view must be placed before.
    motion.insert(0, Tween::moveAnchored(view, {0, Rise}, seconds * 0.5f).relative())
        .insert(0, Tween::fade(group, 1, seconds * 0.5f))
        .insert(seconds * 0.7f, Tween::fade(group, 0, seconds * 0.3f));
    return motion;
}

void FloatingHitTextView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    // The last motion left the view higher up, so it goes home before a given position is applied.
    rect().anchoredPosition(home_);
    if (LinkedGameEntity()->hasEffectPosition()) place(LinkedGameEntity()->effectPosition().Value);
    motion_ = riseAndFade(*this, *CanvasGroup, Duration).whenCompleted([this] {
        if (LinkedEntity()) LinkedEntity()->isDestroyed(true);
    });
}

void FloatingHitTextView::OnDestroyed(GameEntity& entity) {
    // Stopped before the view lets go of its entity, so the motion doesn't run on without one.
    motion_.kill();
    object().parent(nullptr, false);
    ZunderView::OnDestroyed(entity);
}

void FloatingTextView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    FloatingHitTextView::Link(contexts, entity);
    if (entity.hasVisualAsset()) Label->Text(entity.visualAsset().Value);
}

void FloatingStaminaTextView::Link(Contexts& contexts, GameEntity& entity) {
    EffectView::Link(contexts, entity);
    // The amount comes as the visual asset of the linked entity, which must exist. Without an
    // amount only the minus sign shows.
    const TapToBuildEntity& spent = *entity.linkedTapToBuildEntity().Value;
    AmountLabel->Text("-" + (spent.hasVisualAsset() ? spent.visualAsset().Value : ""));
    if (entity.hasEffectPosition()) object().position(entity.effectPosition().Value);
    // Added after the world position is set, which would otherwise overwrite it.
    rect().anchoredPosition(rect().anchoredPosition() + Offset.xy());
    motion_ = riseAndFade(*this, *CanvasGroup, Duration);
}

void FloatingStaminaTextView::OnDestroyed(GameEntity& entity) {
    motion_.kill();
    EffectView::OnDestroyed(entity);
}

}  // namespace TapToBuild
