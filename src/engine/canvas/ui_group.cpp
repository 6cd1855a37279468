/*
 * Climbs from the object to its root; one enabled group with interactable_ off forbids controls,
 * disabled groups don't count.
 */
#include "engine/canvas/ui_group.h"

bool UiGroup::allowsControls(const SceneObject& object) {
    for (const SceneObject* each = &object; each; each = each->parent()) {
        const auto* group = each->get<UiGroup>();
        if (group && group->enabled() && !group->interactable_) return false;
    }
    return true;
}
