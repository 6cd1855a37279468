/*
 * Builds the store page where experts are sold. The first entry of ExpertShopOptions is the free
 * chest behind a video or ticket, and the entries after it get one cell each at their price in
 * hard currency. A paid cell doesn't pay by itself: its click creates a request entity, which a
 * system in experts.cpp turns into a purchase. The free cell calls ExpertService directly and
 * follows the claim flag on mode(). The hint for affordable chests reads the same list as the
 * page.
 */
#include "taptobuild/progress/expert_store.h"

#include "components/tap_to_build.h"
#include "framework/helpers/sequences.h"
#include "framework/helpers/time_helpers.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

static constexpr const char* VideoFeature = "ts_ttb_expert_chest";

static std::span<const std::shared_ptr<ShopExpertOptionData>> chestsForSale() {
    // Skips the option that claimFreeChest takes from the front. An empty list is kept whole,
    // since a subspan from 1 would reach past its end.
    const std::span all(Configs::TapToBuildStore->ExpertShopOptions);
    return all.subspan(all.empty() ? 0 : 1);
}

void StoreExpertCellView::Setup(const std::shared_ptr<ShopExpertOptionData>& chest) {
    Price->Text(std::to_string(chest->Price));
    describe(chest->LootId);
    showInfo(false);
    InfoButton->AddClickListener([this](UiButtonBase&) { showInfo(true); });
    CloseButton->AddClickListener([this](UiButtonBase&) { showInfo(false); });
    // The listener holds its own shared_ptr, so the chest outlives the call to Setup.
    Button->AddClickListener(
        [chest](UiButtonBase&) { mode().CreateEntity().AddRequestExpertOfferPurchase(chest); });
}

void StoreExpertCellView::describe(const std::string& lootId) {
    const ResourceNodeLootObjectConfig* loot = findLoot(lootId);
    // The labels keep the texts of their template if the loot is unknown.
    if (!loot) return;
    const std::size_t certain = loot->GuaranteedLootObjects.size();
    Description->Text(filledText("TapToBuild.Experts.Chest.Contents", "count", certain));
    std::string info = filledText("TapToBuild.Experts.Chest.Info", "count", certain);
    fillPlaceholder(info, "more", toText(loot->ChanceLootObjects.size()));
    InfoPanelDescription->Text(std::move(info));

    const std::pair<UiLabel*, const char*> rarities[] = {
        {CommonChanceDescription.get(), "TapToBuild.Experts.Chest.Common"},
        {RareChanceDescription.get(), "TapToBuild.Experts.Chest.Rare"},
        {EpicChanceDescription.get(), "TapToBuild.Experts.Chest.Epic"}};
    for (const auto& [label, key] : rarities) label->object().active(false);
    for (const ChanceLootObjectConfig& luck : loot->ChanceLootObjects) {
        // GetSkillCount gives 1 to 3, so the index is 0 to 2. An entry with "rare" in its id gives
        // 2 and lands on RareChanceDescription; a drop chance of 0.25 reads as 25. Of two entries
        // with one rarity, the later text stays.
        const auto& [label, key] =
            rarities[ExpertService::GetSkillCount(luck.GuaranteedLoot.ContainedObjectId) - 1];
        label->object().active(true);
        label->Text(filledText(key, "chance", toDecimal(luck.ContainedObjectDropChance * 100)));
    }
}

void StoreExpertCellView::showInfo(bool isShown) {
    InfoPanel->active(isShown);
    CloseButton->object().active(isShown);
    InfoButton->object().active(!isShown);
}

void StoreExpertRewardedCellView::Setup() {
    Button->AddClickListener([](UiButtonBase&) {
        // The click is checked here before a video is offered, and claimFreeChest checks again
        // when the video has ended.
        if (mode().isRewardedVideoExpertsOfferClaimed()) return;
        offerVideoOrTicket({.feature = VideoFeature}, [] { ExpertService::claimFreeChest(); });
    });
    // Sets the right face at once rather than at the first step.
    eachStep();
    TrackRewardedVideoFunnel(VideoFeature, "opportunity");
}

void StoreExpertRewardedCellView::eachStep() {
    const bool isClaimed = mode().isRewardedVideoExpertsOfferClaimed();
    Deactive->active(isClaimed);
    Button->object().active(!isClaimed);
    if (isClaimed)
        DeactiveText->Text(filledText("TapToBuild.Experts.Chest.Again", "time",
                                      ToStringHMS(ExpertService::untilNextFreeChest())));
}

void StoreExpertsPageView::Setup() {
    addCell(RewardedVideoCellTemplate).Setup();
    for (int index = 0; const auto& chest : chestsForSale()) {
        // The index counts the chests for sale, so template 0 belongs to ExpertShopOptions[1].
        // Without a template the chest gets no cell.
        if (const auto* kind = GetAtIndexClamped(IapCellTemplates, index++)) addCell(*kind).Setup(chest);
    }
}

bool StoreExpertsPageView::IsValid() const { return Configs::TapToBuildExperts->ExpertsEnabled; }

bool ExpertsUpgradeAvailableView::isShown() const {
    const auto isAffordable = [](const auto& chest) {
        return CanAfford(TapToBuildCurrencyType::HardCurrency, chest->Price);
    };
    return Configs::TapToBuildExperts->ExpertsEnabled && std::ranges::any_of(chestsForSale(), isAffordable);
}

}  // namespace TapToBuild
