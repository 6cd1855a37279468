/*
 * Fills the store's page of upgrades and decides when its markers show. The page makes one cell
 * for each entry that has a config, and each cell draws itself from the entity of its upgrade. A
 * click only raises a request on that entity; the purchase happens elsewhere, and the new level
 * comes back through the listener, which cheers and redraws the cell. The markers look through the
 * mode's priced entities and differ only in which of them count.
 */
#include "taptobuild/upgrades/upgrade_views.h"

#include "components/tap_to_build.h"
#include "framework/text/localization.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

TapToBuildEntity* StoreTierCellView::upgrade() const { return GetEntityWithUpgradeType(mode(), data_.Type); }

// Needs the entity of the upgrade to exist already, since the listeners are added without a check.
void StoreTierCellView::Setup(const UpgradeData& data) {
    data_ = data;
    upgrade()->AddUpgradeLevelListener(*this);
    upgrade()->AddAffordableListener(*this);
    upgrade()->AddAffordableRemovedListener(*this);
    BuyButton->AddClickListener([this](UiButtonBase&) {
        if (upgrade()) upgrade()->isRequestUpgrade(true);
    });
    RefreshCell();
}

void StoreTierCellView::whenDestroyed() {
    // The three listeners are added together, so the one for the level stands for all of them.
    if (!upgrade() || !upgrade()->hasUpgradeLevelListener()) return;
    upgrade()->RemoveUpgradeLevelListener(*this);
    upgrade()->RemoveAffordableListener(*this);
    upgrade()->RemoveAffordableRemovedListener(*this);
}

// What the price buys, and at the end what has been bought.
static std::string describe(const UpgradeConfig& config, int level) {
    if (level >= config.MaxLevel()) return config.GetDescription(level);
    return "<voffset=-0.1em><size=130%><sprite name=\"upgrade_arrow\"></size></voffset> " +
           config.GetDescription(level + 1);
}

void StoreTierCellView::RefreshCell() {
    if (!isModeRunning()) return;
    const UpgradeConfig& config = *data_.UpgradeConfig;
    const TapToBuildEntity& state = *upgrade();
    // A stored level may lie above a list that has become shorter: 7 of at most 5 is drawn as 5.
    const int level = std::min(state.upgradeLevel().Value, state.maxLevel().Value);
    Icon->sprite(config.Icon);
    TitleLabel->Text(
        format(Localization::find("TapToBuild.Upgrade.Title"), Localization::find(config.Name), level + 1));
    DescriptionLabel->Text(describe(config, level));
    PriceLabel->Text(ToAA(state.upgradeCost().Value));
    CurrencyIcon->sprite(GetCurrencyConfig(state.upgradeCost().Type).Icon);
    BuyButton->object().active(!state.isUpgradeMaxed());
    BuyButton->IsEnabled(state.isAffordable());
    MaxLevelNode->active(state.isUpgradeMaxed());
    // With level 2 of at most 5, the first two steps are filled, the next three empty and the rest
    // hidden.
    for (int i = 0; const Ref<UiImage>& step : Progress) {
        step->color(i < level ? FillColor : EmptyColor);
        step->object().active(i++ < state.maxLevel().Value);
    }
}

// Finishes the last cheer first, so that two of them don't pull at the same scales. The new
// figures appear 0.2 seconds in, and until then the cell shows the old level.
void StoreTierCellView::OnUpgradeLevel(TapToBuildEntity&, std::int32_t) {
    cheer_.complete();
    TweenSequence cheer(this);
    cheer.insert(0, Tween::punchScale(*this, One * 0.1f, 0.8f, 4))
        .insert(0.1f, Tween::punchScale(TitleLabel, One * 0.1f, 0.2f, 0))
        .callAt(0.2f, [this] { RefreshCell(); });
    for (int i = 0; const Ref<UiImage>& step : Progress)
        cheer.insert(0.05f * float(i++), Tween::punchScale(step, One * 0.3f, 0.1f, 4));
    cheer_ = cheer;
}

void StoreTiersPageView::Setup() {
    for (const UpgradeData& data : Configs::TapToBuildUpgrades->Upgrades) {
        // An entry without a config gets no entity either, and Setup couldn't do without one.
        if (data.UpgradeConfig) addCell(CellTemplate).Setup(data);
    }
}

// An upgrade at its last level keeps its price but has nothing to sell.
bool AnyUpgradeAvailableView::isShown() const {
    using M = TapToBuildMatcher;
    static const auto forSale = M::AllOf(M::Affordable(), M::UpgradeCost()).NoneOf(M::UpgradeMaxed());
    for (const TapToBuildEntity& goods : mode().GetEntities(forSale)) {
        if (goods.upgradeCost().Type == TapToBuildCurrencyType::SoftCurrency && counts(goods)) return true;
    }
    return false;
}

bool AnyUpgradeAvailableView::counts(const TapToBuildEntity& goods) const {
    return goods.hasUpgradeType() || goods.hasTemporaryUpgrade();
}

bool TierUpgradeAvailableView::counts(const TapToBuildEntity& goods) const { return goods.hasUpgradeType(); }

// Comes on top of the flag Affordable, which isShown demands first. It hides the marker as soon as
// the balance falls short, even while the flag still stands.
bool CityUpgradeAvailableView::counts(const TapToBuildEntity& goods) const {
    return TierUpgradeAvailableView::counts(goods) &&
           CanAfford(goods.upgradeCost().Type, goods.upgradeCost().Value);
}

}  // namespace TapToBuild
