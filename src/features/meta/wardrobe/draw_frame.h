// The frame that jumps from skin to skin while one of them is drawn, and sparkles around the one that is won.
#pragma once

#include "engine/canvas/ui_group.h"
#include "engine/render/particles.h"
#include "engine/scene/tween.h"

class SkinDrawFrame final : public Behaviour {
public:
    Ref<UiGroup> Group;
    Ref<ParticleEmitter> Sparks;
    FIELDS(Behaviour, Group, Sparks)

    void jumpTo(const SceneObject& cell);
    void celebrate();
    void vanish();

protected:
    void eachLateStep() override;

private:
    Ref<const SceneObject> cell_;
    Tween motion_;
};
