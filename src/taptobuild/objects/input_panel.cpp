/*
 * Turns pointer events into flags on entities. A press selects an object or remembers a bare tile;
 * then either eachStep activates the selection repeatedly while it is held, or the release
 * activates it once, or a drag takes it over. Without a dragged object the same movement scrolls
 * the board. Every way out of a press goes through letGo, so no selection outlives its press.
 */
#include "taptobuild/objects/input_panel.h"

#include "components/game.h"
#include "components/input.h"
#include "components/tap_to_build.h"
#include "engine/canvas/user_input.h"
#include "engine/render/camera.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/board_input.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

static const ViewCamera& camera() { return *game().camera().Value; }

bool InputPanelView::accepts(const PointerEvent& event) {
    return event.pointer < 1 && isModeRunning() && input().hasTapToBuildInputState();
}

void InputPanelView::OnPointerDown(const PointerEvent& event) {
    if (!accepts(event)) return;
    // Clears what an earlier press may have left, before a new object is selected.
    letGo();
    hasActivated_ = false;
    holdDelay_ = Configs::TapToBuildEffects->InitialTapAndHoldDelay;
    if (!mode().hasLoadedBoard()) return;
    TapToBuildEntity* pressed = pressAt(event.position);
    // Leaving here keeps the object unselected, so neither a hold nor the release can activate it.
    if (!pressed || isHasty(*pressed)) return;
    pressed->isInputSelected(true);
    tapped_ = *pressed;
    if (pressed->hasBoardPosition()) tappedCell_ = pressed->boardPosition().Value;
}

// A finger that goes on tapping starts no video among the crates that it empties, nor does it open the bubble
// of the building that it has just merged.
bool InputPanelView::isHasty(const TapToBuildEntity& pressed) const {
    constexpr double RestSeconds = 0.5;
    if (Clock::unscaledTime() - releasedAt_ >= RestSeconds) return false;
    // Only a building at the end of its chain counts as having a bubble; one that can still merge
    // is tapped on without a pause.
    const bool hasBubble = pressed.hasIdleTimer() && !findMerge(pressed.objectId().Value);
    // An empty handle means that the object tapped last is gone. If a stack on cell (2,3) has just
    // merged into a building there, the handle is empty and the cell is the same, so the press is
    // ignored until half a second has passed since the last release.
    return pressed.hasPremiumCrate() ||
           (hasBubble && !tapped_ && pressed.boardPosition().Value == tappedCell_);
}

// What is pressed waits for what the finger does next: it may be about to scroll.
TapToBuildEntity* InputPanelView::pressAt(Vector2 pixel) {
    const Vector2 point = camera().screenToWorld(pixel).xy();
    const Vector2Int cell = GridService::WorldToGrid(point);
    const bool isOpen = GridService::IsLegalGridArea(areaAt(cell)) &&
                        !GridService::IsBoardPositionLocked(cell) && !GridService::IsBoardPositionVine(cell);
    // A locked or overgrown cell skips this block, so that a button lying over it can still be
    // pressed. On an open cell the object comes first, then the tile; on water the object is
    // passed over in favour of the tile.
    if (isOpen) {
        TapToBuildEntity* object = GridService::GetEntityForBoardPosition(cell);
        if (object && !GridService::IsTileWater(cell)) return object;
        if (TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell)) {
            pressedTile_ = *tile;
            return nullptr;
        }
    }
    for (TapToBuildEntity& button : mode().GetGroup(TapToBuildMatcher::BoardButton()).GetEntities()) {
        if (!button.isObscured() && button.boardButton().Area.contains(point)) return &button;
    }
    return nullptr;
}

void InputPanelView::OnPointerUp(const PointerEvent& event) {
    if (!accepts(event)) return;
    releasedAt_ = Clock::unscaledTime();
    TapToBuildEntity* selected = mode().inputSelectedEntity();
    // A hold that has already activated the object must not do so once more on release. The flags
    // are raised before letGo, which forgets both the object and the tile.
    if (selected && !hasActivated_) selected->isActivatedBoardObject(true);
    if (pressedTile_) pressedTile_->isActivatedTileObject(true);
    letGo();
}

// What is in flight already can't be caught: it may be on its way into a stack.
void InputPanelView::OnBeginDrag(const PointerEvent& event) {
    if (!accepts(event)) return;
    // Read before letGo clears it. Clearing the selection here stops the hold and keeps the
    // release after a drag from counting as a tap.
    TapToBuildEntity* selected = mode().inputSelectedEntity();
    letGo();
    if (!selected || !selected->isDraggable() || selected->isFlying() || mode().isDraggedBoardObject())
        return;
    playSound(Configs::TapToBuildEffects->BoardObjectPickAudio);
    selected->isDraggedBoardObject(true);
    selected->isFlying(true);
}

