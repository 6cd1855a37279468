/*
 * Runs the league as a chain of systems that talk through components of the game entity. Moves
 * raise the total, a point system turns the moves since the last count into a new rank, and a
 * check raises the flag for a promotion. A league-up request then sets the next league with a
 * fresh rank, and a new-week request puts league, rank and counts back to their start. Flags such
 * as LeaderboardStartNewWeek are requests that their system lowers as it answers them. The order
 * in addSystems() matters, because a later system sees in the same pass what an earlier one
 * changed.
 */
#include "features/meta/league/league_feature.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/popups/level_complete_popup.h"
#include "features/meta/league/contest_end.h"
#include "features/meta/league/league_service.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/random_service.h"
#include "framework/services/oskeln_service.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

namespace {

// The upper end is left out: {994, 999} gives 994 to 998.
std::int32_t draw(Vector2Int range) { return RandomService::Game.integer(range.x, range.y); }
std::int32_t rank() { return game().leaderboardCurrentRank().Value; }
std::int32_t totalMoves() { return game().leaderboardTotalMoveAmount().Value; }
std::int32_t previousMoves() { return game().leaderboardPreviousMoveAmount().Value; }
// Replacing the total is also what wakes the point systems, so moves from play and from the cheats
// take the same way.
void addMoves(std::int32_t moves) { game().ReplaceLeaderboardTotalMoveAmount(totalMoves() + moves); }

// The rank view shows the gross gain, so what was gained and what was lost are kept apart.
void moveRank(std::int32_t to, std::int32_t gained, std::int32_t lost) {
    // Marks the moves up to now as counted. A caller has to read previousMoves() before this,
    // since afterwards no moves are left between the two numbers.
    game().ReplaceLeaderboardPreviousMoveAmount(totalMoves());
    game().ReplaceLeaderboardRankIncreaseAmount(game().leaderboardRankIncreaseAmount().Value + gained);
    game().ReplaceLeaderboardRankDecreaseAmount(game().leaderboardRankDecreaseAmount().Value + lost);
    game().ReplaceLeaderboardCurrentRank(to);
}

void checkPromotion() {
    if (LeaderboardService::isPromotionDue()) game().isLeaderboardReadyToLeagueUp(true);
}

// --- the week ---

struct InitializeLeaderboardConfigSystem final : IInitializeSystem {
    void Initialize() override {
        for (const std::string& fault : Configs::Leaderboard->faults()) logWarning("League", fault);
    }
};

struct UnlockLeaderboardByLevelSystem final : UnfilteredReactiveSystem<GameEntity> {
    UnlockLeaderboardByLevelSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::CompletedLevels().Added()}) {}
    void Trigger() override { LeaderboardService::UpdateLeaderboardUnlockStatus(); }
};

// The first week's request has been answered before this runs again, so it counts the weeks that are over.
struct CountLeaderboardJoinsSystem final : UnfilteredReactiveSystem<GameEntity> {
    CountLeaderboardJoinsSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardStartNewWeek().Added()}) {}
    void Trigger() override {
        // In the first week the popup system raises the flag after this one has had its turn,
        // LeaderboardStartNewWeekSystem lowers it in the same pass, and the next turn here finds
        // it down. A request raised before this system's turn is still up and adds one.
        if (game().isLeaderboardStartNewWeek())
            game().ReplaceLeaderboardLifetimeJoins(game().leaderboardLifetimeJoins().Value + 1);
    }
};

struct ShowLeaderboardIntroPopupSystem final : UnfilteredReactiveSystem<GameEntity> {
    ShowLeaderboardIntroPopupSystem()
        : UnfilteredReactiveSystem(
              game(), {GameMatcher::StartLevel().Added(), GameMatcher::CompletedLevels().Added()}) {}
    void Trigger() override {
        if (LevelService::CurrentLevelType() != LevelKind::Normal) return;
        if (!game().isLeaderboardReadyToInitialize() || game().isLeaderboardIntroPopupSeen()) return;
        CreateGamePopup(game(), "LeaderboardIntroPopup");
        // Seen is set with the creation, not when the popup closes, so a second trigger can't open
        // another. The request for a week comes last and is answered later in the same pass.
        game().isLeaderboardIntroPopupSeen(true);
        game().isLeaderboardInitialized(true);
        game().isLeaderboardStartNewWeek(true);
    }
};

