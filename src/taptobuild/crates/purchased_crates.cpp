/*
 * Counts down the objects that nodes give and, once the count is below 1, places a crate for hard
 * currency near the tapped node. The count sits in the mode's entity, is loaded and stored under
 * one key, and is drawn anew from a range after a crate has been placed. Tick lowers it and
 * TrySpawn reads it. Tap opens a popup that finds its crate by entity id, and the popup's button
 * leads to TryPurchase. CannotExpire is shared by the two: the tap sets it and the popup's end
 * clears it.
 */
#include "taptobuild/crates/purchased_crates.h"

#include "framework/helpers/numbers.h"
#include "framework/services/taptic_feedback_service.h"
#include "framework/text/localization.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

static constexpr const char* CountdownKey = "SpawnsUntilIapCrate";

static const SpawnIapCratesConfig& settings() { return Configs::TapToBuild->IapCrates(); }

static void setCountdown(int items) { mode().ReplaceSpawnsUntilIapCrate(items); }

// The first start draws a number from InitialInterval; later starts go on from the stored one.
static void loadCountdown() {
    const bool isStored = PlayerPrefs::HasKey(CountdownKey);
    setCountdown(isStored ? PlayerPrefs::GetInt(CountdownKey) : settings().InitialInterval.Random());
}
static void storeCountdown(const TapToBuildEntity& holder) {
    PlayerPrefs::SetInt(CountdownKey, holder.spawnsUntilIapCrate().Value);
}

IapCrateFeature::IapCrateFeature() {
    Add<ExpiringCratesSystem>(TapToBuildMatcher::IapCrate(), "IapCrateUi");
    Add<StoredValue>(mode(), TapToBuildMatcher::SpawnsUntilIapCrate(), &loadCountdown, &storeCountdown);
    addCheat("Crates", "PurchasedCrateNext", [] { setCountdown(0); });
}

// Tick asks this as well as TrySpawn, so the countdown stands still wherever a crate couldn't
// come. The first test must stay first, because the third reads the options whose presence it
// checks.
static bool CanSpawn(const TapToBuildEntity& node) {
    return mode().hasCurrentSpawnChestOptions() &&
           !mode().configMap().TypesThatDoNotSpawnIapCrates->contains(configOf(node).Type) &&
           hasRoomForSpecialCrate(mode().currentSpawnChestOptions().Iap, settings().Prefix);
}

bool IapCrateService::TrySpawn(TapToBuildEntity& node) {
    // A count of 1 is still too early; 0 and negative counts are due.
    if (playerLevel() < settings().UnlockLevel || mode().spawnsUntilIapCrate().Value >= 1 || !CanSpawn(node))
        return false;
    const BoardObjectConfig* kind = findObject(mode().currentSpawnChestOptions().Iap);
    if (!kind) return false;
    // A full board yields no cell. Each early return comes before the node and the countdown are
    // touched, so the crate stays due and the next call tries again.
    const auto cell = GridService::TryGetNearestEmptyGridPosition(node.boardPosition().Value, kind->Size);
    TapToBuildEntity* crate = cell ? BoardGenerator::CreateBoardObject({kind->Id, *cell}) : nullptr;
    if (!crate) return false;

    node.showAnimatedActivation(true);
    // The end is kept as a point in time, not as a remainder: at 1000 seconds with a Duration of
    // 300, it is 1300.
    crate->AddIapCrate(TotalSeconds() + settings().Duration);
    setCountdown(settings().StandardInterval.Random());
    // Read before the tween begins at the node's position, since this is where the crate has to
    // end up.
    const Vector3 place = crate->tapToBuildPosition3().Value;
    TweenService::Move(*crate, node.tapToBuildPosition3().Value, place).ease(Ease::OutBack);
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
    return true;
}

// The player's level isn't checked here, so counting starts before UnlockLevel. From 3, five
// objects leave -2, and a crate is then due as soon as the level is reached.
void IapCrateService::Tick(const TapToBuildEntity& node) {
    if (CanSpawn(node)) setCountdown(mode().spawnsUntilIapCrate().Value - 1);
}

