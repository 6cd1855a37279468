/*
 * Registers console options for levels, moves, lives and ads. Those for a running level go through
 * addSnakeGameOption, which wraps their functions so that the conditions are checked when the
 * option is used and not when it is registered. A refusal is a thrown logic_error, raised before
 * the action has changed anything. The payment options are registered directly and carry no such
 * check.
 */
#include "features/flow/level/level_cheats.h"

#include "components/app.h"
#include "components/game.h"
#include "components/tap_to_build.h"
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

static void needSnakeGame() {
    if (!app().isActiveGame()) throw std::logic_error("The snake game must play for that");
    if (TapToBuild::mode().isTapToBuildGameActive())
        throw std::logic_error("The building mode must be left for that");
    if (game().isGrabberLevelActive()) throw std::logic_error("The grabber must be left for that");
}

void addSnakeGameOption(DebugOption option) {
    // Only functions that are set get wrapped. A wrapper around an empty one would look callable
    // and throw when called. Reading isn't guarded, so a reader has to cope with absent values
    // itself.
    if (option.act) {
        option.act = [act = std::move(option.act)] {
            needSnakeGame();
            act();
        };
    }
    if (option.write) {
        option.write = [write = std::move(option.write)](const std::string& typed) {
            needSnakeGame();
            write(typed);
        };
    }
    DebugConsole::option(std::move(option));
}

void addDebugNumber(const char* category, const char* name, std::function<std::int32_t()> read,
                    std::function<void(std::int32_t)> write, std::int32_t least) {
    // The lambda copies write and least, since it is kept by the option and outlives this call.
    const auto take = [=](const std::string& typed) { write(DebugConsole::number(typed, least)); };
    addSnakeGameOption(
        {.category = category, .name = name, .read = [read] { return toText(read()); }, .write = take});
}

static void NextLevel() {
    // The map has a level of its own, which moves on before the next level is started.
    if (SagaMapService::SagaMapEnabled()) SagaMapService::IncrementLevel();
    LevelService::StartNextLevel();
}

// The flag is passed as a setter of GameContext, so one function serves both a win and a loss.
// Raising it is enough: the systems that react to the flag do the rest.
static void end(void (GameContext::*flag)(bool)) {
    if (!LevelService::isUndecided()) throw std::logic_error("There is no level to end");
    (game().*flag)(true);
}

static void ReduceRemainingTime() {
    if (!secondsLeft()) throw std::logic_error("No time is running out");
    setSecondsLeft(10);
}

// The bar of hearts grows where it is too short for them.
static void setLives(std::int32_t lives) {
    constexpr std::int32_t MostHearts = 20;
    // With a bar of 3, 5 lives make it 5, and 2 lives leave it at 3. 50 lives make the bar 20,
    // while the lives themselves become 50.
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
    // The console counts levels from 1 and the game from 0: typing 5 starts level 4. Before the
    // completed levels are known, 0 is shown.
    addDebugNumber(
        "Level", "Level",
        [] { return game().hasCompletedLevels() ? LevelService::CompletedLevels() + 1 : 0; },
        [](std::int32_t level) { LevelService::StartLevel(level - 1); });
    // Shows -1 while there is no count of moves. Writing a number creates the count if it is
    // absent.
    addDebugNumber(
        "Level", "LevelMoves", [] { return game().hasLevelMoves() ? game().levelMoves().Value : -1; },
        [](std::int32_t moves) { game().ReplaceLevelMoves(moves); });
    addDebugNumber(
        "Level", "LevelLives", [] { return game().hasLevelLives() ? game().levelLives().Value : -1; },
        setLives);

    const DebugOption commands[] = {
        {"Level", "PreviousLevel", LevelService::StartPreviousLevel},
        {"Level", "NextLevel", NextLevel},
        {"Level", "LevelComplete", [] { end(&GameContext::isLevelComplete); }},
        {"Level", "LevelFail", [] { end(&GameContext::isLevelFailed); }},
        {"Level", "ReduceRemainingTime", ReduceRemainingTime},
    };
    for (const DebugOption& command : commands) addSnakeGameOption(command);

    const DebugOption payments[] = {
        {"IAPs", "SetOldNoAdsEnabled", [] { Preferences::setInt("NoAds", 1); }},
        {"IAPs", "ForceIAPSuccess", [] { CreateGamePopup(game(), "IapSuccessPopup"); }},
        {"IAPs", "EnableAllAds", [] { disableAllAds(false); }},
        {"IAPs", "DisableAllAds", [] { disableAllAds(true); }},
    };
    for (const DebugOption& payment : payments) DebugConsole::option(payment);
}
