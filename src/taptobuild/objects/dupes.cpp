/*
 * Runs the offer of a paid second copy from its appearance to its purchase or expiry. An evolution
 * may throw a dupe onto the board with an expiry time and a price, and a system then attaches the
 * view that counts down and sells it. Buying removes the Dupe component, which turns the entity
 * into an ordinary saved object and makes the view fade out. If the time runs out first, the whole
 * object is removed.
 */
#include "taptobuild/objects/dupes.h"

#include "engine/canvas/user_input.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/random_service.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/flasher.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr const char* DupeUi = "DupeUi";
static constexpr float FadeSeconds = 0.25f;

void trySpawnDupe(const MergeConfig& merge, Vector2Int cell) {
    const SpawnDupesConfig& dupes = Configs::TapToBuild->Dupes();
    const int room = Configs::TapToBuild->MinRequiredEmptyTileAmountForCrateSpawn;
    // Price, room, place and limit are all checked before the draw, so an offer that can't appear
    // doesn't use up a random number.
    if (!merge.DupeCost || !GridService::IsEnoughTilesEmptyForPremiumUnlockable(room)) return;
    const auto place = GridService::TryGetNearestEmptyGridPosition(cell, findObject(merge.EvolutionId)->Size);
    if (!place || mode().GetGroup(M::Dupe()).count() >= dupes.Limit) return;
    if (!RandomService::Game.chance(dupes.Chance)) return;

    TapToBuildEntity* dupe = throwObject(merge.EvolutionId, cell, *place);
    if (!dupe) return;
    // Stores the moment of expiry, not the time left: at second 1000 with a duration of 60 it is
    // 1060, and DestroyDupeSystem acts from that second on.
    dupe->AddDupe(TotalSeconds() + dupes.Duration, *merge.DupeCost);
    dupe->isUnsavedObject(true);
}

// Payment comes first, so a refusal leaves the dupe and its countdown as they were.
bool tryPurchaseDupe(TapToBuildEntity& dupe) {
    const Payment price{TapToBuildCurrencyType::HardCurrency, dupe.dupe().Cost, "dupe", dupe.objectId().Value,
                        Refusal::Store};
    if (!tryPay(price)) return false;
    if (dupe.hasIdleTimer()) startInterval(dupe, dupe.idleTimer().Level);
    // Must be lifted before the position is replaced, since that is what saves the board; the
    // other way round, the bought object would be missing from that save.
    dupe.isUnsavedObject(false);
    dupe.ReplaceBoardPosition(Vector2Int(dupe.boardPosition().Value));  // which saves the board
    dupe.RemoveDupe();
    UseFlash2D(dupe);
    dupe.showSparkle(true);
    return true;
}

namespace {

struct AssignDupeUiSystem final : ReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    AssignDupeUiSystem() : ReactiveSystem(mode(), {M::Dupe().Added()}) {}
    void Initialize() override { InitializeContextUiPool(DupeUi); }

    bool Filter(TapToBuildEntity& dupe) override { return dupe.hasDupe() && !showsContextUi(dupe, DupeUi); }
    void Execute(Entities dupes) override {
        for (TapToBuildEntity& dupe : dupes) CreateContextUi(DupeUi, dupe);
    }
};

struct DestroyDupeSystem final : IExecuteSystem {
    DestroyDupeSystem() : dupes_(mode().GetGroup(M::Dupe())) {}

    void Execute() override {
        for (TapToBuildEntity& dupe : dupes_.GetEntities()) {
            // A destroyed dupe can still be in the group for the rest of the frame, but its board
            // position is gone and the poof would need it.
            if (!dupe.isDestroyed() && dupe.dupe().ExpirationTime <= TotalSeconds()) removeWithPoof(dupe);
        }
    }

private:
    const Group<TapToBuildEntity>& dupes_;
};

}  // namespace

DupeFeature::DupeFeature() {
    Add<AssignDupeUiSystem>();
    Add<DestroyDupeSystem>();
}

