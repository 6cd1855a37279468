/*
 * Turns a level name into a running level, and its end into confetti, sound and a popup. Building
 * tries names until one can be played, then clears what the last try left in the contexts and
 * hands the level on to be started. An end runs through delayed calls held in two handles, one for
 * the confetti and one for the popup, and each wait for the board to settle reuses the popup's
 * handle. Killing both handles therefore stops whatever step the end has reached.
 */
#include "features/flow/level/level_provider.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/vibrator.h"
#include "engine/base/clock.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/level/level_board.h"
#include "features/flow/level/level_endings.h"
#include "features/flow/level/level_offers.h"
#include "features/flow/level/level_reports.h"
#include "features/flow/level/level_tables.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/puzzle/tutorial/tutorial_manager.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_reader.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/settings/saga_map_config.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

CustomLevelProvider::CustomLevelProvider() {}

void CustomLevelProvider::Initialize() {
    game().ReplaceLevelCount(std::int32_t(Configs::BaseLevels->LevelNames.size()));
    game().ReplaceChallengeCount(std::int32_t(Configs::ChallengeLevels->Levels.size()));
    game().ReplaceHardChallengeCount(std::int32_t(Configs::ChallengeLevels->HardLevels.size()));
}

CustomLevelProvider& CustomLevelProvider::current() {
    // Needs a provider in the game; one of another class makes the cast throw std::bad_cast.
    return dynamic_cast<CustomLevelProvider&>(*game().levelProvider().Value);
}

// --- building ---

// How often the player has been through the levels that come again.
static std::int32_t currentIteration() {
    const std::int32_t length = LevelService::RepeatingLevelCount();
    // Guards the division below when no levels repeat.
    if (length <= 0) return 0;
    // With 20 levels removed and 80 repeating, 190 completed give 170 / 80 = 2. Players who
    // haven't got past the removed levels stay at 0.
    return std::max(LevelService::CompletedLevels() - LevelService::RemovedLowerLevels(), 0) / length;
}

// A level that can't be played gives way to the nearest easier one, or else to a later one: the player goes
// on.
void CustomLevelProvider::CreateLevel() {
    logDebug("Level", format("Create Level {0}", LevelService::CurrentLevel()));
    // The offer comes before the level is chosen, and is left out on the map or while another
    // modal is open.
    if (!Configs::SagaMap->SagaMapEnabled && !ModalService::Instance().HasAnyModalUi()) offerSpecialLevel();
    const std::vector<std::string>& names = Configs::BaseLevels->LevelNames;
    const std::int32_t variant =
        Configs::Coilvane->OverrideLevelSetEnabled ? Configs::Coilvane->OverrideLevelSet : 0;
    const auto due = std::size_t(LevelService::CurrentLevel());
    for (std::size_t tries = 0; tries < names.size(); ++tries) {
        // Walks down from the due level to the first, then up from the one after it. With 6 names
        // and level 3 due, the order is 3, 2, 1, 0, 4, 5, so no name is tried twice. The due level
        // counts from 0 and has to be an index into the list.
        if (!CreateLevel(names[tries <= due ? due - tries : tries], variant, currentIteration())) continue;
        // The ID is the one set by the successful build, so after a fallback the tutorial fits the
        // level that is really on the board.
        if (board().hasTutorialManager())
            board().tutorialManager().Value->TryTutorial(LevelService::CurrentLevelID());
        return;
    }
    throw std::runtime_error("No level can be read");
}

// Only a player who comes from the end of a level is offered one.
void CustomLevelProvider::offerSpecialLevel() const {
    // The count holds finished levels, and the offers go by the number the player sees: after 9
    // completed, this is 10.
    const std::int32_t level = LevelService::CompletedLevels() + 1;
    if (game().isLastLevelCompleted())
        CheckSpecialLevelOffer(level);
    else
        suppressSpecialLevelOffers(level);
}

// Whatever can refuse the level comes before the first change to the contexts, so that a caller
// can try another name after false.
bool CustomLevelProvider::CreateLevel(const std::string& name, std::int32_t variant, std::int32_t iteration) {
    const std::shared_ptr<LevelConfig> level = loadLevel(name);
    if (!level) return false;
    if (level->Snakes.empty() && level->Carnivores.empty() && level->FrozenSnakes.empty()) {
        logError("Level", "Level " + name + " has no snakes, so it can't be won");
        return false;
    }
    if (board().hasTutorialManager()) board().tutorialManager().Value->TryCloseTutorial();
    // Must come before the reset and the new ID: the report still reads the moves, rewarded
    // videos, booster uses and ID of the level that was left.
    reportQuitOfLastLevel();
    resetTry();
    logDebug("Level", format("Create Level ID:{0}", level->ID));
    game().ReplaceCurrentLevelID(level->ID);
    game().ReplaceLastLevelId(level->ID);
    game().ReplaceCurrentLevelVariant(variant);
    game().ReplaceCurrentLevelIteration(iteration);

    const Vector3 view = level->IsCameraRedefined() ? parsePoint(level->Camera->Rotation) : Vector3{90, 0, 0};
    board().ReplaceDynamicCameraBounds(Quaternion::euler(view), level->MinPoint, level->MaxPoint);
    // A file that doesn't tell its size would have everything fade at once.
    const Vector3 size = level->Size;
    // Corners at (-4, 0, -6) and (4, 0, 6) give a size of (8, 0, 12) when the file has none.
    LevelService::SetFadeoutDistance(size != Vector3{} ? size : level->MaxPoint - level->MinPoint);
    LevelService::StartLevel(level, iteration);
    return true;
}