void IapCrateService::Tap(TapToBuildEntity& crate) {
    // Already set while a popup is up for this crate, so a second tap opens no second one.
    if (crate.CannotExpire()) return;
    crate.CannotExpire(true);
    // The crate's id travels as text in the popup's visual asset, and Link parses it back.
    CreateGamePopup("IapCratePopup").AddVisualAsset(toText(crate.entityId().Value));
}

bool IapCrateService::TryPurchase(TapToBuildEntity& crate) {
    // Payment comes first: a refusal returns with the crate still locked.
    if (!tryPay(
            {TapToBuildCurrencyType::HardCurrency, settings().Cost, "level", "items_chest", Refusal::Store}))
        return false;
    unlockCrate(crate);
    const ScriptableTapToBuildEffectsConfig& effects = *Configs::TapToBuildEffects;
    playSound(effects.UnlockAudio);
    if (!effects.PremiumUnlockEffect.empty())
        CreateEffect(effects.PremiumUnlockEffect, {.position = crate.tapToBuildPosition3().Value});
    return true;
}

int IapCrateUiView::totalSeconds() const { return settings().Duration; }
std::string IapCrateUiView::textOf(std::int64_t seconds) const { return ToShortTimer(seconds); }

void IapCrateLootRowView::add(std::shared_ptr<Sprite> icon, std::string text) {
    object().active(true);
    SceneObject& row = Scroll->Content->object();
    IapCrateLootCellView& cell = Cell.instantiate(&row);
    // Has to come before the next line, which moves the pointer away and would leave this test a
    // null icon.
    cell.Icon->object().active(icon != nullptr);
    cell.Icon->sprite(std::move(icon));
    cell.Label->Text(std::move(text));
    // The new cell is counted too. In a row that began empty, the default of 5 turns scrolling on
    // with the fifth cell.
    Scroll->enabled(int(row.children().size()) >= MinScrollElements);
}

void IapCratePopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const auto id = entity.hasVisualAsset() ? parseInteger(entity.visualAsset().Value) : std::nullopt;
    // Text that is no number, or an id without an entity, leaves this null; the popup then closes
    // before anything is filled in.
    TapToBuildEntity* crate = id ? GetEntityWithEntityId(mode(), std::int32_t(*id)) : nullptr;
    if (!crate) return Close();
    crate_ = *crate;
    TitleLabel->SetLocalizedText(configOf(*crate).Name);
    CostLabel->Text(toText(settings().Cost));
    showLoot();
    on(*BuyButton, [this] { buy(); });
}

// The crate's object id leads to a resource node, and its LootId to the table. If either is
// missing, both rows stay as they are.
void IapCratePopupView::showLoot() {
    const ResourceNodeObjectConfig* node = findResourceNode(crate_->objectId().Value);
    const ResourceNodeLootObjectConfig* loot = node ? findLoot(node->LootId) : nullptr;
    if (!loot) return;
    const auto iconOf = [](const GuaranteedLootObjectConfig& item) {
        const BoardObjectConfig* object = findObject(item.ContainedObjectId);
        return object ? object->sprite() : nullptr;
    };
    for (const GuaranteedLootObjectConfig& item : loot->GuaranteedLootObjects)
        Guaranteed->add(iconOf(item), format("x{0}", item.ContainedObjectAmount));
    // The chance is a fraction: 0.25 is shown as 25 in the localized percent text.
    for (const ChanceLootObjectConfig& item : loot->ChanceLootObjects)
        Chance->add(iconOf(item.GuaranteedLoot), format(Localization::find("Number.Percent"),
                                                        RoundToInt(item.ContainedObjectDropChance * 100)));
}

void IapCratePopupView::buy() {
    Close();
    // The crate may have gone or changed while the popup was open, so the handle and the component
    // are both tested before any payment.
    if (crate_ && crate_->hasIapCrate()) IapCrateService::TryPurchase(*crate_);
}

void IapCratePopupView::OnDestroyed(GameEntity& entity) {
    // Without this, Tap would ignore the crate from then on. The handle is empty if Link found no
    // crate.
    if (crate_) crate_->CannotExpire(false);
    ModalUiPopup::OnDestroyed(entity);
}

}  // namespace TapToBuild
