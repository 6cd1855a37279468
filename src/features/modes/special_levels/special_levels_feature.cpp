/*
 * Runs the special levels in play: it starts a requested one, applies its rules each frame, reacts
 * to its end and keeps the counts between sessions. A request entity reaches
 * StartSpecialLevelSystem, which clears the leftovers and builds the level through its
 * SpecialLevelKind row. From then on the boss and bonus rules watch the snakes and run the clock,
 * each holding it behind a first-move flag. The end of a level sets off the reactive systems,
 * which report a failed bonus level or promise the coins of a win.
 */
#include "features/modes/special_levels/special_levels_feature.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/debug_console.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/shared/level_clock.h"
#include "features/modes/special_levels/special_level_kind.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "framework/reports/tracking.h"
#include "framework/saving/stored_values.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ui_view.h"

namespace {

std::int32_t allSnakes() { return board().GetGroup(CoilvaneMatcher::Snake()).count(); }
std::int32_t remainingSnakes() { return SnakeService::GetRemainingSnakesGroup().count(); }
// Freed snakes stay in the Snake group, so they are the difference: 12 in all with 5 remaining
// makes 7.
std::int32_t freedSnakes() { return allSnakes() - remainingSnakes(); }
bool isAnySnakeMoving() { return board().GetGroup(CoilvaneMatcher::SnakeMoving()).count() > 0; }

// --- what all three have ---

struct InitializeSpecialLevelsSystem final : IInitializeSystem {
    void Initialize() override {
        for (const SpecialLevelKind& kind : SpecialLevelKind::all())
            CreateGameCanvasView(game(), kind.hud, true);
        if (Configs::Coilvane->OverrideBossLevelSetEnabled)
            useTable<ScriptableBossLevelsConfig>(
                format("BossLevels_{0}", Configs::Coilvane->OverrideBossLevelSet));
        // Set 2 loads "Plexen3DLevelsConfig_2"; 0 or less keeps the default table.
        if (const std::int32_t set = Configs::Plexen3D->Plexen3DLevelSet; set > 0)
            useTable<ScriptablePlexen3DLevelsConfig>(format("Plexen3DLevelsConfig_{0}", set));
    }
};

// While such a level is played, its display takes the place of the usual one.
struct SpecialLevelUiBlockerSystem final : UnfilteredReactiveSystem<GameEntity>, ITearDownSystem {
    // Leaving a level matters as much as entering one, since the block has to be lifted again.
    SpecialLevelUiBlockerSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().AddedOrRemoved()}) {}
    void TearDown() override { blockDefaultGameUi(game(), this, false); }

    void Trigger() override {
        blockDefaultGameUi(game(), this,
                           std::ranges::any_of(SpecialLevelKind::all(), &SpecialLevelKind::isPlayed));
    }
};

// How many offers a player has had who came this far before they were counted.
std::int32_t offersSoFar(std::int32_t start, std::int32_t cadence) {
    // Guards the division below; without a cadence no offers are assumed.
    if (cadence <= 0) return 0;
    // With start 10 and cadence 5, level 8 gives 4 / 5 = 0, level 9 gives 5 / 5 = 1 and level 14
    // gives 10 / 5 = 2. The sum is done in 64 bits so that extreme settings can't overflow it.
    const std::int64_t offers = (std::int64_t(LevelService::CurrentLevel()) - start + cadence + 1) / cadence;
    // Levels far before the start come out negative and become 0. The inner max keeps the upper
    // bound from falling below the lower one, which std::clamp requires.
    return std::int32_t(std::clamp<std::int64_t>(offers, 0, std::max(LevelService::CurrentLevel(), 0)));
}

constexpr const char *BossKey = "Coilvane.Boss.PlayedLevels", *BonusKey = "Coilvane.Bonus.PlayedLevels";

void loadBossLevels() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::int32_t offers = offersSoFar(config.BossStartLevel, config.BossLevelCadence);
    // The estimate counts only where nothing has been stored yet.
    game().ReplaceBossPlayedLevels(storedCount(BossKey).value_or(offers));
}
void storeBossLevels(const GameEntity& holder) {
    Preferences::setInt(BossKey, holder.bossPlayedLevels().Value);
}

void loadBonusLevels() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::int32_t offers = offersSoFar(config.BonusStartLevel, config.BonusLevelCadence);
    game().ReplaceBonusPlayedLevels(storedCount(BonusKey).value_or(offers));
}
void storeBonusLevels(const GameEntity& holder) {
    Preferences::setInt(BonusKey, holder.bonusPlayedLevels().Value);
}

