// Words and figures that rise over the board and fade.
#pragma once

#include "engine/canvas/ui_group.h"
#include "taptobuild/ui/mode_views.h"
#include "ui/views/effects.h"

namespace TapToBuild {

// An effect among the interface, at a pixel of the screen or where its template has it.
TapToBuildEntity& createOnGameCanvas(const std::string& asset, std::optional<Vector3> position);

// The same message isn't shown twice within a second and a half, but vibrates each time.
void ShowFloatingText(const std::string& message, bool vibrate);
// The "-1" over a vine that was hit, from a pixel of the screen.
void showFloatingHitText(Vector3 pixel);

class FloatingHitTextView : public ZunderView {
public:
    Ref<UiGroup> CanvasGroup;
    float Duration = 1;
    FIELDS(ZunderView, CanvasGroup, Duration)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

protected:
    void whenCreated() override { home_ = rect().anchoredPosition(); }
    virtual void place(Vector3 position) { object().position(position); }

private:
    Vector2 home_;
    Tween motion_;
};

class FloatingTextView final : public FloatingHitTextView {
public:
    Ref<UiLabel> Label;
    FIELDS(FloatingHitTextView, Label)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    void place(Vector3 position) override { object().localPosition(position); }
};

// What a press of the spawn button has cost. Its place is a pixel of the screen.
class FloatingStaminaTextView final : public EffectView {
public:
    Ref<UiGroup> CanvasGroup;
    Ref<UiLabel> AmountLabel;
    Vector3 Offset{0, 200, 0};
    FIELDS(EffectView, CanvasGroup, AmountLabel, Offset)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

private:
    Tween motion_;
};

}  // namespace TapToBuild
