/*
 * Decides after a won level whether to offer the coin multiplier or its upgrade, and keeps the
 * time that the multiplier's offer has left. The systems derived from LevelEndOfferSystem react to
 * the completed level, and the first whose conditions hold sets a flag and leaves a function in
 * waiting. showLevelEndOffer later takes that function, opens the popup and goes on once it is
 * answered. The flags and counts live in the game context, and the two features at the end bind
 * most of them to stored values.
 */
#include "features/economy/coin_multiplier/multiplier_offers.h"

#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/base/clock.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/shared/levels/level_service.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "ui/modal/opening_views.h"

std::shared_ptr<ScriptableIapItem> CoinMultiplierUpgradeService::GetIAPProduct() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    return config.CoinMultiplierUpgradeDiscounted ? config.CoinMultiplayerUpgradeDiscountedProduct
                                                  : config.CoinMultiplayerUpgradeProduct;
}

GameEntity& CoinMultiplierUpgradeService::CreateOfferPopup() {
    return CreateModalPopup(game(), "CoinMultiplierUpgradePopup");
}

// The buyer's numbers take the places of the usual ones, and none is lower. Where the server has raised
// everybody's, none may be higher either, and where it gives fewer, the gilded one has no place.
bool CoinMultiplierUpgradeService::isForSale() {
    if (!Configs::Coilvane->CoinMultiplierUpgradeEnabled || game().isCoinMultiplierUpgraded()) return false;
    // Both lists must have been set before this is asked; CoinMultiplierUpgradeOfferSystem sets
    // the first in Initialize.
    const std::vector<float>& upgraded = *game().coinMultiplierUpgradeMultipliers().Value;
    const std::vector<float>& usual = *game().interactiveCoinMultiplierMultipliers().Value;
    // This stops at the first place where the lists differ. 1, 2, 3, 6 against 1, 2, 3, 4 stops at
    // the fourth, so there is something to sell, while equal lists run to their end. A difference
    // means a gain, because upgradedMultipliers has taken the larger number at each shared place.
    const auto [higher, lower] = std::ranges::mismatch(upgraded, usual);
    return usual.size() > InteractiveCoinMultiplierView::UpgradedPlace && higher != upgraded.end() &&
           lower != usual.end();
}

GameEntity& openCoinMultiplierOffer() { return CreateModalPopup(game(), "CoinMultiplierOfferPopup"); }

// In seconds. A time-out of 3 thus lasts three days, but three minutes in a debug build.
float offerDay() { return Phone::isDebugBuild() ? 60 : 86400; }

namespace {

// The offer that waits for the end of the level that has brought it.
GameEntity& (*waiting)() = nullptr;

// The callback is taken by value, because it has to live on in the coroutine while the popup waits
// for its answer.
Task<> show(GameEntity& popup, std::function<void()> then) {
    co_await answerOf(popup);
    then();
}

// For developers.
void addSwitch(const char* page, const char* name, bool (GameContext::*read)(),
               void (GameContext::*write)(bool)) {
    if (!Phone::isDebugBuild()) return;
    // The captures are copies, since the console calls these functions long after addSwitch has
    // returned.
    DebugConsole::option(
        {page, name, [=] { (game().*write)(!(game().*read)()); }, [=] { return toText((game().*read)()); }});
}

// Whoever pays for them never has less than the others, whose numbers the server may have raised.
std::shared_ptr<std::vector<float>> upgradedMultipliers() {
    // Four numbers are the least, because the gilded piece stands in the fourth place. The list is
    // newly made by multipliersOf, so it can be changed here without touching the settings.
    const auto upgraded = multipliersOf(&ScriptableCoilvaneConfig::CoinMultiplierUpgradedValues, 4);
    const std::vector<float>& usual = *game().interactiveCoinMultiplierMultipliers().Value;
    // Only places that both lists have are compared: 1, 2, 3, 5 against the usual 2, 2, 2, 6
    // becomes 2, 2, 3, 6.
    for (std::size_t i = 0; i < std::min(upgraded->size(), usual.size()); ++i)
        upgraded->at(i) = std::max(upgraded->at(i), usual[i]);
    return upgraded;
}

bool canOfferMultiplier() {
    return LevelService::CurrentLevelType() == LevelKind::Normal && !game().isCoinMultiplierEnabled();
}

// The common frame for offers at the end of a level. A derived system checks its own conditions in
// consider and calls offer at most once; the shared flag then keeps the other systems from
// replacing what is waiting.
struct LevelEndOfferSystem : ReactiveSystem<GameEntity> {
    LevelEndOfferSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) final {
        // Nothing is considered before the store is ready. Levels won until then do not count for
        // the recurring offer either, as its count is kept in consider.
        if (OskelnIapService::IsInitialized() && !game().isLevelCompleteOfferShown()) consider();
    }
    virtual void consider() = 0;  // a level is won, and nothing is on offer yet

