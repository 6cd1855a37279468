/*
 * Shows the tutorial's steps: a shade over the board, a hand that points at the next thing to
 * touch, and a watcher for the end of each step. A state view sets the background when it links,
 * listens to the board, and calls finish(), which requests the next state and marks its own entity
 * for removal. The background view follows that component and closes when it is removed. The store
 * hand and the level hints work without this chain and follow the store button and the player's
 * level.
 */
#include "taptobuild/tutorial/tutorial_views.h"

#include "components/game.h"
#include "components/tap_to_build.h"
#include "components/tap_to_build_tutorial.h"
#include "engine/render/camera.h"
#include "engine/scene/delayed_call.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

void TutorialBackgroundView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    // The background lives in the tutorial's context, so the listener needs an entity there
    // besides the one this view is linked to. The adjust() below picks up a background that was
    // set before.
    listener_.create(tutorial()).AddAnyBackgroundListener(*this);
    listener_->AddAnyBackgroundRemovedListener(*this);
    adjust();
}

void TutorialBackgroundView::Unlink() {
    listener_.destroy();
    ZunderView::Unlink();
}

void TutorialBackgroundView::adjust() {
    // Both can be missing: the component before the first state view has linked, the entity after
    // this view was unlinked.
    if (!LinkedEntity() || !tutorial().hasBackground()) return;
    const BackgroundComponent& background = tutorial().background();
    // Back to the full cover first, so an unused offset leaves the whole board shaded and no
    // earlier shift remains.
    Background->rect().anchoredPosition({});
    if (!background.IsUsed) return;
    // Half a cell before the row of the offset: an offset of 2 gives 1.5, the border between rows
    // 1 and 2. Only the height on the screen is taken from it.
    const Vector3 edge = GridService::GridToWorld(Vector2{0, background.Offset - 0.5f});
    SceneObject& shade = Background->object();
    shade.position({shade.position().x, game().camera().Value->worldToScreen(edge).y});
}

// The whole board is covered when the player has seen what he has just built.
void TutorialBackgroundView::OnAnyBackground(TapToBuildTutorialEntity&, float, bool isUsed) {
    adjust();
    if (isUsed) return;
    // The strength must be read before the alpha goes to 0, as it is the value that the fade
    // returns to.
    const float shade = Background->color().a;
    Background->alpha(0);
    Tween::fade(Background, shade, 0.35f).delay(1.3f);
}

void TutorialBackgroundView::OnAnyBackgroundRemoved(TapToBuildTutorialEntity&) {
    // Gone before the fade, so a new background can't disturb the view while it closes.
    listener_.destroy();
    Tween::fade(Background, 0, 0.4f).delay(0.2f).whenCompleted([this] { Close(); });
}

void TutorialStateView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    tutorial().ReplaceBackground(BackgroundOffset, true);
    // Places the hand at once rather than at the next late step.
    eachLateStep();
}

// Several changes of one frame end the state once.
void TutorialStateView::finish() {
    if (!LinkedEntity() || LinkedEntity()->isDestroyed()) return;
    // This request makes CreateTutorialViewSystem create the next view, or end the tutorial after
    // the last state.
    tutorial().CreateEntity().isRequestStateChange(true);
    LinkedEntity()->isDestroyed(true);
}

void TutorialStateView::eachLateStep() {
    if (!Hand || !LinkedEntity() || !isModeRunning() || !mode().hasLoadedBoard()) return;
    const TapToBuildEntity* pointedAt = target();
    // Without a target the hand is hidden. It is placed anew each time, so it follows an object
    // that moves.
    Hand->active(pointedAt);
    if (pointedAt) Hand->position(pixelOf(*pointedAt));
}

void TutorialButtonView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TutorialStateView::Link(contexts, entity);
    entity.AddAnyBoardPositionListener(*this);
}

void TutorialButtonView::OnAnyBoardPosition(TapToBuildEntity&, const Vector2Int&) {
    // The step ends when the crate row has no empty cell left.
    if (!GridService::TryGetEmptyGridPositionInCrateRow()) finish();
}

const TapToBuildEntity* TutorialButtonView::target() const { return findSpawnButton(); }

void TutorialCratesView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TutorialStateView::Link(contexts, entity);
    entity.AddAnyBoardPositionListener(*this);
}

void TutorialCratesView::OnAnyBoardPosition(TapToBuildEntity&, const Vector2Int&) {
    // Counts position changes, not crates: starting from 3, the hand is gone after the third
    // change, while the step itself goes on until the cells below are taken.
    --Counter;
    const auto isTaken = [](Vector2Int cell) { return GetEntityWithBoardPosition(mode(), cell) != nullptr; };
    // Rows 0 and 1 must be full: on a board five cells wide, that is ten cells.
    if (std::ranges::all_of(cellsOf({0, 0, loadedBoard().Width, 2}), isTaken)) finish();
}

