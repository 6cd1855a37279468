/*
 * Carries challenges through their states by reacting to components. Each configured row becomes
 * an entity at the start; once it has a state, the player's progress makes it Available, coins
 * make it Unlocked, and the end of a level makes it Completed or Failed. A StartChallenge request
 * becomes a played level when its difficulty, level type and row are written to the game context
 * and the board is created. The systems don't call one another but meet in the components that one
 * writes and another listens for.
 */
#include "features/modes/challenges/challenge_feature.h"

#include "ecs/reactive_system.h"
#include "engine/base/format.h"
#include "engine/platform/phone.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/modes/challenges/challenge_cheats.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenge_levels.h"
#include "features/modes/challenges/challenge_modes.h"
#include "features/modes/challenges/challenge_reports.h"
#include "features/modes/challenges/challenge_saves.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/challenges/lives.h"
#include "features/shared/levels/level_kind.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/unlock_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ui_view.h"

namespace {

using enum ChallengeState;

// Leaves the challenge without a state, so the systems that look for ChallengeState pass it over
// until it gets one.
void createChallenge(std::int32_t row, ChallengeDifficulty difficulty, const ChallengeConfig& config) {
    GameEntity& challenge = game().CreateEntity();
    challenge.AddChallengeLevel(row, difficulty);
    challenge.AddChallengeUnlockLevel(config.MinLevel);
    challenge.AddChallengeCosts(config.Cost);
    challenge.AddChallengeReward(config.Reward);
    challenge.AddChallengeType(config.Type);
    challenge.AddChallengeMoves(config.Moves);
    // A time component needs at least one second. A MovesAndTime challenge with 20 moves and 0
    // seconds keeps its ChallengeMoves but gets no ChallengeMovesAndTime.
    if (config.Seconds < 1) return;
    if (config.Type == ChallengeMode::Time) challenge.AddChallengeTime(float(config.Seconds));
    if (config.Type == ChallengeMode::MovesAndTime)
        challenge.AddChallengeMovesAndTime(config.Moves, float(config.Seconds));
}

// The first pass brings what was stored, which is no news. The report ends at the first challenge whose
// change was of another kind.
struct ChallengeLevelAvailableSystem final : ReactiveSystem<GameEntity> {
    ChallengeLevelAvailableSystem() : ReactiveSystem(game(), {GameMatcher::ChallengeState().Added()}) {}

    void Execute(Entities challenges) override {
        // The exchange gives back the old value: false the first time, which ends that pass here,
        // and true from then on.
        if (!std::exchange(hasBegun_, true)) return;
        for (const GameEntity& challenge : challenges) {
            if (challenge.challengeState().Value != Available) return;
            TrackChallengeLevelAvailable(challenge.challengeLevel().Difficulty);
        }
    }

private:
    bool hasBegun_ = false;
};

// Listens for both sides of the comparison, as the player's progress may grow or a challenge may
// only now receive its state. Its own changes to ChallengeState are among the triggers too, but a
// challenge made Available is no longer Unavailable, so a further pass leaves it alone.
struct ChallengeAvailableSystem final : UnfilteredReactiveSystem<GameEntity> {
    ChallengeAvailableSystem()
        : UnfilteredReactiveSystem(
              game(), {GameMatcher::LevelComplete().Added(), GameMatcher::CompletedLevels().Added(),
                       GameMatcher::ChallengeState().Added()}) {}

    void Trigger() override {
        if (!game().hasCompletedLevels()) return;
        // Widened before 1 is added, so that the largest 32-bit level can't overflow. With an
        // UnlockLevel of 9 the level is 10: a challenge with MinLevel 10 opens, one with 11 waits.
        const std::int64_t level = std::int64_t(UnlockService::UnlockLevel()) + 1;
        for (GameEntity& challenge : game().GetEntities(GameMatcher::ChallengeState())) {
            if (challenge.challengeState().Value == Unavailable &&
                challenge.challengeUnlockLevel().Value <= level)
                challenge.ReplaceChallengeState(Available);
        }
    }
};

struct ChallengeUnlockSystem final : ReactiveSystem<GameEntity> {
    ChallengeUnlockSystem() : ReactiveSystem(game(), {GameMatcher::ChallengeUnlock().Added()}) {}

    void Execute(Entities challenges) override {
        for (GameEntity& challenge : challenges) {
            // Stops a repeated request for a challenge that is already unlocked before it can take
            // coins a second time.
            if (!challenge.hasChallengeState() || challenge.challengeState().Value != Available) continue;
            const std::int32_t cost = challenge.challengeCosts().Value;
            // Payment comes before the change of state. When it fails, the challenge stays
            // Available and the next request still gets its turn with the coins that are there.
            if (!CurrencyService::TryTakeGoldCurrency(cost)) continue;
            const ChallengeLevelComponent& level = challenge.challengeLevel();
            reportCurrencySpent("unlock_challenge",
                                ChallengesService::nameOf(level.Difficulty) + "_challenge", cost,
                                format("challenge_{0}", level.Value));
            TrackChallengeLevelUnlock(challenge);
            challenge.ReplaceChallengeState(Unlocked);
        }
    }
};

// Of several requests in one frame the last one counts.
struct StartChallengeSystem final : ReactiveSystem<GameEntity> {
    StartChallengeSystem() : ReactiveSystem(game(), {GameMatcher::StartChallenge().Added()}) {}

    // Requests are passed over while there is no CustomLevelProvider. Execute relies on this where
    // it uses provider() without a test for null.
    bool Filter(GameEntity& request) override { return request.hasStartChallenge() && provider(); }