    void offer(GameEntity& (*openPopup)()) {
        game().isLevelCompleteOfferShown(true);
        waiting = openPopup;
    }
};

struct CoinMultiplierUpgradeOfferSystem final : LevelEndOfferSystem, IInitializeSystem {
    void Initialize() override {
        // The usual multipliers must already be in the game context, because upgradedMultipliers
        // compares with them.
        game().ReplaceCoinMultiplierUpgradeMultipliers(upgradedMultipliers());
        addSwitch("Coin multiplier upgrade", "CoinMultiplierUpgradeShown",
                  &GameContext::isCoinMultiplierUpgradeOfferShown,
                  &GameContext::isCoinMultiplierUpgradeOfferShown);
        addSwitch("Coin multiplier upgrade", "CoinMultiplierUpgraded", &GameContext::isCoinMultiplierUpgraded,
                  &GameContext::isCoinMultiplierUpgraded);
    }

    void consider() override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        if (game().isCoinMultiplierUpgradeOfferShown() || !CoinMultiplierUpgradeService::isForSale()) return;
        // Both must hold: enough clicks on the video button of the bar, and a high enough level.
        if (game().interactiveCoinMultiplierInteractionCount().Value >=
                config.CoinMultiplierUpgradeInteractionsRequired &&
            LevelService::CurrentLevel() >= config.CoinMultiplierUpgradeMinLevel)
            offer(CoinMultiplierUpgradeService::CreateOfferPopup);
    }
};

struct OfferCoinMultiplierSystem final : LevelEndOfferSystem, IInitializeSystem {
    void Initialize() override {
        addSwitch("Coin multiplier", "CoinPopUpOffered", &GameContext::isCoinPopUpOffered,
                  &GameContext::isCoinPopUpOffered);
        addSwitch("Coin multiplier", "CoinMultiplierEnabled", &GameContext::isCoinMultiplierEnabled,
                  &GameContext::isCoinMultiplierEnabled);
    }

    void consider() override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        if (!config.IsCoinMultiplierEnabled || !canOfferMultiplier() || game().isCoinPopUpOffered()) return;
        // The level just won counts as one more: for an offer at level 5, this lets a
        // CurrentLevel() of 4 pass.
        if (LevelService::CurrentLevel() + 1 < config.CoinMultiplierLevelOffer) return;
        // This makes the first offer a single one. It also opens the way for the recurring offer
        // and lets the time-out run, both of which wait for this flag.
        game().isCoinPopUpOffered(true);
        offer(openCoinMultiplierOffer);
    }
};

struct CoinMultiplierRecurrentOfferSystem final : LevelEndOfferSystem {
    void consider() override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        if (!config.IsCoinMultiplierOfferRecurrent || !canOfferMultiplier() || !game().isCoinPopUpOffered())
            return;
        // The count starts at -1, so the first level that gets here makes it 0 and returns. With a
        // cadence of 3, offers are due at 3 and 6, which are the fourth and the seventh such
        // level.
        if (++levelsCompleted_ == 0) return;
        const std::int32_t made = game().coinMultiplierRecurrentOfferTimes().Value;
        // A limit of -1 means no limit. The level has been counted by now, so the rhythm goes on
        // even when no offer is made.
        if (config.RecurrentOfferTimesLimit != -1 && made >= config.RecurrentOfferTimesLimit) return;
        const std::int32_t cadence = game().isCoinMultiplierInterestedUser()
                                         ? config.LevelsForRecurrentOfferForInterestedUsers
                                         : config.LevelsForRecurrentOffer;
        // A cadence of 0 turns the offer off, and testing it first keeps the remainder from
        // dividing by zero.
        if (cadence == 0 || levelsCompleted_ % cadence != 0) return;
        game().ReplaceCoinMultiplierRecurrentOfferTimes(made + 1);
        offer(openCoinMultiplierOffer);
    }

private:
    std::int32_t levelsCompleted_ = -1;  // the first of a run only starts the count
};

// Lets the offer's time run out, and stores what is left of it whenever the player leaves or comes back.
struct OfferTimeOutSystem final : IInitializeSystem, IExecuteSystem, ITearDownSystem {
    void Initialize() override {
        // Subscribed before the early return, so that TearDown has something to remove even when
        // offers do not expire. save checks for itself whether there is anything to store.
        OskelnService::Instance().AppPausedService.PauseChanged += {this, &OfferTimeOutSystem::save};
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        if (!config.CanCoinMultiplierOfferExpire) return;
        UserData& data = UserData::Instance();
        // With nothing stored, the full time is taken: a setting of 2 gives 172800 seconds in a
        // normal build.
        const float left = data.HasKey(TimeLeftKey) ? data.GetFloat(TimeLeftKey)
                                                    : config.CoinMultiplierOfferTimeOut * offerDay();
        // Time away from the game counts as well: 1000 seconds left and 300 away give 700. The
        // result may be below zero, and Execute then marks the offer as expired.
        left_ = left - (Clock::now() - leaveTime()).totalSeconds();
        game().ReplaceCoinMultiplierOfferTimeout(float(left_));
    }

