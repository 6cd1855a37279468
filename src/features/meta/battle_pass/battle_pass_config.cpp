/*
 * Checks the settings of a season and answers questions about them. The two faults() methods, one
 * for the theme and one for the season, gather what is wrong as texts; an empty list means that
 * nothing was found. They go on after a fault to name the others too, except that an incomplete
 * season ends its check at once. parseDay and faultOfDates serve both faults() and mayStartAt, so
 * a date is judged alike in both.
 */
#include "features/meta/battle_pass/battle_pass_config.h"

#include "engine/scene/template.h"
#include "features/meta/battle_pass/game_rewards.h"
#include "features/shared/skins/skin_config.h"
#include "framework/helpers/time_helpers.h"

const RewardStateDisplayConfig& RewardDisplayConfig::GetDisplayStateConfig(RewardState state) const {
    switch (state) {
        case RewardState::Locked: return Locked;
        case RewardState::Claimable: return Claimable;
        case RewardState::Claimed: return Claimed;
    }
    // A value without a case ends here instead of getting the look of some other state.
    throw std::out_of_range("No reward has the state " + toText(std::int32_t(state)));
}

bool BattlePassThemeConfiguration::HasGetAllRewardsIapProductId(const std::string& id) const {
    // Empty entries match nothing, and the id of an earlier product counts as much as the current
    // one.
    const auto isIt = [&](const auto& product) { return product && product->Id() == id; };
    return isIt(GetAllRewardsIapProduct) || std::ranges::any_of(PreviousGetAllRewardsIapProducts, isIt);
}

bool BattlePassThemeConfiguration::hasTokensBoosterIapProductId(const std::string& id) const {
    return TokensBoosterIapProduct && TokensBoosterIapProduct->Id() == id;
}

std::vector<std::string> BattlePassThemeConfiguration::faults() const {
    std::vector<std::string> faults;
    for (const std::string& name :
         {IntroPopup, MainScreenPopup, OfferPopup, TokensBoosterPopup, IapSuccessPopup, RewardCellsView}) {
        if (!Addressables::exists<Template>(name)) faults.push_back("there is no template " + name);
    }
    // Compares ids, not pointers. An unset product counts as not sold, so one message covers both
    // cases.
    const auto isSold = [](const ScriptableIapItem* product) {
        return product && std::ranges::any_of(Configs::Iap->Items, [&](const auto& item) {
                   return item && item->Id() == product->Id();
               });
    };
    if (!isSold(GetAllRewardsIapProduct.get()) || !isSold(TokensBoosterIapProduct.get()))
        faults.push_back("both of its products must be among the store's items");
    std::set<std::int32_t> ids;
    for (const BattlePassNotifications& reminder : NotificationsList) {
        // Each use of an id after the first is reported: 7, 7, 7 gives two faults.
        if (!ids.insert(reminder.ID).second)
            faults.push_back(format("two reminders have the id {0}", reminder.ID));
    }
    return faults;
}

// Exactly "MM/dd/yyyy".
static std::optional<DateTime> parseDay(std::string_view text) {
    // Each 0 stands for one digit. The lengths must agree too, so "4/5/2025" is refused.
    constexpr std::string_view Shape = "00/00/0000";
    const auto fits = [](char given, char wanted) {
        return wanted == '/' ? given == '/' : given >= '0' && given <= '9';
    };
    if (!std::ranges::equal(text, Shape, fits)) return {};
    const auto number = [&](std::size_t from, std::size_t digits) {
        // The shape has let only digits through, so there is a number to take.
        return int(*parseInteger(text.substr(from, digits)));
    };
    const int month = number(0, 2), day = number(3, 2), year = number(6, 4);
    // The month is tested before daysInMonth is asked about it. "02/29/2023" has the right shape
    // but fails here, as that February has 28 days.
    if (year < 1 || month < 1 || month > 12 || day < 1 || day > DateTime::daysInMonth(year, month)) return {};
    return DateTime(year, month, day);
}

// An empty text means that the dates will do. Without a limited range they aren't even read; the
// same day for both passes.
static std::string faultOfDates(const IBattlePassConfig& config) {
    if (!config.HasLimitedDateRange) return {};
    const std::optional<DateTime> start = parseDay(config.StartDate), end = parseDay(config.EndDate);
    if (!start) return "Unable to parse BattlePass start date" + config.StartDate;
    if (!end) return "Unable to parse BattlePass End date" + config.EndDate;
    if (*start > *end) return format("Start date '{0}' cannot be after end date '{1}", *start, *end);
    return {};
}

bool IBattlePassConfig::mayStartAt(DateTime universal) const {
    if (const std::string fault = faultOfDates(*this); !fault.empty()) {
        logWarning("BattlePass", fault);
        return false;
    }
    // With a limited range both dates are known to parse by now. Each becomes the midnight at
    // which its day begins, so the hours of EndDate's own day come after the end.
    return !HasLimitedDateRange || IsBetween(universal, *parseDay(StartDate), *parseDay(EndDate));
}

// A null reward fails both casts and goes on to kinds.faultOf, as do coins and skins that pass
// their own test. Only the first fault of a reward is told.
static std::string faultOfReward(const IBattlePassRewardConfiguration* reward, BattlePassRewardKinds& kinds) {
    if (const auto* coins = dynamic_cast<const CoinsBattlePassRewardConfiguration*>(reward)) {
        if (coins->CoinAmount < 1) return "a reward pays no coins";
    }
    if (const auto* skin = dynamic_cast<const SkinBattlePassRewardConfiguration*>(reward)) {
        const auto isIt = [&](const auto& each) { return each->Id == skin->SkinId; };
        if (std::ranges::none_of(Configs::CoilvaneSkins->GetSkins(), isIt))
            return "there is no skin " + skin->SkinId;
    }
    return kinds.faultOf(reward);
}

std::vector<std::string> IBattlePassConfig::faults() const {
    // Stops here because the checks below use the installer.
    if (!isComplete()) return {"a season needs a theme, an installer and an id"};
    std::vector<std::string> faults;
    if (DurationSeconds < 1) faults.push_back("the season has no duration");
    if (std::string fault = faultOfDates(*this); !fault.empty()) faults.push_back(std::move(fault));
    BattlePassRewardKinds kinds = Installer->rewardKinds();
    // The messages count levels from 1, while costOf counts from 0.
    for (int number = 1; const BattlePassInstanceLevelConfiguration& level : Settings.Levels) {
        if (level.LevelUpCost < 1) faults.push_back(format("level {0} costs no tokens", number));
        for (const auto& reward : {level.Free, level.Premium}) {
            const std::string fault = faultOfReward(reward.get(), kinds);
            if (!fault.empty()) faults.push_back(format("level {0}: {1}", number, fault));
        }
        ++number;
    }
    return faults;
}
