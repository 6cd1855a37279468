#include "taptobuild/objects/object_views.h"

#include "components/tap_to_build.h"
#include "framework/helpers/assets.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/flasher.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

void BoardObjectView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    const BoardObjectConfig& config = configOf(entity);
    size_ = config.Size;
    activationSound_ = config.ActivationAudio;
    object().position(entity.tapToBuildPosition3().Value);
    popUp();
    addVisual(entity);

    entity.AddTapToBuildPosition3Listener(*this);
    entity.AddAnimatedActivationListener(*this);
    entity.AddDraggedBoardObjectListener(*this);
    entity.AddDraggedBoardObjectRemovedListener(*this);
    entity.AddFlyingListener(*this);
    entity.AddFlyingRemovedListener(*this);
    entity.AddObscuredListener(*this);
    entity.AddObscuredRemovedListener(*this);
    entity.AddContextUiListener(*this);
    // These may have been told before there was a view to hear them.
    if (entity.isFlying()) OnFlying(entity);
    if (entity.hasContextUi()) OnContextUi(entity, entity.contextUi().Value);
}

void BoardObjectView::addVisual(TapToBuildEntity& entity) {
    const auto asset = AssetLibrary::load<Template>(entity.visualAssetReference().Value.address());
    if (!asset) return;
    SceneObject& visual = asset->instantiate(&object());
    visual_ = &visual;
    visual.localPosition(center());
    for (ObjectPicture* picture : visual.allBelow<ObjectPicture>(true))
        picture->get<SpriteView>()->sprite(configOf(entity).sprite());
    if (auto* view = visual.get<TapToBuild::IView>()) view->Link(Contexts::sharedInstance(), entity);
}

Vector3 BoardObjectView::center() const { return GridService::GridToWorld(size_ - Vector2Int{1, 1}) / 2; }

void BoardObjectView::popUp() {
    scaling_.kill();
    scaling_ = Tween::scale(*this, 1, 0.3f).from(One * 0.3f).ease(Ease::OutBack);
}

void BoardObjectView::scaleTo(float scale) {
    scaling_.kill();
    scaling_ = Tween::scale(*this, scale, 0.1f);
}

void BoardObjectView::OnTapToBuildPosition3(TapToBuildEntity&, const Vector3& position) {
    object().position(position);
}

// A large object bounces less. The bubble over it keeps still, because a finger may aim at its button.
void BoardObjectView::OnAnimatedActivation(TapToBuildEntity& entity) {
    const float swollen = 1 + 0.4f / std::hypot(float(size_.x), float(size_.y));
    bounce_.kill();
    if (visual_) {
        visual_->localScale(One);
        bounce_ = TweenSequence(this)
                      .append(Tween::scale(visual_, swollen, 0.1f))
                      .append(Tween::scale(visual_, 1, 0.1f));
    }
    UseFlash2D(entity);
    playSound(activationSound_);
}

void BoardObjectView::OnFlying(TapToBuildEntity&) {
    constexpr int AboveTheOthers = 100;
    if (!lifted_.empty()) return;
    for (SpriteView* sprite : object().allBelow<SpriteView>(true)) {
        lifted_.emplace_back(sprite, sprite->order());
        sprite->order(sprite->order() + AboveTheOthers);
    }
}

void BoardObjectView::OnFlyingRemoved(TapToBuildEntity&) {
    for (const auto& [sprite, order] : std::exchange(lifted_, {})) {
        if (sprite) sprite->order(order);
    }
}

void BoardObjectView::OnObscuredRemoved(TapToBuildEntity& entity) {
    object().active(true);
    UseFlash2D(entity);
    popUp();
}

void BoardObjectView::OnContextUi(TapToBuildEntity&, const Ref<IContextUiView>& panel) {
    if (!panel) return;
    panel->object().parent(&object(), false);
    panel->object().localPosition(center());
}

static RectInt areaBelow(const TapToBuildEntity& object) {
    return areaAt(GridService::WorldToGrid(object.tapToBuildPosition3().Value), configOf(object).Size);
}