bool CustomLevelProvider::createAsNamed(const std::string& name) {
    return CreateLevel(name, LevelService::SplitLevelName(name).variant, 0);
}

void CustomLevelProvider::reportQuitOfLastLevel() const {
    // A start stores "quit" as the result in advance, so finding it here means that no other end
    // was reported. The shown level must still be there too, since it is removed once a quit has
    // been reported.
    if (game().hasLevelEndResult() && game().levelEndResult().Value == "quit" && game().hasLastShownLevel())
        reportLevelEnd("quit");
    // The report above may have removed it already, hence the second check.
    if (game().hasLastShownLevel()) game().RemoveLastShownLevel();
}

void CustomLevelProvider::resetTry() const {
    game().isMainMenu(false);
    game().isLevelReused(false);
    if (game().hasSnakeDeadLost()) game().RemoveSnakeDeadLost();
    game().ReplaceMovesUsed(0);
    game().ReplaceRewardedVideosUsed(0);
    game().ReplaceRevivesUsed(0);

    board().isPlexen3DEnabled(false);
    for (CoilvaneEntity& booster : board().GetEntities(CoilvaneMatcher::BoosterLevelUses()))
        booster.ReplaceBoosterLevelUses(0);
    // A booster asked for in the last level must not go off in this one.
    for (CoilvaneEntity& request : board().GetEntities(CoilvaneMatcher::ActivateBooster())) request.Destroy();
}

GameEntity& CustomLevelProvider::CreateGameEntity() {
    GameEntity& entity = game().CreateEntity();
    entity.isCleanUpWithLevel(true);
    return entity;
}

void CustomLevelProvider::CleanUp() {
    cancel();
    // The entities are only marked here, not destroyed on the spot.
    for (GameEntity& entity : game().GetEntities(GameMatcher::CleanUpWithLevel())) entity.isDestroyed(true);
}

void CustomLevelProvider::OnLevelStart() {
    cancel();
    // The reports send this time as the start of the level.
    game().ReplaceLevelStartTimestamp(Clock::utcNow());
}

void CustomLevelProvider::cancel() {
    confetti_.kill();
    popup_.kill();
}

// --- the end ---

static constexpr float GlanceSeconds = 0.05f;  // between two looks at what an end has to wait for

// Looked up by the current type at each call, so the answer changes as soon as another kind of
// level is set.
static const LevelEnding& currentEnding() { return LevelEnding::of(LevelService::CurrentLevelType()); }

void CustomLevelProvider::OnLevelComplete() {
    // This flag says that a level was played to its end, not that it was won: a loss sets it as
    // well. The special offers depend on it.
    game().isLastLevelCompleted(true);
    // Not each kind has something to count, so the function may be null.
    if (const auto countWin = currentEnding().countWin) countWin();
    playConfetti();
    openPopupLater(popupOfWonLevel(), true);
}

void CustomLevelProvider::OnLevelFailed() {
    game().isLastLevelCompleted(true);
    showLossAtRest();
}

static bool isAnySnakeBeingEaten() {
    return board().GetGroup(CoilvaneMatcher::CarnivoreTriggered()).count() > 0 && !game().hasSnakeDeadLost();
}

// The move that has lost the level may yet end in a bite or cost the last life. The popup must know of that,
// or it would sell what doesn't help. Or nobody is left on the board, and the level is about to be won.
void CustomLevelProvider::showLossAtRest() {
    const bool isSliding = SnakeService::GetOnScreenMovingSnakes().count() > 0 && !gameState().isPause();
    if (isSliding || isAnySnakeBeingEaten() || SnakeService::GetRemainingSnakesGroup().count() == 0) {
        // Each look puts the next one into the same handle, so a level that begins in between ends
        // the chain.
        popup_ = callLater(nullptr, GlanceSeconds, [this] { showLossAtRest(); });
        return;
    }
    // The coins of a bonus level are paid however it ends.
    const bool isPaid = LevelService::CurrentLevelType() == LevelKind::Bonus;
    // A lost bonus level thus also gets the delay, vibration and sound of a win.
    openPopupLater(isPaid ? popupOfWonLevel() : popupOfLostLevel(), isPaid);
}

