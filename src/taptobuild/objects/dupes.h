// A dupe is a second copy of what has just evolved, offered for hard currency while a countdown runs. Until
// it is bought it is never saved, so leaving the mode forfeits it too.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/ui/context_ui.h"

namespace TapToBuild {

class DupeFeature final : public Feature {
public:
    DupeFeature();
};

// By chance, near the cell on which a stack has evolved.
void trySpawnDupe(const MergeConfig& merge, Vector2Int cell);
// Whoever can't afford it is sent to the store.
bool tryPurchaseDupe(TapToBuildEntity& dupe);

// It opens by itself over other tiles, and lets touches through to them. Its button answers once the player
// has tapped the dupe, until he taps something else.
class DupeUiView final : public BaseContextUiView,
                         public IActivatedBoardObjectListener,
                         public IDupeRemovedListener {
public:
    Ref<UiGroup> CanvasGroup;
    Ref<UiImage> ProgressBar;
    Ref<UiLabel> Label, PriceLabel;
    float RemovalDelay = 1;  // for so many seconds the price shows
    Ref<UiButtonBase> BuyButton;
    Ref<ExpandableView> Expandable;
    Ref<TapOutsidePanelView> TapOutside;
    RefOrNone<ClampToScreenView> Clamp;
    FIELDS(BaseContextUiView, CanvasGroup, ProgressBar, Label, PriceLabel, RemovalDelay, BuyButton,
           Expandable, TapOutside, Clamp)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnActivatedBoardObject(TapToBuildEntity&) override;
    void OnDupeRemoved(TapToBuildEntity&) override;

protected:
    void RemoveListeners() override;
    void eachStep() override;

private:
    void buy();
    void shutForTapElsewhere();

    TimerHandle fade_, answering_;
    std::int64_t shownSeconds_ = -1;
};

}  // namespace TapToBuild
