/*
 * Lends panels from pools to board objects, and opens, places and shuts those that expand.
 * CreateContextUi takes a panel from the pool of its name and links it to an entity; OnRemoved
 * unlinks it and gives it back. The entity's ContextUi component and the panel's entity_ point at
 * each other, and Unlink clears both. An expandable panel also comes to the front while open, and
 * is kept within the board's sides in each step.
 */
#include "taptobuild/ui/context_ui.h"

#include "components/game.h"
#include "components/tap_to_build.h"
#include "engine/canvas/user_input.h"
#include "engine/render/camera.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/object_pool.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

static constexpr int FrontOrders = 1000;
// The board's sides in world units, six cells apart.
static constexpr float BoardLeft = -0.5f * CellSize, BoardRight = 5.5f * CellSize;

void InitializeContextUiPool(const std::string& asset) {
    const auto make = [asset]() -> Ref<IView> { return &Assets::Instantiate<IContextUiView>(asset); };
    mode().CreateEntity().AddTapToBuildObjectPool(asset, std::make_shared<ObjectPool<Ref<IView>>>(make));
}

// InitializeContextUiPool must have run for this asset, or this throws. The entity gets its
// ContextUi before Link runs, so Link can already find it there.
void CreateContextUi(const std::string& asset, TapToBuildEntity& entity) {
    TapToBuildEntity* pool = GetEntityWithTapToBuildObjectPool(mode(), asset);
    if (!pool) throw std::logic_error("There is no pool of " + asset);
    auto& view = dynamic_cast<IContextUiView&>(*pool->tapToBuildObjectPool().Value->Get());
    view.object().active(true);
    entity.ReplaceContextUi(&view);
    view.Link(Contexts::sharedInstance(), entity);
}

bool showsContextUi(const TapToBuildEntity& entity, std::string_view asset) {
    return entity.hasContextUi() && entity.contextUi().Value &&
           entity.contextUi().Value->object().name() == asset;
}

void BaseContextUiView::Link(Contexts&, TapToBuildEntity& entity) {
    entity_ = &entity;
    entity.OnDestroyEntity += {this, &BaseContextUiView::OnEntityGone};
}

void BaseContextUiView::Unlink() {
    if (!entity_) return;
    // Must come while entity_ is still set, since the listeners sign off from LinkedEntity().
    RemoveListeners();
    TapToBuildEntity& entity = *std::exchange(entity_, nullptr);
    entity.OnDestroyEntity -= {this, &BaseContextUiView::OnEntityGone};
    if (!entity.hasContextUi()) return;
    const IContextUiView* shown = entity.contextUi().Value.get();
    // If another panel has already taken this one's place, the component belongs to that one and
    // stays.
    if (!shown || shown == this) entity.RemoveContextUi();
}

void BaseContextUiView::OnEntityGone(Entity&) {
    // Cleared first, so that the Unlink in whenDestroyed returns at once and doesn't touch the
    // dying entity.
    entity_ = nullptr;
    object().destroy();
}

void BaseContextUiView::OnRemoved() {
    // A second call does nothing, so a panel can't get into its pool twice.
    if (!entity_) return;
    Unlink();
    standInFront(false);
    object().parent(nullptr, false);
    object().active(false);
    // The pool is found by the object's name, which must therefore stay that of the asset. Without
    // a pool the panel is destroyed.
    if (TapToBuildEntity* pool = GetEntityWithTapToBuildObjectPool(mode(), object().name()))
        pool->tapToBuildObjectPool().Value->Push(this);
    else
        object().destroy();
}

void BaseContextUiView::standInFront(bool isInFront) {
    // Reckoned from the first order and not the present one, so repeated calls don't add up.
    Canvas->order(initialOrder_ + (isInFront ? FrontOrders : 0));
}

void ExpandableView::whenCreated() {
    if (!Panel) return;
    if (Bubble && Tail) {
        panelRise_ = Panel->rect()->anchoredPosition().y;
        bubbleRise_ = Bubble->rect()->anchoredPosition().y;
        tailRise_ = Tail->rect()->anchoredPosition().y;
    }
    Panel->localScale({});
    Panel->active(false);
}

bool ExpandableView::hasRoomAbove() const {
    const float top = panelRise_ + bubbleRise_ + Bubble->rect()->size().y;
    return object().position().y + top * object().scale().y <=
           UiService::lowerEdgeOfEntries(*game().camera().Value);
}

