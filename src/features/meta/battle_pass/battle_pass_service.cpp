/*
 * Creates the entities of season passes, answers questions about them, opens their popups and
 * gives out their rewards. A reward is tied to its pass by a shared id and not by a pointer, so
 * lookups walk a group of entities and compare ids. Tokens are not added to a pass here: they
 * travel on entities of their own, to which the reactive systems respond. Between calls this code
 * itself holds only the installed reward kinds; custom reward views hang on the pass.
 */
#include "features/meta/battle_pass/battle_pass_service.h"

#include "components/game.h"
#include "features/meta/battle_pass/battle_pass_reports.h"
#include "features/meta/battle_pass/battle_pass_saves.h"
#include "features/meta/battle_pass/battle_pass_screen.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

double secondsLeftOf(const BattlePassEntity& pass) {
    return pass.hasBattlePassCountdown() ? pass.battlePassCountdown().Value : 0;
}

// The reward's pass must exist, as the result of the lookup is dereferenced without a check.
BattlePassEntity& passOf(const BattlePassEntity& reward) {
    return *BattlePassService::GetBattlePassById(idOf(reward));
}

BattlePassEntity& BattlePassService::CreateBattlePassEntity(
    const std::shared_ptr<IBattlePassConfig>& config) {
    BattlePassEntity& pass = battlePass().CreateEntity();
    pass.isBattlePass(true);
    pass.AddBattlePassConfig(config);
    pass.AddBattlePassId(config->EventId());
    // Starts as an empty map, but has to be there: the functions for custom views dereference it
    // unconditionally.
    pass.AddBattlePassCustomRewardViews(std::make_shared<std::map<BattlePassEntity*, ContentView>>());
    // Comes after the id was added, since the token's name is made from it: a pass "spring" has
    // the token "spring_Token".
    pass.AddBattlePassFlyingParticleType({GetBattlePassTokenID(pass)});
    return pass;
}

// Takes the long way: the receipt is multiplied by a running booster and turned into a grant by
// UpdateTokensAmountSystem, and reported by BattlePassCurrencyReceivedSystem.
void BattlePassService::CreateTokensReceivedEntity(const BattlePassEntity& pass, std::int32_t tokens,
                                                   const std::string& source) {
    BattlePassEntity& receipt = battlePass().CreateEntity();
    receipt.AddTokensReceived(tokens, source, 0);
    receipt.AddBattlePassConfig(pass.battlePassConfig().Value);
    receipt.AddBattlePassId(idOf(pass));
}

// Makes directly the kind of entity that BattlePassLevelUpSystem responds to, so no receipt is
// involved.
void BattlePassService::grantTokens(const std::string& id, std::int32_t tokens) {
    BattlePassEntity& grant = battlePass().CreateEntity();
    grant.AddBattlePassId(id);
    grant.AddBattlePassGrantTokens(tokens);
}

// --- questions ---

static BattlePassEntities select(const Matcher<BattlePassEntity>& kind,
                                 const BattlePassService::Wanted& isWanted) {
    // The result is a list of its own and doesn't follow later changes: after a claim, ask again.
    BattlePassEntities found;
    for (BattlePassEntity& entity : battlePass().GetEntities(kind)) {
        if (isWanted(entity)) found.push_back(&entity);
    }
    return found;
}

EntitySnapshot<BattlePassEntity> BattlePassService::GetAllBattlePasses() {
    return battlePass().GetEntities(Contexts::BattlePassesMatcher());
}

BattlePassEntities BattlePassService::GetAllActiveBattlePasses() {
    return select(Contexts::BattlePassesMatcher(),
                  [](const BattlePassEntity& pass) { return pass.isBattlePassActive(); });
}

// With several matches the order of the group decides. Callers have to expect null.
BattlePassEntity* BattlePassService::findPass(const Wanted& isWanted) {
    for (BattlePassEntity& pass : GetAllBattlePasses()) {
        if (isWanted(pass)) return &pass;
    }
    return nullptr;
}