bool DropMark::isShown() const {
    const TapToBuildEntity* dragged = mode().draggedBoardObjectEntity();
    if (!dragged) return false;
    const RectInt area = areaBelow(*dragged);
    return GridService::IsInteractableGridArea(area) && GridService::GetEntitiesInArea(area).allDraggable;
}

void DropMark::refresh() {
    const RectInt area = areaBelow(*mode().draggedBoardObjectEntity());
    Content->position(GridService::GridToWorldWithElevation({area.x, area.y}));
}

void StackUiView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    BaseContextUiView::Link(contexts, entity);
    maximum_ = findMerge(entity.objectId().Value)->StackAmount;
    entity.AddStackSizeListener(*this);
    entity.AddDraggedBoardObjectListener(*this);
    entity.AddDraggedBoardObjectRemovedListener(*this);
    entity.AddFlyingListener(*this);
    entity.AddFlyingRemovedListener(*this);
    entity.AddActivatedBoardObjectListener(*this);
    OnActivatedBoardObject(entity);
    OnStackSize(entity, entity.stackSize().Value);
}

void StackUiView::RemoveListeners() {
    TapToBuildEntity& entity = *LinkedEntity();
    entity.RemoveStackSizeListener(*this);
    entity.RemoveDraggedBoardObjectListener(*this);
    entity.RemoveDraggedBoardObjectRemovedListener(*this);
    entity.RemoveFlyingListener(*this);
    entity.RemoveFlyingRemovedListener(*this);
    entity.RemoveActivatedBoardObjectListener(*this);
    collapse_.kill();
}

void StackUiView::OnStackSize(TapToBuildEntity&, std::int32_t size) {
    if (size <= 1) return OnRemoved();
    ProgressBar->fill(float(size) / float(maximum_));
    Label->Text(format("{0} / {1}", size, maximum_));
}

void StackUiView::OnActivatedBoardObject(TapToBuildEntity&) {
    expand();
    collapseSoon();
}

void StackUiView::expand() {
    collapse_.kill();
    announce(*this, "Expand");
}

void StackUiView::collapseSoon() {
    collapse_ = callLater(this, RemovalDelay, [this] { announce(*this, "Collapse"); }).realTime();
}

void SpawnButtonView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    object().position(entity.tapToBuildPosition3().Value);
    CostGroup->alpha(0);
    OnActivationCost(entity, entity.activationCost().Type, entity.activationCost().Value);
    entity.AddAnimatedActivationListener(*this);
    entity.AddActivationCostListener(*this);
    entity.AddAnyDeleteObjectListener(*this);
    entity.AddAnyDeleteObjectRemovedListener(*this);
}

void SpawnButtonView::OnActivationCost(TapToBuildEntity&, TapToBuildCurrencyType currency,
                                       std::int32_t cost) {
    const bool isFree = cost < 1;
    Face->sprite(currency == TapToBuildCurrencyType::Stamina && !isFree ? StaminaFace : UsualFace);
    fade_ = Tween::fade(CostGroup, isFree ? 0 : 1, 0.25f);
    FreeLabel->active(isFree);
    if (isFree) return;
    CostLabel->Text(toText(cost));
    CostIcon->sprite(GetCurrencyConfig(currency).Icon);
}

// The balance may be the wallet's or the mode's own; asking for it covers both.
void SpawnButtonView::eachLateStep() {
    if (!LinkedEntity() || !isModeRunning()) return;
    const ActivationCostComponent& cost = LinkedEntity()->activationCost();
    Face->color(CanAfford(cost.Type, cost.Value) ? Color() : Color{0.7f, 0.7f, 0.7f});
    // An object that vanishes in the player's hand takes its mark along without a word.
    if (Bin->active() && mode().GetGroup(TapToBuildMatcher::DeleteObject()).count() == 0) showBin(false);
}

void SpawnButtonView::showBin(bool isShown) {
    Bin->active(isShown);
    announce(*this, isShown ? "DeleteTriggered" : "DeleteReturnTriggered");
}

}  // namespace TapToBuild
