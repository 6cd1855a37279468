// The large words and the confetti with which the whole screen celebrates.
#pragma once

#include "engine/scene/template.h"
#include "taptobuild/ui/mode_views.h"
#include "ui/views/effects.h"

namespace TapToBuild {

enum class UiEffectType : std::int32_t { LevelUp, NewLand, BoardComplete, BoostActive, ExpertDiscovered };

void requestUiEffect(UiEffectType type);

// A word that bursts out and shrinks away. It doesn't cover a window that opens meanwhile.
class OverlayEffectView : public ::ZunderView {
public:
    Ref<UiLabel> Label;
    FIELDS(::ZunderView, Label)

    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    virtual void begin(TweenSequence& motion);  // by itself, it tilts the word
    void eachStep() override;
    void whenDestroyed() override;

private:
    const GameEntity* window_ = nullptr;  // that was open already
};

class NewLandEffectView final : public OverlayEffectView {
public:
    FIELDS(OverlayEffectView)
};

// Sends the new level's number off to its badge.
class LevelUpEffectView final : public OverlayEffectView {
public:
    FIELDS(OverlayEffectView)

protected:
    void begin(TweenSequence& motion) override;
};

class BoostActiveEffectView final : public OverlayEffectView {
public:
    FIELDS(OverlayEffectView)

protected:
    void begin(TweenSequence& motion) override;
};

// Stands above all popups and shows what is asked for.
class EffectUiView final : public ZunderView, public IAnyRequestUiEffectListener {
public:
    TemplateOf<::ZunderView> LevelUp, NewLand, BoardComplete, BoostActive, ExpertDiscovered;
    FIELDS(ZunderView, LevelUp, NewLand, BoardComplete, BoostActive, ExpertDiscovered)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyRequestUiEffect(TapToBuildEntity& request, UiEffectType type) override;
};

}  // namespace TapToBuild
