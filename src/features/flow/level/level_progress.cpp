/*
 * Moves the player from level to level and keeps the state of the one being played. The functions
 * for going on settle the stored counts first and then put a start request into the game context,
 * so nothing is built here. The figures of a level sit behind a shared pointer in one component,
 * which is swapped when a different level begins. Losing goes through a single delayed call, which
 * looks at the state of the board again when it fires.
 */
#include "features/flow/level/level_progress.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/level/level_provider.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "framework/saving/user_data.h"

static void request(std::int32_t level) { game().CreateEntity().AddStartLevel(level); }

// The highest level stops at the number of levels, while the completed count runs on: with 100
// levels, starting 120 stores 100 and 120.
void LevelService::StartLevel(std::int32_t level) {
    level = std::max(level, 0);
    game().ReplaceHighestLevel(std::min(level, LevelCount()));
    game().ReplaceCompletedLevels(level);
    if (SagaMapService::SagaMapEnabled()) game().ReplaceSagaCurrentLevel(level);
    request(level);
}

// On the map special nodes carry the player past the highest level that he has begun.
static bool goesByCount() { return SagaMapService::SagaMapEnabled() || LevelService::IsAtLevelCap(); }

void LevelService::StartCurrentLevel() { request(goesByCount() ? CompletedLevels() : HighestLevel()); }

void LevelService::StartMainLevel() { request(CompletedLevels()); }

void LevelService::IncrementLevel() {
    if (!SagaMapService::SagaMapEnabled()) game().ReplaceCompletedLevels(CompletedLevels() + 1);
}

// The count has to go up before the request reads it. Off the map and below the cap, a highest
// level of 5 leads to a request for 6.
void LevelService::StartNextLevel() {
    IncrementLevel();
    request(goesByCount() ? CompletedLevels() : HighestLevel() + 1);
}

void LevelService::StartPreviousLevel() {
    if (SagaMapService::SagaMapEnabled()) SagaMapService::DecrementCurrentLevel();
    game().ReplaceCompletedLevels(std::max(CompletedLevels() - 1, 0));
    // With 3 completed and a highest level of 8, the count drops to 2 and level 7 is requested.
    // The result can't fall below 0, as the highest level is only lowered when it exceeds a count
    // of at least 0.
    request(HighestLevel() > CompletedLevels() ? HighestLevel() - 1 : CompletedLevels());
}

void LevelService::CleanUp() {
    // A loss still waiting from the old level would otherwise mark the next one as failed.
    cancelFail();
    game().isLevelComplete(false);
    game().isLevelFailed(false);
    if (game().hasLevelProvider()) game().levelProvider().Value->CleanUp();
}

// --- the level being played ---

static constexpr const char* MetaDataKey = "Coilvane.Level.Normal.MetaData";

void LevelService::LoadMetaData() {
    StoredMetaData stored;
    // Without stored figures the present ones stay, so callers must still check whose they are.
    if (UserData::Instance().GetObject(MetaDataKey, stored) && stored.Data)
        game().ReplaceCurrentLevelMetaData(stored.Level, LevelKind::Normal, stored.Data);
}

void LevelService::saveMetaData() {
    if (!game().hasCurrentLevelMetaData() || game().currentLevelMetaData().Type != LevelKind::Normal) return;
    const CurrentLevelMetaDataComponent& present = game().currentLevelMetaData();
    StoredMetaData stored;
    stored.Level = present.Level;
    stored.Type = present.Type;
    stored.Data = present.Data;
    UserData::Instance().SetObject(MetaDataKey, stored);
}

void LevelService::InitializeMetaData(std::int32_t level, const std::string& type) {
    // Loading replaces the present figures with the stored ones, so saving has to come first.
    saveMetaData();  // the last seconds of play aren't stored yet
    if (type == LevelKind::Normal) LoadMetaData();
    if (game().hasCurrentLevelMetaData()) {
        const auto& present = game().currentLevelMetaData();
        if (present.Level == level && present.Type == type) return;
    }
    game().ReplaceCurrentLevelMetaData(level, type, std::make_shared<LevelMetaData>());
}

// A challenge keeps the figures of its last play in its own record. Without any that can be read it begins
// anew, also when the same row of the other difficulty was played just before.
void LevelService::InitializeChallengeMetaData(std::int32_t level, ChallengeDifficulty difficulty) {
    saveMetaData();
    PlayerChallengeSave save;
    StoredMetaData stored;
    UserData::Instance().GetObject(getChallengeDataPath(level, difficulty), save);
    try {
        // A missing record leaves the data null, just as unreadable text does, and both lead to
        // fresh figures.
        if (save.MetaData) read(stored, Json::parse(*save.MetaData));
    } catch (const JsonError&) {
        stored.Data = nullptr;
    }
    const bool isOwn = stored.Data && stored.Level == level;
    game().ReplaceCurrentLevelMetaData(level, LevelKind::Challenge,
                                       isOwn ? stored.Data : std::make_shared<LevelMetaData>());
}

void LevelService::changeMetaData(const std::function<void(LevelMetaData&)>& change) {
    if (!game().hasCurrentLevelMetaData()) return;
    // These are copies, so the arguments to the replacement don't refer into the component that is
    // being replaced.
    const auto [level, type, data] =
        std::tuple(game().currentLevelMetaData().Level, game().currentLevelMetaData().Type,
                   game().currentLevelMetaData().Data);
    change(*data);
    game().ReplaceCurrentLevelMetaData(level, type, data);
}

static Tween& pendingFail() {
    static Tween& call = *new Tween;
    return call;
}

// A snake that dies while the level is lost for another reason keeps its claim until the player has bought a
// way on.
static void failAfter(float seconds) {
    pendingFail() = callLater(nullptr, seconds, [seconds] {
        if (game().isLevelComplete()) return;
        const bool hasDead = SnakeService::GetDeadSnakes().count() > 0;
        if (hasDead && game().isLevelFailed()) return failAfter(seconds);
        if (hasDead || !LevelService::isAsGoodAsWon()) game().isLevelFailed(true);
    });
    pendingFail().realTime();
}

// In the frame in which its snake sets out the gem isn't counted yet.
static bool isLastGemLeaving() {
    const auto carriers = board().GetEntities(CoilvaneMatcher::Gem());
    // A level without gems must not count as won, yet all_of holds for an empty list.
    return !carriers.empty() &&
           std::ranges::all_of(carriers, [](CoilvaneEntity& snake) { return snake.isSnakeLeavingScreen(); });
}

bool LevelService::isAsGoodAsWon() {
    return game().isLevelComplete() || game().isIgnoreNoMovesLeft() ||
           SnakeService::getUnfreedSnakes().count() == 0 || isLastGemLeaving();
}

bool LevelService::canBeGivenUp() { return isUndecided() && !isAsGoodAsWon(); }

void LevelService::loseByLimit() {
    if (canBeGivenUp()) game().isLevelFailed(true);
}

void LevelService::failLater(float seconds) {
    // The first call sets the moment: asked for 2 seconds and again a second later, the loss still
    // comes after 2.
    if (!pendingFail().isActive()) failAfter(seconds);
}

void LevelService::cancelFail() { pendingFail().kill(); }
