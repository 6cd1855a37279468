// What stands around the board while a level is played: its number, the purse, the limits.
#pragma once

#include "components/game_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "ecs/systems.h"
#include "engine/canvas/text_box.h"
#include "ui/screens/game_ui_view.h"

// The base of the displays of all kinds of levels.
class CoilvaneGameUiView : public DefaultGameUiView {
public:
    CoilvaneGameUiView() { IsAffectedByDefaultGameUiBlockers = false; }
    FIELDS(DefaultGameUiView)

protected:
    // One that comes and goes with a motion of its own gives that here.
    virtual std::function<void()> Transition() { return {}; }
    void UpdateVisible() override;
};

class CurrentLevelView final : public Behaviour, public IAnyCompletedLevelsListener {
public:
    Ref<TextBox> Label;
    void OnAnyCompletedLevels(GameEntity&, std::int32_t) override { show(); }
    FIELDS(Behaviour, Label)

protected:
    void whenEnabled() override;
    void whenDisabled() override { listener_.destroy(); }

private:
    void show();
    ListenerEntity<GameEntity> listener_;
};

class DefaultGameUiFeature final : public Feature {
public:
    DefaultGameUiFeature();
};

// Confetti for a won level; gone when it has come down.
class LevelCompleteParticlesView final : public ZunderView {
public:
    float Duration = 4;  // seconds
    void Link(Contexts& contexts, GameEntity& entity) override;
    FIELDS(ZunderView, Duration)
};