BattlePassEntity* BattlePassService::GetBattlePassById(const std::string& id) {
    return findPass([&](const BattlePassEntity& pass) { return idOf(pass) == id; });
}

BattlePassEntity* BattlePassService::GetFirstActiveBattlePass() {
    return findPass([](const BattlePassEntity& pass) { return pass.isBattlePassActive(); });
}

BattlePassEntity* BattlePassService::getFirstActiveBattlePassThatNeedsMoreTokens() {
    return findPass(IsBattlePassActiveAndNeedMoreTokens);
}

const IBattlePassConfig* BattlePassService::GetBattlePassConfigById(const std::string& id) {
    if (const BattlePassEntity* pass = GetBattlePassById(id)) return &configOf(*pass);
    logError("BattlePass", "Can't find BattlePass for id: " + id);
    return nullptr;
}

// Nothing is sorted here. The order by level is the one in which the group yields the rewards, and
// the screen relies on it when it pairs them by position.
BattlePassEntities BattlePassService::GetBattlePassRewards(const std::string& id) {
    return select(BattlePassMatcher::BattlePassRewardData(),
                  [&](const BattlePassEntity& reward) { return idOf(reward) == id; });
}

// The order stays, but the pairs do not: once an empty reward is dropped, 2 * level no longer
// finds the free one of a level.
BattlePassEntities BattlePassService::GetBattlePassNonEmptyRewards(const std::string& id) {
    BattlePassEntities rewards = GetBattlePassRewards(id);
    std::erase_if(rewards, [](const BattlePassEntity* reward) { return isEmptyReward(contentOf(*reward)); });
    return rewards;
}

BattlePassEntities BattlePassService::GetAvailableRewards(const std::string& id) {
    return select(BattlePassMatcher::BattlePassRewardAvailable(),
                  [&](const BattlePassEntity& reward) { return idOf(reward) == id; });
}

bool BattlePassService::IsBattlePassActiveAndSeen(const BattlePassEntity& pass) {
    return pass.isBattlePassActive() && pass.isBattlePassScreenSeen();
}

bool BattlePassService::IsBattlePassActiveAndNeedMoreTokens(const BattlePassEntity& pass) {
    return pass.isBattlePassActive() && !AreAllRewardsCollected(pass);
}

// Looks at the level alone, not at claims. With 30 levels it is false at level 29 and true at 30,
// even if no reward has been claimed.
bool BattlePassService::AreAllRewardsCollected(const BattlePassEntity& pass) {
    return levelOf(pass) >= configOf(pass).levelCount();
}

// One rising step is enough: steps from level 2 to 2 and from 2 to 3 give true. An empty list
// gives false.
bool BattlePassService::IsBattlePassTokenLevelUp(const BattlePassAwardSteps& steps) {
    return std::ranges::any_of(steps,
                               [](const auto& step) { return step.BeforeAwardLevel < step.AfterAwardLevel; });
}

// Falls below 0 once the booster has run out: 3600 seconds of duration with 4000 used give -400.
// If the clock was set back to before the purchase, the use counts as 0, so no more than the full
// duration is ever left.
double BattlePassService::CalculateMultiplierBoosterRemainingTime(const BattlePassEntity& pass) {
    if (!pass.hasBattlePassTokensBoosterPurchaseDate()) return 0;
    const TimeSpan used = Clock::utcNow() - pass.battlePassTokensBoosterPurchaseDate().Value;
    return configOf(pass).TokensBoosterDurationSeconds - std::max(used.totalSeconds(), 0.0);
}

// --- screens ---

static void openPopup(BattlePassEntity& pass, const std::string& name, bool isPooled = false) {
    // The bridge tells the new view which pass it belongs to; the main screen picks it up in Link.
    CreateGamePopup(game(), name, isPooled).AddBattlePassBridge(&pass);
}