struct LeaderboardStartNewWeekSystem final : UnfilteredReactiveSystem<GameEntity> {
    LeaderboardStartNewWeekSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardStartNewWeek().Added()}) {}
    void Trigger() override {
        game().isLeaderboardStartNewWeek(false);
        game().isLeaderboardReadyToLeagueUp(false);
        game().ReplaceLeaderboardStartTime(LeaderboardService::GetWeekStartDateTime());
        // On a Saturday night the new start lies ahead, too, but nobody has seen it there yet.
        Preferences::remove(LeaderboardService::StartSeenAheadKey);
        game().ReplaceLeaderboardCurrentRank(draw({994, 999}));
        game().ReplaceLeaderboardCurrentLeague(LeaderboardLeagueType::Bronze);
        game().ReplaceLeaderboardRankIncreaseAmount(0);
        game().ReplaceLeaderboardRankDecreaseAmount(0);
        // This wakes the point systems, whose turn comes later in the pass. By then the previous
        // amount is zero as well, so their loops run over no moves.
        game().ReplaceLeaderboardTotalMoveAmount(0);
        game().ReplaceLeaderboardPreviousMoveAmount(0);
        game().ReplaceLeaderboardWeeklyClaimStatus(std::make_shared<LeaderboardClaimedRewards>(), 0);
        LeaderboardService::report("dozazav_start");
    }
};

// Moves go on counting until the player has confirmed the end.
struct ShowLeaderboardWeekEndSystem final : ShowContestEndSystem {
    bool isWaiting() const override { return LeaderboardService::isWeekOver(); }
    void open() override { LeaderboardService::openWeekEnd(); }
};

// Whoever leaves the map before it was told there sees it as his level starts, unless something else opens.
// That may be any kind of level: between two challenges their list covers the map.
struct LeaderboardEndWeekSystem final : UnfilteredReactiveSystem<GameEntity> {
    LeaderboardEndWeekSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}
    void Trigger() override {
        if (LeaderboardService::isWeekOver() && !ModalService::Instance().HasAnyModalUi())
            LeaderboardService::openWeekEnd();
    }
};

// --- moves and the rank ---

template <class E>
struct CountMovesSystem final : ReactiveSystem<E> {
    CountMovesSystem(Context<E>& context, const Matcher<E>& move)
        : ReactiveSystem<E>(context, {move.Added()}) {}

    bool Filter(E&) override { return game().isLeaderboardInitialized(); }
    // Moves of one pass are added as one sum: three moves together change the total once, by 3.
    void Execute(EntityRange<E> moves) override { addMoves(std::int32_t(moves.size())); }
};
using UpdateLeaderboardMoveAmountSystem = CountMovesSystem<GameEntity>;
using CustomUpdateLeaderboardMoveAmountSystem = CountMovesSystem<CoilvaneEntity>;

// Each move goes an equal part of the way that reaches the promotion at a drawn number of moves.
struct LeaderboardMovePointSystem final : UnfilteredReactiveSystem<GameEntity> {
    LeaderboardMovePointSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardTotalMoveAmount().Added()}) {}
    void Trigger() override {
        if (!game().isLeaderboardInitialized() || LeaderboardService::IsLeagueEndless()) return;
        const auto league = Configs::Leaderboard->attributesOf(LeaderboardService::currentLeague());
        // The drawn target is for the whole week, so the moves already counted are taken off: a
        // draw of 320 after 120 moves leaves 200. If the draw lies at or below them, 1 stands in,
        // which avoids a division by zero and lets a single move cover the rest of the way.
        const std::int32_t movesToGo = std::max(1, draw(league.MinMaxMoveToLeagueUp) - previousMoves());
        // With rank 500, a promotion rank of 100 and 200 moves to go, a move is worth 2 ranks.
        // Fractions are kept until the sum is rounded.
        const float step = float(rank() - LeaderboardService::PromotionRank) / float(movesToGo);
        // The test looks at the total after the whole batch. With a frequency of 5, going from 8
        // to 10 has both moves overtaken, going from 9 to 11 neither.
        const bool isOvertaken =
            league.FakeDecreaseFrequency > 0 && totalMoves() % league.FakeDecreaseFrequency == 0;
        float gain = 0;
        std::int32_t lost = 0;
        for (std::int32_t move = previousMoves(); move < totalMoves(); ++move) {
            const std::int32_t overtakers = isOvertaken ? draw(league.MinMaxFakeDecreaseAmountPerMove) : 0;
            // Rivals who overtake are put on both sides, so they show in the amounts but leave the
            // net way unchanged: a step of 2 with 3 overtakers gives 5 gained and 3 lost, from
            // rank 500 to 498.
            lost += overtakers;
            gain += step + float(overtakers);
        }
        const std::int32_t gained = RoundToInt(gain);
        moveRank(std::max(rank() + lost - gained, 1), gained, lost);  // many moves at once overshoot
    }
};

struct LeaderboardEndlessLeaguePointSystem final : ReactiveSystem<GameEntity> {
    LeaderboardEndlessLeaguePointSystem()
        : ReactiveSystem(game(), {GameMatcher::LeaderboardTotalMoveAmount().Added(),
                                  GameMatcher::LevelComplete().Added(), GameMatcher::LevelFailed().Added()}) {
    }

