/*
 * Teaches the pass how to pay and how to picture coins, snake skins and sound skins. Each
 * installer adds two functions per reward type to the registry: one in Grants that carries out a
 * claim, one in Views that fills the data for a cell. Both skin kinds share one template and
 * differ in type name, popup and settings. A skin that can't be unlocked is paid out in coins
 * instead.
 */
#include "features/meta/battle_pass/game_rewards.h"

#include "features/economy/coins/currency.h"
#include "features/meta/battle_pass/battle_pass_reports.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

using Request = GrantBattlePassRewardRequest;
using SkinSettings = SharedSkinBattlePassRewardConfiguration;

std::string CoinsBattlePassRewardConfiguration::RewardName() const { return "Coins_" + toText(CoinAmount); }

void CoinsBattlePassPluginInstaller::Install(BattlePassRewardKinds& kinds) const {
    // Without its settings the kind is left out altogether, with neither a grant nor a view.
    if (!Shared) return;
    using Coins = CoinsBattlePassRewardConfiguration;
    kinds.Grants.Add<Coins>([](const Coins& coins, const Request& request) {
        TrackBattlePassCurrencyReceived(passOf(request.RewardEntity), coins.CoinAmount, request.IsPremium());
        CollectCurrencyAt(coins.CoinAmount, request.Position);
    });
    // The function holds its own shared pointer, so the settings live as long as the registration,
    // whatever becomes of the installer.
    kinds.Views.Add<Coins>([shared = Shared](const Coins& coins, BattlePassEntity&) {
        return InitializeBattlePassRewardData{
            .NameText = format(shared->CoinsRewardTextFormat, coins.CoinAmount),
            .CountText = "+{0}",
            .Quantity = coins.CoinAmount,
            .Type = shared->name(),
            .Sprite = shared->RewardSprite};
    });
}

bool SkinBattlePassRewardConfiguration::CanBeLooted() const {
    const GameEntity* skin = SkinService::find(SkinId);
    return skin && !skin->isSkinUnlocked();
}

static void logMissingSkin(const std::string& id) {
    logError("BattlePass", "Could not find skin with id " + id);
}

// The skin that was unlocked; none when coins were paid in its place.
static GameEntity* AwardBattlePassSkinOrCoins(const std::string& skinId, std::int32_t coins,
                                              const Request& request) {
    GameEntity* skin = SkinService::find(skinId);
    // Three cases: a locked skin is unlocked and returned; an owned one falls through to the
    // coins; an unknown one does too, with a line in the log, so the claim still pays.
    if (skin && !skin->isSkinUnlocked()) {
        SkinService::unlock(*skin);
        return skin;
    }
    if (!skin) logMissingSkin(skinId);
    payAndReport(coins, request.Position, idOf(request.RewardEntity), "skin_reward",
                 "skin_fallback_currency");
    return nullptr;
}

static InitializeBattlePassRewardData skinCell(const std::string& id, std::string_view type,
                                               const SkinSettings& shared) {
    InitializeBattlePassRewardData cell{
        .NameText = Localization::find(shared.RewardName), .CountText = "x{0}", .Quantity = 1};
    // Id and type must both match. Without a match the cell still comes back with its name and a
    // quantity of 1, but with no type or picture.
    for (const auto& skin : Configs::CoilvaneSkins->GetSkins()) {
        if (skin->Id != id || skin->Type() != type) continue;
        cell.Type = type;
        cell.Sprite = skin->Icon;
        return cell;
    }
    logMissingSkin(id);
    return cell;
}

template <class Kind>
static void installSkins(BattlePassRewardKinds& kinds, std::shared_ptr<SkinSettings> shared, const char* type,
                         const char* popup) {
    if (!shared) return;
    // Copies the shared pointer, but type and popup only as bare pointers, so callers must pass
    // strings that outlive the registry, such as literals.
    kinds.Grants.Add<Kind>([=](const Kind& reward, const Request& request) {
        GameEntity* skin = AwardBattlePassSkinOrCoins(
            reward.SkinId, shared->FallbackAlreadyUnlockedSkinCoinsRewardAmount, request);
        // skin is null when coins were paid, so the popup stands for a real unlock only, and only
        // if the request allows one.
        if (skin && request.CanOpenPopup) CreateGamePopup(game(), popup).AddRewardedSkinEntity(skin);
    });
    kinds.Views.Add<Kind>(
        [=](const Kind& reward, BattlePassEntity&) { return skinCell(reward.SkinId, type, *shared); });
}

void SnakeSkinBattlePassPluginInstaller::Install(BattlePassRewardKinds& kinds) const {
    installSkins<SnakeSkinBattlePassRewardConfiguration>(kinds, Shared, SkinType::SnakeSkin,
                                                         "BattlePassSkinUnlockedPopup");
}

void SoundSkinBattlePassPluginInstaller::Install(BattlePassRewardKinds& kinds) const {
    installSkins<SoundSkinBattlePassRewardConfiguration>(kinds, Shared, SkinType::Sound,
                                                         "BattlePassSoundUnlockedPopup");
}
