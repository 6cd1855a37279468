/*
 * Decides what follows when a level is won, left or skipped, and which level a node starts. A
 * node's kind comes from the level table and picks a row of kinds, which holds its offer popup and
 * start function. The node itself lives on the game's entity, so whoever moves it must do so
 * before the map is laid or the next level is started, as both read it anew.
 */
#include "features/flow/saga/saga_map_service.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/saga/saga_levels.h"
#include "features/puzzle/board/gameplay_factory.h"
#include "features/puzzle/tutorial/tutorial_manager.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "framework/saving/user_data.h"
#include "ui/modal/opening_views.h"

namespace {

// A kind without an offer starts at once. Unless a row says otherwise, its kind is enabled and
// starts as a main level.
struct NodeKind {
    LevelTypeEnum type;
    const char* name;
    const char* offer = nullptr;
    bool (*isEnabled)() = [] { return true; };
    void (*start)() = LevelService::StartMainLevel;
};

// Not const, because startNodesWith replaces the start functions. The normal kind has to stay
// first: kindOf falls back on that row.
NodeKind kinds[] = {
    {LevelTypeEnum::Normal, LevelKind::Normal},
    {LevelTypeEnum::Challenge, LevelKind::Challenge},
    {LevelTypeEnum::Boss, LevelKind::Boss, "BossSagaOfferPopup",
     [] { return Configs::Coilvane->BossLevelsEnabled; }},
    {LevelTypeEnum::Bonus, LevelKind::Bonus, "BonusSagaOfferPopup",
     [] { return Configs::Coilvane->BonusLevelsEnabled; }},
    {LevelTypeEnum::Plexen3D, LevelKind::Plexen3D, "Plexen3DSagaOfferPopup",
     [] { return Configs::Plexen3D->Plexen3DEnabled; }},
};

const NodeKind& kindOf(std::int32_t node) {
    const LevelTypeEnum type = Configs::SagaLevels->typeOf(node, Configs::SagaMap->SagaLevelsLoopStart);
    const auto kind = std::ranges::find(kinds, type, &NodeKind::type);
    // A boss node while boss levels are off yields the normal row, so its type, name, offer and
    // start change together. A type without a row ends there as well.
    return kind != std::end(kinds) && kind->isEnabled() ? *kind : kinds[0];
}

void leaveMenu() {
    game().isMainMenu(false);
    game().isDailyRaceNeedUpdate(true);
}

void clearBoard() {
    if (board().hasTutorialManager()) board().tutorialManager().Value->TryCloseTutorial();
    board().isInputEnabled(false);
    board().isPlexen3DEnabled(false);
    GameplayFactory::Clear();
    LevelService::CleanUp();
}

// Takes the level's type away as well, which playNextNodeInAMoment leaves in place.
void leaveLevel() {
    clearBoard();
    if (game().hasLevelType()) game().RemoveLevelType();
}

void playNextNodeInAMoment() {
    clearBoard();
    const SceneObject* owner = game().cameraContainer().Value.get();  // it goes with the game
    // The node is read when the call fires, not here, so it must have been moved on by then.
    callLater(owner, 0.05f, SagaMapService::ForcePlayNextLevel).realTime();
}

}  // namespace

std::int32_t SagaMapService::CurrentLevel() {
    return game().hasSagaCurrentLevel() ? game().sagaCurrentLevel().Value : 0;
}
bool SagaMapService::SagaMapEnabled() { return Configs::SagaMap->SagaMapEnabled; }
bool SagaMapService::MainMenuEnabled() { return CurrentLevel() >= Configs::SagaMap->SagaMainMenuMinLevel; }
// Compares another value, and strictly: with a minimum of 10, an index of 10 is not enough here,
// while node 10 is enough for MainMenuEnabled.
bool SagaMapService::MainMenuAvailable() {
    return game().hasSagaMapLevelIndex() &&
           game().sagaMapLevelIndex().Value > Configs::SagaMap->SagaMainMenuMinLevel;
}

