/*
 * Runs the adventure mode as a set of systems over components of the game, which hold the shared
 * state: adventures and levels completed, the start time, and flags for the open map and the offer
 * already made. A request to start a level builds it; its completion owes the coins and goes
 * through passLevel, which either counts the level or ends the adventure. Opening the map clears
 * the level away, and the camera then follows the snake. The order in the constructor matters,
 * because later systems read what earlier ones have put back from storage.
 */
#include "features/modes/adventure/adventure_feature.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "engine/render/camera.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_reports.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/modes/adventure/adventure_skins.h"
#include "features/modes/adventure/adventure_snake_view.h"
#include "features/puzzle/board/gameplay_factory.h"
#include "features/puzzle/tutorial/tutorial_manager.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/levels/unlock_service.h"
#include "framework/helpers/smoothing.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ui_view.h"

namespace {

using Service = AdventureModeService;

ScriptableAdventureModeConfig& config() { return *Configs::AdventureMode; }
UserData& store() { return UserData::Instance(); }
bool isAdventureLevel() { return LevelService::CurrentLevelType() == LevelKind::Adventure; }

std::int32_t currentLevelCount() {
    return std::int32_t(LevelService::GetAdventureLevels(LevelService::CurrentAdventureIndex()).size());
}

void passLevel() {
    // The new count is the index of the next level. Of ten levels, passing index 8 stores 9;
    // passing index 9 makes 10, which ends the adventure instead of being stored.
    const std::int32_t next = LevelService::CurrentAdventureLevelIndex() + 1;
    if (next >= currentLevelCount()) return Service::endAdventure(Service::Ending::Completed);
    game().ReplaceAdventureLevelsCompleted(next);
}

// --- the start of the game ---

struct AdventureModeInitializeSystem final : IInitializeSystem {
    void Initialize() override {
        // Must come before anything asks for an adventure by index or name: it drops empty
        // entries, and nameOf() throws until the names have been filled here.
        config().applyOverrideSets();
        CreateGameCanvasView(game(), "AdventureNavigationUi", true);
        CreateGameCanvasView(game(), "AdventureGameUiMovesView", true);
        GameEntity& container = game().CreateEntity();
        container.AddAssetReference(AssetReference("AdventureContainerView"), false);
        container.isAdventureContainer(true);
    }
};

// No time runs while adventures are locked or switched off. The console expires one with -1.
void loadStartTime() {
    if (!config().IsAdventureModeEnabled || !Service::IsAdventureModeUnlocked()) return;
    if (!store().HasKey(AdventureKeys::StartTime)) return;
    const std::optional<std::int64_t> start = parseInteger(store().GetString(AdventureKeys::StartTime));
    // -1 is let through as the mark of an expired adventure. Text that isn't a number, or a lower
    // number, sets no start time, and AdventureModeLoadSystem then starts a new clock.
    if (!start || *start < -1)
        return logWarning("Adventure", format("{0} holds no time", AdventureKeys::StartTime));
    game().ReplaceAdventureStartTime(*start);
}

void storeStartTime(const GameEntity& holder) {
    store().SetString(AdventureKeys::StartTime, toText(holder.adventureStartTime().Value));
}

struct AdventureEndingSystem final : IInitializeSystem, IExecuteSystem {
    // The popup tells of the adventure before the current one, so a second end waits for the next start.
    void Initialize() override {
        if (Service::GetTimeDelta() < 0 && !Service::hasUnpaidEnding())
            Service::endAdventure(Service::Ending::Expired);
    }

    // An expiry that finds another popup open is told after the next adventure level.
    void Execute() override {
        // The check is made in the first frame alone: exchange returns the old flag and sets it at
        // the same time, so an ending held back then isn't retried here.
        if (std::exchange(hasStarted_, true)) return;
        if (game().isAdventureCompleted() || (Service::hasUnpaidEnding() && !game().isFirstPopUpShown()))
            Service::showEnding();
    }

private:
    bool hasStarted_ = false;
};

// He has been offered the adventures, or went there by himself.
void offerNoMore() {
    // The flag silences the offer for this run; the stored key carries that over to later starts,
    // which a daily offer must not do.
    game().isAdventurePopupShown(true);
    if (!config().IsDailyAdventureOfferEnabled) store().SetInt(AdventureKeys::OfferShown, 1);
}

struct AdventureOfferSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    AdventureOfferSystem()
        : ReactiveSystem(game(), {GameMatcher::StartLevel().Added(), GameMatcher::MainMenu().Added()}) {}