    bool Filter(GameEntity&) override {
        return game().isLeaderboardInitialized() && LeaderboardService::IsLeagueEndless();
    }

    void Execute(Entities entities) override {
        const TrevandEndlessLeagueAttribute& steps = Configs::Leaderboard->LeaderboardEndlessLeagueAttribute;
        std::int32_t gained = 0, lost = 0;
        for (GameEntity& entity : entities) {
            if (entity.isLevelComplete()) gained += draw(steps.MinMaxRankIncreasePerLevelComplete);
            if (entity.isLevelFailed()) lost += draw(steps.MinMaxRankDecreasePerLevelFail);
            if (!entity.hasLeaderboardTotalMoveAmount()) continue;
            // Moves counted in an earlier pass aren't paid again when a level's end wakes this,
            // since moveRank() has set the previous amount to the total.
            for (std::int32_t move = previousMoves(); move < totalMoves(); ++move)
                gained += draw(steps.MinMaxRankIncreasePerMove);
        }
        // The limits are drawn anew for an update, best from 1 to 49 and worst from 985 to 1003,
        // so the rank doesn't stick to one number at either end. A rank of 20 that gains 30 would
        // be -10 and becomes the drawn best. The two ranges mustn't overlap, because std::clamp
        // needs its lower limit to be no greater than the upper.
        const std::int32_t best = draw({1, 50}), worst = draw({985, 1004});
        moveRank(std::clamp(rank() + lost - gained, best, worst), gained, lost);
    }
};

// --- promotions ---

struct CheckLeaderboardIsReadyToLeagueUpSystem final : UnfilteredReactiveSystem<GameEntity> {
    CheckLeaderboardIsReadyToLeagueUpSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}
    void Trigger() override { checkPromotion(); }
};

struct BrondelCheckLeaderboardIsReadyToLeagueUpSystem final : UnfilteredReactiveSystem<GameEntity> {
    BrondelCheckLeaderboardIsReadyToLeagueUpSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardTotalMoveAmount().Added()}) {}
    void Trigger() override {
        // A change made during a pause isn't remembered; the next change of the total outside one
        // checks again. A total of zero comes from a reset, not from a move.
        const bool isPaused = OskelnService::Instance().AppPausedService.IsPaused() || gameState().isPause();
        if (!isPaused && totalMoves() != 0) checkPromotion();
    }
};

struct LeaderboardLeagueUpSystem final : UnfilteredReactiveSystem<GameEntity> {
    LeaderboardLeagueUpSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardLeagueUpped().Added()}) {}
    void Trigger() override {
        game().isLeaderboardLeagueUpped(false);
        game().ReplaceLeaderboardCurrentLeague(DozAzavService::GetNextLeaderboardLeagueType());
        // The total and previous amounts stay, because the next league's target counts from the
        // start of the week. For a player who comes here with 300 moves, a target of 700 leaves
        // 400.
        game().ReplaceLeaderboardCurrentRank(draw({997, 1001}));
        game().ReplaceLeaderboardRankDecreaseAmount(0);
        // Set, not added: the new league starts with a gain of 10 to 14 of its own, and what the
        // last league gathered is gone.
        game().ReplaceLeaderboardRankIncreaseAmount(draw({10, 15}));
    }
};

// --- views ---

void animateNextRankView() {
    if (game().isLeaderboardInitialized()) game().showLeaderboardRank(true);
}

struct LeaderboardShowOnLevelCompleteSystem final : UnfilteredReactiveSystem<GameEntity> {
    LeaderboardShowOnLevelCompleteSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}
    void Trigger() override {
        if (Configs::Leaderboard->ShowOnEveryLevel) animateNextRankView();
    }
};

struct LeaderboardShowOnLeagueUpSystem final : UnfilteredReactiveSystem<GameEntity> {
    LeaderboardShowOnLeagueUpSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LeaderboardReadyToLeagueUp().Added()}) {}
    void Trigger() override {
        if (Configs::Leaderboard->ShowOnLeagueUp) animateNextRankView();
    }
};

struct ShowLeaderboardRewardPopupSystem final : UnfilteredReactiveSystem<GameEntity> {
    ShowLeaderboardRewardPopupSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::ShowLeaderboardRewardPopup().Added()}) {}
    void Trigger() override {
        game().isShowLeaderboardRewardPopup(false);
        LeaderboardService::openRewardScreen();
    }
};

struct ShowRankAfterWinSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        // The old hook is kept for TearDown(), as ShowRank is static and outlasts this system. The
        // continuation is moved on into the rank view.
        previous_ = std::exchange(LevelCompleteHelper::ShowRank, [](std::function<void()> then) {
            DozAzavService::CreateLeaderBoardRankView(std::move(then));
        });
    }
    void TearDown() override { LevelCompleteHelper::ShowRank = previous_; }

