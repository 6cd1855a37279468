#include "features/flow/level/level_cheats.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "engine/base/preferences.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "ui/modal/opening_views.h"

void addDebugNumber(const char* category, const char* name, std::function<std::int32_t()> read,
                    std::function<void(std::int32_t)> write) {
    const auto take = [write](const std::string& text) {
        const std::int64_t number = parseInteger(text).value_or(0);
        if (number < 1 || number >= std::numeric_limits<std::int32_t>::max())
            throw std::invalid_argument("A number from 1 to 2147483646 is needed, not \"" + text + "\"");
        write(std::int32_t(number));
    };
    DebugConsole::option(
        {.category = category, .name = name, .read = [read] { return toText(read()); }, .write = take});
}

static void NextLevel() {
    if (SagaMapService::SagaMapEnabled()) SagaMapService::IncrementLevel();
    LevelService::StartNextLevel();
}

static void ReduceRemainingTime() {
    if (secondsLeft()) setSecondsLeft(10);
}

// The bar of hearts grows where it is too short for them.
static void setLives(std::int32_t lives) {
    constexpr std::int32_t MostHearts = 20;
    if (!game().hasCurrentLevelLivesCount() || game().currentLevelLivesCount().Value < lives)
        game().ReplaceCurrentLevelLivesCount(std::min(lives, MostHearts));
    game().ReplaceLevelLives(lives);
}

static void disableAllAds(bool areDisabled) {
    const auto ads = OskelnService::Instance().AdService;
    if (!ads) return;
    ads->RewardedVideosDisabled(areDisabled);
    ads->AdsDisabled(areDisabled);
}

void LevelCheatsSystem::Initialize() {
    addDebugNumber(
        "Level", "Level",
        [] { return game().hasCompletedLevels() ? LevelService::CompletedLevels() + 1 : 0; },
        [](std::int32_t level) { LevelService::StartLevel(level - 1); });
    addDebugNumber(
        "Level", "LevelMoves", [] { return game().hasLevelMoves() ? game().levelMoves().Value : -1; },
        [](std::int32_t moves) { game().ReplaceLevelMoves(moves); });
    addDebugNumber(
        "Level", "LevelLives", [] { return game().hasLevelLives() ? game().levelLives().Value : -1; },
        setLives);

    const DebugOption commands[] = {
        {"Level", "PreviousLevel", LevelService::StartPreviousLevel},
        {"Level", "NextLevel", NextLevel},
        {"Level", "LevelComplete", [] { game().isLevelComplete(true); }},
        {"Level", "LevelFail", [] { game().isLevelFailed(true); }},
        {"Level", "ReduceRemainingTime", ReduceRemainingTime},
        {"IAPs", "SetOldNoAdsEnabled", [] { Preferences::setInt("NoAds", 1); }},
        {"IAPs", "ForceIAPSuccess", [] { CreateGamePopup(game(), "IapSuccessPopup"); }},
        {"IAPs", "EnableAllAds", [] { disableAllAds(false); }},
        {"IAPs", "DisableAllAds", [] { disableAllAds(true); }},
    };
    for (const DebugOption& command : commands) DebugConsole::option(command);
}
