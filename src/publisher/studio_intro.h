// What a studio may add to the first scene: its logo, and a sound that an animation plays.
#pragma once

#include "engine/scene/behaviour.h"
#include "engine/sound/sound.h"

// Shows the sprite "VimbelResources/StudioLogo" in the picture beside it, or hides where the build has none.
class VimbelStudioLogoHelper final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenStarted() override;
};

class DravinAnimationSound final : public Behaviour {
public:
    void PlaySound();  // unless the server wants silence

    Ref<SoundSource> Source;
    FIELDS(Behaviour, Source)
};
