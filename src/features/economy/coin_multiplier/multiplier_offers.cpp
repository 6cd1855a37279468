#include "features/economy/coin_multiplier/multiplier_offers.h"

#include "device/debug_console.h"
#include "engine/base/clock.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/shared/levels/level_service.h"
#include "framework/config/configs.h"
#include "framework/saving/persisted_value.h"
#include "framework/services/oskeln_service.h"
#include "ui/modal/opening_views.h"

static constexpr const char* TimeLeftKey = "CoinMultiplierOfferTimeOut";
static constexpr const char* LeaveTimeKey = "DateTimeWhenLeaveApp";

std::shared_ptr<ScriptableIapItem> CoinMultiplierUpgradeService::GetIAPProduct() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    return config.CoinMultiplierUpgradeDiscounted ? config.CoinMultiplayerUpgradeDiscountedProduct
                                                  : config.CoinMultiplayerUpgradeProduct;
}

GameEntity& CoinMultiplierUpgradeService::CreateOfferPopup() {
    return CreateModalPopup(Contexts::sharedInstance().game, "CoinMultiplierUpgradePopup");
}

GameEntity& openCoinMultiplierOffer() {
    return CreateModalPopup(Contexts::sharedInstance().game, "CoinMultiplierOfferPopup");
}

float offerDay() { return Phone::isDebugBuild() ? 60 : 86400; }

CoinMultiplierUpgradeFeature::CoinMultiplierUpgradeFeature(Contexts& contexts) {
    Add<CoinMultiplierUpgradeOfferSystem>(contexts);
}

CoinMultiplierIapFeature::CoinMultiplierIapFeature(Contexts& contexts) {
    Add<PersistedValue<CoinMultiplierRecurrentOfferTimesComponent, GameEntity>>(
        contexts.game, GameMatcher::CoinMultiplierRecurrentOfferTimes(), "RecurrentOfferTimes");
    Add<OfferCoinMultiplierSystem>(contexts);
    Add<OfferTimeOutSystem>(contexts);
    Add<CoinMultiplierRecurrentOfferSystem>(contexts);
}

static void addSwitch(const char* page, const char* name, const StoredFlag& flag) {
    if (!Phone::isDebugBuild()) return;
    DebugConsole::option(
        {page, name, [&flag] { flag.set(!flag.isSet()); }, [&flag] { return toText(flag.isSet()); }});
}

// --- the offers ---

LevelEndOfferSystem::LevelEndOfferSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelComplete().Added()}), game_(contexts.game) {}

void LevelEndOfferSystem::Execute(Entities) {
    if (!game_.isLevelCompleteOfferShown()) consider();
}

// The offer that waits for the end of the level that has brought it.
static GameEntity& (*waiting)() = nullptr;

void LevelEndOfferSystem::offer(GameEntity& (*openPopup)()) {
    game_.isLevelCompleteOfferShown(true);
    waiting = openPopup;
}

static Task<> show(GameEntity& popup, std::function<void()> then) {
    co_await answerOf(popup);
    then();
}

// An offer whose level ended in another way is forgotten.
void showLevelEndOffer(std::function<void()> then) {
    GameContext& game = Contexts::sharedInstance().game;
    const auto openPopup = std::exchange(waiting, nullptr);
    if (!openPopup || !game.isLevelCompleteOfferShown()) return then();
    game.isFirstPopUpShown(true);
    show(openPopup(), std::move(then));
}

void CoinMultiplierUpgradeOfferSystem::Initialize() {
    game_.ReplaceCoinMultiplierUpgradeMultipliers(
        multipliersOf(&ScriptableCoilvaneConfig::CoinMultiplierUpgradedValues, 4));
    CoinMultiplier::UpgradeOffered.load();
    CoinMultiplier::Upgraded.load();
    addSwitch("Coin multiplier upgrade", "CoinMultiplierUpgradeShown", CoinMultiplier::UpgradeOffered);
    addSwitch("Coin multiplier upgrade", "CoinMultiplierUpgraded", CoinMultiplier::Upgraded);
}

void CoinMultiplierUpgradeOfferSystem::consider() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (!config.CoinMultiplierUpgradeEnabled || CoinMultiplier::UpgradeOffered.isSet()) return;
    if (game_.interactiveCoinMultiplierInteractionCount().Value >=
            config.CoinMultiplierUpgradeInteractionsRequired &&
        LevelService::CurrentLevel() >= config.CoinMultiplierUpgradeMinLevel)
        offer(CoinMultiplierUpgradeService::CreateOfferPopup);
}

