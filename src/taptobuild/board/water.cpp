/*
 * Turns water tiles into platforms that the player pays for. Loading a board marks its water, puts
 * out the first offers and then replays the saved platforms. An offer is a pair of components on
 * the tile, the platform kind and its cost; the panel shows them, and its button merely sets a
 * request flag that a system later checks, charges and carries out. Placing an expandable platform
 * puts offers on the water around it, which starts the same round again. The swaying of the water
 * materials runs apart from all this.
 */
#include "taptobuild/board/water.h"

#include "engine/graphics/material.h"
#include "framework/helpers/assets.h"
#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
// The pool is filled and the panels are created under this one name, so both calls must keep using
// it.
static constexpr const char* OfferPanel = "PlatformUi";

static const WaterConfig& water() { return Configs::TapToBuildBoardObject->Water; }

// A platform that the board has no price for is free.
static void offerPlatform(TapToBuildEntity& tile, const PlatformConfig& kind) {
    tile.AddPlatformBuildable(kind.Id, kind.Type);
    const PlatformData* priced = loadedBoard().Platforms.find(tile.tilePosition().Value);
    const UpgradeCost cost = priced ? priced->Cost : UpgradeCost();
    // The world board scales the price: 200 with a multiplier of 1.5 becomes 300, while elsewhere
    // the factor of 1 leaves it at 200. The scaled amount is what the tile stores, so the panel
    // and the payment agree without knowing about the factor.
    const float factor = isOnWorldBoard() ? loadedBoard().Idle.IdleCostMultiplier : 1;
    tile.AddUpgradeCost(cost.Type, Multiply(cost.GetPrice(), factor));
}

// Shared by a purchase and by the replay of saved platforms. The caller must have made sure that
// no platform stands here yet; both do so through the water flag or the offer, which this method
// takes away.
static void placePlatform(TapToBuildEntity& tile, const PlatformConfig& kind) {
    tile.isWater(false);
    // A replayed platform may stand on a tile that never had an offer, for instance when the
    // neighbour that would have made it comes later in the save. The kind and the cost are added
    // together and so are removed together.
    if (tile.hasPlatformBuildable()) {
        tile.RemovePlatformBuildable();
        tile.RemoveUpgradeCost();
        tile.isAffordable(false);
    }
    if (tile.hasContextUi()) tile.RemoveContextUi();
    tile.AddPlatform(kind.Id, kind.Type);
    AddAsset(tile, kind.Asset);
    if (kind.Type != PlatformType::Expandable) return;
    for (const Vector2Int step : Neighbours) {
        TapToBuildEntity* next = GetEntityWithTilePosition(mode(), tile.tilePosition().Value + step);
        // A tile that already has an offer keeps it. Two expandable platforms may border the same
        // water, and the second must neither add the components again nor change the kind on
        // offer.
        if (next && next->isWater() && !next->hasPlatformBuildable()) offerPlatform(*next, kind);
    }
}

namespace {

// Works in two passes. All water must be flagged before any platform is placed, because an
// expandable one looks for flagged neighbours and would pass over tiles that the first loop hadn't
// reached.
struct LoadWaterTilesSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    LoadWaterTilesSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Trigger() override {
        if (!mode().hasLoadedBoard()) return;
        for (TapToBuildEntity& tile : mode().GetEntities(M::Tile())) {
            if (!water().isWater(tile.tile().Value)) continue;
            tile.isWater(true);
            if (const PlatformConfig* kind = water().platformOn(tile.tile().Value))
                offerPlatform(tile, *kind);
        }
        for (const WaterPlatformSaveData& built : SaveGameService::GetPlatforms()) {
            TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), built.Position);
            const PlatformConfig* kind = water().platform(built.Platform);
            // Entries are dropped when the cell is missing, isn't water on this board or names an
            // unknown platform. A second entry for the same cell is dropped too, as the first has
            // cleared the water flag.
            if (tile && tile->isWater() && kind) placePlatform(*tile, *kind);
        }
    }
};

struct BuildPlatformSystem final : ReactiveSystem<TapToBuildEntity> {
    BuildPlatformSystem() : ReactiveSystem(mode(), {M::RequestPlatformBuild().Added()}) {}

