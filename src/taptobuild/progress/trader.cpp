/*
 * Lets traders on the board take items in return for experience or event points. On loading a
 * board, each unfinished trader becomes an entity around a record of its trades, shared by pointer
 * between the systems and the views. A press on a cell's button only puts the trade's index on the
 * trader as a request. The exchange system then takes the item, pays, and saves the trader's
 * record and the board, while the open panel reads the record anew at each step. A finished trader
 * is removed, and its view stays a moment longer to take its leave.
 */
#include "taptobuild/progress/trader.h"

#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/floating_texts.h"
#include "taptobuild/ui/moving.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

static const TradeItemLevelConfig* rewardFor(const BoardObjectConfig& item) {
    const auto& levels = Configs::TapToBuild->TradeItemLevels;
    // The level must match exactly, and a level that isn't listed has no reward.
    const auto reward = std::ranges::find(levels, item.Level, &TradeItemLevelConfig::Level);
    return reward == levels.end() ? nullptr : &*reward;
}

namespace {

struct TraderExchangeSystem final : ReactiveSystem<TapToBuildEntity> {
    TraderExchangeSystem() : ReactiveSystem(mode(), {M::RequestTraderExchange().Added()}) {}

    // A board that isn't saved is on its way out, and would give the same item again.
    bool Filter(TapToBuildEntity& trader) override {
        return trader.hasRequestTraderExchange() && !trader.isDestroyed() && mode().isSaveSystemEnabled();
    }
    void Execute(Entities traders) override {
        for (TapToBuildEntity& trader : traders) exchange(trader);
    }

private:
    void exchange(TapToBuildEntity& trader) {
        // This copy of the pointer keeps the record usable after the trader is removed further
        // down.
        const auto record = trader.traderRequest().Value;
        SavedTradeData& trade = record->Trades.at(std::size_t(trader.requestTraderExchange().Value));
        // Another press can arrive after the trade has been filled.
        if (trade.remaining() == 0) return;
        TapToBuildEntity* stack =
            GridService::TryGetFurthestEntityWithObjectId(trade.ObjectId, record->Position);
        if (!stack) return ShowFloatingText(Localization::find("TapToBuild.Trader.NoItems"), true);
        // Only a stack of one can be refused, since a larger one leaves something behind.
        if (stack->stackSize().Value <= 1 && isLastBuilding(*stack))
            return ShowFloatingText(Localization::find("TapToBuild.Idle.LastBuilding"), true);

        handOver(*stack, record->Position);
        ++trade.Progress;
        // The same record is put back, because editing it in place tells nobody that it changed.
        trader.ReplaceTraderRequest(record);
        // The stack can still be read here, as handOver() leaves its removal to the end of the
        // flight.
        pay(configOf(*stack), pixelOf(trader), record->IsFinished());
        if (record->IsFinished()) {
            trader.showAnimatedActivation(true);
            removeObject(trader);
        }
        // Stored for finished traders too, or the next load would bring them back with fresh
        // trades. The board is saved right after it, so that the item given and the progress made
        // agree.
        storeRecord(loadedBoard().traderKey(record->Position), *record);
        SaveGameService::saveBoard();
    }

    // The item is gone from the saved board at once; its flight is for the eye.
    void handOver(TapToBuildEntity& stack, Vector2Int traderCell) {
        const Vector3 home = stack.tapToBuildPosition3().Value;
        const Vector3 stall = GridService::GridToWorldWithElevation(traderCell);
        // Settled before the stack shrinks: a stack of 2 becomes 1, and would look like the last
        // one if it were asked on arrival.
        const bool isLast = stack.stackSize().Value <= 1;
        if (isLast)
            stack.isUnsavedObject(true);
        else
            stack.ReplaceStackSize(stack.stackSize().Value - 1);
        const auto arrive = [&stack, home, stall, isLast] {
            if (isLast) return removeObject(stack);
            // What remains of a stack flies back home, and only the last item vanishes at the
            // stall.
            TweenService::Move(stack, stall, home,
                               [] { mode().CreateEntity().isRequestTraderProgressUpdate(true); });
        };
        TweenService::Move(stack, home, stall, arrive).ease(Ease::InBack);
    }

    void pay(const BoardObjectConfig& item, Vector3 pixel, bool isFinished) {
        const ScriptableTapToBuildConfig& config = *Configs::TapToBuild;
        const TradeItemLevelConfig* reward = rewardFor(item);
        if (!reward) return;
        if (CanGainXp()) {
            gainXp(reward->XpReward, pixel);
            // The closing reward comes on top: with 5 for the item and a base of 20, the last
            // exchange gives 25.
            if (isFinished) gainXp(config.BaseTradeXpReward, pixel, true);
        }
        if (CanGainPoints()) {
            gainPoints(reward->PtReward, pixel);
            if (isFinished) gainPoints(config.BaseTradePtReward, pixel, true);
        }
    }
};

struct TraderLoadSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    TraderLoadSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Trigger() override {
        if (!mode().hasLoadedBoard()) return;
        for (const TraderData& written : loadedBoard().Traders) {
            const auto stored = loadRecord<SavedTraderData>(loadedBoard().traderKey(written.Position));
            // A stored record is taken whole, trades included, so changed trades in the settings
            // reach only traders that have no record yet.
            const auto record = std::make_shared<SavedTraderData>(stored ? *stored : fresh(written));
            // A fresh record has no position of its own yet, and the exchange later builds the
            // storage key from it.
            record->Position = written.Position;
            // A trader whose cell is taken is left out of this load, and its stored progress isn't
            // touched.
            if (!record->IsFinished() && GridService::IsBoardPositionEmpty(record->Position)) create(record);
        }
    }

private:
    static SavedTraderData fresh(const TraderData& written) {
        SavedTraderData record;
        // Only the part that both types share is copied, so the progress keeps its default.
        for (const TradeData& trade : written.Trades)
            static_cast<TradeData&>(record.Trades.emplace_back()) = trade;
        return record;
    }

