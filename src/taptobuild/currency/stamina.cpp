/*
 * Brings stamina back for time spent away, one point per interval while the mode runs, and as a
 * refill for a video, hard currency or a ticket. The first two stop at the configured maximum and
 * share the stored mark of counted time, which both move forward. The popup turns a video or a
 * purchase into a request entity, which the refill system serves in its own pass; a ticket is
 * spent and paid out at once.
 */
#include "taptobuild/currency/stamina.h"

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/store/paying.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

// Up to when time has been turned into stamina, so that no absence counts twice.
static constexpr const char* CountedUntilKey = "TapToBuild.Stamina.CountedUntil";

static void noteCounted() { PlayerPrefs::SetLong(CountedUntilKey, Clock::utcNow().ticks()); }

static bool isFull() { return GetCurrency(Stamina) >= Configs::TapToBuild->MaxStaminaAmount; }

// Adds the whole amount without looking at the maximum: at 95 of 100, a refill of 20 gives 115,
// and no stamina comes back by time until enough has been spent.
static void refill(const std::string& details) {
    const int amount = Configs::TapToBuild->StaminaPerVideo;
    ReceiveCurrency(Stamina, "stamina_refill", details, amount);
    flyAfterPopup(Stamina, amount);
}

namespace {

struct OfflineStaminaEarningsSystem final : IInitializeSystem, ITearDownSystem {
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
        if (!isPaused) catchUp();
    }

    // Of an absence that began before this session, so not of an advertisement.
    std::int64_t takeSecondsAway() {
        const DateTime now = Clock::utcNow(), left = mode().lastOnlineTime().Value;
        const std::int64_t counted = PlayerPrefs::GetLong(CountedUntilKey);
        // Counts from the later of the two times, so that what is already covered is left out:
        // last online 10:00, mark 10:05, now 11:00 gives 55 minutes. A mark ahead of the clock, as
        // after the clock was set back, is ignored.
        const DateTime from = counted > left.ticks() && counted <= now.ticks() ? DateTime(counted) : left;
        if (from >= OskelnService::Instance().SessionsService->SessionStartTime()) return 0;
        noteCounted();
        return std::int64_t((now - from).totalSeconds());
    }

    void catchUp() {
        if (!mode().hasLastOnlineTime()) return;
        const ScriptableTapToBuildConfig& config = *Configs::TapToBuild;
        // Comes before the checks below although it moves the mark: time away with full stamina is
        // used up, and so is a remainder. At 120 seconds a point, 250 seconds give 2 points and
        // the last 10 are dropped.
        const std::int64_t seconds = takeSecondsAway();
        const std::int64_t points = config.SecondsPerStamina > 0 ? seconds / config.SecondsPerStamina : 0;
        if (points <= 0 || isFull()) return;
        // With 8 points due at 95 of 100, only 5 are added.
        const BigInteger gain = std::min<BigInteger>(points, config.MaxStaminaAmount - GetCurrency(Stamina));
        SetCurrency(Stamina, GetCurrency(Stamina) + gain);
        AnimateCurrency(Stamina, gain, screenCenter());
        if (isFull() && mode().hasStaminaTimer()) mode().RemoveStaminaTimer();
    }
};

struct EarnStaminaByTimeSystem final : IExecuteSystem {
    void Execute() override {
        // A timer that runs out is removed, and the same pass starts the next one unless stamina
        // is full. After spending from full, a whole interval has to pass before the first point.
        if (mode().hasStaminaTimer()) runDown();
        if (mode().hasStaminaTimer() || isFull()) return;
        mode().ReplaceStaminaTimer(float(Configs::TapToBuild->SecondsPerStamina));
        noteCounted();  // the time that was spent full earns nothing after a kill either
    }

private:
    void runDown() {
        const float left = mode().staminaTimer().Value - Clock::delta();
        if (left > 0) return mode().ReplaceStaminaTimer(left);
        mode().RemoveStaminaTimer();
        // A refill may have filled stamina while the timer ran; the point is then dropped.
        if (isFull()) return;
        SetCurrency(Stamina, GetCurrency(Stamina) + 1);
        noteCounted();
        AnimateCurrency(Stamina, 0);
    }
};

struct StaminaRefillSystem final : ReactiveSystem<TapToBuildEntity> {
    StaminaRefillSystem() : ReactiveSystem(mode(), {TapToBuildMatcher::RequestStaminaRefill().Added()}) {}

    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests) {
            if (request.requestStaminaRefill().UseAd) {
                watchVideo({.feature = "ts_ttb_stamina_refill", .report = VideoOffer::Never},
                           [] { refill("rewarded_video"); });
            } else if (tryPay(
                           {HardCurrency, Configs::TapToBuild->StaminaHardCurrencyCost, "stamina_refill"})) {
                refill("hard_currency");
            }
        }
    }
};

}  // namespace

StaminaFeature::StaminaFeature() {
    Add<OfflineStaminaEarningsSystem>();
    Add<EarnStaminaByTimeSystem>();
    Add<StaminaRefillSystem>();
}

void StaminaRefillPopup::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    RewardAmount->Text(format("+{0}", Configs::TapToBuild->StaminaPerVideo));
    CostAmount->Text(toText(Configs::TapToBuild->StaminaHardCurrencyCost));
    TicketAmount->Text(ticketsLeftText());
    TicketButton->object().active(hasTickets());
    PurchaseButton->object().active(!hasTickets());
    for (const auto& button : {RewardedVideoButton, PurchaseButton, TicketButton})
        button->IsEnabled(!isFull());
    on(*RewardedVideoButton, [this] { request(true); });
    on(*PurchaseButton, [this] { purchase(); });
    on(*TicketButton, [this] { useTicket(); });
}

void StaminaRefillPopup::request(bool usesAd) {
    mode().CreateEntity().AddRequestStaminaRefill(usesAd);
    Close();
}

void StaminaRefillPopup::purchase() {
    // Only chooses between the request and the store; the payment itself is taken by tryPay when
    // the system serves the request.
    if (CanAfford(HardCurrency, Configs::TapToBuild->StaminaHardCurrencyCost))
        request(false);
    else
        openStore(StoreUiTab::Offers);
}

void StaminaRefillPopup::useTicket() {
    if (trySpendTicket("booster_popup", "stamina_refill")) refill("rewarded_video");
    Close();
}

}  // namespace TapToBuild
