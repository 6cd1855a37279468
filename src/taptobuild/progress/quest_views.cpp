/*
 * Shows the loaded board's order in a panel over its beacon, and a quest giver who speaks up
 * beside it. Both views link to the beacon, but the order lies on another entity, so refresh()
 * looks it up anew on each change. Pressing the collect button only changes that entity's status,
 * and the panel redraws when the order reports back.
 */
#include "taptobuild/progress/quest_views.h"

#include "components/tap_to_build.h"
#include "framework/helpers/assets.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/quests.h"

namespace TapToBuild {

void BeaconUiView::Link(Contexts& contexts, TapToBuildEntity& beacon) {
    ExpandablePanelView::Link(contexts, beacon);
    // Cell i stands for Quest.Order[i], a pairing that refresh() relies on, so an id asked for
    // twice gets two cells.
    for (const std::string& id : loadedBoard().Quest.Order) {
        BeaconUiCell& cell = Template.instantiate(Layout.get());
        if (const BoardObjectConfig* object = findObject(id)) cell.Image->sprite(object->sprite());
        cells_.push_back(&cell);
    }
    refresh();
    beacon.AddAnyBeaconOrderListener(*this);
    beacon.AddActivatedBoardObjectListener(*this);
    CollectButton->AddClickListener([this](UiButtonBase&) { collect(); });
}

void BeaconUiView::RemoveListeners() {
    LinkedEntity()->RemoveAnyBeaconOrderListener(*this);
    LinkedEntity()->RemoveActivatedBoardObjectListener(*this);
    CollectButton->RemoveAllClickListeners();
    // The list is emptied before its cells are destroyed, so cells_ never holds a dead one.
    for (const Ref<BeaconUiCell>& cell : std::exchange(cells_, {})) {
        if (cell) cell->object().destroy();
    }
}

void BeaconUiView::refresh() {
    const TapToBuildEntity* holder = orderOfLoadedBoard();
    if (!holder) return;
    const BeaconOrderComponent& order = holder->beaconOrder();
    const std::vector<std::string>& wanted = loadedBoard().Quest.Order;
    // Each match uses up one copy: if {a, a, b} is wanted and {a} is completed, the first cell is
    // checked and the second finds nothing left.
    std::multiset<std::string> matched(order.CompletedIds->begin(), order.CompletedIds->end());
    for (std::size_t i = 0; i < cells_.size(); ++i) {
        const bool isMatched = !matched.extract(wanted.at(i)).empty();
        cells_[i]->CheckMark->active(isMatched);
        cells_[i]->Matched->active(isMatched);
    }
    ProgressLabel->Text(format("{0}/{1}", order.CompletedIds->size(), wanted.size()));
    // The lower bound of 1 keeps an empty order from dividing by zero.
    ProgressImage->fill(float(order.CompletedIds->size()) / float(std::max<std::size_t>(wanted.size(), 1)));
    const bool isCompleted = order.Status == OrderStatus::Completed;
    Progress->active(!isCompleted);
    CollectButton->object().active(isCompleted);
    Ready->active(isCompleted);
    announce(*this, enumName(enumNames(order.Status), int(order.Status)));
}

void BeaconUiView::OnActivatedBoardObject(TapToBuildEntity&) {
    const OrderStatus status = loadedBoard().GetOrderStatus();
    if (status == OrderStatus::Active || status == OrderStatus::Completed) Expandable->ExpandAndCollapse(10);
}

void BeaconUiView::collect() {
    TapToBuildEntity* order = orderOfLoadedBoard();
    // A second click finds the status Collected and does nothing.
    if (!order || order->beaconOrder().Status != OrderStatus::Completed) return;
    setOrderStatus(*order, OrderStatus::Collected);
    Expandable->Collapse();
}

void QuestGiverView::Link(Contexts& contexts, TapToBuildEntity& beacon) {
    DependentZunderView::Link(contexts, beacon);
    const QuestData& quest = loadedBoard().Quest;
    const auto load = [](const AssetReference& picture) {
        return picture.address().empty() ? nullptr : Assets::Load<Sprite>(picture.address());
    };
    Beacon->sprite(load(quest.TargetSprite));
    Beacon->enabled(Beacon->sprite() != nullptr);
    Character->sprite(load(quest.CharacterSprite));
    beacon.AddObscuredRemovedListener(*this);
    beacon.AddActivatedBoardObjectListener(*this);
    speak();
}

void QuestGiverView::OnActivatedBoardObject(TapToBuildEntity&) {
    if (Character->sprite()) speak();
}

void QuestGiverView::speak() {
    // Remembered so that eachStep() doesn't take the tap that opened the bubble for a tap outside
    // it.
    spokeInFrame_ = Clock::frame();
    Expandable->ExpandAndCollapse(3);
}

void QuestGiverView::eachStep() {
    if (!Expandable->IsExpanded()) return;
    ClampToScreen->Refresh();
    if (Clock::frame() != spokeInFrame_ && TapOutside->IsActivated()) Expandable->Collapse();
}

}  // namespace TapToBuild
