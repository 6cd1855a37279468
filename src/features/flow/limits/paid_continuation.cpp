#include "features/flow/limits/paid_continuation.h"

#include "features/economy/coins/currency.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/saving/user_data.h"

static constexpr const char* Key = "Coilvane.Level.PaidContinuation";

void PaidContinuation::give() const {
    if (const auto left = movesLeft(); left && Moves > 0) setMovesLeft(*left + Moves);
    if (const auto left = secondsLeft(); left && Seconds > 0) setSecondsLeft(*left + float(Seconds));
}

void PaidContinuation::store() const { UserData::Instance().SetObject(Key, *this); }

PaidContinuationSystem::PaidContinuationSystem()
    : UnfilteredReactiveSystem(
          game(), {GameMatcher::LevelType().AddedOrRemoved(), GameMatcher::LevelComplete().Added(),
                   GameMatcher::LevelFailed().Added()}) {}

void PaidContinuationSystem::Initialize() {
    PaidContinuation last;
    if (!UserData::Instance().HasKey(Key) || !UserData::Instance().GetObject(Key, last)) return;
    if (last.Coins > 0) CurrencyService::AddGoldCurrency(std::exchange(last.Coins, 0));
    last.store();
    interrupted_ = last;
}

// Other levels may be played before the interrupted one. What is paid for in those ends with them.
void PaidContinuationSystem::Trigger() {
    if (!interrupted_) return UserData::Instance().DeleteKey(Key);
    interrupted_->store();
    if (!LevelService::IsUndecided() || interrupted_->Level != LevelService::CurrentLevelID()) return;
    interrupted_->give();
    interrupted_.reset();
}
