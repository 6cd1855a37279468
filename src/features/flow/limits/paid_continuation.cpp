/*
 * Keeps the latest purchase for a level in user data and makes it good after an interrupted run.
 * At the start of the game coins are paid back, while moves and seconds join a waiting list under
 * a second key. When a try begins or is decided the current record is dropped; a level that has
 * just begun then takes its waiting entry and stores it as its own.
 */
#include "features/flow/limits/paid_continuation.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/saving/user_data.h"

static constexpr const char *Key = "Coilvane.Level.PaidContinuation",
                            *WaitingKey = "Coilvane.Level.PaidContinuations.Waiting";

// A missing key yields a default T: a record of zeros or an empty list.
template <class T>
static T stored(const char* key) {
    T found;
    if (UserData::Instance().HasKey(key)) UserData::Instance().GetObject(key, found);
    return found;
}

void PaidContinuation::give() const {
    // A limit the level lacks is passed over. With 2 moves left and Moves at 5 the level goes on
    // with 7.
    if (const auto left = movesLeft(); left && Moves > 0) setMovesLeft(*left + Moves);
    if (const auto left = secondsLeft(); left && Seconds > 0) setSecondsLeft(*left + float(Seconds));
}

void PaidContinuation::store() const { UserData::Instance().SetObject(Key, *this); }

PaidContinuationSystem::PaidContinuationSystem()
    : UnfilteredReactiveSystem(
          game(), {GameMatcher::LevelType().AddedOrRemoved(), GameMatcher::LevelComplete().Added(),
                   GameMatcher::LevelFailed().Added()}) {}

void PaidContinuationSystem::Initialize() {
    const auto cutShort = stored<PaidContinuation>(Key);
    // The record goes before the refund, so the next start can't pay it again.
    UserData::Instance().DeleteKey(Key);
    if (cutShort.Coins > 0) {
        CurrencyService::AddGoldCurrency(cutShort.Coins);
        reportCurrencyReceived("refund", "", cutShort.Coins);
    }
    if (cutShort.Moves <= 0 && cutShort.Seconds <= 0) return;
    auto waiting = stored<std::vector<PaidContinuation>>(WaitingKey);
    waiting.push_back(cutShort);
    UserData::Instance().SetObject(WaitingKey, waiting);
}

// What was paid for ends with its try. What waits for the level that has begun becomes part of this one.
void PaidContinuationSystem::Trigger() {
    UserData::Instance().DeleteKey(Key);
    if (!LevelService::isUndecided()) return;
    auto waiting = stored<std::vector<PaidContinuation>>(WaitingKey);
    // This takes the first match alone; a second entry for the same level waits for a later
    // beginning.
    const auto found = std::ranges::find(waiting, LevelService::CurrentLevelID(), &PaidContinuation::Level);
    if (found == waiting.end()) return;
    found->give();
    found->store();
    // Erasing comes after give and store, because found points into this list.
    waiting.erase(found);
    UserData::Instance().SetObject(WaitingKey, waiting);
}