    bool Filter(TapToBuildEntity& tile) override {
        // The offer may have gone between the click and this step. Requiring it also guarantees
        // the cost that Execute reads, since the two are added and removed together.
        return tile.isRequestPlatformBuild() && tile.hasPlatformBuildable() && !tile.isDestroyed();
    }
    void Execute(Entities tiles) override {
        for (TapToBuildEntity& tile : tiles) {
            // Asks the currency itself at the moment of payment and doesn't rely on the affordable
            // flag, which serves the display.
            if (CanAfford(tile.upgradeCost().Type, tile.upgradeCost().Value)) build(tile);
        }
    }

private:
    // The order counts: payment needs the cost, which placePlatform removes, and saving comes last
    // so that the new platform is included.
    void build(TapToBuildEntity& tile) {
        // Refers to the configuration and not to the tile's component, so it stays usable after
        // the offer is removed.
        const PlatformConfig& kind = *water().platform(tile.platformBuildable().Value);
        SpendCurrency(tile.upgradeCost().Type, kind.Id, tile.tile().Value, tile.upgradeCost().Value, true);
        placePlatform(tile, kind);
        SaveGameService::SavePlatforms();

        const ScriptableTapToBuildEffectsConfig& effects = *Configs::TapToBuildEffects;
        playSound(effects.PlatformBuildAudio);
        CreateEffect(effects.PlatformBuiltEffect,
                     {.position = GridService::GridToWorld(tile.tilePosition().Value)});
        TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
    }
};

// An offer under clouds waits for them to lift.
struct AssignBuildablePlatformVisualsSystem final : UnfilteredReactiveSystem<TapToBuildEntity>,
                                                    IInitializeSystem {
    AssignBuildablePlatformVisualsSystem()
        : UnfilteredReactiveSystem(mode(), {M::PlatformBuildable().Added(), M::LockedAreaMap().Added()}) {}

    void Initialize() override { InitializeContextUiPool(OfferPanel); }

    // Goes over every offer that lacks a panel, not just the ones that changed. That is how an
    // offer skipped under clouds gets its panel once the map of locked areas is set again, and why
    // one that has a panel doesn't get another.
    void Trigger() override {
        for (TapToBuildEntity& tile :
             mode().GetEntities(M::PlatformBuildable().NoneOf(M::ContextUi(), M::Destroyed()))) {
            if (!GridService::IsBoardPositionLocked(tile.tilePosition().Value))
                CreateContextUi(OfferPanel, tile);
        }
    }
};

// The materials are shared assets, so they are put back as they were.
struct AnimateWaterSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        const ScriptableTapToBuildEffectsConfig& effects = *Configs::TapToBuildEffects;
        for (const WaterAnimationMaterialConfig& entry : effects.WaterAnimationMaterialConfigs) {
            // The offsets are read before the tween starts, while they are still at rest; each
            // later shift is measured from them.
            for (const auto& material : entry.Materials)
                surfaces_.push_back(
                    {material, {material->number(OffsetX), material->number(OffsetY)}, entry.Delay});
        }
        const auto sway = [this, &effects](float phase) {
            for (const Surface& surface : surfaces_) {
                // The delay moves a material along the curve: at phase 0.25 one with a delay of
                // 0.5 reads the curve at 0.75, so surfaces needn't sway in step.
                const float time = surface.delay + phase;
                surface.shift({effects.WaterOffsetXCurve(time), effects.WaterOffsetYCurve(time)});
            }
        };
        whileOpen().keep(Tween::value(nullptr, 0.0f, 1, effects.WaterAnimationDuration, sway).yoyo());
    }

    void TearDown() override {
        // A shift of zero rounds to zero and so writes back exactly the offsets that were read at
        // the start.
        for (const Surface& surface : surfaces_) surface.shift({});
    }

private:
    static constexpr const char *OffsetX = "_OffsetX", *OffsetY = "_OffsetY";
    struct Surface {
        std::shared_ptr<Material> material;
        Vector2 rest;
        float delay;

        // By steps of less than a pixel: the water is slow, so many frames needn't draw it again.
        void shift(Vector2 by) const {
            // Only the shift is rounded, never the rest offset. A shift of 0.0101 is 20.68 steps,
            // becomes 21 and is written as about 0.01025; anything below half a step leaves the
            // material at rest.
            constexpr float Steps = 2048;
            material->number(OffsetX, rest.x + std::round(by.x * Steps) / Steps);
            material->number(OffsetY, rest.y + std::round(by.y * Steps) / Steps);
        }
    };
    std::vector<Surface> surfaces_;
};

}  // namespace

