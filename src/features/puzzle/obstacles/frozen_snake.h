// A snake in a block of ice. Each snake that starts to leave the board breaks one layer; after the last one
// it is a snake like any other.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "engine/render/scene_text.h"
#include "features/puzzle/obstacles/obstacle_effects.h"
#include "features/puzzle/snakes/snake_controller.h"

class FrozenSnakeController final : public SnakeController {
public:
    Ref<SplineMesh> IceBody;
    Ref<SceneObject> IceHead;
    Ref<SplinePositioner> IceBadge;  // bears the counter
    Ref<SceneText> IceCounter;
    SoundClips IceEmphasizeClips;  // for a touch
    std::shared_ptr<SoundAsset> IceBreakSound;
    FIELDS(SnakeController, IceBody, IceHead, IceBadge, IceCounter, IceEmphasizeClips, IceBreakSound)

    void BreakIce();
    std::int32_t IceAmount() const { return iceAmount_; }

    void Setup(std::shared_ptr<::SnakeConfig> config) override;
    void TryMovingForward(bool doWiggle) override;
    void SetupSkin(SkinEnum skinValue) override;
    void TouchSnake(Vector3 hitPoint) override;

private:
    double iceBegins(std::int32_t layers) const;  // on the body; it recedes towards the head
    void gleam();
    void knockBadge();
    void showBreak(Vector3 place) const;
    void thaw();

    std::int32_t iceAmount_ = 0, allIce_ = 1;
    bool isFrozen_ = true;
    Tween gleaming_;
};

struct FrozenBreakSystem final : ReactiveSystem<CoilvaneEntity> {
    FrozenBreakSystem();
    static void breakOneLayerOfAll();

    void Execute(Entities snakes) override;
};