void ExpandableView::eachLateStep() {
    if (!isExpanded_ || !Bubble || !Tail || !game().hasCamera()) return;
    // Asked anew in each late step while open, as the object or the camera may move. Below the
    // object the heights change sign, the bubble hangs from its upper edge and the tail turns
    // round.
    const bool isAbove = hasRoomAbove();
    const float side = isAbove ? 1 : -1;
    UiRect &panel = *Panel->rect(), &bubble = *Bubble->rect();
    panel.anchoredPosition({panel.anchoredPosition().x, side * panelRise_});
    bubble.pivot({0.5f, isAbove ? 0.f : 1.f});
    bubble.anchoredPosition({bubble.anchoredPosition().x, side * bubbleRise_});
    Tail->rect()->anchoredPosition({0, side * tailRise_});
    Tail->localAngles({0, 0, isAbove ? 0.f : 180.f});
}

bool ExpandableView::turn(bool expands) {
    if (isExpanded_ == expands) return false;
    isExpanded_ = expands;
    // Drops a collapse that is still waiting, or an old timer could shut a panel that was opened
    // again since.
    collapse_.kill();
    if (Panel) movePanel();
    announce(*this, expands ? "Expand" : "Collapse");
    (expands ? OnExpand : OnCollapse)();
    return true;
}

void ExpandableView::movePanel() {
    if (isExpanded_) {
        Panel->active(true);
        motion_ = Tween::scale(Panel, 1, 0.25f).ease(Ease::OutBack);
    } else {
        motion_ = Tween::scale(Panel, 0, 0.12f).whenCompleted([this] { Panel->active(false); });
    }
}

bool ExpandableView::ExpandAndCollapse(float delay) {
    if (!Expand()) return false;
    // Set after Expand(), which kills the timer that was there. A panel already open gets no timer
    // and stays as it is.
    collapse_ = callLater(this, delay, [this] { Collapse(); }).realTime();
    return true;
}

bool TapOutsidePanelView::IsActivated() const {
    return UserInput::pressed() && !rect().contains(UserInput::position());
}

// Measured at its parent's scale, so that a panel which is still growing stands where it will end.
void ClampToScreenView::Refresh() {
    const SceneObject& above = *object().parent();
    // At most half the board, or the lower bound of the clamp would exceed the upper. With cells
    // of 1 the board goes from -0.5 to 5.5: a panel 2 wide over x = 0 moves to 0.5, and one 8 wide
    // lands in the middle, at 2.5.
    const float half = std::min(rect().size().x * above.scale().x, BoardRight - BoardLeft) / 2;
    const float wanted = above.position().x,
                allowed = std::clamp(wanted, BoardLeft + half, BoardRight - half);
    if (allowed == wanted)
        ResetOffset();
    else
        SetOffset(allowed);
}

void ClampToScreenView::SetOffset(float worldX) {
    const SceneObject& above = *object().parent();
    // A parent shrunk to nothing has no offset to reckon, and the division below would fail.
    if (above.scale().x == 0) return;
    rect().anchoredPosition({(worldX - above.position().x) / above.scale().x, rect().anchoredPosition().y});
}

void ClampToScreenView::ResetOffset() { rect().anchoredPosition({0, rect().anchoredPosition().y}); }

void ExpandablePanelView::whenCreated() {
    BaseContextUiView::whenCreated();
    Expandable->OnExpand += {this, &ExpandablePanelView::OnExpanded};
    Expandable->OnCollapse += {this, &ExpandablePanelView::OnCollapsed};
}

void ExpandablePanelView::Unlink() {
    // Shuts before the base lets go, so the panel returns to the pool collapsed and in its usual
    // order.
    if (Expandable) Expandable->Collapse();
    BaseContextUiView::Unlink();
}

void ExpandablePanelView::OnExpanded() {
    expandedInFrame_ = Clock::frame();
    standInFront(true);
    if (Clamp) Clamp->Refresh();
}

// The press that opened it came down beside it, too.
void ExpandablePanelView::eachStep() {
    if (!Expandable->IsExpanded()) return;
    if (Clamp) Clamp->Refresh();
    if (Clock::frame() != expandedInFrame_ && TapOutside->IsActivated()) Expandable->Collapse();
}

}  // namespace TapToBuild
