// What the pages of the store and their cells derive from. The pages are listed in
// content/data/taptobuild/store/TapToBuildStoreScreenData.json; their templates extend TapToBuildStorePage.
#pragma once

#include "engine/scene/template.h"
#include "taptobuild/ui/mode_views.h"
#include "ui/controls/swipeable_screens.h"

namespace TapToBuild {

class StorePageBaseCellView : public IndependentView {
public:
    FIELDS(IndependentView)
    virtual void RefreshCell() {}
};

class StorePageBaseView : public BaseSwipableScreen {
public:
    Ref<SceneObject> CellParent;
    FIELDS(BaseSwipableScreen, CellParent)

    virtual void Setup() {}
    // Asked of the template: a page that says no is left out of the store.
    virtual bool IsValid() const { return true; }
    void OnForeground() override;

protected:
    // One that is refreshed whenever the page comes to the foreground.
    template <class Cell>
    Cell& addCell(const TemplateOf<Cell>& kind, SceneObject* parent = nullptr) {
        Cell& cell = kind.instantiate(parent ? parent : CellParent.get());
        cells_.push_back(&cell);
        return cell;
    }

private:
    std::vector<Ref<StorePageBaseCellView>> cells_;
};

}  // namespace TapToBuild
