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
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"

namespace TapToBuild {

static const std::string DepartureKey = "Last.Payout.Time";
static const std::string VideoFeature = "ts_ttb_offline_earnings";

std::vector<std::string> ScriptableTapToBuildOfflineEarningConfig::faults() const {
    const auto& buildings = Configs::TapToBuildBoardObject->IdleObjects;
    if (std::ranges::count(buildings, ReferenceObjectId, &IdleObjectConfig::ObjectId) > 0) return {};
    return {"\"" + ReferenceObjectId + "\" is no idle building"};
}

static void noteDeparture(TapToBuildContext& game) {
    game.ReplaceLastOnlineTime(Clock::utcNow());
    PlayerPrefs::SetLong(DepartureKey, Clock::utcNow().ticks());
}

static void requestPayoutCheck(TapToBuildContext& game) { game.CreateEntity().isRequestPayoutCheck(true); }

class OfflineEarningsLastPayoutTimeUserDataSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    explicit OfflineEarningsLastPayoutTimeUserDataSystem(TapToBuildContext& game) : game_(game) {}

    void Initialize() override {
        if (PlayerPrefs::HasKey(DepartureKey)) load();
        pauses().PauseChanged += {this, &OfflineEarningsLastPayoutTimeUserDataSystem::OnPauseChanged};
        requestPayoutCheck(game_);
    }
    void TearDown() override {
        pauses().PauseChanged -= {this, &OfflineEarningsLastPayoutTimeUserDataSystem::OnPauseChanged};
        noteDeparture(game_);
    }

private:
    static AppPausedService& pauses() { return OskelnService::Instance().AppPausedService; }

    void load() {
        const std::int64_t ticks = PlayerPrefs::GetLong(DepartureKey, -1);
        if (ticks < 0 || ticks >= DateTime(9999, 12, 31).ticks())
            return logWarning("TapToBuild", "The stored " + DepartureKey + " is no time");
        game_.ReplaceLastOnlineTime(DateTime(ticks, DateKind::Universal));
    }

    void OnPauseChanged(bool isPaused) {
        if (isPaused && !pauses().IsShowingAd() && !pauses().IsPurchasing) noteDeparture(game_);
    }

    TapToBuildContext& game_;
};

class RequestOfflineEarningsCheckOnRoundStartSystem final : public UnfilteredReactiveSystem<GameStateEntity> {
public:
    explicit RequestOfflineEarningsCheckOnRoundStartSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.gameState, {GameStateMatcher::StartRound().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override { requestPayoutCheck(game_); }

private:
    TapToBuildContext& game_;
};

// Each minute pays a building's reward times its interval in minutes.
static void offerEarnings(TapToBuildContext& game, std::int64_t minutesAway) {
    const ScriptableTapToBuildOfflineEarningConfig& config = *Configs::TapToBuildOfflineEarning;
    const BoardMapData& board = BoardService::GetLatestBoardMapData(game);
    const std::vector<IdleObjectSaveData> buildings = SaveGameService::LoadIdleSaveData(board).IdleObjects;
    const IdleObjectConfig* reference = findIdle(game, config.ReferenceObjectId);
    if (buildings.empty() || !reference || minutesAway < config.MinOfflinePayoutMinutes) return;

    BigInteger aMinute;
    for (const IdleObjectSaveData& building : buildings) {
        const IdleObjectLevelConfig& level = reference->GetLevel(building.Level);
        aMinute += Multiply(AsBigInt(level.Reward), float(level.Interval) / 60);
    }
    const std::int64_t minutes = std::min<std::int64_t>(minutesAway, config.MaxOfflinePayoutMinutes);
    const BigInteger earned = std::min(aMinute * minutes, BigInteger(config.GoldCap));
    TapToBuildEntity& popup = CreateGamePopup(game, "OfflineEarningsPopup");
    popup.AddPayoutAmount(Multiply(earned, board.Idle.IdleRewardMultiplier));
    popup.AddTimeSpentOutsideInMinutes(double(minutes));
}

class OfflineEarningsCheckSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit OfflineEarningsCheckSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {TapToBuildMatcher::RequestPayoutCheck().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& request) override { return request.isRequestPayoutCheck(); }
    void Execute(Entities requests) override {
        for (TapToBuildEntity& request : requests) request.isDestroyed(true);
        if (!game_.hasLastOnlineTime() || game_.GetGroup(TapToBuildMatcher::PayoutAmount()).count() > 0)
            return;
        const DateTime departure = game_.lastOnlineTime().Value;
        if (departure < OskelnService::Instance().SessionsService->SessionStartTime())
            offerEarnings(game_, (Clock::utcNow() - departure).ticks / TimeSpan::Minute);
    }

private:
    TapToBuildContext& game_;
};

OfflineEarningsFeature::OfflineEarningsFeature(Contexts& contexts) {
    Add<OfflineEarningsLastPayoutTimeUserDataSystem>(contexts.tapToBuild);
    Add<RequestOfflineEarningsCheckOnRoundStartSystem>(contexts);
    Add<OfflineEarningsCheckSystem>(contexts.tapToBuild);
    addCheat("Buildings", "OfferAnHourAway", [](TapToBuildContext& game) { offerEarnings(game, 60); });
}

// The absence is used up with the payment, so that a game which is killed later doesn't pay it again.
static void pay(TapToBuildContext& game, const EntityHandle& popup, int times) {
    if (!popup || popup->isDestroyed()) return;
    const BigInteger amount = popup->payoutAmount().Value * times;
    ReceiveCurrency(game, TapToBuildCurrencyType::SoftCurrency, "offline_earnings", "", amount);
    AnimateSoftCurrency(game, amount, screenCenter());
    noteDeparture(game);
    popup->isDestroyed(true);
}

void OfflineEarningsPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const int minutes = int(entity.timeSpentOutsideInMinutes().Value);
    const int most = Configs::TapToBuildOfflineEarning->MaxOfflinePayoutMinutes;
    CurrencyAmount->Text(ToAA(entity.payoutAmount().Value));
    ProgressImage->fill(GetNormalizedFactor(minutes, most));
    TimeLabel->Text(formatTime("{0}m / {1}m", minutes, most));
    TrackRewardedVideoFunnel(VideoFeature, "opportunity");

    TapToBuildContext& game = mode();
    const EntityHandle popup(entity);
    on(*CollectButton, [&game, popup] { pay(game, popup, 1); });
    on(*DoubleButton,
       [&game, popup] { watchVideo({VideoFeature}, [&game, popup] { pay(game, popup, 2); }); });
}

}  // namespace TapToBuild
