// Behaviours that show no entity but hear of the game all the same.
#pragma once

#include "components/audio_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "engine/sound/sound.h"

class ZunderListenerView : public Behaviour {
protected:
    virtual void AddListeners(Contexts& contexts, GameEntity& listener) = 0;
    void whenCreated() override;
    void whenDestroyed() override { listener_.destroy(); }

private:
    ListenerEntity<GameEntity> listener_;
};

// A source of its own that falls silent with the game. What it was playing doesn't come back.
class MuteableAudioSourceView final : public Behaviour,
                                      public IAnyMutedListener,
                                      public IAnyMutedRemovedListener {
public:
    Ref<SoundSource> AudioSource;
    FIELDS(Behaviour, AudioSource)

    void OnAnyMuted(AudioEntity&) override { mute(true); }
    void OnAnyMutedRemoved(AudioEntity&) override { mute(false); }

protected:
    void whenCreated() override;
    void whenDestroyed() override { listener_.destroy(); }

private:
    void mute(bool isMuted);

    ListenerEntity<AudioEntity> listener_;
};
