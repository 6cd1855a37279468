#include "taptobuild/objects/sparkles.h"

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

// A new object gets its view first.
class CreateSparkleSystem final : public ReactiveSystem<TapToBuildEntity>, public ITearDownSystem {
public:
    explicit CreateSparkleSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {TapToBuildMatcher::Sparkle().Added()}), game_(game) {}
    void TearDown() override { later_.kill(); }

protected:
    bool Filter(TapToBuildEntity& object) override { return object.showSparkle(); }
    void Execute(Entities objects) override {
        for (TapToBuildEntity& object : objects)
            later_.after(0.1f, [this, handle = EntityHandle(object)] { sparkle(handle); });
    }

private:
    void sparkle(const EntityHandle& object) {
        if (!object || !object->hasView() || object->isDestroyed()) return;
        GameEntity& effect = Contexts::sharedInstance().game.CreateEntity();
        effect.AddAsset("VFX/TapToBuild SparkleAreaWhite");
        effect.AddParent(object->view().Value);
        CreateLinkEntity(game_, effect);
        object->showSparkle(false);
    }

    TapToBuildContext& game_;
    DelayedCalls later_;
};

SparkleFeature::SparkleFeature(Contexts& contexts) { Add<CreateSparkleSystem>(contexts.tapToBuild); }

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