void CustomLevelProvider::playConfetti() {
    confetti_ = callLater(nullptr, Configs::Level->WinParticlesDelay, [] {
        CreateGameCanvasView(game(), "LevelCompleteParticles", true);
        Vibrator::play(VibrationPreset::Medium);
        CreateGameAudio(audio(), Configs::Level->LevelCompleteConfettiSfx).AddVolume(0.3f);
    });
}

void CustomLevelProvider::openPopupLater(std::string popup, bool isGood) {
    // Killed before the name is checked, so an empty name also takes back a popup that was
    // waiting.
    popup_.kill();
    if (popup.empty()) return;
    const float delay =
        isGood ? game().levelCompletePopupDelay().Value : Configs::Level->FailAnimationDuration;
    popup_ = callLater(nullptr, delay, [this, popup = std::move(popup), isGood] { open(popup, isGood); });
}

static bool isGoldenSnakeLeaving() {
    static const auto leaving =
        CoilvaneMatcher::AllOf(CoilvaneMatcher::GoldenSnake(), CoilvaneMatcher::SnakeLeavingScreen());
    return board().GetGroup(leaving).count() > 0 && !gameState().isPause();
}

// A golden snake that leaves last is praised first.
void CustomLevelProvider::open(const std::string& popup, bool isGood) {
    // Asked again at each glance until both are over. A pause lifts the wait for a snake on its
    // way out, but not the one for a collected snake.
    if (board().isGoldenSnakeCollected() || isGoldenSnakeLeaving()) {
        popup_ = callLater(nullptr, GlanceSeconds, [this, popup, isGood] { open(popup, isGood); });
        return;
    }
    Vibrator::play(isGood ? VibrationPreset::Success : VibrationPreset::Medium);
    CreateGameAudio(audio(), isGood ? Configs::Level->LevelCompleteSfx : Configs::Level->LevelFailedSfx);
    // The level may be left before the popup has its view.
    CreateGamePopup(game(), popup, true).isCleanUpWithLevel(true);
}

// Levels with moves or time to keep an eye on have popups of their own.
static bool hasLimits() {
    return Configs::Coilvane->LevelMovesEnabled || Configs::Coilvane->LevelTimesEnabled;
}

static std::string chosen(const LevelEnding::Popup& popup) {
    // A kind without a popup for limits falls back to its plain one.
    return std::string(hasLimits() && !popup.withLimits.empty() ? popup.withLimits : popup.plain);
}

static bool isFillingSkin() {
    const SkinService::Skins skins = SkinService::GetLockedSkins(SkinUnlockType::Progress);
    // Only the first locked skin counts, and the later of both thresholds decides: with a minimum
    // of 5 and an unlock order of 8, it begins at level 8. The check for an empty list has to come
    // first, as front() needs an element.
    return !skins.empty() && LevelService::CurrentLevel() >=
                                 std::max(Configs::Skin->MinLevelForProgressSkin, skins.front()->UnlockOrder);
}

std::string CustomLevelProvider::popupOfWonLevel() const {
    const LevelEnding& ending = currentEnding();
    if (ending.kind == LevelKind::Normal && !hasLimits() && isFillingSkin())
        return "CoilvaneLevelCompleteSkinPopup";
    return chosen(ending.won);
}

bool CustomLevelProvider::hasBombExploded() const {
    for (CoilvaneEntity& carrier : board().GetEntities(CoilvaneMatcher::Bomb())) {
        // A bomb component may hold no bomb.
        if (carrier.bomb().Value && carrier.bomb().Value->hasExploded()) return true;
    }
    return false;
}

// The plain popups can't tell what ran out, so there is one for each.
std::string CustomLevelProvider::popupOfLostLevel() const {
    const LevelEnding& ending = currentEnding();
    // With limits on, or once a snake's death has lost the level, the table of endings decides and
    // the cases below are not reached.
    if (hasLimits() || game().hasSnakeDeadLost()) return chosen(ending.lost);
    if (ending.kind == LevelKind::Normal && !hasBombExploded()) {
        // Moves are asked before lives, so when both have run out the popup speaks of moves. An
        // exploded bomb skips both.
        if (movesLeft() == 0) return "CoilvaneLevelFailMovesPopup";
        if (game().hasLevelLives() && game().levelLives().Value == 0) return "CoilvaneLevelFailLivesPopup";
    }
    if (ending.kind == LevelKind::Adventure && movesLeft()) return "AdventureModeLevelFailMovesPopup";
    return chosen(ending.lost);
}