    void Execute(Entities requests) override {
        // All requests are used up, also those that are refused below, so none can start a level
        // later. The mark doesn't remove the entity at once: the last request is still read after
        // this loop.
        for (GameEntity& request : requests) request.isDestroyed(true);
        const std::int32_t row = std::max(requests.back().startChallenge().Value, 0);
        const ChallengeDifficulty difficulty = requests.back().startChallenge().Difficulty;
        // Asked before the running level is cleaned up, so a wrong row leaves that level as it is.
        // Of 20 rows, 19 is the last to pass and 20 is logged.
        if (row >= std::ssize(Configs::ChallengeLevels->of(difficulty)))
            return logError("Challenge", format("There is no {0} challenge {1}",
                                                ChallengesService::nameOf(difficulty), row));
        LevelService::CleanUp();
        game().ReplaceCurrentChallengeDifficulty(difficulty);
        // This also wakes GameUiChallengeBlockerSystem, which reacts to the level type and changes
        // the display.
        game().ReplaceLevelType(LevelKind::Challenge);
        game().ReplaceCurrentLevel(row);
        // Without a board the player goes back to the screen of challenges, and no start is
        // announced to the provider or reported.
        if (!CreateChallenge(row, difficulty)) return ChallengeFlow::leave();
        provider()->OnLevelStart();
        LevelService::InitializeChallengeMetaData(row, difficulty);
        TrackChallengeLevelStart();
    }

private:
    // Null both when there is no provider and when it is of another type, as a dynamic_cast of a
    // pointer doesn't throw.
    static CustomLevelProvider* provider() {
        return game().hasLevelProvider() ? dynamic_cast<CustomLevelProvider*>(&*game().levelProvider().Value)
                                         : nullptr;
    }
};

struct ChallengeFailSystem final : ReactiveSystem<GameEntity> {
    ChallengeFailSystem() : ReactiveSystem(game(), {GameMatcher::LevelFailed().Added()}) {}

    // markAsLost looks for the current challenge itself and does nothing without one, so no check
    // is needed here.
    void Execute(Entities) override { ChallengeFlow::markAsLost(); }
};

struct ChallengeCompleteSystem final : ReactiveSystem<GameEntity> {
    ChallengeCompleteSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) override {
        GameEntity* challenge = ChallengesService::current();
        if (!challenge) return;
        // Set before the counting below, so that the challenge just finished is included when the
        // last one is completed.
        challenge->ReplaceChallengeState(Completed);
        OwedCoins::promise(ChallengesService::rewardOf(*challenge));
        // A skipped level takes the same way as one that was played out, with state and reward;
        // here only the word in the report differs.
        TrackChallengeLevelEnd(game().currentLevelMetaData().Data->Skipped ? "skip" : "complete");
        // With hard challenges switched off, the normal ones alone decide.
        if (areAllCompleted(ChallengeDifficulty::Normal) &&
            (!Configs::Challenge->HardChallengesEnabled || areAllCompleted(ChallengeDifficulty::Hard)))
            TrackAllChallengeLevelsComplete();
    }

private:
    static bool areAllCompleted(ChallengeDifficulty difficulty) {
        return ChallengesService::completedCount(difficulty) ==
               std::ssize(ChallengesService::byRow(difficulty));
    }
};

// While a challenge is played, its display takes the place of the usual one.
struct GameUiChallengeBlockerSystem final : UnfilteredReactiveSystem<GameEntity>,
                                            IInitializeSystem,
                                            ITearDownSystem {
    // Listens for removal as well, because the usual display has to come back when the level type
    // goes away. Trigger asks isPlaying each time, so one path serves both directions.
    GameUiChallengeBlockerSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().AddedOrRemoved()}) {}
    void Initialize() override { CreateGameCanvasView(game(), "CoilvaneChallengeGameUi", true); }
    // Names the same holder, `this`, as Trigger does, so that the block set there is the one
    // lifted when the systems are taken down.
    void TearDown() override { blockDefaultGameUi(game(), this, false); }

    void Trigger() override { blockDefaultGameUi(game(), this, ChallengesService::isPlaying()); }
};

}  // namespace

void InitializeChallengeSystem::Initialize() {
    game().ReplaceCurrentChallengeDifficulty(ChallengeDifficulty::Normal);
    for (const ChallengeDifficulty difficulty : ChallengesService::Difficulties) {
        // Rows begin at 0 again for each difficulty. Normal and hard both have a row 0, so only
        // row and difficulty together tell which challenge is meant.
        std::int32_t row = 0;
        for (const ChallengeConfig& config : Configs::ChallengeLevels->of(difficulty))
            createChallenge(row++, difficulty, config);
    }
}

// The order counts: InitializeChallengeSystem stands before the systems that change challenge
// states, because they need the entities it makes.
ChallengeFeature::ChallengeFeature() {
    Add<ChallengeLevelAvailableSystem>();
    Add<LifeFeature>();
    Add<InitializeChallengeSystem>();
    Add<ChallengeUserDataMigrationSystem>();
    Add<ChallengeAvailableSystem>();
    Add<ChallengeUnlockSystem>();
    Add<StartChallengeSystem>();
    Add<ChallengeFailSystem>();
    Add<ChallengeCompleteSystem>();
    Add<ChallengeModesFeature>();
    Add<ChallengeSavesFeature>();
    Add<GameUiChallengeBlockerSystem>();
    if (Phone::isDebugBuild()) Add<ChallengesCheats>();
}
