/*
 * Runs the timed events as a ring: one is scheduled, pays rewards as the player's points pass its
 * thresholds, and on its end gives way to the next. The TimedEvent component holds the current
 * one, and setEvent() writes it together with its stored record. The start and end times are
 * worked out from the trigger and the settings, not stored. When an event ends, its board's
 * records are deleted, the player is led back to a world board, and a window tells him how far he
 * got.
 */
#include "taptobuild/progress/timed_events.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/crates/purchased_crates.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/currency/stamina.h"
#include "taptobuild/currency/tickets.h"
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
static constexpr const char *EventKey = "TimedEvent", *UntoldEndKey = "TimedEvent.UntoldEnd";

// Stored at once, together with what was paid for the points.
static void setEvent(const TimedEventConfig& event, std::int64_t trigger, int pointsClaimed) {
    // If countedFrom() gives back a trigger of 1000, a Delay of 60 and a Duration of 600 make the
    // event run from 1060 to 1660.
    const std::int64_t start = countedFrom(trigger, "TimedEvent.SeenAhead", TotalSeconds()) + event.Delay;
    mode().ReplaceTimedEvent(event.Board->SaveKey, trigger, start, start + event.Duration, pointsClaimed);
    TimedEventSaveData data;
    data.BoardSaveKey = event.Board->SaveKey;
    data.TriggerTime = trigger;
    data.PointsClaimed = pointsClaimed;
    storeRecord(EventKey, data);
}

static void forgetBoard(const BoardMapData& board) {
    // The ring comes back to the same board, which must then start afresh. Traders are stored
    // under keys of their own, one for each position.
    for (const std::string& key : {board.SaveKey, board.TileImprovementsKey(), board.IdleSaveKey()})
        PlayerPrefs::DeleteKey(key);
    for (const TraderData& trader : board.Traders) PlayerPrefs::DeleteKey(board.traderKey(trader.Position));
}

static void schedule(int index) {
    // The index must be valid, as the result is used unchecked.
    const TimedEventConfig& event = *timedEvents().GetTimedEvent(index);
    forgetBoard(*event.Board);
    setEvent(event, TotalSeconds(), 0);
    mode().ReplaceLastTimedEventIndex(index);
    // Goes back to 0 along with the claimed points. Were those left at 500, the next event would
    // pay nothing until the player had passed 500 again.
    mode().ReplacePlayerEventPoints(0);
}

// Whoever leaves before the window can open finds it on his next visit.
static void tellOfEnd() {
    announcements().window([] {
        // Read when the window opens and not when it is queued, so a better result that comes in
        // meanwhile is the one shown.
        const int percent = PlayerPrefs::GetInt(UntoldEndKey);
        CreateGamePopup("TimedEventsRecapPopup").AddVisualAsset(std::to_string(percent));
        PlayerPrefs::DeleteKey(UntoldEndKey);
    });
}

namespace {

// An event that is no longer in the list is dropped, so the current one always has its settings.
struct TimedEventUserDataSystem final : IInitializeSystem {
    void Initialize() override {
        const auto stored = loadRecord<TimedEventSaveData>(EventKey);
        const TimedEventConfig* event = stored ? timedEvents().GetTimedEvent(stored->BoardSaveKey) : nullptr;
        // The times are worked out again, so changed settings also apply to an event that is
        // already running. Without a match no event is set, and UnlockTimedEventsSystem can begin
        // again at the first.
        if (event) setEvent(*event, stored->TriggerTime, stored->PointsClaimed);
        if (PlayerPrefs::HasKey(UntoldEndKey)) tellOfEnd();
    }
};

struct UnlockTimedEventsSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    UnlockTimedEventsSystem() : UnfilteredReactiveSystem(mode(), {M::PlayerLevel().Added()}) {}

    void Trigger() override {
        // A level gained while an event runs must not start the list over.
        if (areEventsUnlocked() && !mode().hasTimedEvent() && !timedEvents().Events.empty()) schedule(0);
    }
};