    void Initialize() override {
        if (config().IsDailyAdventureOfferEnabled) store().DeleteKey(AdventureKeys::OfferShown);
        game().isAdventurePopupShown(store().HasKey(AdventureKeys::OfferShown) &&
                                     store().GetInt(AdventureKeys::OfferShown) == 1);
    }

    bool Filter(GameEntity&) override {
        return !game().isAdventurePopupShown() && Service::IsAdventureModeUnlocked();
    }

    void Execute(Entities) override {
        if (!config().IsAdventureModeEnabled || game().isFirstPopUpShown()) return;
        // The ending goes first, and the offer is given up for this run only: the key isn't
        // stored, so the next start may offer again.
        if (Service::hasUnpaidEnding()) return void(game().isAdventurePopupShown(true));
        // With DailyOfferTimes 3, a gameSession of 3 has two starts before it and gets the offer,
        // while 4 has three and doesn't. Without a session count no earlier start is assumed. The
        // limit applies to the one-time offer too.
        const std::int32_t earlierStarts = game().hasGameSession() ? game().gameSession().Value - 1 : 0;
        if (config().DailyOfferTimes != -1 && earlierStarts >= config().DailyOfferTimes) return;
        Service::showOffer();
        offerNoMore();
    }
};

// --- the map ---

// A level ahead of the unlock, so that the map stands when its button appears. The time runs from then on.
struct AdventureModeLoadSystem final : UnfilteredReactiveSystem<GameEntity> {
    AdventureModeLoadSystem()
        : UnfilteredReactiveSystem(
              game(), {GameMatcher::CompletedLevels().Added(), GameMatcher::SagaCurrentLevel().Added()}) {}

    void Trigger() override {
        if (!game().isAdventureModeLoaded() &&
            UnlockService::UnlockLevel() + 1 >= config().LevelsUntilAdventureMode)
            Service::CreateAdventureMode();
        // Asked separately from the map, because the unlock comes a level later. A start time that
        // is already there is kept rather than begun anew.
        if (Service::IsAdventureModeUnlocked() && !game().hasAdventureStartTime()) Service::startClock();
    }
};

struct AdventureNavigationReactiveSystem final : ReactiveSystem<GameEntity> {
    AdventureNavigationReactiveSystem()
        : ReactiveSystem(game(), {GameMatcher::AdventureNavigationMenu().Added()}) {}

    void Execute(Entities) override {
        offerNoMore();
        Service::TravelToAdventureMode();
        if (board().hasTutorialManager()) board().tutorialManager().Value->TryCloseTutorial();
        board().isInputEnabled(false);
        gameState().isPause(false);
        LevelService::CleanUp();
        GameplayFactory::Clear();
        // The removal triggers AdventureUiBlockerSystem and reaches AdventureMovesUiView, which
        // listens for it and works out its visibility again. With no level type there is nothing
        // to remove.
        if (game().hasLevelType()) game().RemoveLevelType();
    }
};

// Whoever goes to the menu or starts a level leaves the map, also without one of its buttons.
struct LeaveAdventureMapSystem final : IExecuteSystem {
    void Execute() override {
        if (game().isMainMenu() || LevelService::IsPlayingLevel()) game().isAdventureNavigationMenu(false);
    }
};

// The map and its levels have bars of their own.
struct AdventureUiBlockerSystem final : UnfilteredReactiveSystem<GameEntity>, ITearDownSystem {
    AdventureUiBlockerSystem()
        : UnfilteredReactiveSystem(
              game(), {GameMatcher::LevelType().AddedOrRemoved(), GameMatcher::MainMenu().Added(),
                       GameMatcher::AdventureNavigationMenu().AddedOrRemoved()}) {}

