/*
 * Loads the currencies when the mode starts and adds the cheats that change them. An entity with
 * its config is made for each configured currency first, since reading and storing a balance both
 * look the key up there. The balances follow, from PlayerPrefs or from the starting amount. The
 * loading system is added ahead of the stamina and ticket features, so the balances are there when
 * those initialize.
 */
#include "taptobuild/currency/currency_feature.h"

#include "ecs/contexts.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/currency/stamina.h"
#include "taptobuild/currency/tickets.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

namespace {

struct LoadCurrenciesSystem final : IInitializeSystem {
    void Initialize() override {
        for (const CurrencyConfig& config : Configs::TapToBuild->Currencies)
            mode().CreateEntity().AddTapToBuildCurrencyConfig(config.Type,
                                                              std::make_shared<CurrencyConfig>(config));
        for (const TapToBuildCurrencyType type : AllCurrencies) {
            // SetCurrency also writes the value, so a starting amount has its key from then on and
            // isn't reported as seeding at the next start. A type without a config throws here, so
            // the configuration must list all of AllCurrencies.
            SetCurrency(type, stored(GetCurrencyConfig(type)));
            TrackCurrencyBalance(type, GetCurrency(type));
        }
    }

private:
    static BigInteger stored(const CurrencyConfig& config) {
        if (!PlayerPrefs::HasKey(config.Key)) {
            // Shared coins already have their balance in the wallet, so the starting amount isn't
            // reported as received.
            if (!isInWallet(config.Type))
                TrackCurrencyReceived(config.Type, "seeding", "", config.StartingAmount,
                                      config.StartingAmount);
            return config.StartingAmount;
        }
        // Text that can't be parsed falls back to the starting amount with a warning, but without
        // a seeding report.
        if (const auto balance = BigInteger::parse(PlayerPrefs::GetString(config.Key))) return *balance;
        logWarning("TapToBuild", "The stored balance " + config.Key + " is no number");
        return config.StartingAmount;
    }
};

}  // namespace

// "0" passes, while "-5" and "abc" throw. The caller assigns after this returns, so a refused
// entry leaves the old text in place.
static BigInteger amountIn(const std::string& typed) {
    const std::optional<BigInteger> amount = BigInteger::parse(typed);
    if (!amount || *amount < 0)
        throw std::invalid_argument(format("A number from 0 on is needed, not \"{0}\"", typed));
    return *amount;
}

// A value to type over, and the option that makes it the balance.
static void addSettingCheat(TapToBuildCurrencyType type) {
    // Static, because the console's callbacks keep references to these texts after the function
    // has returned. The enum's value is the index, so just types with values 0 to 2 may be passed.
    static std::string texts[] = {"100", "100", "100"};
    std::string& text = texts[std::size_t(type)];
    const std::string name(enumName(enumNames(type), std::int64_t(type)));
    DebugConsole::option({.category = "TapToBuild Currency",
                          .name = name,
                          .read = [&text] { return text; },
                          .write = [&text](const std::string& typed) { text = amountIn(typed).text(); }});
    addCheat("Currency", "Set" + name, [&text, type] {
        // SetCurrency wouldn't change the wallet, so the cheat refuses instead of appearing to
        // work.
        if (isInWallet(type)) throw std::logic_error("These are the snake game's coins; set them there");
        SetCurrency(type, AsBigInt(text));
        AnimateCurrency(type, 0);
    });
}

static void addCurrencyCheats() {
    for (const TapToBuildCurrencyType type : {SoftCurrency, HardCurrency, Stamina}) addSettingCheat(type);
    addCheat("Currency", "GetSoftCurrency", [] {
        constexpr int Million = 1'000'000;
        // Grows with the board's costs: a multiplier of 1.5 gives 1.5 million times a million.
        ReceiveCurrency(SoftCurrency, "cheat", "",
                        Multiply(Million, double(loadedBoard().Idle.IdleCostMultiplier) * Million));
        AnimateSoftCurrency(0);
    });
    addCheat("Currency", "GetHardCurrency", [] {
        ReceiveCurrency(HardCurrency, "cheat", "", 10'000);
        AnimateHardCurrency(0);
    });
    addCheat("Currency", "GetStamina", [] {
        ReceiveCurrency(Stamina, "cheat", "", 50);
        // Passes the real amount, so this cheat lets the icons fly from the centre, where the two
        // above merely refresh the counter.
        AnimateCurrency(Stamina, 50, screenCenter());
    });
}

CurrencyFeature::CurrencyFeature() {
    Add<LoadCurrenciesSystem>();
    Add<StaminaFeature>();
    Add<TicketFeature>();
    addCurrencyCheats();
}

}  // namespace TapToBuild
