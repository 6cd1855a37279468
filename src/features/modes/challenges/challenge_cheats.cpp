/*
 * Registers debug options under one category that push challenges through their states, start one
 * directly, set the lives and open the related screens. Some commands rewrite the state of the
 * challenge entities themselves. The two that play a level raise the same StartChallenge request
 * that the game uses, so StartChallengeSystem does the rest. They share one row number, which is
 * entered through an option of its own.
 */
#include "features/modes/challenges/challenge_cheats.h"

#include "features/flow/level/level_cheats.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenge_screen.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/challenges/lives.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

using enum ChallengeState;
using enum ChallengeDifficulty;

static constexpr const char* Category = "Challenges";

// Moves on only the challenges that are exactly in the state `from`, so one that was failed or
// completed isn't thrown back.
static void change(ChallengeDifficulty difficulty, ChallengeState from, ChallengeState to) {
    for (GameEntity* challenge : ChallengesService::byRow(difficulty)) {
        if (challenge->challengeState().Value == from) challenge->ReplaceChallengeState(to);
    }
}

static void AllChallengesAvailable() {
    for (const ChallengeDifficulty difficulty : ChallengesService::Difficulties)
        change(difficulty, Unavailable, Available);
}

// The second step completes only the normal challenges that are Unlocked once the first has run,
// so the two can't change places.
static void AllHardChallengesAvailable() {
    ChallengesService::UnlockAllChallenges();
    change(Normal, Unlocked, Completed);
}

// Rows count from zero: a count of 3 completes rows 0, 1 and 2, whatever their state was. Higher
// rows stay as they are.
static void completeFirst(std::int32_t count) {
    for (GameEntity* challenge : ChallengesService::byRow(Normal)) {
        if (challenge->challengeLevel().Value < count) challenge->ReplaceChallengeState(Completed);
    }
}

static void showChallengeGroups() {
    const GameEntity* screen = ModalService::Instance().GetScreenEntity<GroupChallengeUiView>();
    if (!screen) throw std::logic_error("The screen of challenges must be open for that");
    dynamic_cast<GroupChallengeUiView&>(*screen->view().Value).GenerateChallengeGroups();
}

void ChallengesCheats::Initialize() {
    // The lambdas below outlive this call, so they own the number together. It is a row and counts
    // from zero.
    const auto row = std::make_shared<std::int32_t>(0);
    addDebugNumber(
        Category, "ChallengeLevel", [row] { return *row; }, [row](std::int32_t number) { *row = number; }, 0);
    // It reads as 0 whatever was entered before. Entering 0 or less still completes the first
    // challenge, since the count is raised to 1.
    addDebugNumber(
        Category, "ChallengesCompleted", [] { return 0; },
        [](std::int32_t count) { completeFirst(std::max(count, 1)); }, 0);
    addDebugNumber(Category, "Lives", Lives::count, Lives::set, 0);
    const DebugOption commands[] = {
        {Category, "OpenChallenges", ChallengeFlow::openScreen},
        {Category, "ShowChallengeGroups", showChallengeGroups},
        {Category, "PlayNormalChallengeLevel",
         [row] { game().CreateEntity().AddStartChallenge(*row, Normal); }},
        {Category, "PlayHardChallengeLevel", [row] { game().CreateEntity().AddStartChallenge(*row, Hard); }},
        {Category, "AllChallengesAvailable", AllChallengesAvailable},
        {Category, "AllChallengesUnlocked", ChallengesService::UnlockAllChallenges},
        {Category, "AllHardChallengesAvailable", AllHardChallengesAvailable},
        {Category, "UnlockHardChallenges",
         [] { completeFirst(Configs::Challenge->HardChallengeUnlockLevel); }},
        {Category, "ForceChallengeOfferPopup",
         [] { CreateGamePopup(game(), "CoilvaneChallengeOfferPopup", true); }},
        {Category, "OpenLifeStore", Lives::openStore},
    };
    for (const DebugOption& command : commands) addSnakeGameOption(command);
}
