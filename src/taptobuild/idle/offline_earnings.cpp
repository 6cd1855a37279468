/*
 * Works out what the saved buildings earned during an absence and offers it in a popup. The time
 * of departure is noted in the mode and in PlayerPrefs when the player leaves, and it stays put
 * while an offer is open. Start-up, a return from a pause and the start of a round each create a
 * request entity; the check answers them by comparing the departure with the start of the session.
 * Paying closes the popup and only then notes a new departure.
 */
#include "taptobuild/idle/offline_earnings.h"

#include "components/game_state.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/time_helpers.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/idle/idle.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/fault_list.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"

namespace TapToBuild {

static constexpr const char* DepartureKey = "Last.Payout.Time";
static constexpr const char* VideoFeature = "ts_ttb_offline_earnings";

std::vector<std::string> ScriptableTapToBuildOfflineEarningConfig::faults() const {
    const auto& buildings = Configs::TapToBuildBoardObject->IdleObjects;
    FaultList found;
    // Without such a building offerEarnings finds no reference and offers nothing.
    found.expect(std::ranges::count(buildings, ReferenceObjectId, &IdleObjectConfig::ObjectId) > 0,
                 "\"" + ReferenceObjectId + "\" is no idle building");
    return found;
}

// The popup in which earnings lie until the player takes them.
static TapToBuildEntity* openOffer() {
    using M = TapToBuildMatcher;
    // Expects one offer at most, which is why offerEarnings marks the former one destroyed before
    // it makes another.
    return mode().GetGroup(M::PayoutAmount().NoneOf(M::Destroyed())).GetSingleEntity();
}

// Who goes away again before he has taken them is still absent.
static void noteDeparture() {
    if (openOffer()) return;
    // The component serves checks in this run, the stored ticks the next start.
    mode().ReplaceLastOnlineTime(Clock::utcNow());
    PlayerPrefs::SetLong(DepartureKey, Clock::utcNow().ticks());
}

static void requestPayoutCheck() { mode().CreateEntity().isRequestPayoutCheck(true); }

// Each minute pays a building's reward times its interval in minutes.
static void offerEarnings(std::int64_t minutesAway) {
    const ScriptableTapToBuildOfflineEarningConfig& config = *Configs::TapToBuildOfflineEarning;
    const BoardMapData& board = BoardService::GetLatestBoardMapData();
    const std::vector<IdleObjectSaveData> buildings = SaveGameService::loadIdleSaveData(board).IdleObjects;
    const IdleObjectConfig* reference = findIdle(config.ReferenceObjectId);
    if (buildings.empty() || !reference || minutesAway < config.MinOfflinePayoutMinutes) return;

    BigInteger aMinute;
    for (const IdleObjectSaveData& building : buildings) {
        const IdleObjectLevelConfig& level = reference->GetLevel(building.Level);
        aMinute += Multiply(AsBigInt(level.Reward), float(level.Interval) / 60);
    }
    // With the most at 120 minutes, 200 minutes away at 50 a minute give 6000. A GoldCap of 5000
    // lowers that to 5000, and a board multiplier of 2, applied afterwards, makes it 10000.
    const std::int64_t minutes = std::min<std::int64_t>(minutesAway, config.MaxOfflinePayoutMinutes);
    const BigInteger earned = std::min(aMinute * minutes, BigInteger(config.GoldCap));
    // The new offer covers the same absence from its beginning, so leaving both open would pay it
    // twice.
    if (TapToBuildEntity* former = openOffer()) former->isDestroyed(true);
    TapToBuildEntity& popup = CreateGamePopup("OfflineEarningsPopup");
    popup.AddPayoutAmount(Multiply(earned, board.Idle.IdleRewardMultiplier));
    popup.AddTimeSpentOutsideInMinutes(double(minutes));
}

namespace {

struct OfflineEarningsLastPayoutTimeUserDataSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        if (PlayerPrefs::HasKey(DepartureKey))
            load();
        else
            noteDeparture();  // a crash may end the first visit
        pauses().PauseChanged += {this, &OfflineEarningsLastPayoutTimeUserDataSystem::OnPauseChanged};
        // Comes after the departure is known. On a first visit that is not before the session's
        // start, so nothing is offered.
        requestPayoutCheck();
    }
    void TearDown() override {
        pauses().PauseChanged -= {this, &OfflineEarningsLastPayoutTimeUserDataSystem::OnPauseChanged};
        noteDeparture();
    }

private:
    static AppPausedService& pauses() { return OskelnService::Instance().AppPausedService; }

