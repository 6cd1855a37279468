// What stands around the map, and around a normal level while the map is on: one view with two layouts.
#pragma once

#include "engine/scene/tween.h"
#include "features/flow/level/game_ui.h"
#include "ui/controls/ui_button.h"

class SagaGameUiView final : public CoilvaneGameUiView,
                             public IAnyLevelTypeListener,
                             public IAnyMainMenuListener {
public:
    Ref<SceneObject> MenuTopBarContainer, GameTopBarContainer, MenuBottomBarContainer;
    Ref<SceneObject> LeftButtons, RightButtons, BackButton;
    FIELDS(CoilvaneGameUiView, MenuTopBarContainer, GameTopBarContainer, MenuBottomBarContainer, LeftButtons,
           RightButtons, BackButton)

    SagaGameUiView() { IsAffectedByDefaultGameUiBlockers = true; }
    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity&, const std::string&) override;
    void OnAnyMainMenu(GameEntity&) override;

protected:
    void whenCreated() override;
    std::function<void()> Transition() override;

private:
    struct Bar {
        Ref<SceneObject> object;
        Vector2 rest, away;
    };

    void layOut(bool isMenu);
    void slide();

    std::vector<Bar> bars_;
    Tween hiding_;
};

// Starts the next node, and warns of a hard one.
class PlayLevelButton final : public Behaviour, public IAnySagaCurrentLevelListener {
public:
    Ref<UiButtonBase> Button;
    std::shared_ptr<Sprite> EasyButton, HardButton, VeryHardButton;
    Color HardColor, VeryHardColor;
    Ref<UiLabel> LevelTypeLabel, Level;
    Ref<SceneObject> LevelType, LevelContainer;
    FIELDS(Behaviour, Button, EasyButton, HardButton, VeryHardButton, HardColor, VeryHardColor,
           LevelTypeLabel, Level, LevelType, LevelContainer)

    void OnAnySagaCurrentLevel(GameEntity&, std::int32_t) override { refresh(); }

protected:
    void whenCreated() override;
    void whenEnabled() override { refresh(); }

private:
    void refresh();

    ListenerEntity<GameEntity> listener_;
};

// Leaves a normal level for the map, without asking.
class MainMenuButton final : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    FIELDS(Behaviour, Button)

protected:
    void whenCreated() override;
};

// The button that leaves a level wears the map's icon where it leads there.
class CancelButton final : public Behaviour {
public:
    Ref<UiImage> ButtonIcon;
    RefOrNone<UiImage> ButtonBackground;
    FIELDS(Behaviour, ButtonIcon, ButtonBackground)

protected:
    void whenCreated() override;
};
