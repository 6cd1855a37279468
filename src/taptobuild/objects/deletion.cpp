#include "taptobuild/objects/deletion.h"

#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

static int levelsSinceUnlock(TapToBuildContext& game) {
    return game.playerLevel().Value - Configs::TapToBuild->ObjectDeletionUnlockLevel;
}

class ObjectDeletionUnlockSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                         public IInitializeSystem {
public:
    explicit ObjectDeletionUnlockSystem(TapToBuildContext& game)
        : UnfilteredReactiveSystem(game, {M::PlayerLevel().Added()}), game_(game) {}
    void Initialize() override { game_.isObjectDeletionEnabled(levelsSinceUnlock(game_) > 0); }

protected:
    void Trigger() override {
        if (levelsSinceUnlock(game_) != 0 || game_.isObjectDeletionEnabled()) return;
        game_.isObjectDeletionEnabled(true);
        if (game_.isObjectDeletionTutorialSeen()) return;
        announcements().window([&game = game_] {
            CreateGamePopup(game, "ObjectDeletionTutorialPopup");
            game.isObjectDeletionTutorialSeen(true);
        });
    }

private:
    TapToBuildContext& game_;
};

class ActivateObjectDeletionSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit ActivateObjectDeletionSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {M::DraggedBoardObject().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& object) override {
        return object.isDraggedBoardObject() && object.isDeletable() && !object.isActivatedByWorker();
    }
    void Execute(Entities dragged) override {
        if (levelsSinceUnlock(game_) < 0) return;
        for (TapToBuildEntity& object : dragged) object.isDeleteObject(true);
    }

private:
    TapToBuildContext& game_;
};

class DeleteBoardObjectSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit DeleteBoardObjectSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {M::RequestedBoardObjectDeletion().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& object) override {
        return object.isRequestedBoardObjectDeletion() && !object.isDestroyed();
    }
    void Execute(Entities objects) override {
        for (TapToBuildEntity& object : objects) {
            playSound(configOf(game_, object).DeletionAudio);
            removeWithPoof(game_, object);
        }
    }

private:
    TapToBuildContext& game_;
};

ObjectDeletionFeature::ObjectDeletionFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<StoredFlag>(game, M::ObjectDeletionTutorialSeen(), "ObjectDeletionTutorialSeen");
    Add<ObjectDeletionUnlockSystem>(game);
    Add<ActivateObjectDeletionSystem>(game);
    Add<DeleteBoardObjectSystem>(game);
}

void ObjectDeletionConfirmationPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const int id = entity.objectToDelete().Value;
    if (const TapToBuildEntity* object = GetEntityWithEntityId(mode(), id))
        ObjectImage->sprite(configOf(mode(), *object).sprite());
    onGuarded(*CancelButton, [this] { Close(); });
    onGuarded(*ConfirmButton, [this, id] {
        if (TapToBuildEntity* object = GetEntityWithEntityId(mode(), id))
            object->isRequestedBoardObjectDeletion(true);
        Close();
    });
}

}  // namespace TapToBuild