struct ExpireTimedEventSystem final : IExecuteSystem {
    void Execute() override {
        // An end that passed while no board was loaded is dealt with once one is.
        if (!mode().hasLoadedBoard() || !mode().hasTimedEvent() || !isOver()) return;
        const int index = timedEvents().GetIndexOf(mode().timedEvent().Value);
        const TimedEventConfig& ended = *timedEvents().GetTimedEvent(index);
        // Taken before schedule() sets the claimed points back to 0.
        const int percent = percentReached(ended, mode().timedEvent().PointsClaimed);
        // Must come before forgetBoard(), because it stops the saving that would write the deleted
        // records again.
        returnToWorld();
        forgetBoard(*ended.Board);
        // Of three events, index 2 is followed by (2 + 1) % 3 = 0, and a single event follows
        // itself. The next one is triggered now and not at the old end, so a long absence skips
        // none.
        schedule((index + 1) % int(timedEvents().Events.size()));
        refillStamina();
        ModalService::Instance().CloseModal<TimedEventsProgressView>();
        // A new world's beginner may not enter events, and hears nothing of them.
        if (!areEventsUnlocked()) return;
        // Of two ends that wait, he hears of the one that brought him more.
        const bool isWindowWaiting = PlayerPrefs::HasKey(UntoldEndKey);
        // With 40 waiting, a new 75 replaces it and a new 20 doesn't. The window already queued
        // will read the result, so no second one is needed.
        PlayerPrefs::SetInt(UntoldEndKey, std::max(percent, PlayerPrefs::GetInt(UntoldEndKey)));
        if (!isWindowWaiting) tellOfEnd();
    }

private:
    // The clock may have been set right since the end was worked out.
    static bool isOver() {
        // A copy, because setEvent() replaces the component while these values are in use.
        const TimedEventComponent event = mode().timedEvent();
        if (TotalSeconds() < event.EndTime) return false;
        setEvent(*timedEvents().GetTimedEvent(event.Value), event.TriggerTime, event.PointsClaimed);
        // The end may have moved into the future, so the new one decides.
        return TotalSeconds() >= mode().timedEvent().EndTime;
    }

    static int percentReached(const TimedEventConfig& event, int points) {
        if (event.Rewards.empty()) return 0;
        const auto reached =
            std::ranges::count_if(event.Rewards, [&](const auto& each) { return each.Points <= points; });
        // With thresholds at 10, 20 and 50, 25 points reach two of three, and 66.67 becomes 67.
        return int(std::nearbyint(double(reached) * 100 / double(event.Rewards.size())));
    }

    // Also from the clouds on the way to the event. Its board isn't saved any more, or it would be back.
    void returnToWorld() {
        if (mode().selectedBoard().Type == BoardType::Event) BoardService::selectLastWorldBoard();
        // The choice of board is turned back in either case, but a load is requested only if he is
        // on the event's board.
        if (!isOnEventBoard()) return;
        // The crates that these would open go with the board.
        ModalService::Instance().CloseModal<ConsumeTicketConfirmationPopupView>();
        ModalService::Instance().CloseModal<IapCratePopupView>();
        mode().isSaveSystemEnabled(false);
        mode().CreateEntity().isRequestBoardLoad(true);
    }

    void refillStamina() {
        constexpr auto Stamina = TapToBuildCurrencyType::Stamina;
        // A store above the maximum is kept: with a maximum of 100, 20 becomes 100 and 130 stays
        // 130.
        SetCurrency(Stamina,
                    std::max(GetCurrency(Stamina), BigInteger(Configs::TapToBuild->MaxStaminaAmount)));
        AnimateCurrency(Stamina, 0);
        ModalService::Instance().CloseModal<StaminaRefillPopup>();
    }
};

struct PlayerEventPointsRewardSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    PlayerEventPointsRewardSystem() : UnfilteredReactiveSystem(mode(), {M::PlayerEventPoints().Added()}) {}

    void Trigger() override {
        const int points = mode().playerEventPoints().Value;
        // Points that were already claimed pay nothing when the same figure is set again.
        if (!mode().hasTimedEvent() || mode().timedEvent().PointsClaimed >= points) return;
        const TimedEventConfig& event = *timedEvents().GetTimedEvent(mode().timedEvent().Value);
        for (std::size_t i = 0; i < event.Rewards.size(); ++i) {
            const TimedEventRewardConfig& reward = event.Rewards[i];
            // With 10 claimed and 30 reached, the thresholds 20 and 30 pay, while 10 has been paid
            // and 40 is still to come.
            if (reward.Points > points || reward.Points <= mode().timedEvent().PointsClaimed) continue;
            ReceiveCurrency(reward.Type, "event_reward", event.Board->SaveKey, reward.IntAmount());
            // The window may open after another event has begun. It then stays silent, but the
            // reward itself has already been paid.
            announcements().window([i, key = event.Board->SaveKey] {
                if (mode().timedEvent().Value == key) tellOfReward(i);
            });
        }
        // Only after the loop, which compares each threshold with the old claimed points.
        setEvent(event, mode().timedEvent().TriggerTime, points);
    }

private:
    static void tellOfReward(std::size_t index) {
        TapToBuildEntity& popup = CreateGamePopup("TimedEventsRewardPopup");
        popup.AddVisualAsset(std::to_string(index));
        popup.linkedGameEntity().Value->isGameUiIgnoreModal(true);
    }
};

}  // namespace

TimedEventsFeature::TimedEventsFeature() {
    Add<TimedEventUserDataSystem>();
    Add<UnlockTimedEventsSystem>();
    Add<PlayerEventPointsRewardSystem>();
    Add<ExpireTimedEventSystem>();
    Add<StoredValue>(mode(), M::PlayerEventPoints(), "PlayerEventPoints");
    Add<StoredValue>(mode(), M::LastTimedEventIndex(), "LastTimedEventIndex");
    addCheat("Events", "GetPoints", [] { gainPoints(10, screenCenter()); });
}

}  // namespace TapToBuild