    void TearDown() override { blockDefaultGameUi(game(), this, false); }

    void Trigger() override {
        // The menu is excepted because the level type may still say adventure there; without that
        // check the menu would lack the default interface.
        blockDefaultGameUi(
            game(), this, game().isAdventureNavigationMenu() || (isAdventureLevel() && !game().isMainMenu()));
    }
};

// Until the player touches the map the camera follows the snake; from then on the snake is drawn where the
// camera is.
struct AdventureCameraFollowingSnakeSystem final : IExecuteSystem {
    void Execute() override {
        constexpr float SmoothTime = 0.25f;
        AdventureSnakeView* snake = game().isAdventureNavigationMenu() ? Service::snakeView() : nullptr;
        if (!snake || !game().hasCamera()) return;
        // Returning here also keeps the smoothing below from pulling the camera back against the
        // finger.
        if (game().isAdventureScrolled()) return snake->UpdateClipValues();
        ViewCamera& camera = *game().camera().Value;
        const Vector3 target = Service::GetAdventureCameraPosition(camera, snake->headPosition().z);
        camera.object().position(
            smoothDamp(camera.object().position(), target, velocity_, SmoothTime, Clock::delta()));
    }

private:
    // smoothDamp carries the speed from frame to frame in it; a local variable would start from
    // rest each time.
    Vector3 velocity_;
};

// --- its levels ---

// Of several requests in one frame the last one counts. A level that can't be played is passed.
struct StartAdventureLevelSystem final : ReactiveSystem<GameEntity> {
    StartAdventureLevelSystem() : ReactiveSystem(game(), {GameMatcher::StartAdventureLevel().Added()}) {}

    void Execute(Entities requests) override {
        const std::int32_t adventure = LevelService::CurrentAdventureIndex();
        // An index beyond the list still gives a level: with ten levels, 12 becomes 9. The
        // adventure needs at least one level, or the upper bound would be -1, below the lower one.
        const std::int32_t level =
            std::clamp(requests.back().startAdventureLevel().Value, 0, currentLevelCount() - 1);
        LevelService::CleanUp();
        game().ReplaceLevelType(LevelKind::Adventure);
        if (!CreateAdventureLevel(level, adventure)) return passUnplayed();
        CustomLevelProvider::current().OnLevelStart();
        LevelService::InitializeMetaData(level, LevelKind::Adventure);
        AdventureTracking::TrackAdventureLevelStart(level);
        game().ReplaceLastAdventurePlayed(adventure);
        game().ReplaceLastAdventureLevelPlayed(level);
    }

private:
    static void passUnplayed() {
        // Without this the map would lead to the same unplayable level again. No coins are
        // promised and no completion is tracked. If it was the last level, passLevel has ended the
        // adventure, and the ending is shown once the map has been asked for.
        passLevel();
        Service::openMap();
        if (Service::hasUnpaidEnding()) Service::showEnding();
    }
};

struct AdventureLevelCompletedSystem final : ReactiveSystem<GameEntity> {
    AdventureLevelCompletedSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) override {
        if (!isAdventureLevel()) return;
        AdventureTracking::TrackAdventureLevelComplete();
        // Asked for before passLevel, because levelReward() is given no level and passLevel moves
        // on to the next one. The same holds for the tracking above.
        OwedCoins::promise(Service::levelReward());
        passLevel();
    }
};

struct AdventureSnakeMovedSystem final : ReactiveSystem<GameEntity> {
    AdventureSnakeMovedSystem() : ReactiveSystem(game(), {GameMatcher::SnakeMoved().Added()}) {}

    // The last move may be the one that clears the board; two frames later that is known.
    void Execute(Entities moves) override {
        if (!areMovesCounted()) return;
        const auto count = std::int32_t(moves.size());
        // A missing component counts as no moves used. Each entry of the list is a move of its
        // own, so two in one frame take 4 used moves to 6.
        const std::int32_t used =
            game().hasAdventureCurrentMoves() ? game().adventureCurrentMoves().Value : 0;
        game().ReplaceAdventureCurrentMoves(used + count);
        spendMoves(count);
        gameState().isPause(false);
        // The delay is twice the length of this frame, about 33 milliseconds at 60 frames a
        // second, and is measured in real time.
        if (movesLeft() == 0) check_ = callLater(nullptr, 2 * Clock::delta(), failWithoutMoves).realTime();
    }

private:
    static bool areMovesCounted() { return isAdventureLevel() && movesLeft(); }

