// Help for a level that won't come out: a hint, which begins it anew and points out snake after snake until
// it is won, and the way past it. Both are paid with a video. They stand below the board once the player
// knows the game and tries a level again.
#pragma once

#include "components/game.h"
#include "components/game_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "ecs/systems.h"
#include "features/flow/popups/choice_popup.h"
#include "ui/screens/bottom_ui_view.h"

class LevelHintFeature final : public Feature {
public:
    LevelHintFeature();
};

class LevelHelpView final : public BottomUiView, public IAnyLevelTypeListener, public IAnyMainMenuListener {
public:
    FIELDS(BottomUiView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity&, const std::string&) override { UpdateVisible(); }
    void OnAnyMainMenu(GameEntity&) override { UpdateVisible(); }

protected:
    std::int32_t minLevel() const override;
    bool IsVisible() const override;
};

// A button of that bar. None of them helps with a level that is lost, or as good as won.
class LevelHelpButton : public BottomUiButton,
                        public IAnyCurrentLevelListener,
                        public IAnyLevelFailedListener,
                        public IAnyLevelFailedRemovedListener {
public:
    FIELDS(BottomUiButton)

    void OnAnyCurrentLevel(GameEntity&, std::int32_t) override { update(); }
    void OnAnyLevelFailed(GameEntity&) override { update(); }
    void OnAnyLevelFailedRemoved(GameEntity&) override { update(); }

protected:
    void whenEnabled() override;
    void whenDisabled() override;

    virtual void listen(GameEntity& listener) = 0;  // to what else canHelp depends on
    virtual bool canHelp() const = 0;
    virtual void OnClick(UiButtonBase& button) = 0;
    void update();

private:
    void press(UiButtonBase& button);

    ListenerEntity<GameEntity> listener_;
};

class LevelHintView final : public LevelHelpButton,
                            public IAnyLevelHintListener,
                            public IAnyLevelHintRemovedListener {
public:
    FIELDS(LevelHelpButton)

    void OnAnyLevelHint(GameEntity&, std::int32_t) override { update(); }
    void OnAnyLevelHintRemoved(GameEntity&) override { update(); }

protected:
    void listen(GameEntity& listener) override;
    bool canHelp() const override;
    void OnClick(UiButtonBase& button) override;
};

class LevelSkipView final : public LevelHelpButton,
                            public IAnyLevelTypeListener,
                            public IAnyLevelTypeRemovedListener {
public:
    FIELDS(LevelHelpButton)

    void OnAnyLevelType(GameEntity&, const std::string&) override { update(); }
    void OnAnyLevelTypeRemoved(GameEntity&) override { update(); }

protected:
    void listen(GameEntity& listener) override;
    bool canHelp() const override;
    void OnClick(UiButtonBase& button) override;
};

// Asks those whose snakes would all come back.
class LevelHintPopupView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> HintButton;
    FIELDS(ChoicePopupView, HintButton)

    void AddListeners() override;
};

class SkipLevelPopupView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> SkipButton;
    FIELDS(ChoicePopupView, SkipButton)

    void AddListeners() override;

private:
    void skip();
};
