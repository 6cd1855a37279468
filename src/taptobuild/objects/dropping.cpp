/*
 * Settles a dropped object on a cell. DroppedObjectSystem first takes the object off the map, land
 * chooses the cell and clears it if need be, and place enters the object there and starts the
 * slide. The old cell, origin, is the fallback throughout: it has just been vacated, and others
 * move only when the object gets its target. The delete mark set during the drag is read in land
 * and cleared afterwards.
 */
#include "taptobuild/objects/dropping.h"

#include "ecs/contexts.h"
#include "framework/text/localization.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/floating_texts.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

// Claims the cells at once and lets the picture follow in 0.3 seconds. The object must have left
// its former position before.
static void place(TapToBuildEntity& object, Vector2Int cell) {
    object.AddBoardPositionWithMap(cell);
    TweenService::Move(object, cell, 0.3f);
}

static bool isOverBin(const TapToBuildEntity& object) {
    const TapToBuildEntity* button = findSpawnButton();
    return button && button->boardButton().Area.contains(object.tapToBuildPosition3().Value.xy());
}

// None when the area can't be had. An object in flight keeps its cell: it may be on its way into a stack.
static std::optional<std::vector<TapToBuildEntity*>> whoMustMakeRoom(RectInt area) {
    // An empty optional means the area is refused. A free area gives an empty list instead, which
    // pushAside accepts without moving anything.
    if (!GridService::IsInteractableGridArea(area) || !GridService::IsSameElevation(area)) return {};
    const AreaContents contents = GridService::GetEntitiesInArea(area);
    if (!contents.allDraggable ||
        std::ranges::any_of(contents.objects, [](auto* each) { return each->isFlying(); }))
        return {};
    return contents.objects;
}

// All of them find a place or none moves. The plan is made by reserving cells in the map.
static bool pushAside(const std::vector<TapToBuildEntity*>& others, const TapToBuildEntity& object,
                      Vector2Int target) {
    struct Placement {
        TapToBuildEntity* object;
        Vector2Int cell;
    };
    // Planning writes to the live map so that each search sees the cells already promised. The
    // copy undoes this before any object really moves.
    const std::vector<std::int32_t> before = *mode().inputMap().Value;
    // Reserved first, so that none of the others is sent to a cell the dropped object will cover.
    GridService::AddBoardEntity(object, target);
    std::vector<Placement> plan;
    for (TapToBuildEntity* other : others) {
        const auto cell =
            GridService::TryGetNearestEmptyGridPosition(other->boardPosition().Value, configOf(*other).Size);
        // Leaves the plan shorter than the list, which the size check below takes as failure: if
        // the second of three finds no place, 1 < 3 and nobody moves.
        if (!cell) break;
        GridService::AddBoardEntity(*other, *cell);
        plan.push_back({other, *cell});
    }
    *mode().inputMap().Value = before;
    if (plan.size() < others.size()) return false;

    // All leave the map before the first takes its new cell, so no clearing can run after a
    // placement.
    for (const Placement& step : plan) step.object->RemoveBoardPositionWithMap();
    for (const Placement& step : plan) place(*step.object, step.cell);
    return true;
}

// Clears the way, or asks about throwing the object away, and tells the cell that it gets.
static Vector2Int land(TapToBuildEntity& object, Vector2Int origin) {
    const Vector2Int target = GridService::WorldToGrid(object.tapToBuildPosition3().Value);
    const Vector2Int size = configOf(object).Size;
    if (target == origin) return origin;
    // An area that could be had but not cleared sends the object home, not to the nearest free
    // cell.
    if (const auto others = whoMustMakeRoom(areaAt(target, size)))
        return pushAside(*others, object, target) ? target : origin;
    // Reached only when the cells under the object are refused. The object goes home while the
    // popup asks, and the last building is turned down with a text instead.
    if (object.isDeleteObject() && isOverBin(object)) {
        if (isLastBuilding(object))
            ShowFloatingText(Localization::find("TapToBuild.Idle.LastBuilding"), true);
        else
            CreateGamePopup("ObjectDeletionConfirmationPopupView", true)
                .AddObjectToDelete(object.entityId().Value);
        return origin;
    }
    return GridService::TryGetNearestEmptyGridPosition(target, size).value_or(origin);
}

DroppedObjectSystem::DroppedObjectSystem()
    : ReactiveSystem(mode(), {TapToBuildMatcher::DroppedBoardObject().Added()}) {}

// An object removed during the drag has no board position to start from and is skipped.
bool DroppedObjectSystem::Filter(TapToBuildEntity& object) {
    return object.isDroppedBoardObject() && object.hasBoardPosition() && !object.isDestroyed();
}

void DroppedObjectSystem::Execute(Entities dropped) {
    for (TapToBuildEntity& object : dropped) {
        object.isDraggedBoardObject(false);
        const Vector2Int origin = object.boardPosition().Value;
        object.RemoveBoardPositionWithMap();
        place(object, land(object, origin));
        // Must follow land, which reads the mark to tell whether the bin applies.
        object.isDeleteObject(false);
    }
    playSound(Configs::TapToBuildEffects->BoardObjectDropAudio);
}

}  // namespace TapToBuild
