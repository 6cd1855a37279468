#include "taptobuild/currency/stamina.h"

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/store/paying.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

// Up to when time has been turned into stamina, so that no absence counts twice.
static constexpr std::string_view CountedUntilKey = "TapToBuild.Stamina.CountedUntil";
static constexpr float PopupGoneSeconds = 0.25f;

static void noteCounted() { PlayerPrefs::SetLong(CountedUntilKey, Clock::utcNow().ticks()); }

static bool isFull(TapToBuildContext& game) {
    return GetCurrency(game, Stamina) >= Configs::TapToBuild->MaxStaminaAmount;
}

// Its flight waits until the counter is back.
static void refill(TapToBuildContext& game, const std::string& details) {
    const int amount = Configs::TapToBuild->StaminaPerVideo;
    ReceiveCurrency(game, Stamina, "stamina_refill", details, amount);
    whileOpen().after(PopupGoneSeconds,
                      [&game, amount] { AnimateCurrency(game, Stamina, amount, screenCenter()); });
}

class OfflineStaminaEarningsSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    explicit OfflineStaminaEarningsSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        catchUp();
        paused().PauseChanged += {this, &OfflineStaminaEarningsSystem::OnPauseChanged};
    }
    void TearDown() override {
        paused().PauseChanged -= {this, &OfflineStaminaEarningsSystem::OnPauseChanged};
    }

private:
    static AppPausedService& paused() { return OskelnService::Instance().AppPausedService; }

    void OnPauseChanged(bool isPaused) {
        if (!isPaused && !paused().IsShowingAd()) catchUp();
    }

    // Of an absence that began before this session.
    std::int64_t takeSecondsAway() {
        const DateTime now = Clock::utcNow(), left = game_.lastOnlineTime().Value;
        const std::int64_t counted = PlayerPrefs::GetLong(CountedUntilKey);
        const DateTime from = counted > left.ticks() && counted <= now.ticks() ? DateTime(counted) : left;
        if (from >= OskelnService::Instance().SessionsService->SessionStartTime()) return 0;
        noteCounted();
        return std::int64_t((now - from).totalSeconds());
    }

    void catchUp() {
        if (!game_.hasLastOnlineTime()) return;
        const ScriptableTapToBuildConfig& config = *Configs::TapToBuild;
        const std::int64_t seconds = takeSecondsAway();
        const std::int64_t points = config.SecondsPerStamina > 0 ? seconds / config.SecondsPerStamina : 0;
        if (points <= 0 || isFull(game_)) return;
        SetCurrency(game_, Stamina,
                    std::min<BigInteger>(GetCurrency(game_, Stamina) + points, config.MaxStaminaAmount));
        AnimateCurrency(game_, Stamina, points, screenCenter());
        if (isFull(game_) && game_.hasStaminaTimer()) game_.RemoveStaminaTimer();
    }

    TapToBuildContext& game_;
};

class EarnStaminaByTimeSystem final : public IExecuteSystem {
public:
    explicit EarnStaminaByTimeSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Execute() override {
        if (game_.hasStaminaTimer()) runDown();
        if (game_.hasStaminaTimer() || isFull(game_)) return;
        game_.ReplaceStaminaTimer(float(Configs::TapToBuild->SecondsPerStamina));
        noteCounted();  // the time that was spent full earns nothing after a kill either
    }

private:
    void runDown() {
        const float left = game_.staminaTimer().Value - Clock::delta();
        if (left > 0) return game_.ReplaceStaminaTimer(left);
        game_.RemoveStaminaTimer();
        if (isFull(game_)) return;
        SetCurrency(game_, Stamina, GetCurrency(game_, Stamina) + 1);
        noteCounted();
        AnimateCurrency(game_, Stamina, 0);
    }

    TapToBuildContext& game_;
};

class StaminaRefillSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit StaminaRefillSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::RequestStaminaRefill().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    bool Filter(TapToBuildEntity& request) override { return request.hasRequestStaminaRefill(); }
    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests) {
            if (request.requestStaminaRefill().UseAd) {
                watchVideo({.feature = "ts_ttb_stamina_refill", .report = VideoOffer::Never},
                           [&game = game_] { refill(game, "rewarded_video"); });
            } else if (tryPay(game_, {HardCurrency, Configs::TapToBuild->StaminaHardCurrencyCost,
                                      "stamina_refill"})) {
                refill(game_, "hard_currency");
            }
        }
    }

private:
    TapToBuildContext& game_;
};

StaminaFeature::StaminaFeature(Contexts& contexts) {
    Add<OfflineStaminaEarningsSystem>(contexts);
    Add<EarnStaminaByTimeSystem>(contexts);
    Add<StaminaRefillSystem>(contexts);
}

void StaminaRefillPopup::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    RewardAmount->Text(format("+{0}", Configs::TapToBuild->StaminaPerVideo));
    CostAmount->Text(toText(Configs::TapToBuild->StaminaHardCurrencyCost));
    TicketAmount->Text(ticketsLeftText(mode()));
    TicketButton->object().active(hasTickets(mode()));
    PurchaseButton->object().active(!hasTickets(mode()));
    for (const auto& button : {RewardedVideoButton, PurchaseButton, TicketButton})
        button->IsEnabled(!isFull(mode()));
    onGuarded(*RewardedVideoButton, [this] { request(true); });
    onGuarded(*PurchaseButton, [this] { purchase(); });
    onGuarded(*TicketButton, [this] { useTicket(); });
}

void StaminaRefillPopup::request(bool usesAd) {
    mode().CreateEntity().AddRequestStaminaRefill(usesAd);
    Close();
}

void StaminaRefillPopup::purchase() {
    if (CanAfford(mode(), HardCurrency, Configs::TapToBuild->StaminaHardCurrencyCost))
        request(false);
    else
        openStore(mode(), StoreUiTab::Offers);
}

void StaminaRefillPopup::useTicket() {
    if (trySpendTicket(mode(), "booster_popup", "stamina_refill")) refill(mode(), "rewarded_video");
    Close();
}

}  // namespace TapToBuild
