// Every so many items that come out of crates, a tap brings a rich crate instead, which hard currency opens.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/scene/template.h"
#include "taptobuild/crates/expiring_crate.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

class IapCrateFeature final : public Feature {
public:
    IapCrateFeature();
};

struct IapCrateService {
    // Beside the tapped node, when one is due; the node keeps its loot then.
    static bool TrySpawn(TapToBuildEntity& node);
    static void Tick(const TapToBuildEntity& node);  // for each object that it gave
    static void Tap(TapToBuildEntity& crate);
    // Whoever can't afford it is sent to the store.
    static bool TryPurchase(TapToBuildEntity& crate);
};

class IapCrateUiView final : public CrateCountdownView {
public:
    FIELDS(CrateCountdownView)

protected:
    int totalSeconds() const override;
    std::string textOf(std::int64_t seconds) const override;
};

class IapCrateLootCellView final : public Behaviour {
public:
    Ref<UiImage> Icon;
    Ref<UiLabel> Label;
    FIELDS(Behaviour, Icon, Label)
};

// A row of what a crate may hold, hidden while it is empty. It scrolls when it has to.
class IapCrateLootRowView final : public Behaviour {
public:
    TemplateOf<IapCrateLootCellView> Cell;
    Ref<ScrollArea> Scroll;
    int MinScrollElements = 5;
    FIELDS(Behaviour, Cell, Scroll, MinScrollElements)

    void add(std::shared_ptr<Sprite> icon, std::string text);
};

// Shows the crate's table of loot, not what was drawn for it.
class IapCratePopupView final : public ModalUiPopup {
public:
    Ref<UiLabel> TitleLabel, CostLabel;
    Ref<UiButtonBase> BuyButton;
    Ref<IapCrateLootRowView> Guaranteed, Chance;
    FIELDS(ModalUiPopup, TitleLabel, CostLabel, BuyButton, Guaranteed, Chance)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

private:
    void showLoot();
    void buy();

    EntityHandle crate_;
};

}  // namespace TapToBuild
