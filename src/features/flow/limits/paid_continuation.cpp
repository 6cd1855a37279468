#include "features/flow/limits/paid_continuation.h"

#include "features/economy/coins/currency.h"
#include "features/shared/levels/level_service.h"
#include "framework/saving/user_data.h"

static constexpr const char* Key = "Coilvane.Level.PaidContinuation";

static bool isAdventure() { return LevelService::CurrentLevelType() == LevelKind::Adventure; }

std::optional<std::int32_t> movesLeft() {
    if (isAdventure() && game().hasAdventureLevelMoves()) return game().adventureLevelMoves().Value;
    if (!isAdventure() && game().hasLevelMoves()) return game().levelMoves().Value;
    return {};
}

void setMovesLeft(std::int32_t moves) {
    if (isAdventure())
        game().ReplaceAdventureLevelMoves(moves);
    else
        game().ReplaceLevelMoves(moves);
}

void PaidContinuation::give() const {
    if (const auto left = movesLeft(); left && Moves > 0) setMovesLeft(*left + Moves);
    if (game().hasLevelTime() && Seconds > 0)
        game().ReplaceLevelTime(game().levelTime().Value + float(Seconds));
}

void PaidContinuation::store() const { UserData::Instance().SetObject(Key, *this); }

PaidContinuationSystem::PaidContinuationSystem()
    : UnfilteredReactiveSystem(game(),
                               {GameMatcher::LevelType().Added(), GameMatcher::LevelComplete().Added(),
                                GameMatcher::LevelFailed().Added()}) {}

void PaidContinuationSystem::Initialize() {
    PaidContinuation last;
    if (!UserData::Instance().HasKey(Key) || !UserData::Instance().GetObject(Key, last)) return;
    if (last.Coins > 0) CurrencyService::AddGoldCurrency(std::exchange(last.Coins, 0));
    last.store();
    interrupted_ = last;
}

// Other levels may be played before the interrupted one.
void PaidContinuationSystem::Trigger() {
    if (!interrupted_) return UserData::Instance().DeleteKey(Key);
    if (!LevelService::IsUndecided() || interrupted_->Level != LevelService::CurrentLevelID()) return;
    interrupted_->give();
    interrupted_.reset();
}