void OfferCoinMultiplierSystem::Initialize() {
    CoinMultiplier::Owned.load();
    CoinMultiplier::Offered.load();
    CoinMultiplier::Interested.load();
    addSwitch("Coin multiplier", "CoinPopUpOffered", CoinMultiplier::Offered);
    addSwitch("Coin multiplier", "CoinMultiplierEnabled", CoinMultiplier::Owned);
}

static bool canOfferMultiplier() {
    return LevelService::CurrentLevelType() == LevelKind::Normal && !CoinMultiplier::Owned.isSet();
}

void OfferCoinMultiplierSystem::consider() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (!config.IsCoinMultiplierEnabled || !canOfferMultiplier() || CoinMultiplier::Offered.isSet()) return;
    if (LevelService::CurrentLevel() + 1 < config.CoinMultiplierLevelOffer) return;
    CoinMultiplier::Offered.set();
    offer(openCoinMultiplierOffer);
}

void CoinMultiplierRecurrentOfferSystem::consider() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (!config.IsCoinMultiplierOfferRecurrent || !canOfferMultiplier() || !CoinMultiplier::Offered.isSet())
        return;
    if (++levelsCompleted_ == 0) return;
    const std::int32_t made = game_.coinMultiplierRecurrentOfferTimes().Value;
    if (config.RecurrentOfferTimesLimit != -1 && made >= config.RecurrentOfferTimesLimit) return;
    const std::int32_t cadence = CoinMultiplier::Interested.isSet()
                                     ? config.LevelsForRecurrentOfferForInterestedUsers
                                     : config.LevelsForRecurrentOffer;
    if (cadence == 0 || levelsCompleted_ % cadence != 0) return;
    game_.ReplaceCoinMultiplierRecurrentOfferTimes(made + 1);
    offer(openCoinMultiplierOffer);
}

// --- the time that is left ---

// Now, unless it can be read.
static DateTime leaveTime() {
    UserData& data = UserData::Instance();
    const std::string text = data.HasKey(LeaveTimeKey) ? data.GetString(LeaveTimeKey) : "";
    if (text.size() != std::string_view("MM/dd/yyyy HH:mm:ss").size()) return Clock::now();
    const std::string yearFirst =
        format("{0}-{1}-{2}{3}", text.substr(6, 4), text.substr(0, 2), text.substr(3, 2), text.substr(10));
    return DateTime::parse(yearFirst).value_or(Clock::now());
}

void OfferTimeOutSystem::Initialize() {
    OskelnService::Instance().AppPausedService.PauseChanged += {this, &OfferTimeOutSystem::save};
    if (!Configs::Coilvane->CanCoinMultiplierOfferExpire) return;
    UserData& data = UserData::Instance();
    const float left = data.HasKey(TimeLeftKey) ? data.GetFloat(TimeLeftKey)
                                                : Configs::Coilvane->CoinMultiplierOfferTimeOut * offerDay();
    left_ = left - (Clock::now() - leaveTime()).totalSeconds();
    game_.ReplaceCoinMultiplierOfferTimeout(float(left_));
}

bool OfferTimeOutSystem::isRunning() const {
    return Configs::Coilvane->CanCoinMultiplierOfferExpire && game_.hasCoinMultiplierOfferTimeout() &&
           CoinMultiplier::Offered.isSet() && !CoinMultiplier::Owned.isSet();
}

void OfferTimeOutSystem::Execute() {
    if (!isRunning() || !game_.hasCurrentLevel() || game_.isCoinMultiplierOfferExpired()) return;
    game_.isCoinMultiplierOfferExpired(left_ < 0);
    left_ -= Clock::delta();
    game_.ReplaceCoinMultiplierOfferTimeout(float(left_));
}

void OfferTimeOutSystem::save(bool) {
    if (!isRunning()) return;
    UserData::Instance().SetFloat(TimeLeftKey, float(left_));
    UserData::Instance().SetString(LeaveTimeKey, toText(Clock::now(), "MM/dd/yyyy HH:mm:ss"));
}

void OfferTimeOutSystem::TearDown() {
    OskelnService::Instance().AppPausedService.PauseChanged -= {this, &OfferTimeOutSystem::save};
    save(true);
}