WaterFeature::WaterFeature() {
    Add<LoadWaterTilesSystem>();
    Add<BuildPlatformSystem>();
    Add<AssignBuildablePlatformVisualsSystem>();
    Add<AnimateWaterSystem>();
}

// Expects a tile that still has its offer, as the kind and the cost are read from it. Each
// listener added to the tile here needs its counterpart in RemoveListeners.
void PlatformUiView::Link(Contexts& contexts, TapToBuildEntity& tile) {
    ExpandablePanelView::Link(contexts, tile);
    const Vector2Int cell = tile.tilePosition().Value;
    object().position(GridService::GridToWorld(cell));
    PriceLabel->Text(ToAA(tile.upgradeCost().Value));
    CurrencyIcon->sprite(GetCurrencyConfig(tile.upgradeCost().Type).Icon);
    BuyButton->Stakes = stakeOf(tile.upgradeCost().Type);
    const PlatformConfig& kind = *water().platform(tile.platformBuildable().Value);
    SceneObject& picture = Assets::Instantiate(kind.BuildableAsset, PlatformParent.get());
    // Planks are optional: a picture without this component is shown as it is.
    if (auto* planks = picture.get<MultiBuildablePlatformView>()) planks->Link(cell);
    showWhetherAffordable();

    tile.AddActivatedTileObjectListener(*this);
    tile.AddContextUiRemovedListener(*this);
    // Nothing is bought here. The flag hands the click to BuildPlatformSystem, and the check
    // covers a panel that has lost its tile.
    BuyButton->AddClickListener([this](UiButtonBase&) {
        if (LinkedEntity()) LinkedEntity()->isRequestPlatformBuild(true);
    });
}

void PlatformUiView::RemoveListeners() {
    LinkedEntity()->RemoveActivatedTileObjectListener(*this);
    LinkedEntity()->RemoveContextUiRemovedListener(*this);
}

void PlatformUiView::OnActivatedTileObject(TapToBuildEntity&) {
    Expandable->Expand();
    playSound(Configs::TapToBuildEffects->PlatformTapAudio);
}

void PlatformUiView::eachStep() {
    ExpandablePanelView::eachStep();
    // Affordability is polled and not listened for, so the panel follows it without a listener of
    // its own.
    if (LinkedEntity()) showWhetherAffordable();
}

void PlatformUiView::showWhetherAffordable() {
    const TapToBuildEntity& tile = *LinkedEntity();
    // This runs at each step, so the button is touched only when its state differs.
    if (BuyButton->IsEnabled() != tile.isAffordable()) BuyButton->IsEnabled(tile.isAffordable());
    UpgradeAvailable->active(tile.isAffordable() &&
                             !GridService::IsBoardPositionVine(tile.tilePosition().Value));
}

// From a platform if there is one beside it, else from land.
void MultiBuildablePlatformView::Link(Vector2Int cell) {
    // A plank is named for the way it leads, which is opposite to the step. For cell (3,4) the
    // step (0,1) finds the neighbour at (3,5), and from there the plank leads Down. The order also
    // ranks the sides, as the first match wins.
    const std::pair<Vector2Int, SceneObject*> ways[] = {
        {{0, 1}, Down.get()}, {{0, -1}, Up.get()}, {{-1, 0}, Right.get()}, {{1, 0}, Left.get()}};
    SceneObject *fromPlatform = nullptr, *fromLand = nullptr;
    for (const auto& [step, plank] : ways) {
        plank->active(false);
        const TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell + step);
        if (tile && tile->hasPlatform() && !fromPlatform) fromPlatform = plank;
        // A platform's tile isn't water either, so it counts here as well; that does no harm
        // because fromPlatform is preferred below.
        if (tile && !tile->isWater() && !fromLand) fromLand = plank;
    }
    // All four planks were switched off in the loop, so at most one shows, and none if there is
    // nothing but water or the board's edge around.
    if (SceneObject* shown = fromPlatform ? fromPlatform : fromLand) shown->active(true);
}

void PlatformView::Link(Contexts& contexts, TapToBuildEntity& tile) {
    ZunderView::Link(contexts, tile);
    object().position(GridService::GridToWorld(tile.tilePosition().Value));
}

}  // namespace TapToBuild
