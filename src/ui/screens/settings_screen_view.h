// Sound, vibration, purchases, a rating, and whatever else features add to the list.
#pragma once

#include "components/audio_listeners.h"
#include "ecs/listener_entity.h"
#include "framework/loading/feature_service.h"
#include "ui/controls/ui_switch.h"
#include "ui/modal/modal_ui_screen.h"

// Keeps a modal settings screen whose sound switch follows the audio state. The two muted
// callbacks turn that state round: when a mute appears the switch goes off, and when it is removed
// the switch goes on, so the switch is right whoever changed the sound. Sections from other
// features are held beside the built-in rows, and the screen owns them through unique pointers, so
// they can't outlive it.
class SettingsScreenView final : public ModalUiScreen,
                                 public IModalDelegate,
                                 public IAnyMutedListener,
                                 public IAnyMutedRemovedListener {
public:
    Ref<UiButtonBase> SoundButton, VibrationButton, RestorePurchasesButton, RateButton;
    Ref<UiSwitch> SoundSwitch, VibrationSwitch;
    Ref<UiLabel> AppVersionLabel;
    Ref<ColumnLayout> SectionContent;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void Hide(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override;
    void OnAnyMuted(AudioEntity&) override { SoundSwitch->SetIsToggled(false, true); }
    void OnAnyMutedRemoved(AudioEntity&) override { SoundSwitch->SetIsToggled(true, true); }

    FIELDS(ModalUiScreen, SoundButton, VibrationButton, RestorePurchasesButton, RateButton, SoundSwitch,
           VibrationSwitch, AppVersionLabel, SectionContent)

protected:
    TweenSequence motionTo(ModalState state) override;

private:
    void slideRowsIn(TweenSequence& motion);
    void removeSections();
    void OnSoundButton(UiButtonBase&);
    void OnVibrationButton(UiButtonBase&);
    void OnRestorePurchasesButton(UiButtonBase&);
    void OnRateButton(UiButtonBase&);

    // An entity of the audio context, since muting is kept there and not in the game context.
    ListenerEntity<AudioEntity> listener_;
    std::vector<std::unique_ptr<IFeatureSettingsView>> sections_;
};
