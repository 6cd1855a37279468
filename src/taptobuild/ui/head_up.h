// What stands around the board: counters, the entries of the mode's features, and their markers.
#pragma once

#include "components/app_listeners.h"
#include "taptobuild/ui/mode_views.h"
#include "ui/screens/game_ui_view.h"

namespace TapToBuild {

// Makes way for every popup and screen of the mode, whatever hides the snake game's interface.
class TapToBuildGameUiView final : public GameUiView, public IAnyModalStackListener {
public:
    FIELDS(GameUiView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;
    void OnAnyModalStack(AppEntity&, ModalCategory,
                         const std::shared_ptr<std::vector<GameEntity*>>&) override {
        UpdateVisible();
    }

protected:
    bool IsVisible() const override;

private:
    ListenerEntity<AppEntity> listener_;
};

// Something whose Content is seen while a rule holds, and takes no room in its row or column otherwise. The
// rule is asked once a frame while the mode runs, so it must be cheap.
class ConditionalView : public IndependentView {
public:
    Ref<SceneObject> Content;
    FIELDS(IndependentView, Content)

protected:
    virtual bool isShown() const = 0;
    virtual void refresh() {}  // each frame in which it is shown
    void whenEnabled() override { eachLateStep(); }
    void eachLateStep() final;
};

// The entry of a feature. Its template extends HeadUpEntry.
class HeadUpButton : public ConditionalView {
public:
    Ref<UiButtonBase> Button;
    FIELDS(ConditionalView, Button)

protected:
    virtual void OnClick() = 0;
    void whenCreated() override;
};

// The back key does the same while the button is there.
class ExitButton final : public IndependentView {
public:
    Ref<UiButtonBase> Button;
    FIELDS(IndependentView, Button)

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void leave();
};

class SettingsButton final : public IndependentView {
public:
    Ref<UiButtonBase> Button;
    FIELDS(IndependentView, Button)

protected:
    void whenCreated() override;
};

// Fills the strip that a notch takes from the top of the screen.
class UiHeaderView final : public IndependentAppListenerView, public IAnySafeAreaListener {
public:
    FIELDS(IndependentAppListenerView)
    void OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t, std::int32_t, std::int32_t) override;

protected:
    void whenCreated() override;
};

}  // namespace TapToBuild