void BattlePassService::ShowIntroPopup(BattlePassEntity& pass) {
    openPopup(pass, themeOf(pass).IntroPopup, true);
}
void BattlePassService::ShowOfferPopup(BattlePassEntity& pass) { openPopup(pass, themeOf(pass).OfferPopup); }
void BattlePassService::ShowTokensBoosterPopup(BattlePassEntity& pass) {
    openPopup(pass, themeOf(pass).TokensBoosterPopup);
}
void BattlePassService::ShowIapSuccessPopup(BattlePassEntity& pass) {
    openPopup(pass, themeOf(pass).IapSuccessPopup);
}

bool BattlePassService::ShowMainScreen(BattlePassEntity& pass, const std::string& location) {
    // A second screen is neither opened nor reported, whichever pass the open one shows.
    if (ModalService::Instance().HasScreen<BattlePassMainScreenView>()) return false;
    CreateGameScreen(game(), themeOf(pass).MainScreenPopup, true).AddBattlePassBridge(&pass);
    TrackBattlePassRewardsScreenView(location);
    return true;
}

// --- rewards ---

BattlePassRewardKinds& BattlePassService::rewardKinds() {
    // Created at the first call and shared by all passes. It is handed out by reference, so that
    // an installation can replace its contents.
    static BattlePassRewardKinds installed;
    return installed;
}

InitializeBattlePassRewardData BattlePassService::GetInitializeRewardData(BattlePassEntity& reward) {
    return rewardKinds().show(contentOf(reward), reward);
}

bool BattlePassService::ClaimReward(const IBattlePassRewardConfiguration* content,
                                    const GrantBattlePassRewardRequest& request) {
    // The check for empty content comes first, so the installed kinds are never asked to grant it.
    return !isEmptyReward(content) && rewardKinds().grant(content, request);
}

// Doesn't look at the reward's present state, so a caller must not pass one that was claimed
// before: it would be given again.
void BattlePassService::collect(const GrantBattlePassRewardRequest& request, bool isPartOfAll) {
    BattlePassEntity& reward = request.RewardEntity;
    // State and availability change together and before the giving, so whatever the grant sets off
    // already finds the reward claimed. An empty reward goes through this too, but isn't reported.
    reward.ReplaceBattlePassRewardState(RewardState::Claimed);
    reward.isBattlePassRewardAvailable(false);
    BattlePassSaves::storeReward(reward);
    if (ClaimReward(contentOf(reward), request)) TrackBattlePassRewardCollect(reward, isPartOfAll);
}

// The map can be changed even through a const pass, because the component holds only a pointer to
// it.
static auto& customViewsOf(const BattlePassEntity& pass) { return *pass.battlePassCustomRewardViews().Value; }

void BattlePassService::SetCustomRewardView(BattlePassEntity& reward, ContentView view) {
    customViewsOf(passOf(reward))[&reward] = std::move(view);
}

// An entry with an empty view counts as none.
bool BattlePassService::HasCustomRewardView(BattlePassEntity& reward) {
    return bool(GetCustomRewardView(reward));
}

BattlePassService::ContentView BattlePassService::GetCustomRewardView(BattlePassEntity& reward) {
    const auto& views = customViewsOf(passOf(reward));
    const auto found = views.find(&reward);
    return found == views.end() ? ContentView() : found->second;
}

BattlePassService::ContentView BattlePassService::GetOrAddCustomRewardView(
    BattlePassEntity& reward, const std::function<ContentView()>& create) {
    // Calls create only when there is no view yet. If create returns an empty one, that is
    // returned, and the next call tries again.
    if (!HasCustomRewardView(reward)) SetCustomRewardView(reward, create());
    return GetCustomRewardView(reward);
}

void BattlePassService::DestroyAllCustomRewardViews(BattlePassEntity& pass) {
    // The map is emptied before the first view is destroyed, so a lookup made meanwhile finds no
    // view that is about to go. The loop walks the contents taken out.
    for (const auto& [reward, view] : std::exchange(customViewsOf(pass), {})) {
        if (view) view->object().destroy();
    }
}
