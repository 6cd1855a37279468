#include "features/flow/level/level_feature.h"

#include "app/game_switcher.h"
#include "components/app.h"
#include "components/game_state.h"
#include "engine/base/clock.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coins/level_currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/level/level_counters.h"
#include "features/flow/level/level_provider.h"
#include "features/flow/level/level_reports.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/popups/hint_and_skip.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_settings.h"
#include "framework/config/configs.h"
#include "framework/helpers/sequences.h"
#include "framework/reports/tracking.h"
#include "framework/saving/persisted_value.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/ltv_service.h"
#include "ui/modal/modal_service.h"

static constexpr const char* CompletedLevelsKey = LevelService::CompletedLevelsKey;
static constexpr const char* HighestLevelKey = LevelService::HighestLevelKey;

// How far the player has come is stored behind the systems that change it, so that its two numbers are always
// written in the same frame; and it is loaded before the first level is asked for.
LevelFeature::LevelFeature(Contexts& contexts) {
    using Is = GameMatcher;
    Add<LevelTimerSystem>(contexts);
    Add<TrackLevelStartedSystem>(contexts);
    Add<CheckLevelCompleteSystem>(contexts);
    Add<FailOnSnakeDeathSystem>(contexts);
    Add<StartLevelSystem>(contexts);
    Add<HighestLevelSystem>(contexts);
    Add<PersistedValue<HighestLevelComponent, GameEntity>>(contexts.game, Is::HighestLevel(),
                                                           HighestLevelKey);
    Add<PersistedValue<CompletedLevelsComponent, GameEntity>>(contexts.game, Is::CompletedLevels(),
                                                              CompletedLevelsKey);
    Add<CurrentLevelMetaDataUserDataSystem>(contexts);
    Add<InitializeLevelProviderSystem>(contexts);
    Add<LevelHintFeature>(contexts);
    Add<StartFirstLevelSystem>();
    Add<LevelBlockAdsSystem>(contexts);
    Add<LevelFailedSystem>(contexts);
    Add<LevelCompleteSystem>(contexts);
    Add<LevelCountersFeature>(contexts);
    if (Phone::isDebugBuild()) Add<LevelCheatsSystem>();
}

void InitializeLevelProviderSystem::Initialize() {
    const auto game =
        std::dynamic_pointer_cast<ILevelBasedGame>(contexts_.app.activeGameEntity()->game().Game);
    if (!game) return;
    useLevelSets();
    // Other features ask for it as they are initialized, before any level has begun.
    contexts_.game.ReplaceCurrentLevel(LevelService::CompletedLevels());
    contexts_.game.ReplaceLevelProvider(game->LevelProvider());
    game->LevelProvider()->Initialize();
}

void InitializeLevelProviderSystem::TearDown() {
    if (contexts_.game.hasLevelProvider()) contexts_.game.levelProvider().Value->CleanUp();
}

// --- the figures of the present level ---

CurrentLevelMetaDataUserDataSystem::CurrentLevelMetaDataUserDataSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::CurrentLevelMetaData().Added()}) {}

void CurrentLevelMetaDataUserDataSystem::Initialize() {
    load();
    UserData::Instance().Loaded += {this, &CurrentLevelMetaDataUserDataSystem::load};
}
void CurrentLevelMetaDataUserDataSystem::TearDown() {
    UserData::Instance().Loaded -= {this, &CurrentLevelMetaDataUserDataSystem::load};
}

void CurrentLevelMetaDataUserDataSystem::load() {
    const std::string type = LevelService::CurrentLevelType();
    if (type.empty() || type == LevelKind::Normal) LevelService::LoadMetaData();
}

void CurrentLevelMetaDataUserDataSystem::Execute(Entities) { LevelService::SaveMetaData(); }

void LevelTimerSystem::Execute() {
    constexpr int SaveInterval = 3;  // seconds
    GameContext& game = contexts_.game;
    if (!game.hasCurrentLevelMetaData() || !LevelService::IsUndecided()) return;
    if (contexts_.gameState.isPause() || contexts_.app.isAsyncLoading() ||
        ModalService::Instance().HasAnyModalUi())
        return;
    float& duration = game.currentLevelMetaData().Data->Duration;
    const int before = int(duration) / SaveInterval;
    duration += Clock::delta();
    if (int(duration) / SaveInterval != before) LevelService::ChangeMetaData([](LevelMetaData&) {});
}

void TrackLevelStartedSystem::Execute() {
    GameContext& game = contexts_.game;
    if (!game.isTrackLevelStart() || LevelService::CurrentLevelType() != LevelKind::Normal) return;
    if (game.hasGameUiBlockers() && !game.gameUiBlockers().Value->empty()) return;
    game.isTrackLevelStart(false);
    reportLevelStart(UnlockService::UnlockLevel());
}

// --- the beginning ---

void StartFirstLevelSystem::Initialize() {
    if (const auto wish = GameSwitcherService::Instance().GetParameter<GameSwitcherStartLevelParameter>())
        return LevelService::StartLevel(wish->Level - 1);
    if (!SagaMapService::SagaMapEnabled())
        LevelService::StartCurrentLevel();
    else if (SagaMapService::MainMenuEnabled())
        SagaMapService::GoToMainMenu();
    else
        SagaMapService::TryPlayNextLevel();
}

StartLevelSystem::StartLevelSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added()}), contexts_(contexts) {}