struct SpecialLevelCheats final : IInitializeSystem {
    void Initialize() override {
        addOptions(SpecialLevelKind::of(LevelKind::Bonus), "ShowBonusOfferPopup");
        addOptions(SpecialLevelKind::of(LevelKind::Boss), "ForceBossOfferPopup");
        addOptions(SpecialLevelKind::of(LevelKind::Plexen3D), "ShowPlexen3DOfferPopup");
    }

private:
    static void addOptions(const SpecialLevelKind& kind, const char* offerOption) {
        constexpr const char* Group = "Special levels";
        const std::string name = format("{0}Level", kind.kind);
        // Shared, because the console's closures go on using the number after this call returns.
        const auto chosen = std::make_shared<std::int32_t>(1);
        addDebugNumber(
            Group, name.c_str(), [chosen] { return *chosen; },
            [chosen](std::int32_t number) { *chosen = number; });
        addSnakeGameOption({Group, "Play" + name, [chosen, &kind] {
                                // The count comes first, as the request works out the due row from
                                // it.
                                kind.setPlayed(*chosen);
                                kind.request();
                            }});
        addSnakeGameOption({Group, offerOption, [&kind] { CreateGamePopup(game(), kind.offer, true); }});
    }
};

// --- the clock ---

// The last snake is waited for while it slides.
std::int32_t awaitedSnakes() { return isAnySnakeMoving() ? 1 : 0; }

// The moves of this frame, counted by the snakes. The first of them ends a pause.
std::int32_t takeMoves() {
    const std::int32_t moves = game().GetGroup(GameMatcher::SnakeMoved()).count();
    if (moves > 0) gameState().isPause(false);
    return moves;
}

// --- bosses ---

struct BossRulesSystem final : IExecuteSystem {
    void Execute() override {
        if (!game().hasBossMovesAndTime() || !LevelService::IsPlayingLevel()) return;
        const std::string type = LevelService::CurrentLevelType();
        // Calendar levels use the boss's moves and time as well; on any other type these are left
        // over and get removed.
        if (type != LevelKind::Boss && type != LevelKind::MonthlyCalendar)
            return game().RemoveBossMovesAndTime();
        game().isBossMoveInProgress(isAnySnakeMoving());
        // Calendar levels share the limits but not this count.
        if (type == LevelKind::Boss) countFreedSnakes();
        if (const std::int32_t moves = takeMoves()) {
            // Comes before the check of movesLeft(), so a last move is judged in the frame that
            // made it.
            spendMoves(moves);
            game().isBossFirstMove(true);
        }
        // A snake whose way is free counts as gone from its tap on, so the last move may still win.
        if (movesLeft() == 0) LevelService::loseByLimit();
        // The clock stands still until the first move, and again after a revive has cleared the
        // flag.
        if (game().isBossFirstMove()) runClock(awaitedSnakes());
    }

private:
    static void countFreedSnakes() {
        const std::int32_t counted = game().hasBossFreedSnakes() ? game().bossFreedSnakes().Value : 0;
        // Replaced only on a change, so that whatever reacts to the component isn't set off each
        // frame.
        if (freedSnakes() != counted) game().ReplaceBossFreedSnakes(freedSnakes());
    }
};

// Leaves the moves and time alone; BossRulesSystem drops those itself once another type is played.
void resetBoss() {
    game().isBossFirstMove(false);
    if (game().hasBossFreedSnakes()) game().RemoveBossFreedSnakes();
}

// --- bonus levels ---

void resetBonus() {
    // Each one is checked first, as the level may end before any snake was freed or any try
    // failed.
    if (game().hasBonusTime()) game().RemoveBonusTime();
    if (game().hasBonusFreedSnakes()) game().RemoveBonusFreedSnakes();
    if (game().hasBonusTries()) game().RemoveBonusTries();
    game().isBonusFirstMove(false);
}

// Moves aren't limited here: they only end a pause and start the clock. Once another type is
// played, resetBonus() removes the time, and without it this system does nothing more.
struct BonusRulesSystem final : IExecuteSystem {
    void Execute() override {
        if (!game().hasBonusTime() || !LevelService::IsPlayingLevel()) return;
        if (LevelService::CurrentLevelType() != LevelKind::Bonus) return resetBonus();
        game().isBonusMoveInProgress(isAnySnakeMoving());
        const std::int32_t counted = game().hasBonusFreedSnakes() ? game().bonusFreedSnakes().Value : 0;
        if (freedSnakes() != counted) game().ReplaceBonusFreedSnakes(freedSnakes());
        if (takeMoves() > 0) game().isBonusFirstMove(true);
        if (game().isBonusFirstMove()) runClock(awaitedSnakes());
    }
};

