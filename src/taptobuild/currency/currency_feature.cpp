#include "taptobuild/currency/currency_feature.h"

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

class LoadCurrenciesSystem final : public IInitializeSystem {
public:
    explicit LoadCurrenciesSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        for (const CurrencyConfig& config : Configs::TapToBuild->Currencies)
            game_.CreateEntity().AddTapToBuildCurrencyConfig(config.Type,
                                                             std::make_shared<CurrencyConfig>(config));
        for (const TapToBuildCurrencyType type : AllCurrencies) {
            const BigInteger balance = stored(GetCurrencyConfig(game_, type));
            SetCurrency(game_, type, balance);
            TrackCurrencyBalance(type, balance);
        }
    }

private:
    static BigInteger stored(const CurrencyConfig& config) {
        if (!PlayerPrefs::HasKey(config.Key)) {
            TrackCurrencyReceived(config.Type, "seeding", "", config.StartingAmount, config.StartingAmount);
            return config.StartingAmount;
        }
        if (const auto balance = BigInteger::parse(PlayerPrefs::GetString(config.Key))) return *balance;
        logWarning("TapToBuild", "The stored balance " + config.Key + " is no number");
        return config.StartingAmount;
    }

    TapToBuildContext& game_;
};

// A value to type over, and the option that makes it the balance.
static void addSettingCheat(TapToBuildCurrencyType type) {
    static std::string typed[] = {"100", "100", "100"};
    std::string& text = typed[std::size_t(type)];
    const std::string name(enumName(enumNames(type), std::int64_t(type)));
    DebugConsole::option({.category = "TapToBuild Currency",
                          .name = name,
                          .read = [&text] { return text; },
                          .write = [&text](const std::string& value) { text = value; }});
    addCheat("Currency", "Set" + name, [&text, type](TapToBuildContext& game) {
        text = AsBigInt(text).text();
        SetCurrency(game, type, AsBigInt(text));
        AnimateCurrency(game, type, 0);
    });
}

static void addCurrencyCheats() {
    for (const TapToBuildCurrencyType type : {SoftCurrency, HardCurrency, Stamina}) addSettingCheat(type);
    addCheat("Currency", "GetSoftCurrency", [](TapToBuildContext& game) {
        constexpr int Million = 1'000'000;
        ReceiveCurrency(game, SoftCurrency, "cheat", "",
                        Multiply(Million, double(loadedBoard(game).Idle.IdleCostMultiplier) * Million));
        AnimateSoftCurrency(game, 0);
    });
    addCheat("Currency", "GetHardCurrency", [](TapToBuildContext& game) {
        ReceiveCurrency(game, HardCurrency, "cheat", "", 10'000);
        AnimateHardCurrency(game, 0);
    });
    addCheat("Currency", "GetStamina", [](TapToBuildContext& game) {
        ReceiveCurrency(game, Stamina, "cheat", "", 50);
        AnimateCurrency(game, Stamina, 50, screenCenter());
    });
}

CurrencyFeature::CurrencyFeature(Contexts& contexts) {
    Add<LoadCurrenciesSystem>(contexts);
    Add<StaminaFeature>(contexts);
    Add<TicketFeature>(contexts);
    addCurrencyCheats();
}

}  // namespace TapToBuild
