/*
 * Sends the starts and ends of adventure levels, and of whole adventures, to tracking. Each level
 * end goes through reportEnd and differs only in its result word. The values are read from the
 * game at the moment of the call, not handed in, so a report has to be made while the level it
 * tells of is still the current one and its moves are still counted.
 */
#include "features/modes/adventure/adventure_reports.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/flow/level/level_reports.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/reports/tracking.h"

static std::int32_t adventureId() { return AdventureModeService::GetCurrentAdventureID(); }
static std::string progression() { return format("LevelType.Adventure_{0}", adventureId()); }
static std::string trait() { return Json::object({{"map", adventureId()}}).text(); }
static std::int32_t movesUsed() {
    // CreateAdventureLevel removes the component, so a missing one means that no move has been
    // counted yet.
    return game().hasAdventureCurrentMoves() ? game().adventureCurrentMoves().Value : 0;
}

static void logLevel(const char* report) {
    logDebug("Adventure",
             format("{0} : {1}, {2}, {3}, {4}", report, LevelService::CurrentLevelID(),
                    LevelService::CurrentLevelVariant(), LevelService::CurrentAdventureLevelIndex(),
                    game().currentLevelMetaData().Data->text()));
}

static void reportEnd(const char* report, const char* result) {
    logLevel(report);
    // Moves left and moves used add up to all the level has given: 8 left and 12 used report 20,
    // and 5 bought on top make it 25. Without a limit of moves the first part is 0.
    reportLevelEnd(result, movesLeft().value_or(0) + movesUsed(), trait(), progression());
}

static void reportAdventure(const char* event, std::int32_t variant) {
    track(event, 1, {{"adventure", adventureId()}, {"variant", variant}});
}

void AdventureTracking::TrackAdventureLevelStart(int levelIndex) {
    logLevel("TrackAdventureLevelStart");
    reportLevelStart(levelIndex, trait(), progression());
    // The first level also opens the adventure. Nothing here remembers an earlier start, so each
    // call with index 0 sends the event.
    if (levelIndex == 0) reportAdventure("start_adventure", LevelService::CurrentLevelVariant());
}

void AdventureTracking::TrackAdventureLevelComplete() {
    reportEnd("TrackAdventureLevelComplete", "complete");
    // Empty when moves don't limit the level, and then there is nothing to add. A win with the
    // last move still holds a 0 and is sent.
    if (!movesLeft()) return;
    // The level goes out counted from 1, while its index counts from 0.
    track("adventure_moves", 1,
          {{"adventure", adventureId()},
           {"moves", movesUsed()},
           {"level_id", LevelService::CurrentAdventureLevelIndex() + 1},
           {"level_type", LevelService::CurrentLevelVariant()}});
}

void AdventureTracking::TrackAdventureLevelRetry() { reportEnd("TrackAdventureLevelRetry", "retry"); }
void AdventureTracking::TrackAdventureLevelEnd() { reportEnd("TrackAdventureLevelEnd", "fail"); }
void AdventureTracking::TrackAdventureLevelQuit() { reportEnd("TrackAdventureLevelQuit", "quit"); }

void AdventureTracking::TrackAdventureComplete() {
    reportAdventure("complete_adventure", AdventureModeService::currentVariant());
}
void AdventureTracking::TrackAdventureExpire() {
    reportAdventure("expire_adventure", AdventureModeService::currentVariant());
}
