#include "taptobuild/progress/timed_events.h"

#include "components/game.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/currency/stamina.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/progress/event_views.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/announcements.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static const std::string EventKey = "TimedEvent";

// Stored at once, together with what was paid for the points.
static void setEvent(TapToBuildContext& game, const TimedEventConfig& event, std::int64_t trigger,
                     int pointsClaimed) {
    const std::int64_t start = trigger + event.Delay;
    game.ReplaceTimedEvent(event.Board->SaveKey, trigger, start, start + event.Duration, pointsClaimed);
    TimedEventSaveData data;
    data.BoardSaveKey = event.Board->SaveKey;
    data.TriggerTime = trigger;
    data.PointsClaimed = pointsClaimed;
    storeRecord(EventKey, data);
}

static void forgetBoard(const BoardMapData& board) {
    for (const std::string& key : {board.SaveKey, board.TileImprovementsKey(), board.IdleSaveKey()})
        PlayerPrefs::DeleteKey(key);
    for (const TraderData& trader : board.Traders) PlayerPrefs::DeleteKey(board.TraderKey(trader.Position));
}

static void schedule(TapToBuildContext& game, int index) {
    const TimedEventConfig& event = *timedEvents().GetTimedEvent(index);
    forgetBoard(*event.Board);
    setEvent(game, event, TotalSeconds(), 0);
    game.ReplaceLastTimedEventIndex(index);
    game.ReplacePlayerEventPoints(0);
}

// An event that is no longer in the list is dropped, so the current one always has its settings.
class TimedEventUserDataSystem final : public IInitializeSystem {
public:
    explicit TimedEventUserDataSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        const auto stored = loadRecord<TimedEventSaveData>(EventKey);
        const TimedEventConfig* event = stored ? timedEvents().GetTimedEvent(stored->BoardSaveKey) : nullptr;
        if (!event) return;
        // One that was scheduled in the future, by a clock that has been set back since, counts from now.
        const std::int64_t trigger = std::clamp<std::int64_t>(stored->TriggerTime, 0, TotalSeconds());
        setEvent(game_, *event, trigger, stored->PointsClaimed);
    }

private:
    TapToBuildContext& game_;
};

class UnlockTimedEventsSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit UnlockTimedEventsSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::PlayerLevel().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        if (areEventsUnlocked(game_) && !game_.hasTimedEvent() && !timedEvents().Events.empty())
            schedule(game_, 0);
    }

private:
    TapToBuildContext& game_;
};

class ExpireTimedEventSystem final : public IExecuteSystem {
public:
    explicit ExpireTimedEventSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Execute() override {
        if (!game_.hasLoadedBoard() || !game_.hasTimedEvent() || TotalSeconds() < game_.timedEvent().EndTime)
            return;
        const int index = timedEvents().GetIndexOf(game_.timedEvent().Value);
        const TimedEventConfig& ended = *timedEvents().GetTimedEvent(index);
        const int percent = percentReached(ended, game_.timedEvent().PointsClaimed);
        returnToWorld();
        forgetBoard(*ended.Board);
        schedule(game_, (index + 1) % int(timedEvents().Events.size()));
        refillStamina();
        ModalService::Instance().CloseModal<TimedEventsProgressView>();
        // A new world's beginner may not enter events, and hears nothing of them.
        if (areEventsUnlocked(game_))
            announcements().window([&game = game_, percent] {
                CreateGamePopup(game, "TimedEventsRecapPopup").AddVisualAsset(std::to_string(percent));
            });
    }

private:
    static int percentReached(const TimedEventConfig& event, int points) {
        if (event.Rewards.empty()) return 0;
        const auto reached =
            std::ranges::count_if(event.Rewards, [&](const auto& each) { return each.Points <= points; });
        return int(std::nearbyint(double(reached) * 100 / double(event.Rewards.size())));
    }

    // Also from the clouds on the way to the event. Its board isn't saved any more, or it would be back.
    void returnToWorld() {
        if (game_.selectedBoard().Type == BoardType::Event) BoardService::SelectLastWorldBoard(game_);
        if (!isOnEventBoard(game_)) return;
        game_.isSaveSystemEnabled(false);
        game_.CreateEntity().isRequestBoardLoad(true);
    }

    void refillStamina() {
        constexpr auto Stamina = TapToBuildCurrencyType::Stamina;
        SetCurrency(game_, Stamina,
                    std::max(GetCurrency(game_, Stamina), BigInteger(Configs::TapToBuild->MaxStaminaAmount)));
        AnimateCurrency(game_, Stamina, 0);
        ModalService::Instance().CloseModal<StaminaRefillPopup>();
    }

    TapToBuildContext& game_;
};

class PlayerEventPointsRewardSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit PlayerEventPointsRewardSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::PlayerEventPoints().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        const int points = game_.playerEventPoints().Value;
        if (!game_.hasTimedEvent() || game_.timedEvent().PointsClaimed >= points) return;
        const TimedEventConfig& event = *timedEvents().GetTimedEvent(game_.timedEvent().Value);
        for (std::size_t i = 0; i < event.Rewards.size(); ++i) {
            const TimedEventRewardConfig& reward = event.Rewards[i];
            if (reward.Points > points || reward.Points <= game_.timedEvent().PointsClaimed) continue;
            ReceiveCurrency(game_, reward.Type, "event_reward", event.Board->SaveKey, reward.IntAmount());
            announcements().window([&game = game_, i, key = event.Board->SaveKey] {
                if (game.timedEvent().Value == key) tellOfReward(game, i);
            });
        }
        setEvent(game_, event, game_.timedEvent().TriggerTime, points);
    }

private:
    static void tellOfReward(TapToBuildContext& game, std::size_t index) {
        TapToBuildEntity& popup = CreateGamePopup(game, "TimedEventsRewardPopup");
        popup.AddVisualAsset(std::to_string(index));
        popup.linkedGameEntity().Value->isGameUiIgnoreModal(true);
    }

    TapToBuildContext& game_;
};

// The stored values come last, so that what the others change is written in the same pass.
TimedEventsFeature::TimedEventsFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<TimedEventUserDataSystem>(contexts);
    Add<UnlockTimedEventsSystem>(contexts);
    Add<PlayerEventPointsRewardSystem>(contexts);
    Add<ExpireTimedEventSystem>(contexts);
    Add<StoredInt<PlayerEventPointsComponent>>(game, M::PlayerEventPoints(), "PlayerEventPoints");
    Add<StoredInt<LastTimedEventIndexComponent>>(game, M::LastTimedEventIndex(), "LastTimedEventIndex");
    addCheat("Events", "GetPoints", [](TapToBuildContext& game) { gainPoints(game, 10, screenCenter()); });
}

}  // namespace TapToBuild
