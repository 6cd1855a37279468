// Traders stand on a board and ask for objects, one item at a time, for experience or an event's points. One
// who has all that he wants leaves for good. He isn't part of the saved board: each has a key of his own.
#pragma once

#include "ecs/systems.h"
#include "engine/scene/template.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/ui/context_ui.h"
#include "ui/controls/ui_button.h"

namespace TapToBuild {

struct SavedTradeData : TradeData {
    std::int32_t Progress = 0;  // items given
    FIELDS(TradeData, Progress)

    int remaining() const { return std::max(Amount - Progress, 0); }
};

struct SavedTraderData : Record {
    Vector2Int Position;
    std::vector<SavedTradeData> Trades;
    FIELDS(Record, Position, Trades)

    bool IsFinished() const { return std::ranges::none_of(Trades, &SavedTradeData::remaining); }
};

class TraderFeature final : public Feature {
public:
    TraderFeature();
};

class TradeCell final : public IndependentView {
public:
    Ref<UiImage> Icon, Outline;  // the first fills over the second as items are given
    Ref<UiLabel> Amount;
    Ref<UiLabel> Reward;  // for one item
    Ref<SceneObject> Checkmark;
    Ref<UiButtonBase> GiveButton;
    FIELDS(IndependentView, Icon, Outline, Amount, Reward, Checkmark, GiveButton)

    void Refresh(const SavedTradeData& trade);
};

class TraderUiView final : public ExpandablePanelView, public IActivatedBoardObjectListener {
public:
    Ref<SceneObject> Layout;
    TemplateOf<TradeCell> TemplateCell;
    FIELDS(ExpandablePanelView, Layout, TemplateCell)

    void Link(Contexts& contexts, TapToBuildEntity& trader) override;
    void OnActivatedBoardObject(TapToBuildEntity&) override { Expandable->Expand(); }

protected:
    void RemoveListeners() override;
    void eachStep() override;

private:
    std::vector<Ref<TradeCell>> cells_;
};

// Its animator plays "Leave", which takes LeaveSeconds.
class TraderView final : public ZunderView, public IAnyVineAreaRemovedListener {
public:
    Ref<TraderUiView> UiView;
    float LeaveSeconds = 1;
    FIELDS(ZunderView, UiView, LeaveSeconds)

    void Link(Contexts& contexts, TapToBuildEntity& trader) override;
    void OnAnyVineAreaRemoved(TapToBuildEntity&, const Vector2Int& cell) override;

protected:
    void Cleanup(bool isPooled) override;

private:
    Vector2Int cell_;
};

}  // namespace TapToBuild