void InputPanelView::OnDrag(const PointerEvent& event) {
    if (!accepts(event) || !isAllowed(InputState::Drag) || !mode().hasLoadedBoard()) return;
    const Vector2 movement = event.movement * UiService::DevicePixelsToPoints(camera(), 1);
    TapToBuildEntity* dragged = mode().draggedBoardObjectEntity();
    // The scroll runs against the finger, so that the board goes along with it.
    if (!dragged) return scrollBy(-movement.y);
    dragged->ReplaceTapToBuildPosition3(dragged->tapToBuildPosition3().Value + movement);
    if (playerLevel() >= Configs::TapToBuild->ObjectDeletionUnlockLevel) scrollAtEdges(*dragged);
}

// Unlike the other events this one doesn't ask whether the mode is running, so a drag can end even
// after input has been closed.
void InputPanelView::OnEndDrag(const PointerEvent& event) {
    if (event.pointer < 1) drop();
}

void InputPanelView::drop() {
    if (TapToBuildEntity* dragged = mode().draggedBoardObjectEntity()) dragged->isDroppedBoardObject(true);
}

// The height of the board with its margins, less what the screen shows above the banner. If the
// rows come to 14 units and 10 are visible, 4 can be scrolled; a board of 8 gives 0, which also
// keeps the range valid for the clamp in scrollBy.
float InputPanelView::scrollLimit() {
    const ScriptableTapToBuildBoardConfig& board = *Configs::TapToBuildBoard;
    const float rows =
        board.GridBottomOffset + float(mode().loadedBoard().Value->Height) + board.GridTopOffset;
    const float visible =
        UiService::DevicePixelsToPoints(camera(), camera().pixelArea().height - BannerPixels);
    return std::max(GridService::GridOffsetToWorld(rows) - visible, 0.f);
}

void InputPanelView::scrollBy(float points) {
    mode().ReplaceCameraScroll(std::clamp(mode().cameraScroll().Value + points, 0.f, scrollLimit()));
}

// A nudge runs to its end: one that each frame's drag began anew would never get going.
void InputPanelView::scrollAtEdges(const TapToBuildEntity& dragged) {
    constexpr float EdgePixels = 250, Step = 0.25f;
    const float y = camera().worldToScreen(dragged.tapToBuildPosition3().Value).y;
    // On a screen 2000 pixels high, an object at 200 scrolls down by a quarter, one at 1800
    // scrolls up, and one at 1000 stays.
    const float step = y <= EdgePixels ? -Step : y >= camera().pixelArea().height - EdgePixels ? Step : 0;
    const float scrolled = mode().cameraScroll().Value + step;
    // A step that would pass either end isn't begun at all, rather than cut short, since the
    // object would otherwise move on while the board stood still.
    if (step == 0 || autoScroll_.isActive() || scrolled < 0 || scrolled > scrollLimit()) return;
    // The object is looked up anew on each call, because it may be dropped while the nudge is
    // running. It moves together with the camera, so that it stays under the finger.
    autoScroll_ = Tween::value<float>(this, 0, step, 0.1f, [](float points) {
        TapToBuildEntity* held = mode().draggedBoardObjectEntity();
        if (!held || !isModeRunning() || !mode().hasLoadedBoard()) return;
        scrollBy(points);
        held->ReplaceTapToBuildPosition3(held->tapToBuildPosition3().Value + Up * points);
    });
}

void InputPanelView::eachStep() {
    if (!isModeRunning() || !input().hasTapToBuildInputState()) return;
    // A window that has become taller leaves less to scroll.
    if (mode().hasLoadedBoard() && mode().hasCameraScroll() && mode().cameraScroll().Value > scrollLimit())
        scrollBy(0);
    if (TapToBuildEntity* selected = mode().inputSelectedEntity()) hold(*selected);
    if (UserInput::touches() > 0) return;
    // The end of a press may never be told, as when the game goes to the background.
    letGo();
    drop();
}

// Counts down to the next activation. The first wait was set by OnPointerDown; each later one is
// the interval through the divider, so 0.2 seconds with a divider of 2 gives 0.1. A divider that
// is missing, zero or negative counts as 1, which avoids a division by zero.
void InputPanelView::hold(TapToBuildEntity& selected) {
    if (selected.isDestroyed()) return clearSelection();
    holdDelay_ -= Clock::delta();
    if (holdDelay_ > 0) return;
    hasActivated_ = true;
    selected.isActivatedBoardObject(true);
    const float divider = mode().hasTapFrequencyDivider() ? mode().tapFrequencyDivider().Value : 1;
    holdDelay_ = Configs::TapToBuildEffects->TapAndHoldInterval / (divider > 0 ? divider : 1);
}

void InputPanelView::letGo() {
    clearSelection();
    pressedTile_ = {};
}

void InputPanelView::whenDisabled() { letGo(); }

}  // namespace TapToBuild
