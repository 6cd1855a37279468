#include "taptobuild/objects/sparkles.h"

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

namespace {

// A new object gets its view first.
struct CreateSparkleSystem final : ReactiveSystem<TapToBuildEntity> {
    CreateSparkleSystem() : ReactiveSystem(mode(), {TapToBuildMatcher::Sparkle().Added()}) {}

    void Execute(Entities objects) override {
        for (TapToBuildEntity& object : objects)
            whileOpen().after(0.1f, [handle = EntityHandle(object)] { sparkle(handle); });
    }

private:
    static void sparkle(const EntityHandle& object) {
        if (!object || !object->hasView() || object->isDestroyed()) return;
        GameEntity& effect = game().CreateEntity();
        effect.AddAsset("VFX/TapToBuild SparkleAreaWhite");
        effect.AddParent(object->view().Value);
        CreateLinkEntity(effect);
        object->showSparkle(false);
    }
};

}  // namespace

SparkleFeature::SparkleFeature() { Add<CreateSparkleSystem>(); }

void SparkleEffect::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    objectView_ = object().parent() ? object().parent()->getAbove<ZunderView>() : nullptr;
    if (!objectView_ || !objectView_->LinkedEntity()) return Close();
    objectView_->LinkedEntity()->AddActivatedBoardObjectListener(*this);
    objectView_->LinkedEntity()->AddFlyingListener(*this);
    callLater(this, Duration, [this] { Close(); }).realTime();
}

// It may go with the view that it stands on, and then takes its entities along.
void SparkleEffect::Unlink() {
    if (TapToBuildEntity* shown = objectView_ ? objectView_->LinkedEntity() : nullptr) {
        shown->RemoveActivatedBoardObjectListener(*this);
        shown->RemoveFlyingListener(*this);
    }
    objectView_ = nullptr;
    if (LinkedEntity()) LinkedEntity()->isDestroyed(true);
    Close();
    ZunderView::Unlink();
}

}  // namespace TapToBuild