    static void failWithoutMoves() {
        // Checked again when the timer fires: by then the level may have been left, or moves may
        // have been added.
        if (isAdventureLevel() && movesLeft() == 0) LevelService::loseByLimit();
    }

    TimerHandle check_;
};

struct AdventureLevelsCheats final : IInitializeSystem {
    void Initialize() override {
        constexpr const char* Group = "Adventure";
        addDebugNumber(
            Group, "AdventureLevel", [] { return LevelService::CurrentAdventureLevelIndex() + 1; },
            playLevel);
        const DebugOption commands[] = {
            {Group, "OpenAdventureMap", Service::openMap},
            {Group, "ShowAdventureOffer", Service::showOffer},
            {Group, "ExpireAdventureTime", expireAtNextStart},
            {Group, "Levels FromTSV", [] { current().HardLevelsFromTsv(); }},
            {Group, "Levels ToTSV", [] { current().HardLevelsToTsv(); }},
        };
        for (const DebugOption& command : commands) addSnakeGameOption(command);
    }

private:
    static AdventureData& current() {
        return *config().Adventures.at(std::size_t(LevelService::CurrentAdventureIndex()));
    }

    static void playLevel(std::int32_t number) {
        // The console counts levels from 1, the game from 0: number 3 stores two levels as
        // completed and so starts index 2. A number beyond the last, say 12 of ten, starts index
        // 9.
        game().ReplaceAdventureLevelsCompleted(std::min(number, currentLevelCount()) - 1);
        game().isAdventureNavigationMenu(false);
        LevelService::StartCurrentAdventureLevel();
    }

    static void expireAtNextStart() {
        if (!game().hasAdventureStartTime()) throw std::logic_error("No adventure has begun");
        // storeStartTime can write this value and loadStartTime lets it through. The time is
        // judged in AdventureEndingSystem::Initialize, so the adventure goes on until the game is
        // started again.
        game().ReplaceAdventureStartTime(-1);
    }
};

}  // namespace

// Where the player stands and what he is still owed are known before it shows whether the time has run out.
AdventureModeFeature::AdventureModeFeature() {
    constexpr StoredNumber Count{.lowest = 0};
    Add<AdventureModeInitializeSystem>();
    Add<AdventureOfferSystem>();
    Add<StoredValue>(game(), GameMatcher::AdventuresCompleted(), AdventureKeys::Adventure, Count);
    Add<StoredValue>(game(), GameMatcher::AdventureLevelsCompleted(), AdventureKeys::Level, Count);
    Add<StoredValue>(game(), GameMatcher::AdventureCompleted(), AdventureKeys::IsCompleted);
    Add<StoredValue>(game(), GameMatcher::AdventureExpired(), AdventureKeys::IsExpired);
    Add<StoredValue>(game(), GameMatcher::AdventureLevelsCompletedWhenExpired(),
                     AdventureKeys::LevelWhenExpired, Count);
    // This one has functions of its own instead of Count, since -1 is a valid value and nothing
    // may be loaded while the mode is locked or switched off.
    Add<StoredValue>(game(), GameMatcher::AdventureStartTime(), &loadStartTime, &storeStartTime);
    Add<AdventureEndingSystem>();
    Add<AdventureModeLoadSystem>();
    Add<StartAdventureLevelSystem>();
    Add<AdventureNavigationReactiveSystem>();
    Add<LeaveAdventureMapSystem>();
    Add<AdventureUiBlockerSystem>();
    Add<AdventureLevelCompletedSystem>();
    Add<AdventureSnakeMovedSystem>();
    Add<AdventureCameraFollowingSnakeSystem>();
    Add<AdventureSkinsFeature>();
    if (Phone::isDebugBuild()) Add<AdventureLevelsCheats>();
}
