// The lives as the player sees them, and where more of them are to be had.
#pragma once

#include "ecs/listener_entity.h"
#include "engine/render/particles.h"
#include "features/flow/popups/choice_popup.h"

// The count changes when the heart has beaten.
class LifeUiView final : public Behaviour, public IAnyLifeListener, public IAnyLifeTimerListener {
public:
    Ref<UiLabel> LifeLabel, TimerLabel;
    Ref<SceneObject> Icon;
    RefOrNone<ParticleEmitter> ParticleSystem;
    FIELDS(Behaviour, LifeLabel, TimerLabel, Icon, ParticleSystem)

    void OnAnyLife(GameEntity& entity, std::int32_t lives) override;
    void OnAnyLifeTimer(GameEntity&, float) override { showTimer(); }

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void showCount();
    void showTimer();

    ListenerEntity<GameEntity> listener_;
    Tween beat_;
};

// One life for a video, or a full set for money.
class LifeStorePopupView final : public ChoicePopupView, public IAnyLifeListener {
public:
    Ref<UiButtonBase> GetButton, FillButton;
    Ref<UiLabel> FullLabel, PriceLebel;
    Ref<UiGroup> LifeCanvas;  // what the video's button says while it has something to give
    std::shared_ptr<ScriptableIapItem> LifeProduct;
    FIELDS(ChoicePopupView, GetButton, FillButton, FullLabel, PriceLebel, LifeCanvas, LifeProduct)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void OnAnyLife(GameEntity& entity, std::int32_t lives) override;

private:
    void Get();
};