LevelTypeEnum SagaMapService::GetLevelTypeEnum(std::int32_t level) { return kindOf(level).type; }
std::string SagaMapService::GetLevelType(std::int32_t level) { return kindOf(level).name; }

// The name must be one of those in the table, since the row found is written to directly. The new
// start holds for every node of that kind from then on.
void SagaMapService::startNodesWith(std::string_view kind, void (*start)()) {
    std::ranges::find(kinds, kind, &NodeKind::name)->start = start;
}

void SagaMapService::TryPlayNextLevel() {
    const NodeKind& kind = kindOf(CurrentLevel());
    if (!kind.offer || Configs::SagaMap->SagaMapContinueIgnorePopup) return ForcePlayNextLevel();
    // The old level is cleared away before the offer appears. The node does not move yet:
    // accepting plays it, skipLevel passes it.
    leaveLevel();
    CreateGamePopup(game(), kind.offer, true);
    leaveMenu();
}

void SagaMapService::PlayLevel(std::int32_t level) {
    kindOf(level).start();
    leaveMenu();
}

void SagaMapService::GoToMainMenu() {
    gameState().isPause(false);
    if (!SagaMapEnabled()) return LevelService::StartCurrentLevel();
    game().isMainMenu(true);
    game().isDailyRaceNeedUpdate(true);
    leaveLevel();
    if (Configs::SagaMap->SagaMapAlternativeView) return;
    if (game().isSagaMapBuilt())
        RefreshSagaMap();
    else
        BuildSagaMap();
}

void SagaMapService::CompleteNextLevelWrapper(const Action& sagaAction, const Action& normalAction) {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    // Asked before the node moves. With a minimum of 10, winning node 9 gives 9 + 1 == 10, the
    // first sight of the map; after the increment the sum would be 11.
    const bool isFirstSightOfMap = CurrentLevel() + 1 == config.SagaMainMenuMinLevel;
    if (SagaMapEnabled() && LevelKind::isOnTheRoad(LevelService::CurrentLevelType())) IncrementLevel();
    // Must come after the increment, since it reads the new node: the win that leads to the
    // minimum already counts as having the map.
    if (!EnabledWithMenuEnabled()) {
        if (normalAction) normalAction();
        return;
    }
    if (sagaAction) sagaAction();
    // The first sight of the map goes there even if the settings let play continue without it.
    if (isFirstSightOfMap || !config.SagaMapContinuePlaying)
        GoToMainMenu();
    else if (config.SagaMapContinueIgnorePopup)
        playNextNodeInAMoment();
    else
        TryPlayNextLevel();
}

void SagaMapService::GameModeBackWrapper(const Action& sagaAction, const Action& normalAction) {
    // Read once before the action runs, so that the action and the way back follow the same answer
    // even if the action moves the node.
    const bool hasMap = EnabledWithMenuEnabled();
    if (const Action& action = hasMap ? sagaAction : normalAction) action();
    if (hasMap) GoToMainMenu();
}

void SagaMapService::skipLevel() {
    // The node moves first, because GoToMainMenu lays the road around the current one.
    IncrementLevel();
    game().isLastLevelCompleted(true);
    GoToMainMenu();
}

// The node leads and the other two are overwritten, not raised by one: with node 7 and a count of
// 5, all three become 8.
void SagaMapService::IncrementLevel() {
    const std::int32_t next = CurrentLevel() + 1;
    game().ReplaceSagaCurrentLevel(next);
    game().ReplaceCompletedLevels(next);
    game().ReplaceCurrentLevel(next);
}

// The completed levels stay as they are; at node 0 nothing moves back further.
void SagaMapService::DecrementCurrentLevel() {
    game().ReplaceSagaCurrentLevel(std::max(CurrentLevel() - 1, 0));
}

void SagaMapService::storeProgress(std::int32_t node) {
    // Both keys get the same number, so loadNode finds a node that does not lag behind and takes
    // it as it stands.
    UserData::Instance().SetInt(CurrentLevelKey, node);
    UserData::Instance().SetInt(LevelService::CompletedLevelsKey, node);
}