void StartLevelSystem::Execute(Entities entities) {
    GameContext& game = contexts_.game;
    for (GameEntity& request : entities) request.isDestroyed(true);
    const std::int32_t running = std::max(entities.back().startLevel().Value, 0);
    LevelService::CleanUp();
    game.isLevelReused(running >= LevelService::LevelCount());
    game.ReplaceLevelType(LevelKind::Normal);
    game.ReplaceCurrentLevel(LevelService::ConvertLevelIndex(running));
    game.levelProvider().Value->CreateLevel();
    game.levelProvider().Value->OnLevelStart();
    LevelService::InitializeMetaData(running, LevelKind::Normal);
    game.isTrackLevelStart(true);
    game.ReplaceTotalLevels(game.totalLevels().Value + 1);
    trackUserProperty("total_levels", toText(game.totalLevels().Value));
}

HighestLevelSystem::HighestLevelSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::CurrentLevel().Added()}), contexts_(contexts) {}

void HighestLevelSystem::Initialize() {
    LtvService::Instance().RegisterRetrievingFunction(LtvParam::MaxLevel, &LevelService::CompletedLevels);
}

void HighestLevelSystem::Execute(Entities) {
    if (LevelService::CurrentLevelType() != LevelKind::Normal) return;
    const std::int32_t lowest = std::min(LevelService::HighestLevel(), LevelService::CompletedLevels());
    const std::int32_t present = std::min(LevelService::CurrentLevel(), LevelService::LevelCount() - 1);
    contexts_.game.ReplaceHighestLevel(std::max(lowest, present));
    trackUserProperty("highest_level", toText(LevelService::CompletedLevels() + 1));
}

LevelBlockAdsSystem::LevelBlockAdsSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::CompletedLevels().Added()}) {}

void LevelBlockAdsSystem::Execute(Entities) {
    const auto ads = OskelnService::Instance().AdService;
    if (!ads) return;
    const bool isSpared = LevelService::CompletedLevels() < Configs::Level->MinLevelForAds;
    isSpared ? ads->Block(this) : ads->Unblock(this);
}

void LevelBlockAdsSystem::TearDown() {
    if (const auto ads = OskelnService::Instance().AdService) ads->Unblock(this);
}

// --- the end ---

CheckLevelCompleteSystem::CheckLevelCompleteSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeOutOfScreen().Added()}),
      contexts_(contexts),
      outside_(contexts.coilvane.GetGroup(CoilvaneMatcher::SnakeOutOfScreen())),
      snakes_(contexts.coilvane.GetGroup(CoilvaneMatcher::Snake())) {}

void CheckLevelCompleteSystem::Execute(Entities) { contexts_.game.isLevelComplete(true); }

FailOnSnakeDeathSystem::FailOnSnakeDeathSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeDead().Added()}), contexts_(contexts) {}

void FailOnSnakeDeathSystem::Execute(Entities) {
    contexts_.coilvane.isInputEnabled(false);
    LevelService::FailLater(Configs::Coilvane->SnakeHitFailDelay);
}

LevelFailedSystem::LevelFailedSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelFailed().Added()}), contexts_(contexts) {}

void LevelFailedSystem::Execute(Entities) {
    if (contexts_.game.isLevelComplete()) return void(contexts_.game.isLevelFailed(false));
    LevelService::ChangeMetaData([](LevelMetaData& data) { ++data.Fails; });
    contexts_.game.ReplaceLevelEndResult("fail");
    if (LevelService::CurrentLevelType() == LevelKind::Normal) reportLevelEnd("fail");
    contexts_.game.levelProvider().Value->OnLevelFailed();
}

LevelCompleteSystem::LevelCompleteSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelComplete().Added()}), contexts_(contexts) {}

void LevelCompleteSystem::Initialize() {
    contexts_.game.ReplaceLevelCompletePopupDelay(Configs::Level->WinAnimationDuration);
}

// Those who have played all levels are reported with the last one, and again after each round of those that
// come back.
static bool hasPlayedAllLevels(bool isReused) {
    return LevelService::IsAtLevelCap() &&
           (!isReused || IsInIntervalSequence(LevelService::CompletedLevels(), LevelService::LevelCount() - 1,
                                              LevelService::RepeatingLevelCount()));
}

void LevelCompleteSystem::Execute(Entities) {
    GameContext& game = contexts_.game;
    const std::string result = game.currentLevelMetaData().Data->Skipped ? "skip" : "complete";
    game.ReplaceLevelEndResult(result);
    if (LevelService::CurrentLevelType() == LevelKind::Normal) {
        reportLevelEnd(result);
        if (hasPlayedAllLevels(game.isLevelReused())) reportAllLevelsCompleted();
    }
    game.levelProvider().Value->OnLevelComplete();
}

StartLevelClearFlagsSystem::StartLevelClearFlagsSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::LevelType().Added()}), game_(contexts.game) {}

void StartLevelClearFlagsSystem::Trigger() {
    game_.isFirstPopUpShown(false);
    game_.isIgnoreNoMovesLeft(false);
    game_.isLastLevelCompleted(false);
    game_.isLevelCompleteOfferShown(false);
}

SaveWonLevelSystem::SaveWonLevelSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelComplete().Added()}), game_(contexts.game) {}

void SaveWonLevelSystem::Execute(Entities) {
    const std::string kind = LevelService::CurrentLevelType();
    if (!LevelKind::isOnTheRoad(kind)) return;
    const std::int32_t last = LevelService::LevelCount() - 1;
    UserData::Instance().SetInt(CompletedLevelsKey, LevelService::CompletedLevels() + 1);
    UserData::Instance().SetInt(HighestLevelKey, std::min(LevelService::HighestLevel() + 1, last));
    if (SagaMapService::SagaMapEnabled()) SagaMapService::storeProgress(SagaMapService::CurrentLevel() + 1);
    if (kind != LevelKind::Normal) return;
    OwedCoins::promise(CoinMultiplier::Apply(game_.hasLevelDifficulty() ? game_.levelDifficulty().Reward
                                                                        : levelEndCurrency()));
}