    void load() {
        const std::int64_t ticks = PlayerPrefs::GetLong(DepartureKey, -1);
        // A missing value reads as -1 and is refused like other impossible ones; LastOnlineTime
        // then stays unset, and the check gives up until a departure is noted.
        if (ticks < 0 || ticks >= DateTime(9999, 12, 31).ticks())
            return logWarning("TapToBuild", format("The stored {0} is no time", DepartureKey));
        mode().ReplaceLastOnlineTime(DateTime(ticks, DateKind::Universal));
    }

    // Neither an advertisement nor the store sends him away, but one may greet him when he comes back.
    void OnPauseChanged(bool isPaused) {
        // Reads isAway_ as the pause that ends here has left it, so it has to come before the next
        // line overwrites it.
        if (!isPaused && isAway_) requestPayoutCheck();
        isAway_ = isPaused && !pauses().IsShowingAd() && !pauses().IsPurchasing;
        // Noted on leaving, since a paused app may be ended without a TearDown.
        if (isAway_) noteDeparture();
    }

    bool isAway_ = false;
};

struct RequestOfflineEarningsCheckOnRoundStartSystem final : UnfilteredReactiveSystem<GameStateEntity> {
    RequestOfflineEarningsCheckOnRoundStartSystem()
        : UnfilteredReactiveSystem(gameState(), {GameStateMatcher::StartRound().Added()}) {}

    void Trigger() override { requestPayoutCheck(); }
};

struct OfflineEarningsCheckSystem final : ReactiveSystem<TapToBuildEntity> {
    OfflineEarningsCheckSystem()
        : ReactiveSystem(mode(), {TapToBuildMatcher::RequestPayoutCheck().Added()}) {}

    void Execute(Entities requests) override {
        // Several requests at once lead to a single check.
        for (TapToBuildEntity& request : requests) request.isDestroyed(true);
        if (!mode().hasLastOnlineTime()) return;
        const DateTime departure = mode().lastOnlineTime().Value;
        // A departure within the running session is no absence. Parts of a minute are dropped, so
        // 5 minutes and 59 seconds count as 5.
        if (departure < OskelnService::Instance().SessionsService->SessionStartTime())
            offerEarnings((Clock::utcNow() - departure).ticks / TimeSpan::Minute);
    }
};

}  // namespace

OfflineEarningsFeature::OfflineEarningsFeature() {
    Add<OfflineEarningsLastPayoutTimeUserDataSystem>();
    Add<RequestOfflineEarningsCheckOnRoundStartSystem>();
    Add<OfflineEarningsCheckSystem>();
    addCheat("Buildings", "OfferAnHourAway", [] { offerEarnings(60); });
}

// The absence is used up with the payment, so that a game which is killed later doesn't pay it again.
static void pay(const EntityHandle& popup, int times) {
    // A second click finds the popup destroyed and pays nothing.
    if (!popup || popup->isDestroyed()) return;
    const BigInteger amount = popup->payoutAmount().Value * times;
    ReceiveCurrency(TapToBuildCurrencyType::SoftCurrency, "offline_earnings", "", amount);
    flyAfterPopup(TapToBuildCurrencyType::SoftCurrency, amount);
    popup->isDestroyed(true);
    // Has to follow the destruction, because noteDeparture does nothing while an offer is open.
    noteDeparture();
}

void OfflineEarningsPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const int minutes = int(entity.timeSpentOutsideInMinutes().Value);
    const int most = Configs::TapToBuildOfflineEarning->MaxOfflinePayoutMinutes;
    CurrencyAmount->Text(ToAA(entity.payoutAmount().Value));
    ProgressImage->fill(GetNormalizedFactor(minutes, most));
    TimeLabel->Text(formatTime("{0}m / {1}m", minutes, most));
    TrackRewardedVideoFunnel(VideoFeature, "opportunity");

    // The handlers keep a handle and not a reference to the entity, which may be gone when the
    // video ends.
    const EntityHandle popup(entity);
    on(*CollectButton, [popup] { pay(popup, 1); });
    on(*DoubleButton, [popup] { watchVideo({VideoFeature}, [popup] { pay(popup, 2); }); });
}

}  // namespace TapToBuild
