// What the pause button opens over the resting game: go on, settings, and what else the player may want.
//
// It closes when the pause ends or a round starts, whoever sees to that.
#pragma once

#include "components/game_state_listeners.h"
#include "ecs/listener_entity.h"
#include "ui/modal/modal_ui_screen.h"

class MainMenuView final : public ModalUiScreen,
                           public IModalDelegate,
                           public IAnyStartRoundListener,
                           public IAnyPauseRemovedListener {
public:
    Ref<UiButton> PlayButton;
    Ref<UiButtonBase> SettingsButton, RateButton, NoAdsButton, InstagramButton;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override;
    void OnAnyStartRound(GameStateEntity&) override { Close(); }
    void OnAnyPauseRemoved(GameStateEntity&) override { Close(); }

    FIELDS(ModalUiScreen, PlayButton, SettingsButton, RateButton, NoAdsButton, InstagramButton)

protected:
    Delegate<> withoutWayBack() override { return {this, &MainMenuView::play}; }

private:
    void play();
    void OnSettingsButton(UiButtonBase&);
    void OnRateButton(UiButtonBase&);
    void OnNoAdsButton(UiButtonBase&);
    void OnInstagramButton(UiButtonBase&);
    void OnAdsDisabledChanged(bool);

    ListenerEntity<GameStateEntity> listener_;
    Tween pulse_;
};
