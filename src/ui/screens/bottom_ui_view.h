// The bar of large buttons below the board. It fades in once the player knows the game and the level allows
// it: one that he plays again, or one with a hint. It is out of the way as soon as the level is over.
#pragma once

#include "engine/canvas/ui_group.h"
#include "engine/scene/tween.h"
#include "ui/controls/ui_button.h"
#include "ui/screens/game_ui_view.h"

// The base of what features put into the bar.
class BottomUiButton : public Behaviour {
public:
    Ref<UiBottomUiButton> Button;
    FIELDS(Behaviour, Button)

    virtual void Setup(Contexts& contexts) { contexts_ = &contexts; }  // once, when the bar is made
    void SetEnabled(bool isEnabled);

protected:
    Contexts& contexts() const { return *contexts_; }

private:
    Contexts* contexts_ = nullptr;
};

class BottomUiView : public DefaultGameUiView,
                     public IAnyCurrentLevelListener,
                     public IAnyLevelCompleteListener,
                     public IAnyLevelCompleteRemovedListener,
                     public IAnyLevelFailedListener,
                     public IAnyLevelFailedRemovedListener {
public:
    Ref<UiGroup> CanvasGroup;
    Ref<SceneObject> Buttons;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyCurrentLevel(GameEntity& entity, std::int32_t value) override;
    void OnAnyLevelComplete(GameEntity&) override { UpdateVisible(); }
    void OnAnyLevelCompleteRemoved(GameEntity&) override { UpdateVisible(); }
    void OnAnyLevelFailed(GameEntity&) override { UpdateVisible(); }
    void OnAnyLevelFailedRemoved(GameEntity&) override { UpdateVisible(); }

    FIELDS(DefaultGameUiView, CanvasGroup, Buttons)

protected:
    void whenCreated() override;
    virtual std::int32_t minLevel() const = 0;  // so many levels must have been completed
    bool IsVisible() const override;
    void UpdateVisible() override;

private:
    std::int32_t lastLevel_ = -1;
    bool isAllowed_ = false;
    Tween fade_;
};
