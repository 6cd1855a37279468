/*
 * Carries an object from being dragged to being thrown away, in steps joined by flags on entities.
 * Once the player's level allows it, picking up a deletable object marks it with isDeleteObject,
 * which the drop code reads when the object lands on the spawn button. That opens the confirmation
 * popup, whose button only requests the deletion; a separate system then removes the object.
 */
#include "taptobuild/objects/deletion.h"

#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

// Negative below the unlock level, 0 on it and positive above: with an unlock at 5, level 4 gives
// -1 and level 7 gives 2.
static int levelsSinceUnlock() { return playerLevel() - Configs::TapToBuild->ObjectDeletionUnlockLevel; }

namespace {

struct ObjectDeletionUnlockSystem final : UnfilteredReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    ObjectDeletionUnlockSystem() : UnfilteredReactiveSystem(mode(), {M::PlayerLevel().Added()}) {}
    // Strictly above the unlock level, so on that very level the flag starts off and Trigger can
    // still announce the feature.
    void Initialize() override { mode().isObjectDeletionEnabled(levelsSinceUnlock() > 0); }

    void Trigger() override {
        if (levelsSinceUnlock() != 0 || mode().isObjectDeletionEnabled()) return;
        mode().isObjectDeletionEnabled(true);
        if (mode().isObjectDeletionTutorialSeen()) return;
        // The seen flag is set together with the popup, not when the window is queued, so a window
        // that never opens doesn't count as seen.
        announcements().window([] {
            CreateGamePopup("ObjectDeletionTutorialPopup");
            mode().isObjectDeletionTutorialSeen(true);
        });
    }
};

struct ActivateObjectDeletionSystem final : ReactiveSystem<TapToBuildEntity> {
    ActivateObjectDeletionSystem() : ReactiveSystem(mode(), {M::DraggedBoardObject().Added()}) {}

    // A worker's activation is left out, so that only the player's own drags can lead to a
    // deletion.
    bool Filter(TapToBuildEntity& object) override {
        return object.isDraggedBoardObject() && object.isDeletable() && !object.isActivatedByWorker();
    }
    void Execute(Entities dragged) override {
        // Reads the level itself and not the enabled flag. The mark set here lasts until
        // DroppedObjectSystem clears it after landing.
        if (levelsSinceUnlock() < 0) return;
        for (TapToBuildEntity& object : dragged) object.isDeleteObject(true);
    }
};

struct DeleteBoardObjectSystem final : ReactiveSystem<TapToBuildEntity> {
    DeleteBoardObjectSystem() : ReactiveSystem(mode(), {M::RequestedBoardObjectDeletion().Added()}) {}

    // An object already destroyed has given up its board position, which removeWithPoof needs.
    bool Filter(TapToBuildEntity& object) override {
        return object.isRequestedBoardObjectDeletion() && !object.isDestroyed();
    }
    void Execute(Entities objects) override {
        for (TapToBuildEntity& object : objects) {
            playSound(configOf(object).DeletionAudio);
            removeWithPoof(object);
        }
    }
};

}  // namespace

ObjectDeletionFeature::ObjectDeletionFeature() {
    Add<StoredValue>(mode(), M::ObjectDeletionTutorialSeen(), "ObjectDeletionTutorialSeen");
    Add<ObjectDeletionUnlockSystem>();
    Add<ActivateObjectDeletionSystem>();
    Add<DeleteBoardObjectSystem>();
}

// Keeps the id, not a pointer, because the object may vanish while the popup is open. Confirm
// looks it up again and, if it has gone, merely closes.
void ObjectDeletionConfirmationPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const int id = entity.objectToDelete().Value;
    if (const TapToBuildEntity* object = GetEntityWithEntityId(mode(), id))
        ObjectImage->sprite(configOf(*object).sprite());
    on(*CancelButton, [this] { Close(); });
    on(*ConfirmButton, [this, id] {
        if (TapToBuildEntity* object = GetEntityWithEntityId(mode(), id))
            object->isRequestedBoardObjectDeletion(true);
        Close();
    });
}

}  // namespace TapToBuild
