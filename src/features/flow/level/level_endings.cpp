/*
 * Keeps a constant table of level kinds and finds the row for a given kind. A row names the popups
 * for a win and a loss and may carry a function that adds one to the kind's own count. Fields left
 * out of a row stay empty or null, so callers must check them: the bonus row names no popup for a
 * loss.
 */
#include "features/flow/level/level_endings.h"

#include "components/game.h"
#include "features/shared/levels/level_service.h"

// The lambdas capture nothing, so they convert to plain function pointers and fit into a constexpr
// table.
static constexpr LevelEnding Endings[] = {
    {.kind = LevelKind::Normal,
     .won = {"CoilvaneLevelCompletePopup", "CoilvaneLevelCompletePopupV2"},
     .lost = {"CoilvaneLevelFailPopup", "CoilvaneLevelFailPopupV2"}},
    {.kind = LevelKind::Challenge, .won = {"CoilvaneChallengeCompletePopup"}, .lost = {"ChallengeFailPopup"}},
    {.kind = LevelKind::Bonus,
     .won = {"CoilvaneBonusLevelCompletePopup"},
     .countWin = [] { game().ReplaceBonusPlayedLevels(LevelService::BonusPlayedLevels() + 1); }},
    {.kind = LevelKind::Boss,
     .won = {"CoilvaneBossLevelCompletePopup"},
     .lost = {"CoilvaneBossLevelFailPopup"},
     .countWin = [] { game().ReplaceBossPlayedLevels(LevelService::BossPlayedLevels() + 1); }},
    {.kind = LevelKind::Adventure,
     .won = {"AdventureModeLevelCompletePopup", "AdventureModeLevelCompletePopupV2"},
     .lost = {"AdventureModeLevelFailPopup", "AdventureModeLevelFailPopupV2"}},
    {.kind = LevelKind::MonthlyCalendar,
     .won = {"MonthlyCalendarCompletePopup"},
     .lost = {"MonthlyCalendarLevelFailPopup"}},
    {.kind = LevelKind::Plexen3D,
     .won = {"CoilvanePlexen3DLevelCompletePopup"},
     .lost = {"CoilvanePlexen3DLevelFailPopup"},
     .countWin = [] { game().ReplacePlexen3DPlayedLevels(LevelService::Plexen3DPlayedLevels() + 1); }},
};

const LevelEnding& LevelEnding::of(std::string_view kind) {
    // Being static, this outlives the call, so the returned reference stays valid.
    static constexpr LevelEnding None;
    const auto found = std::ranges::find(Endings, kind, &LevelEnding::kind);
    return found == std::end(Endings) ? None : *found;
}
