/*
 * Gives each element of a level its own entity and passes the hand's touches on to the element.
 * LevelView links the elements below it, collects the box around their positions and publishes it
 * as the level's bounds, which the camera and background listen for. Its content check pairs locks
 * with keys.
 */
#include "features/meta/grabber/level_view.h"

#include "engine/base/format.h"
#include "features/meta/grabber/grabber_rules.h"
#include "features/meta/grabber/items.h"
#include "features/meta/grabber/obstacles.h"

namespace Grabber {

// The player names what it holds by this id. TapToBuild numbers entities in the same way while it runs.
void GameElementView::SetupEntity(GameEntity& entity) {
    entity.isGrabberEntity(true);
    // Together with the mark above, this is what GrabberService::CleanUp looks for.
    entity.isCleanUpWithLevel(true);
    entity.ReplaceEntityId(entity.creationIndex());
}

void GameElementView::OnCollisionEnter(const Contact2D& contact) {
    // Triggers come through here too. Contacts with anything but the hand, or while no entity is
    // linked, are dropped.
    if (LinkedEntity() && contact.other->object().tag() == HandTag) whenTouched(*LinkedEntity());
}

void LevelView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    const std::vector<GameElementView*> elements = object().allBelow<GameElementView>();
    // Starts from the first element, not from zero, or the origin would stretch the box: heights 5
    // and 9 must give 5 to 9.
    Vector3 low = elements.empty() ? Vector3() : elements.front()->object().position(), high = low;
    for (GameElementView* view : elements) {
        GameEntity& element = game().CreateEntity();
        view->Link(contexts, element);
        element.AddView(view);
        view->SetupEntity(element);
        low = lowest(low, view->object().position());
        high = highest(high, view->object().position());
    }
    game().ReplaceLevelBounds(Box::between(low, high));
}

std::vector<std::string> LevelView::faults() const {
    std::vector<std::string> faults;
    const std::vector<KeyView*> keys = object().allBelow<KeyView>(true);
    for (const LockView* lock : object().allBelow<LockView>(true)) {
        // Locks 1 and 3 with keys 1 and 2 report lock 3; the spare key is no fault.
        if (std::ranges::find(keys, lock->number(), &KeyView::number) == keys.end())
            faults.push_back("lock " + toText(lock->number()) + " has no key");
    }
    return faults;
}

}  // namespace Grabber