const TapToBuildEntity* TutorialCratesView::target() const {
    // The middle of the crate row; a width of 5 gives column 2. The cell may be empty, and then
    // the hand is hidden.
    return Counter > 0 ? GetEntityWithBoardPosition(mode(), {loadedBoard().Width / 2, CrateRow}) : nullptr;
}

void TutorialStacksView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TutorialStateView::Link(contexts, entity);
    entity.AddAnyStackSizeListener(*this);
}

void TutorialStacksView::OnAnyStackSize(TapToBuildEntity& stack, std::int32_t size) {
    // Objects that merge into nothing have no entry here and can't end the step.
    const MergeConfig* merge = findMerge(stack.objectId().Value);
    if (merge && size >= merge->StackAmount) finish();
}

// The largest stack that has a partner.
const TapToBuildEntity* TutorialStacksView::target() const {
    const TapToBuildEntity* best = nullptr;
    for (const Vector2Int cell : cellsOf({0, 0, loadedBoard().Width, 2})) {
        const TapToBuildEntity* stack = GridService::GetEntityForBoardPosition(cell);
        if (!stack || stack->isFlying() || !GridService::CanBoardObjectEvolve(*stack)) continue;
        // Equal sizes keep the earlier cell: with 1, 3 and 3, the hand stays on the first 3
        // instead of jumping. It also saves the search for a partner when the stack couldn't win.
        if (best && stack->stackSize().Value <= best->stackSize().Value) continue;
        if (GridService::TryGetFurthestEntityWithObjectId(stack->objectId().Value, cell)) best = stack;
    }
    return best;
}

void TutorialFutureView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TutorialStateView::Link(contexts, entity);
    tutorial().ReplaceBackground(0, false);
    Button->AddClickListener([this](UiButtonBase&) { finish(); });
    // In real time, so a changed game speed doesn't alter the wait.
    callLater(this, DelayBeforeTapIsReady, [this] { Button->object().active(true); }).realTime();
}

// While the mode runs, the view outlives its entity: it unlinks, lets touches through and flies
// off before it destroys its object. Otherwise nobody waits for the animation and the base cleans
// up at once.
void TutorialFutureView::Cleanup(bool isPooled) {
    if (!isModeRunning()) return TutorialStateView::Cleanup(isPooled);
    Unlink();
    get<UiGroup>()->catchesTouches(false);
    Tween::scale(ScaleDownTransform, 0.3f, 0.5f).delay(0.2f);
    // The move takes 0.8 seconds and the scaling ends after 0.7, delay included, so the object is
    // destroyed by the one that finishes last.
    Tween::moveAnchored(ScaleDownTransform, {0, 1200}, 0.8f)
        .relative()
        .ease(Ease::InBack)
        .whenCompleted([this] { object().destroy(); });
}

void TutorialShopView::whenStarted() {
    const SceneObject& canvas = game().gameCanvasEntity()->view().Value->object();
    const auto* headUp = canvas.getBelow<TapToBuildGameUiView>(true);
    const SceneObject* entry = headUp ? headUp->object().below("StoreButton") : nullptr;
    storeButton_ = entry ? entry->getBelow<UiButtonBase>(true) : nullptr;
    // The hint is useless without the button, so it removes itself.
    if (!storeButton_) return object().destroy();
    // As a child of the button, the hand moves and hides with it.
    object().parent(&storeButton_->object(), false);
    storeButton_->AddClickListener({this, &TutorialShopView::OnStoreOpened});
}

// The button usually outlives the hint and would otherwise call into a destroyed object.
void TutorialShopView::whenDestroyed() {
    if (storeButton_) storeButton_->RemoveClickListener({this, &TutorialShopView::OnStoreOpened});
}

void BoardObjectTapLevelHint::whenEnabled() {
    if (!view_) view_ = object().getAbove<ZunderView>();
    if (!owner()) return;
    // The listeners tell of later changes only, so the present level and cover are looked at here.
    refresh();
    owner()->AddAnyPlayerLevelListener(*this);
    owner()->AddObscuredRemovedListener(*this);
}

void BoardObjectTapLevelHint::whenDisabled() {
    if (!owner()) return;
    // The listener components may have left the entity before the hint is disabled, so each is
    // asked for before it is removed.
    if (owner()->hasAnyPlayerLevelListener()) owner()->RemoveAnyPlayerLevelListener(*this);
    if (owner()->hasObscuredRemovedListener()) owner()->RemoveObscuredRemovedListener(*this);
}

void BoardObjectTapLevelHint::refresh() {
    // MinLevel itself counts: with 4, the hint is on from level 4, provided the object isn't
    // obscured.
    SetActiveHint(owner() && !owner()->isObscured() && playerLevel() >= MinLevel);
}

void ExplanationPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    on(*CloseButton, [this] { Close(); });
}

}  // namespace TapToBuild
