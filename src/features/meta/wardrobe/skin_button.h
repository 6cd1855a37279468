// The way into the wardrobe. Its marker hops while a skin is new or one can be afforded.
#pragma once

#include "components/game_listeners.h"
#include "ui/controls/ui_button.h"
#include "ui/views/listener_views.h"

// Holds the marker's state and turns game events into refreshes. New or removed unseen themes
// touch only the marker; a change of level, from either of the two level listeners, touches only
// the visibility.
class SkinButton final : public ZunderListenerView,
                         public IAnyUnseenThemesListener,
                         public IAnyUnseenThemesRemovedListener,
                         public IAnyCurrentLevelListener,
                         public IAnySagaCurrentLevelListener {
public:
    Ref<UiButtonBase> Button;
    UiAnimations Animations;
    FIELDS(Behaviour, Button, Animations)

    void OnAnyUnseenThemes(GameEntity&, const std::string&) override { updateNotification(); }
    void OnAnyUnseenThemesRemoved(GameEntity&) override { updateNotification(); }
    void OnAnyCurrentLevel(GameEntity&, std::int32_t) override { updateVisibility(); }
    void OnAnySagaCurrentLevel(GameEntity&, std::int32_t) override { updateVisibility(); }

protected:
    void AddListeners(Contexts& contexts, GameEntity& listener) override;
    void whenStarted() override { updateVisibility(); }
    // Brings the marker in line each time the object is switched on, whatever happened to the
    // themes meanwhile.
    void whenEnabled() override { updateNotification(); }
    void whenDestroyed() override;

private:
    void OnBalanceChanged(const std::string& id, std::int32_t balance);
    void updateVisibility();
    void updateNotification();

    // Kept between events because updateNotification also runs for themes, when no balance is at
    // hand.
    bool isAnySkinReadyToBuy_ = false;
};
