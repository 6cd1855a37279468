#include "features/flow/level/level_feature.h"

#include "app/game_switcher.h"
#include "components/app.h"
#include "components/coilvane.h"
#include "components/game_state.h"
#include "engine/base/clock.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coins/level_currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/level/level_counters.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/flow/level/level_reports.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/popups/hint_and_skip.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_settings.h"
#include "framework/helpers/sequences.h"
#include "framework/reports/tracking.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/ltv_service.h"
#include "ui/modal/modal_service.h"

static constexpr const char* CompletedLevelsKey = LevelService::CompletedLevelsKey;
static constexpr const char* HighestLevelKey = LevelService::HighestLevelKey;

void InitializeLevelProviderSystem::Initialize() {
    const auto levels = std::dynamic_pointer_cast<ILevelBasedGame>(app().activeGameEntity()->game().Game);
    if (!levels) return;
    useLevelSets();
    // Other features ask for it as they are initialized, before any level has begun.
    game().ReplaceCurrentLevel(LevelService::CompletedLevels());
    game().ReplaceLevelProvider(levels->LevelProvider());
    levels->LevelProvider()->Initialize();
}

void InitializeLevelProviderSystem::TearDown() {
    if (game().hasLevelProvider()) game().levelProvider().Value->CleanUp();
}

// --- the figures of the present level ---

namespace {

// Those of a normal level outlast a restart. The other kinds keep their own.
void loadFigures() {
    const std::string kind = LevelService::CurrentLevelType();
    if (kind.empty() || kind == LevelKind::Normal) LevelService::LoadMetaData();
}
void storeFigures(const GameEntity&) { LevelService::saveMetaData(); }

// Counts the time in which the player really plays.
struct LevelTimerSystem final : IExecuteSystem {
    void Execute() override {
        constexpr int SaveInterval = 3;  // seconds
        if (!game().hasCurrentLevelMetaData() || !LevelService::isUndecided()) return;
        if (gameState().isPause() || app().isAsyncLoading() || ModalService::Instance().HasAnyModalUi())
            return;
        float& duration = game().currentLevelMetaData().Data->Duration;
        const int before = int(duration) / SaveInterval;
        duration += Clock::delta();
        if (int(duration) / SaveInterval != before) LevelService::changeMetaData([](LevelMetaData&) {});
    }
};

// Reports a level as begun once nothing hides it any more.
struct TrackLevelStartedSystem final : IExecuteSystem {
    void Execute() override {
        if (!game().isTrackLevelStart() || LevelService::CurrentLevelType() != LevelKind::Normal) return;
        if (game().hasGameUiBlockers() && !game().gameUiBlockers().Value->empty()) return;
        game().isTrackLevelStart(false);
        reportLevelStart(UnlockService::UnlockLevel());
    }
};

// --- the beginning ---

// The map, or the level that the player has reached, unless the game was switched in with a wish.
struct StartFirstLevelSystem final : IInitializeSystem {
    void Initialize() override {
        GameSwitcherService& switcher = GameSwitcherService::Instance();
        const auto wish = switcher.GetParameter<GameSwitcherStartLevelParameter>();
        switcher.ClearParameters();
        if (wish) return LevelService::StartLevel(wish->Level - 1);
        if (!SagaMapService::SagaMapEnabled())
            LevelService::StartCurrentLevel();
        else if (SagaMapService::MainMenuEnabled())
            SagaMapService::GoToMainMenu();
        else
            SagaMapService::TryPlayNextLevel();
    }
};

// Answers the request for a normal level. Of several in one frame the last one counts.
struct StartLevelSystem final : ReactiveSystem<GameEntity> {
    StartLevelSystem() : ReactiveSystem(game(), {GameMatcher::StartLevel().Added()}) {}

