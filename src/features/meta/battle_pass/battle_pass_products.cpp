/*
 * Delivers what the season sells, either at once or, if the store was quicker than the passes, at
 * a later initialization. Both ways end in give(), which finds the pass whose theme names the
 * product, lets the product change it and stores it. Early purchases wait as a list of ids in the
 * player prefs until grantLatePurchases finds passes in place.
 */
#include "features/meta/battle_pass/battle_pass_products.h"

#include "features/meta/battle_pass/battle_pass_popups.h"
#include "features/meta/battle_pass/battle_pass_reports.h"
#include "features/meta/battle_pass/battle_pass_saves.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/helpers/text_list.h"
#include "framework/saving/player_prefs.h"
#include "ui/modal/modal_service.h"

static constexpr const char* LatePurchasesKey = "BattlePass.LatePurchases";  // "id,id"

static void logUnknownProduct(std::string_view id) {
    logError("BattlePass", format("Can't find battle pass by IAP id: {0}", id));
}

void BattlePassIapProduct::Grant() {
    if (!BattlePassService::GetAllBattlePasses().empty()) return give();
    const std::string earlier = PlayerPrefs::GetString(LatePurchasesKey);
    // Appends instead of replacing, so that several early purchases all survive: "a" followed by
    // "b" is kept as "a,b".
    PlayerPrefs::SetString(LatePurchasesKey, earlier.empty() ? Id() : earlier + "," + Id());
}

void BattlePassIapProduct::grantLatePurchases() {
    // As long as there are no passes, the list stays untouched for a later call.
    if (!PlayerPrefs::HasKey(LatePurchasesKey) || BattlePassService::GetAllBattlePasses().empty()) return;
    const std::string ids = PlayerPrefs::GetString(LatePurchasesKey);
    // The key goes before the first product is given, so the same list can't be given out again.
    PlayerPrefs::DeleteKey(LatePurchasesKey);
    const auto& items = Configs::Iap->Items;
    for (const std::string_view id : splitList(ids)) {
        const auto item =
            std::ranges::find_if(items, [&](const auto& each) { return each && each->Id() == id; });
        // An id without an item and an item of another kind both end as null here, and are logged
        // instead of given.
        const auto* product =
            item == items.end() ? nullptr : dynamic_cast<BattlePassIapProduct*>(item->get());
        if (product)
            product->give();
        else
            logUnknownProduct(id);
    }
}

// The purchase counts as delivered as soon as this returns, so the pass is stored here and now.
void BattlePassIapProduct::give() const {
    BattlePassEntity* pass =
        BattlePassService::findPass([this](const BattlePassEntity& each) { return isSoldBy(themeOf(each)); });
    if (!pass) return logUnknownProduct(Id());
    giveTo(*pass);
    BattlePassSaves::store(*pass);
    if (pass->isDisplayBattlePassIapPopup()) BattlePassService::ShowIapSuccessPopup(*pass);
}

bool BattlePassGetAllRewardsIapProduct::isSoldBy(const BattlePassThemeConfiguration& theme) const {
    return theme.HasGetAllRewardsIapProductId(Id());
}

void BattlePassGetAllRewardsIapProduct::giveTo(BattlePassEntity& pass) const {
    for (BattlePassEntity* reward : BattlePassService::GetBattlePassNonEmptyRewards(idOf(pass))) {
        // Locked rewards are collected like claimable ones; the claimed ones are passed over, so
        // nothing is given twice.
        if (stateOf(*reward) != RewardState::Claimed)
            BattlePassService::collect({*reward, screenSize() / 2}, true);
    }
    // The old level is kept before it is replaced, because only newly unlocked levels are
    // reported. From level 3 of 10, these are the indices 3 to 9.
    const std::int32_t reached = levelOf(pass), top = configOf(pass).levelCount();
    pass.ReplaceBattlePassLevel(top);
    for (std::int32_t level = reached; level < top; ++level)
        TrackRewardStageOnNewLevelUnlock(pass, level, true);
    // The saves rely on this mark to treat a reward as paid for when its own stored state is lost.
    pass.isBattlePassGetAllRewardsIapPurchased(true);
}

bool BattlePassTokensBoosterIapProduct::isSoldBy(const BattlePassThemeConfiguration& theme) const {
    return theme.hasTokensBoosterIapProductId(Id());
}

// A booster that runs already begins afresh.
void BattlePassTokensBoosterIapProduct::giveTo(BattlePassEntity& pass) const {
    // Closes the offer that has just been accepted.
    ModalService::Instance().CloseModal<BattlePassTokensBoosterPopup>();
    pass.ReplaceBattlePassTokensBooster(configOf(pass).boosterMultiplier());
    pass.ReplaceBattlePassTokensBoosterCountdown(configOf(pass).TokensBoosterDurationSeconds);
    // Of the three booster values set here, the saves keep only this date; multiplier and
    // countdown have no entry in their table.
    pass.ReplaceBattlePassTokensBoosterPurchaseDate(Clock::utcNow());
}
