// Help for a level that won't come out: a hint, which begins it anew and stays with it until it is won, and
// the way past it. Both are paid with a video. They stand below the board once the player knows the game
// and tries a level again.
#pragma once

#include "components/game.h"
#include "components/game_listeners.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "features/level_popups/choice_popup.h"
#include "ui/bottom_ui_view.h"

class LevelHintFeature final : public Feature {
public:
    explicit LevelHintFeature(Contexts& contexts);
};

// A hint is stored exactly as long as it lasts.
class LevelHintUserDataSystem final : public UnfilteredReactiveSystem<GameEntity>,
                                      public IInitializeSystem,
                                      public ITearDownSystem {
public:
    explicit LevelHintUserDataSystem(Contexts& contexts);
    void Initialize() override;
    void TearDown() override;

protected:
    void Trigger() override;

private:
    void load();
    Contexts& contexts_;
};

// It belongs to one level, told by the number of those won before.
class RemoveLevelHintSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit RemoveLevelHintSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    Contexts& contexts_;
};

class LevelHelpView final : public BottomUiView,
                            public IAnyLevelTypeListener,
                            public IAnyLevelHintListener,
                            public IAnyLevelHintRemovedListener {
public:
    Ref<UiButtonBase> HintButton, SkipButton;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void OnAnyLevelType(GameEntity&, const std::string&) override { UpdateVisible(); }
    void OnAnyLevelHint(GameEntity&, std::int32_t) override { HintButton->IsEnabled(false); }
    void OnAnyLevelHintRemoved(GameEntity&) override { HintButton->IsEnabled(true); }

    FIELDS(BottomUiView, HintButton, SkipButton)

protected:
    std::int32_t minLevel() const override;
    bool IsVisible() const override;

private:
    void OnHint(UiButtonBase& button);
    void OnSkip(UiButtonBase& button);
};

class SkipLevelPopupView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> SkipButton;
    FIELDS(ChoicePopupView, SkipButton)

    void AddListeners() override;

private:
    void skip();
};