    void create(const std::shared_ptr<SavedTraderData>& record) {
        TapToBuildEntity& trader = mode().CreateEntity();
        trader.AddObjectId("trader");
        // The trader is built from its record on each load, so a copy saved with the board would
        // make two of him.
        trader.isUnsavedObject(true);
        trader.isObscured(GridService::IsBoardPositionLocked(record->Position));
        trader.AddTraderRequest(record);
        trader.AddObscuredAsset("Objects/Trader", record->Position);
        trader.AddTapToBuildPosition3(GridService::GridToWorldWithElevation(record->Position));
        trader.AddBoardPositionWithMap(record->Position);
    }
};

}  // namespace

TraderFeature::TraderFeature() {
    Add<TraderExchangeSystem>();
    Add<TraderLoadSystem>();
}

// With the star of the bar that it fills. While no experience is earned, there is nothing to promise.
static std::string rewardText(const std::string& itemId) {
    const BoardObjectConfig* item = findObject(itemId);
    const TradeItemLevelConfig* reward = item ? rewardFor(*item) : nullptr;
    if (reward && CanGainXp()) return format("<sprite name=\"level_star\"> +{0}", reward->XpReward);
    if (reward && CanGainPoints()) return format("<sprite name=\"star\"> +{0}", reward->PtReward);
    return "";
}

void TradeCell::Refresh(const SavedTradeData& trade) {
    const bool isOpen = trade.remaining() > 0;
    // All that counts here is whether such an object exists, so the position is one off the board.
    const bool canGive = GridService::TryGetFurthestEntityWithObjectId(trade.ObjectId, {-1, -1});
    Amount->Text(format("x{0}", trade.remaining()));
    Amount->object().active(isOpen);
    Reward->Text(isOpen ? rewardText(trade.ObjectId) : "");
    GiveButton->object().active(isOpen);
    // Refresh() runs at each step while the panel is open, so the button is set only when its
    // state changes.
    if (GiveButton->IsEnabled() != canGive) GiveButton->IsEnabled(canGive);
    Checkmark->active(!isOpen);
    // Two of five given fills 0.4 of the picture. The lower bound of 1 avoids dividing by zero.
    Icon->fill(float(trade.Progress) / float(std::max(trade.Amount, 1)));
}

void TraderUiView::Link(Contexts& contexts, TapToBuildEntity& trader) {
    ExpandablePanelView::Link(contexts, trader);
    trader.AddActivatedBoardObjectListener(*this);
    for (int index = 0; const SavedTradeData& trade : trader.traderRequest().Value->Trades) {
        TradeCell& cell = TemplateCell.instantiate(Layout.get());
        if (const BoardObjectConfig* object = findObject(trade.ObjectId)) {
            cell.Icon->sprite(object->sprite());
            cell.Outline->sprite(object->sprite());
        }
        // Each button keeps its own index into Trades. It must rise once per trade, as the
        // exchange system picks the trade by it.
        cell.GiveButton->AddClickListener([this, own = index++](UiButtonBase&) {
            if (LinkedEntity()) LinkedEntity()->ReplaceRequestTraderExchange(own);
        });
        cell.Refresh(trade);
        cells_.push_back(&cell);
    }
}

void TraderUiView::RemoveListeners() { LinkedEntity()->RemoveActivatedBoardObjectListener(*this); }

// What the board holds changes without a word to the trader.
void TraderUiView::eachStep() {
    ExpandablePanelView::eachStep();
    if (!LinkedEntity() || !Expandable->IsExpanded()) return;
    // Cells were made in the order of the trades, so one index serves both lists.
    for (std::size_t i = 0; i < cells_.size(); ++i)
        cells_[i]->Refresh(LinkedEntity()->traderRequest().Value->Trades[i]);
}

void TraderView::Link(Contexts& contexts, TapToBuildEntity& trader) {
    ZunderView::Link(contexts, trader);
    cell_ = trader.traderRequest().Value->Position;
    object().position(trader.tapToBuildPosition3().Value);
    UiView->Link(contexts, trader);
    trader.AddAnyVineAreaRemovedListener(*this);
    // A trader under vines stays shut until OnAnyVineAreaRemoved() reports his cell.
    if (!GridService::IsBoardPositionVine(cell_)) UiView->Expandable->Expand();
}

void TraderView::OnAnyVineAreaRemoved(TapToBuildEntity&, const Vector2Int& cell) {
    // The news comes for other cells as well, so only his own opens the panel.
    if (cell == cell_) UiView->Expandable->Expand();
}

void TraderView::Cleanup(bool isPooled) {
    const TapToBuildEntity* trader = LinkedEntity();
    // Only a finished trader takes his leave. When the board is merely closed, the usual cleanup
    // does.
    if (!trader || !trader->traderRequest().Value->IsFinished()) return ZunderView::Cleanup(isPooled);
    UiView->Unlink();
    // The entity is going away while the object stays on for LeaveSeconds, so both views let go of
    // it first.
    Unlink();
    announce(*this, "Leave");
    callLater(this, LeaveSeconds, [this] {
        // The mode may have been left during the wait. The effect is then skipped, but the object
        // is still destroyed.
        if (isModeRunning()) CreateEffect("VFX/DisappearancePoof", {.position = object().position()});
        object().destroy();
    });
}

}  // namespace TapToBuild