private:
    decltype(LevelCompleteHelper::ShowRank) previous_ = LevelCompleteHelper::ShowRank;
};

struct LeaderboardCheats final : IInitializeSystem {
    void Initialize() override {
        constexpr const char* Group = "League";
        DebugConsole::option({Group,
                              "League",
                              {},
                              [] { return nameOf(LeaderboardService::currentLeague()); },
                              [](const std::string& name) {
                                  const auto league = enumValue(enumNames(LeaderboardLeagueType{}), name);
                                  if (!league) throw std::invalid_argument("No league is named " + name);
                                  game().ReplaceLeaderboardCurrentLeague(LeaderboardLeagueType(*league));
                              }});
        addDebugNumber(Group, "Rank", rank, [](std::int32_t to) {
            game().ReplaceLeaderboardCurrentRank(std::min(to, LeaderboardService::WorstRank));
        });
        // The lambdas capture nothing, which lets them become plain function pointers. EndWeek
        // moves the start back seven days and leaves the opening to the systems that wait for the
        // end.
        const std::pair<const char*, void (*)()> actions[] = {
            {"AlmostLeagueUp",
             [] { game().ReplaceLeaderboardCurrentRank(LeaderboardService::PromotionRank + 1); }},
            {"Add10Moves", [] { addMoves(10); }},
            {"Add50Moves", [] { addMoves(50); }},
            {"OutputRank", [] { logInfo("League", format("Current Rank: {0}", rank())); }},
            {"OpenLeagues", [] { LeaderboardService::CreateLeaderboardLeagueScreenPopup(); }},
            {"OpenRank", [] { LeaderboardService::CreateLeaderboardRankScreenPopup(); }},
            {"OpenReward", [] { game().isShowLeaderboardRewardPopup(true); }},
            {"EndWeek", [] { game().ReplaceLeaderboardStartTime(Clock::now().addDays(-7)); }},
        };
        for (const auto& [name, action] : actions) addSnakeGameOption({Group, name, action});
    }
};

}  // namespace

void LeaderboardFeature::addSystems() {
    Add<InitializeLeaderboardConfigSystem>();
    Add<UnlockLeaderboardByLevelSystem>();
    // Has to stand before the popup and new-week systems, or it would find the first week's
    // request still raised or the later ones already lowered.
    Add<CountLeaderboardJoinsSystem>();
    Add<LeaderboardSavesFeature>();
    Add<ShowLeaderboardIntroPopupSystem>();
    Add<LeaderboardStartNewWeekSystem>();
    Add<ShowLeaderboardWeekEndSystem>();
    Add<LeaderboardEndWeekSystem>();
    AddUpdateLeaderboardMoveAmountSystem();
    Add<LeaderboardMovePointSystem>();
    Add<LeaderboardEndlessLeaguePointSystem>();
    AddCheckLeaderboardIsReadyToLeagueUpSystem();
    Add<LeaderboardLeagueUpSystem>();
    AddLeaderboardShowOnLevelCompleteSystem();
    Add<LeaderboardShowOnLeagueUpSystem>();
    AddLeaderboardShowRewardPopupSystem();
}

void LeaderboardFeature::AddCheckLeaderboardIsReadyToLeagueUpSystem() {
    Add<CheckLeaderboardIsReadyToLeagueUpSystem>();
}

void LeaderboardFeature::AddUpdateLeaderboardMoveAmountSystem() {
    Add<UpdateLeaderboardMoveAmountSystem>(game(), GameMatcher::LeaderboardFakeMove());
}

void LeaderboardFeature::AddLeaderboardShowOnLevelCompleteSystem() {
    Add<LeaderboardShowOnLevelCompleteSystem>();
}

void LeaderboardFeature::AddLeaderboardShowRewardPopupSystem() { Add<ShowLeaderboardRewardPopupSystem>(); }

void CustomLeaderboardFeature::AddUpdateLeaderboardMoveAmountSystem() {
    // The move comes from the board's context, so this takes the CoilvaneEntity version of the
    // counter.
    Add<CustomUpdateLeaderboardMoveAmountSystem>(board(), CoilvaneMatcher::SnakeLeavingScreen());
}

CustomLeaderboardFeature::CustomLeaderboardFeature() {
    addSystems();
    Add<ShowRankAfterWinSystem>();
    // Stands after addSystems(), so the rank has already moved when the check runs. It takes the
    // place of the check that this class overrides with nothing.
    Add<BrondelCheckLeaderboardIsReadyToLeagueUpSystem>();
    if (Phone::isDebugBuild()) Add<LeaderboardCheats>();
}