    void Execute(Entities entities) override {
        if (!game().hasLevelProvider()) return;
        for (GameEntity& request : entities) request.isDestroyed(true);
        const std::int32_t running = std::max(entities.back().startLevel().Value, 0);
        LevelService::CleanUp();
        game().ReplaceLevelType(LevelKind::Normal);
        game().ReplaceCurrentLevel(LevelService::ConvertLevelIndex(running));
        game().levelProvider().Value->CreateLevel();
        game().isLevelReused(running >= LevelService::LevelCount());
        game().levelProvider().Value->OnLevelStart();
        LevelService::InitializeMetaData(running, LevelKind::Normal);
        game().isTrackLevelStart(true);
        game().ReplaceTotalLevels(game().totalLevels().Value + 1);
        trackUserProperty("total_levels", toText(game().totalLevels().Value));
    }
};

struct HighestLevelSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    HighestLevelSystem() : ReactiveSystem(game(), {GameMatcher::CurrentLevel().Added()}) {}
    void Initialize() override {
        LtvService::Instance().RegisterRetrievingFunction(LtvParam::MaxLevel, &LevelService::CompletedLevels);
    }

    void Execute(Entities) override {
        if (LevelService::CurrentLevelType() != LevelKind::Normal) return;
        const std::int32_t lowest = std::min(LevelService::HighestLevel(), LevelService::CompletedLevels());
        const std::int32_t present = std::min(LevelService::CurrentLevel(), LevelService::LevelCount() - 1);
        game().ReplaceHighestLevel(std::max(lowest, present));
        trackUserProperty("highest_level", toText(LevelService::CompletedLevels() + 1));
    }
};

// The first levels come without interstitials.
struct LevelBlockAdsSystem final : ReactiveSystem<GameEntity>, ITearDownSystem {
    LevelBlockAdsSystem() : ReactiveSystem(game(), {GameMatcher::CompletedLevels().Added()}) {}
    void TearDown() override {
        if (const auto ads = OskelnService::Instance().AdService) ads->Unblock(this);
    }

    void Execute(Entities) override {
        const auto ads = OskelnService::Instance().AdService;
        if (!ads) return;
        const bool isSpared = LevelService::CompletedLevels() < Configs::Level->MinLevelForAds;
        if (isSpared)
            ads->Block(this);
        else
            ads->Unblock(this);
    }
};

// --- the end ---

// A level is won when no snake is left on the board. Snakes that die never leave it, so a dead snake can't
// win a level; losing is the business of other rules. The board is also empty once the level has been left.
struct CheckLevelCompleteSystem final : ReactiveSystem<CoilvaneEntity> {
    CheckLevelCompleteSystem()
        : ReactiveSystem(board(), {CoilvaneMatcher::SnakeOutOfScreen().Added()}),
          outside_(board().GetGroup(CoilvaneMatcher::SnakeOutOfScreen())),
          snakes_(board().GetGroup(CoilvaneMatcher::Snake())) {}

    bool Filter(CoilvaneEntity&) override {
        return LevelService::IsPlayingLevel() && outside_.count() == snakes_.count();
    }
    void Execute(Entities) override { game().isLevelComplete(true); }

private:
    const Group<CoilvaneEntity>& outside_;
    const Group<CoilvaneEntity>& snakes_;
};

// A pause holds snakes on their way. Once the last one leaves, nobody could end it: neither that snake nor
// the menu answers any more.
struct EndPauseForLastSnakeSystem final : IExecuteSystem {
    void Execute() override {
        if (LevelService::IsPlayingLevel() && SnakeService::getUnfreedSnakes().count() == 0)
            gameState().isPause(false);
    }
};

struct FailOnSnakeDeathSystem final : ReactiveSystem<CoilvaneEntity> {
    FailOnSnakeDeathSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeDead().Added()}) {}

    void Execute(Entities) override {
        board().isInputEnabled(false);
        LevelService::failLater(Configs::Coilvane->SnakeHitFailDelay);
    }
};

// A level that is won stays won: gems or a skip win it with snakes on the board, which may yet come to harm.
struct LevelFailedSystem final : ReactiveSystem<GameEntity> {
    LevelFailedSystem() : ReactiveSystem(game(), {GameMatcher::LevelFailed().Added()}) {}

