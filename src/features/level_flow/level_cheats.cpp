/*
 * Registers console options that change the level, force its end, shorten its clock or add coins.
 * They go through the services and flags that the game itself uses, so the systems listening to
 * those react as they do in play.
 */
#include "features/level_flow/level_cheats.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/contexts.h"
#include "features/coins/currency.h"
#include "features/levels/level_service.h"
#include "framework/wallet.h"

void LevelCheatsSystem::Initialize() {
    const auto add = [](const char* category, const char* name, std::function<void()> act) {
        DebugConsole::option({.category = category, .name = name, .act = std::move(act)});
    };
    add("Level", "Next", [] { LevelService::StartNextLevel(); });
    add("Level", "Previous", [] { LevelService::StartPreviousLevel(); });
    // Counts from the completed levels: with 7 done, it asks for 17.
    add("Level", "Ten further", [] { LevelService::StartLevel(LevelService::CompletedLevels() + 10); });
    add("Level", "Win", [] { Contexts::sharedInstance().game.isLevelComplete(true); });
    add("Level", "Lose", [] { Contexts::sharedInstance().game.isLevelFailed(true); });
    add("Level", "Ten seconds left", [] {
        GameContext& game = Contexts::sharedInstance().game;
        // A level without a clock is left alone, since replacing the time would give it a limit.
        if (game.hasLevelTime()) game.ReplaceLevelTime(10);
    });
    add("Coins", "Add 1000", [] { Wallet::Instance().AddCurrency(CurrencyService::GoldCurrencyId, 1000); });
}