    void Execute() override {
        if (!isRunning() || !game().hasCurrentLevel() || game().isCoinMultiplierOfferExpired()) return;
        // The test comes before the subtraction, so the flag is set in the pass after the time has
        // dropped below zero. From then on the line above ends each pass, and the time stands
        // still.
        game().isCoinMultiplierOfferExpired(left_ < 0);
        left_ -= Clock::delta();
        game().ReplaceCoinMultiplierOfferTimeout(float(left_));
    }

    void TearDown() override {
        OskelnService::Instance().AppPausedService.PauseChanged -= {this, &OfferTimeOutSystem::save};
        // Saves a last time, for a shutdown that no pause came before. The argument has no effect.
        save(true);
    }

private:
    static constexpr const char* TimeLeftKey = "CoinMultiplierOfferTimeOut";
    static constexpr const char* LeaveTimeKey = "DateTimeWhenLeaveApp";

    // Now, unless it can be read.
    static DateTime leaveTime() {
        UserData& data = UserData::Instance();
        const std::string text = data.HasKey(LeaveTimeKey) ? data.GetString(LeaveTimeKey) : "";
        // The length is checked first, because the cuts below rely on fixed places and substr
        // throws when it starts beyond the end. Taking now as the answer means that no time away
        // is subtracted.
        if (text.size() != std::string_view("MM/dd/yyyy HH:mm:ss").size()) return Clock::now();
        // The stored text has the month first and is put together again as yyyy-MM-dd for the
        // parser. The last piece starts at the space, so the time stays separated from the day.
        const std::string yearFirst = format("{0}-{1}-{2}{3}", text.substr(6, 4), text.substr(0, 2),
                                             text.substr(3, 2), text.substr(10));
        return DateTime::parse(yearFirst).value_or(Clock::now());
    }

    // The time runs only between the first offer and the purchase. Asking for the time-out
    // component also keeps save from writing a left_ that Initialize has not filled yet.
    bool isRunning() const {
        return Configs::Coilvane->CanCoinMultiplierOfferExpire && game().hasCoinMultiplierOfferTimeout() &&
               game().isCoinPopUpOffered() && !game().isCoinMultiplierEnabled();
    }

    void save(bool) {
        if (!isRunning()) return;
        // The two values belong together: the time left is only right as of the moment stored
        // beside it.
        UserData::Instance().SetFloat(TimeLeftKey, float(left_));
        UserData::Instance().SetString(LeaveTimeKey, toText(Clock::now(), "MM/dd/yyyy HH:mm:ss"));
    }

    double left_ = 0;  // seconds; a float of several days is too coarse to lose a frame's time
};

}  // namespace

// An offer whose level ended in another way is forgotten.
void showLevelEndOffer(std::function<void()> then) {
    // The function is taken out before anything else happens, so a second call finds nothing and
    // does not open the popup again.
    const auto openPopup = std::exchange(waiting, nullptr);
    // With no offer the caller's next step runs at once, otherwise after the answer, so the caller
    // needs no case of its own.
    if (!openPopup || !game().isLevelCompleteOfferShown()) return then();
    game().isFirstPopUpShown(true);
    show(openPopup(), std::move(then));
}

CoinMultiplierUpgradeFeature::CoinMultiplierUpgradeFeature() {
    // The product's Grant writes under this same key, so the two must stay in step for a purchase
    // to be found here.
    Add<StoredValue>(game(), GameMatcher::CoinMultiplierUpgraded(), CoinMultiplier::UpgradedKey);
    Add<StoredValue>(game(), GameMatcher::CoinMultiplierUpgradeOfferShown(),
                     "CoinMultiplierUpgrade.OfferShown");
    Add<CoinMultiplierUpgradeOfferSystem>();
}

CoinMultiplierIapFeature::CoinMultiplierIapFeature() {
    Add<StoredValue>(game(), GameMatcher::CoinMultiplierEnabled(), CoinMultiplier::OwnedKey);
    Add<StoredValue>(game(), GameMatcher::CoinPopUpOffered(), "CoinMultiplierOfferedPopUp");
    Add<StoredValue>(game(), GameMatcher::CoinMultiplierInterestedUser(), "UserInteractedWithCoinMultiplier");
    // The number of repeated offers is stored, so its limit holds over all runs, while the count
    // of levels between them starts afresh with each run.
    Add<StoredValue>(game(), GameMatcher::CoinMultiplierRecurrentOfferTimes(), "RecurrentOfferTimes");
    Add<OfferCoinMultiplierSystem>();
    Add<OfferTimeOutSystem>();
    Add<CoinMultiplierRecurrentOfferSystem>();
}