void DupeUiView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    BaseContextUiView::Link(contexts, entity);
    PriceLabel->Text(toText(entity.dupe().Cost));
    // No time left can equal -1, since eachStep never goes below 0, so the first step is sure to
    // draw the label and bar.
    shownSeconds_ = -1;
    eachStep();
    fade_ = Tween::fade(CanvasGroup, 1, FadeSeconds).from(0.);
    answering_.kill();
    CanvasGroup->catchesTouches(false);
    Expandable->ExpandAndCollapse(RemovalDelay);
    BuyButton->AddClickListener([this](UiButtonBase&) { buy(); });
    entity.AddActivatedBoardObjectListener(*this);
    entity.AddDupeRemovedListener(*this);
}

// The finger may be on its way to the tile that the button covers.
void DupeUiView::OnActivatedBoardObject(TapToBuildEntity&) {
    // The first tap starts a half-second wait in real time, after which the button takes touches.
    // Further taps don't restart that wait; they only extend how long the price shows.
    if (!CanvasGroup->catchesTouches() && !answering_.isActive()) {
        Expandable->Collapse();  // and has its whole time from now on
        answering_ = callLater(this, 0.5f, [this] { CanvasGroup->catchesTouches(true); }).realTime();
    }
    Expandable->ExpandAndCollapse(RemovalDelay);
}

void DupeUiView::RemoveListeners() {
    LinkedEntity()->RemoveActivatedBoardObjectListener(*this);
    LinkedEntity()->RemoveDupeRemovedListener(*this);
    // Link adds a click listener each time, so a view linked again would otherwise buy once for
    // each earlier link.
    if (BuyButton) BuyButton->RemoveAllClickListeners();
    if (Expandable) Expandable->Collapse();
}

void DupeUiView::eachStep() {
    if (!isModeRunning() || !LinkedEntity() || !LinkedEntity()->hasDupe()) return;
    if (Clamp && Expandable->IsExpanded()) Clamp->Refresh();
    if (UserInput::pressed()) shutForTapElsewhere();
    const std::int64_t left =
        std::max<std::int64_t>(LinkedEntity()->dupe().ExpirationTime - TotalSeconds(), 0);
    // Stores the new value and compares the old one, so text and bar change only when the second
    // does. With 15 of 60 seconds left the bar stands at 0.25.
    if (std::exchange(shownSeconds_, left) == left) return;
    ProgressBar->fill(::Divide(float(left), float(Configs::TapToBuild->Dupes().Duration)));
    Label->Text(ToShortTimer(left));
}

// Any press during the half-second wait calls it off. Once the button answers, only a press
// outside the panel shuts it; before the dupe is tapped, presses are ignored.
void DupeUiView::shutForTapElsewhere() {
    const bool awaitsAnswer = CanvasGroup->catchesTouches() && !TapOutside->IsActivated();
    const bool isAskedFor = CanvasGroup->catchesTouches() || answering_.isActive();
    if (!isAskedFor || awaitsAnswer) return;
    answering_.kill();
    CanvasGroup->catchesTouches(false);
    Expandable->Collapse();
}

// The Dupe component is checked again because the button may still be on screen, fading, after the
// dupe was bought.
void DupeUiView::buy() {
    TapToBuildEntity* dupe = LinkedEntity();
    if (!isModeRunning() || !dupe || !dupe->hasDupe() || !tryPurchaseDupe(*dupe)) return;
    const ScriptableTapToBuildEffectsConfig& effects = *Configs::TapToBuildEffects;
    playSound(effects.UnlockAudio);
    if (!effects.PremiumUnlockEffect.empty())
        CreateEffect(effects.PremiumUnlockEffect, {.position = dupe->tapToBuildPosition3().Value});
}

// The view is given back only after the fade, so the price doesn't vanish abruptly.
void DupeUiView::OnDupeRemoved(TapToBuildEntity&) {
    fade_ = Tween::fade(CanvasGroup, 0, FadeSeconds).whenCompleted([this] { OnRemoved(); });
}

}  // namespace TapToBuild
