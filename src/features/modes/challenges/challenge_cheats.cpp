#include "features/modes/challenges/challenge_cheats.h"

#include "device/debug_console.h"
#include "engine/base/format.h"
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

static void change(ChallengeDifficulty difficulty, ChallengeState from, ChallengeState to) {
    for (GameEntity* challenge : ChallengesService::byRow(difficulty)) {
        if (challenge->challengeState().Value == from) challenge->ReplaceChallengeState(to);
    }
}

static void AllChallengesAvailable() {
    for (const ChallengeDifficulty difficulty : ChallengesService::Difficulties)
        change(difficulty, Unavailable, Available);
}

static void AllHardChallengesAvailable() {
    ChallengesService::UnlockAllChallenges();
    change(Normal, Unlocked, Completed);
}

static void completeFirst(std::int32_t count) {
    for (GameEntity* challenge : ChallengesService::byRow(Normal)) {
        if (challenge->challengeLevel().Value < count) challenge->ReplaceChallengeState(Completed);
    }
}

static void showChallengeGroups() {
    const GameEntity* screen = ModalService::Instance().GetScreenEntity<GroupChallengeUiView>();
    if (!screen) return logWarning("Challenge", "The screen of challenges must be open for that");
    dynamic_cast<GroupChallengeUiView&>(*screen->view().Value).GenerateChallengeGroups();
}

static void addCount(const char* name, std::function<std::int32_t()> read,
                     std::function<void(std::int32_t)> write) {
    const auto take = [write](const std::string& text) {
        const std::int64_t number = parseInteger(text).value_or(-1);
        if (number < 0 || number >= std::numeric_limits<std::int32_t>::max())
            throw std::invalid_argument("A number from 0 to 2147483646 is needed, not \"" + text + "\"");
        write(std::int32_t(number));
    };
    DebugConsole::option(
        {.category = Category, .name = name, .read = [read] { return toText(read()); }, .write = take});
}

void ChallengesCheats::Initialize() {
    const auto row = std::make_shared<std::int32_t>(0);
    addCount("ChallengeLevel", [row] { return *row; }, [row](std::int32_t number) { *row = number; });
    addCount(
        "ChallengesCompleted", [] { return 0; },
        [](std::int32_t count) { completeFirst(std::max(count, 1)); });
    addCount("Lives", Lives::count, Lives::set);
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
    for (const DebugOption& command : commands) DebugConsole::option(command);
}
