/*
 * Counts how long nothing has stood in the way of an ended contest and calls open() once more than
 * a second has gathered.
 */
#include "features/meta/league/contest_end.h"

#include "components/game.h"
#include "engine/base/clock.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "ui/modal/modal_service.h"

// It comes into a level only where none leads to the map.
static bool isGoodMoment() {
    if (game().isMainMenu()) return game().defaultGameUiBlockers().Value->empty();
    const bool leadsToMap =
        SagaMapService::EnabledWithMenuEnabled() && !Configs::SagaMap->SagaMapContinuePlaying;
    return !leadsToMap && LevelService::isUndecided();
}

void ShowContestEndSystem::Execute() {
    const bool isFree = isWaiting() && isGoodMoment() && !ModalService::Instance().HasAnyModalUi();
    // A single blocked frame sets the count back to zero, so 0.9 seconds before a modal and 0.9
    // after it don't add up.
    freeSeconds_ = isFree ? freeSeconds_ + Clock::delta() : 0;
    if (freeSeconds_ > 1) open();
}