    void Execute(Entities) override {
        if (game().isLevelComplete()) return void(game().isLevelFailed(false));
        LevelService::changeMetaData([](LevelMetaData& data) { ++data.Fails; });
        game().ReplaceLevelEndResult("fail");
        if (LevelService::CurrentLevelType() == LevelKind::Normal) reportLevelEnd("fail");
        game().levelProvider().Value->OnLevelFailed();
    }
};

// Those who have played all levels are reported with the last one, and again after each round of those that
// come back.
bool hasPlayedAllLevels() {
    return LevelService::IsAtLevelCap() &&
           (!game().isLevelReused() ||
            IsInIntervalSequence(LevelService::CompletedLevels(), LevelService::LevelCount() - 1,
                                 LevelService::RepeatingLevelCount()));
}

struct LevelCompleteSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    LevelCompleteSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}
    void Initialize() override {
        game().ReplaceLevelCompletePopupDelay(Configs::Level->WinAnimationDuration);
    }

    void Execute(Entities) override {
        const std::string result = game().currentLevelMetaData().Data->Skipped ? "skip" : "complete";
        game().ReplaceLevelEndResult(result);
        if (LevelService::CurrentLevelType() == LevelKind::Normal) {
            reportLevelEnd(result);
            if (hasPlayedAllLevels()) reportAllLevelsCompleted();
        }
        game().levelProvider().Value->OnLevelComplete();
    }
};

}  // namespace

StartLevelClearFlagsSystem::StartLevelClearFlagsSystem()
    : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}

void StartLevelClearFlagsSystem::Trigger() {
    game().isFirstPopUpShown(false);
    game().isIgnoreNoMovesLeft(false);
    game().isLastLevelCompleted(false);
    game().isLevelCompleteOfferShown(false);
}

std::int32_t rewardOfWin() {
    return CoinMultiplier::Apply(game().hasLevelDifficulty() ? game().levelDifficulty().Reward
                                                             : levelEndCurrency());
}

SaveWonLevelSystem::SaveWonLevelSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

void SaveWonLevelSystem::Execute(Entities) {
    const std::string kind = LevelService::CurrentLevelType();
    if (!LevelKind::isOnTheRoad(kind)) return;
    const std::int32_t last = LevelService::LevelCount() - 1;
    UserData::Instance().SetInt(CompletedLevelsKey, LevelService::CompletedLevels() + 1);
    UserData::Instance().SetInt(HighestLevelKey, std::min(LevelService::HighestLevel() + 1, last));
    if (SagaMapService::SagaMapEnabled()) SagaMapService::storeProgress(SagaMapService::CurrentLevel() + 1);
    if (kind == LevelKind::Normal) OwedCoins::promise(rewardOfWin());
}

// How far the player has come is loaded before the first level is asked for.
LevelFeature::LevelFeature() {
    Add<LevelTimerSystem>();
    Add<TrackLevelStartedSystem>();
    Add<CheckLevelCompleteSystem>();
    Add<EndPauseForLastSnakeSystem>();
    Add<FailOnSnakeDeathSystem>();
    Add<StartLevelSystem>();
    Add<HighestLevelSystem>();
    Add<StoredValue>(game(), GameMatcher::HighestLevel(), HighestLevelKey);
    Add<StoredValue>(game(), GameMatcher::CompletedLevels(), CompletedLevelsKey);
    Add<StoredValue>(game(), GameMatcher::CurrentLevelMetaData(), &loadFigures, &storeFigures);
    Add<InitializeLevelProviderSystem>();
    Add<LevelHintFeature>();
    Add<StartFirstLevelSystem>();
    Add<LevelBlockAdsSystem>();
    Add<LevelFailedSystem>();
    Add<LevelCompleteSystem>();
    Add<LevelCountersFeature>();
    if (Phone::isDebugBuild()) Add<LevelCheatsSystem>();
}
