/*
 * Works out how many coins a reward comes to, reads lists of multipliers from settings and grants
 * the two products. Apply takes its factor from the bought multiplier, and the multiplier bar
 * calls multipliedCoins with the factor of a piece, so both round alike. Grant writes the stored
 * value and the flag in the running game together.
 */
#include "features/economy/coin_multiplier/coin_multiplier.h"

#include "framework/helpers/text_list.h"
#include "framework/saving/player_prefs.h"
#include "framework/text/localization.h"

// Whatever the publisher's server says, no reward takes coins, and whoever has paid for more never has less.
std::int32_t CoinMultiplier::Apply(std::int32_t coins) {
    const std::int32_t factor =
        game().isCoinMultiplierEnabled() ? Configs::Coilvane->CoinMultiplierFactor : 1;
    return multipliedCoins(coins, float(std::max(factor, 1)));
}

// Only 2 and 3 have words of their own. With another factor just the form "Loud" has a text, and
// the rest come back empty, so a caller must be ready to show nothing.
std::string CoinMultiplier::word(const std::string& form) {
    const std::int32_t factor = Configs::Coilvane->CoinMultiplierFactor;
    if (factor == 2) return Localization::find("CoinMultiplierIap.Double." + form);
    if (factor == 3) return Localization::find("CoinMultiplierIap.Triple." + form);
    return form == "Loud" ? Localization::CoinMultiplierIapOtherLoud() : "";
}

// In thousandths: as a float 1.1 is a hair more, which would make 12 coins of 10.
std::int32_t multipliedCoins(std::int32_t coins, float factor) {
    // Rounding to thousandths comes before rounding up: 5 coins at 1.5 are 1500 * 5 / 1000 = 7.5
    // and so 8, while 10 at 1.1 stay 11. The sum is a double and is clamped before the cast,
    // because a value outside the range of the integer must not be converted.
    const double product = std::ceil(std::round(double(factor) * 1000) * coins / 1000);
    return std::int32_t(std::clamp<double>(product, 0, std::numeric_limits<std::int32_t>::max()));
}

static std::vector<float> parseMultipliers(std::string_view text) {
    std::vector<float> multipliers;
    for (const std::string_view entry : splitList(text, ",;")) {
        const float value = float(parseNumber(entry).value_or(0));
        // An entry that cannot be read counts as 0 and ends up here, too. One bad entry empties
        // the whole list, so the caller sees too few numbers and does not use half a setting.
        if (!std::isfinite(value) || value <= 0) return {};
        multipliers.push_back(value);
    }
    return multipliers;
}

std::shared_ptr<std::vector<float>> multipliersOf(std::string ScriptableCoilvaneConfig::* setting,
                                                  std::size_t least) {
    const std::string& text = *Configs::Coilvane.*setting;
    std::vector<float> multipliers = parseMultipliers(text);
    if (multipliers.size() < least) {
        logWarning("CoinMultiplier", "These are no multipliers: " + text);
        // A newly made config still has the built-in text. That text must itself hold enough
        // numbers, because it is not measured again.
        multipliers = parseMultipliers(ScriptableCoilvaneConfig().*setting);
    }
    return std::make_shared<std::vector<float>>(std::move(multipliers));
}

void CoinMultiplierScriptableIapProduct::Grant() {
    PlayerPrefs::SetBool(CoinMultiplier::OwnedKey, true);
    game().isCoinMultiplierEnabled(true);
}

void CoinMultiplierUpgradeScriptableIapProduct::Grant() {
    PlayerPrefs::SetBool(CoinMultiplier::UpgradedKey, true);
    game().isCoinMultiplierUpgraded(true);
}
