/*
 * Carries the player's switches for vibration and sound over to the device. Both systems apply the
 * present state when they initialize and follow each change after that: haptics by an event of the
 * service, sound by a reaction to the Muted component.
 */
#include "app/settings_sync.h"

#include "components/audio.h"
#include "device/vibrator.h"
#include "ecs/reactive_system.h"
#include "engine/sound/sound.h"
#include "framework/services/taptic_feedback_service.h"

class SyncHapticsSettingsSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    void Initialize() override {
        TapticFeedbackService& service = TapticFeedbackService::Instance();
        service.VibrationStateChanged += {this, &SyncHapticsSettingsSystem::OnChanged};
        Vibrator::enabled(service.VibrationEnabled());
    }
    // The service is a singleton reached from elsewhere too, so the handler must be taken off
    // before this system goes.
    void TearDown() override {
        TapticFeedbackService::Instance().VibrationStateChanged -=
            {this, &SyncHapticsSettingsSystem::OnChanged};
    }

private:
    void OnChanged(bool isEnabled) { Vibrator::enabled(isEnabled); }
};

class SyncAudioMutedSettingsSystem final : public UnfilteredReactiveSystem<AudioEntity>,
                                           public IInitializeSystem {
public:
    explicit SyncAudioMutedSettingsSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.audio, {AudioMatcher::Muted().AddedOrRemoved()}),
          audio_(contexts.audio) {}
    // A reaction needs a change to fire; this call sets the volume for a mute state that was there
    // before.
    void Initialize() override { Trigger(); }

protected:
    void Trigger() override { Speaker::volume(audio_.isMuted() ? 0 : 1); }

private:
    AudioContext& audio_;
};

SettingsFeature::SettingsFeature(Contexts& contexts) {
    Add<SyncHapticsSettingsSystem>();
    Add<SyncAudioMutedSettingsSystem>(contexts);
}
