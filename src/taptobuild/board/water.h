// Water holds nothing until the player buys a platform for it. An expandable platform offers another on the
// water beside it, so that a pond can be built over step by step.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/ui/context_ui.h"
#include "ui/controls/ui_button.h"

namespace TapToBuild {

class WaterFeature final : public Feature {
public:
    WaterFeature();
};

// Stands on a tile that offers a platform.
class PlatformUiView final : public ExpandablePanelView,
                             public IActivatedTileObjectListener,
                             public IContextUiRemovedListener {
public:
    Ref<UiLabel> PriceLabel;
    Ref<UiImage> CurrencyIcon;
    Ref<UiButtonBase> BuyButton;
    Ref<SceneObject> PlatformParent, UpgradeAvailable;
    FIELDS(ExpandablePanelView, PriceLabel, CurrencyIcon, BuyButton, PlatformParent, UpgradeAvailable)

    void Link(Contexts& contexts, TapToBuildEntity& tile) override;
    void OnActivatedTileObject(TapToBuildEntity&) override;
    void OnContextUiRemoved(TapToBuildEntity&) override { object().destroy(); }

protected:
    void RemoveListeners() override;
    void eachStep() override;

private:
    void showWhetherAffordable();
};

// The picture of an offer, with a plank towards the side from which it is reached.
class MultiBuildablePlatformView final : public Behaviour {
public:
    Ref<SceneObject> Left, Right, Up, Down;  // the way in which the plank leads onto the tile
    FIELDS(Behaviour, Left, Right, Up, Down)

    void Link(Vector2Int cell);
};

class PlatformView final : public ZunderView {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, TapToBuildEntity& tile) override;
};

}  // namespace TapToBuild