struct BonusLevelFailedSystem final : ReactiveSystem<GameEntity> {
    BonusLevelFailedSystem() : ReactiveSystem(game(), {GameMatcher::LevelFailed().Added()}) {}

    void Execute(Entities) override {
        if (LevelService::CurrentLevelType() != LevelKind::Bonus) return;
        // The first failure is try 1. The count outlives a bought retry, so failing again makes 2,
        // and the next special level's start clears it.
        const std::int32_t tries = (game().hasBonusTries() ? game().bonusTries().Value : 0) + 1;
        game().ReplaceBonusTries(tries);
        logDebug("Level",
                 format("TrackRunOutOfTimeBonusLevel : {0}, {1}", LevelService::CurrentLevelID(), tries));
        track("bonus_level_fail", 1,
              {{"level_id", LevelService::CurrentLevelID()},
               {"level_type", LevelService::CurrentLevelVariant()},
               {"level", LevelService::BonusPlayedLevels()},
               {"level_tries", tries},
               {"total_snakes", allSnakes()},
               {"remaining_snakes", remainingSnakes()}});
    }
};

// --- the start and the end ---

// The win is stored in this frame, and so its coins must be.
struct PromiseSpecialRewardSystem final : ReactiveSystem<GameEntity> {
    PromiseSpecialRewardSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) override {
        for (const SpecialLevelKind& kind : SpecialLevelKind::all()) {
            // On a normal level no kind is played, so nothing is promised.
            if (kind.isPlayed()) OwedCoins::promise(kind.earnedReward());
        }
    }
};

// Of several requests in one frame the last one counts.
struct StartSpecialLevelSystem final : ReactiveSystem<GameEntity> {
    StartSpecialLevelSystem()
        : ReactiveSystem(game(),
                         {GameMatcher::StartBossLevel().Added(), GameMatcher::StartBonusLevel().Added(),
                          GameMatcher::StartPlexen3DLevel().Added()}) {}

    void Execute(Entities requests) override {
        // This only marks the entities; the last one is still read below.
        for (GameEntity& request : requests) request.isDestroyed(true);
        // Old flags and counts have to go before start(), or the new level's clock could run
        // without a move.
        resetBoss();
        resetBonus();
        GameEntity& request = requests.back();
        if (request.hasStartBossLevel())
            SpecialLevelKind::of(LevelKind::Boss).start(request.startBossLevel().Value);
        else if (request.hasStartBonusLevel())
            SpecialLevelKind::of(LevelKind::Bonus).start(request.startBonusLevel().Value);
        else
            SpecialLevelKind::of(LevelKind::Plexen3D).start(request.startPlexen3DLevel().Value);
    }
};

}  // namespace

SpecialLevelsFeature::SpecialLevelsFeature() {
    // Gives the map the function to call for nodes of each kind, the same request the offer popup
    // makes.
    for (const SpecialLevelKind& kind : SpecialLevelKind::all())
        SagaMapService::startNodesWith(kind.kind, kind.request);
    Add<InitializeSpecialLevelsSystem>();
    Add<StartSpecialLevelSystem>();
    Add<BossRulesSystem>();
    Add<BonusRulesSystem>();
    Add<BonusLevelFailedSystem>();
    Add<PromiseSpecialRewardSystem>();
    Add<SpecialLevelUiBlockerSystem>();
    Add<StoredValue>(game(), GameMatcher::BossPlayedLevels(), &loadBossLevels, &storeBossLevels);
    Add<StoredValue>(game(), GameMatcher::BonusPlayedLevels(), &loadBonusLevels, &storeBonusLevels);
    // Unlike the two above, these have no estimate to fall back on, only a stored number with 0 as
    // its lowest value.
    Add<StoredValue>(game(), GameMatcher::Plexen3DPlayedLevels(), "Coilvane.Plexen3D.PlayedLevels",
                     StoredNumber{.lowest = 0});
    Add<StoredValue>(game(), GameMatcher::LastBossOfferLevel(), "Coilvane.Boss.Offer.Last",
                     StoredNumber{.lowest = 0});
    if (Phone::isDebugBuild()) Add<SpecialLevelCheats>();
}
