#include "features/meta/daily_race/race_feature.h"

#include "ecs/reactive_system.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "features/flow/level/level_cheats.h"
#include "features/meta/daily_race/race_service.h"
#include "features/meta/league/contest_end.h"
#include "features/meta/league/rival_names.h"
#include "features/puzzle/obstacles/obstacle_tutorials.h"
#include "features/shared/levels/level_kind.h"
#include "framework/helpers/random_service.h"
#include "framework/saving/stored_values.h"
#include "ui/modal/opening_views.h"

namespace {

using Race = DailyRaceService;
constexpr std::int32_t Racers = ScriptableDailyRaceConfig::Racers;

std::int32_t levelOf(const GameEntity& racer) { return racer.dailyRaceLevelAmount().Value; }
std::int32_t curveCount() { return std::int32_t(Configs::DailyRace->DailyRaceNpcProgress.size()); }

// --- the racers ---

struct InitializeDailyRacePlayerSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem {
    InitializeDailyRacePlayerSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::DailyRaceResetPlayers().Added()}) {}

    void Initialize() override {
        for (const std::string& fault : Configs::DailyRace->faults()) logWarning("DailyRace", fault);
        for (std::int32_t id = 0; id < Racers; ++id) {
            if (GetEntityWithDailyRacePlayerId(game(), id)) continue;
            GameEntity& racer = game().CreateEntity();
            racer.isDailyRaceSelf(id == 0);
            racer.AddDailyRacePlayerId(id);
            racer.AddDailyRaceRank(0);
        }
    }

    void Trigger() override {
        for (std::int32_t id = 0; id < Racers; ++id) {
            GameEntity& racer = Race::racer(id);
            racer.ReplaceDailyRaceLevelAmount(0);
            if (racer.isDailyRaceSelf()) continue;
            racer.ReplaceDailyRaceNpcIndex(RandomService::Game.integer(0, curveCount()));
            racer.ReplaceDailyRacePlayerName(NameGenerator::GetName());
        }
        game().isDailyRaceNeedUpdate(true);
    }
};

struct InitializeDailyRaceBarSystem final : IInitializeSystem {
    void Initialize() override {
        const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
        if (!Race::isOn() && !config.EnableDailyRace) return;
        GameEntity& bar = CreateGameCanvasView(game(), "DailyRaceInGameBar");
        if (config.RaceInSaga) bar.AddDailyRaceHighOffset(config.RaceBottomOffset);
    }
};

struct UpdateDailyRaceIntervalSystem final : UnfilteredReactiveSystem<GameEntity> {
    UpdateDailyRaceIntervalSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}
    void Trigger() override {
        if (game().isLevelComplete() && Configs::DailyRace->EnableDailyRace &&
            Race::status() == DailyRaceStatus::RewardCollected)
            game().ReplaceDailyRaceInterval(game().dailyRaceInterval().Value + 1);
    }
};

// The rivals catch up with the clock as the player comes back, at each win and when the time is up. In
// between they stand still.
void moveRivals() {
    for (std::int32_t id = 1; id < Racers; ++id)
        Race::racer(id).ReplaceDailyRaceLevelAmount(Race::levelAt(Race::racer(id), Clock::now()));
    game().isDailyRaceNeedUpdate(true);
}

struct MoveRivalsAfterAbsenceSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override {
        if (Race::status() == DailyRaceStatus::Activated) moveRivals();
    }
    void Execute() override {
        constexpr float Absence = 60;  // seconds without a step
        if (Clock::unscaledDelta() > Absence) Initialize();
    }
};

struct UpdateDailyRaceLevelSystem final : UnfilteredReactiveSystem<GameEntity> {
    UpdateDailyRaceLevelSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}
    void Trigger() override {
        const bool isNormal = !game().hasLevelType() || game().levelType().Value == LevelKind::Normal;
        if (!game().isLevelComplete() || !isNormal || Race::status() != DailyRaceStatus::Activated) return;
        Race::racer(0).ReplaceDailyRaceLevelAmount(levelOf(Race::racer(0)) + 1);
        moveRivals();
    }
};

// Of two with as many levels, the lower id is ahead: the player wins a tie.
struct UpdateDailyRaceRankSystem final : UnfilteredReactiveSystem<GameEntity> {
    UpdateDailyRaceRankSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::DailyRaceLevelAmount().Added()}) {}
    void Trigger() override {
        std::vector<GameEntity*> racers;
        for (std::int32_t id = 0; id < Racers; ++id) racers.push_back(&Race::racer(id));
        std::ranges::stable_sort(racers, std::greater{}, [](GameEntity* racer) { return levelOf(*racer); });
        for (std::int32_t place = 0; GameEntity * racer : racers) racer->ReplaceDailyRaceRank(place++);
    }
};

// --- offers and results ---

// Looks whenever no level is on its way, so that one which was begun in time still counts.
struct UpdateDailyRaceStatusSystem final : IExecuteSystem {
    UpdateDailyRaceStatusSystem() : starts_(game().GetGroup(GameMatcher::StartLevel())) {}

    void Execute() override {
        if (isLevelOnItsWay()) return;
        if (Race::status() == DailyRaceStatus::Activated && isOver()) {
            moveRivals();
            game().ReplaceDailyRaceStatus(DailyRaceStatus::RewardReady);
            Race::cancelReminders();
        } else if (Race::status() == DailyRaceStatus::RewardCollected && isNextDue()) {
            game().ReplaceDailyRaceStatus(DailyRaceStatus::None);
        }
    }

private:
    bool isLevelOnItsWay() const {
        const bool isBeginning = starts_.count() > 0;
        return !game().isMainMenu() && !game().isLevelComplete() && !isBeginning;
    }

    static bool isOver() {
        return Race::isTimeUp() || levelOf(Race::racer(0)) >= Configs::DailyRace->DailyRaceGoalLevels;
    }

    static bool isNextDue() {
        const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
        const bool hasRacedToday = game().dailyRaceStartTime().Value.date() == Clock::now().date();
        return config.EnableDailyRace && !(config.DailyRaceOnceDaily && hasRacedToday) &&
               game().dailyRaceInterval().Value >= config.DailyRaceIntervalLevel;
    }

    const Group<GameEntity>& starts_;
};

struct ShowDailyRaceEndScreenSystem final : ShowContestEndSystem {
    bool isWaiting() const override { return Race::status() == DailyRaceStatus::RewardReady; }
    void open() override { Race::open(); }
};

// Waits for a level before which the player was offered nothing, and which explains nothing.
struct ShowDailyRaceStartPopupSystem final : UnfilteredReactiveSystem<GameEntity> {
    ShowDailyRaceStartPopupSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::StartLevel().Added()}) {}
    void Trigger() override {
        if (!Race::isUnlocked() || Race::status() != DailyRaceStatus::None) return;
        if (game().isFirstPopUpShown() || GetEntityWithUiId(game(), this)) return;
        if (isAnythingToExplain()) return;
        game().isFirstPopUpShown(true);
        game().ReplaceDailyRaceStartTime(Clock::now());
        CreateGamePopup(game(), "DailyRaceStartPopup").AddUiId(this);
    }
};

struct DailyRaceNotificationSystem final : UnfilteredReactiveSystem<GameEntity> {
    DailyRaceNotificationSystem()
        : UnfilteredReactiveSystem(game(),
                                   {GameMatcher::StartLevel().Added(), GameMatcher::LevelComplete().Added(),
                                    GameMatcher::DailyRaceResetPlayers().Added()}) {}
    void Trigger() override {
        if (Race::status() == DailyRaceStatus::Activated) Race::planReminders();
    }
};

// --- between two runs ---

constexpr const char *StartTimeKey = "DailyRace.StartTime", *StatusKey = "DailyRace.Rewarded",
                     *LevelsKey = "DailyRace.Levels.{0}", *CurveKeyOfRival = "DailyRace.NpcIndex.{0}",
                     *NameKey = "DailyRace.PlayerName.{0}";

std::string racersKey(const char* pattern, const GameEntity& racer) {
    return format(pattern, racer.dailyRacePlayerId().Value);
}

void loadStartTime() {
    if (const auto time = storedLocalTime(StartTimeKey, ',')) game().ReplaceDailyRaceStartTime(*time);
}
void storeStartTime(const GameEntity& holder) {
    storeLocalTime(StartTimeKey, holder.dailyRaceStartTime().Value, ',');
    Preferences::save();
}

// Every status but the first reckons from the start time. Without one only a prize is worth keeping.
void loadStatus() {
    std::int32_t stored = storedNumber(StatusKey, 0, INT32_MIN, INT32_MAX);
    const bool isKnown = stored >= 0 && stored <= std::int32_t(DailyRaceStatus::RewardCollected);
    if (DailyRaceStatus(stored) == DailyRaceStatus::RewardReady && !game().hasDailyRaceStartTime())
        game().ReplaceDailyRaceStartTime(Clock::now());
    if (stored != 0 && (!isKnown || !game().hasDailyRaceStartTime())) {
        logWarning("DailyRace", "The stored race can't go on");
        stored = 0;
    }
    game().ReplaceDailyRaceStatus(DailyRaceStatus(stored));
}
void storeStatus(const GameEntity& holder) {
    Preferences::setInt(StatusKey, std::int32_t(holder.dailyRaceStatus().Value));
    Preferences::save();
}

void loadLevels() {
    for (std::int32_t id = 0; id < Racers; ++id)
        Race::racer(id).ReplaceDailyRaceLevelAmount(storedNumber(format(LevelsKey, id), 0));
}
void storeLevel(const GameEntity& racer) { Preferences::setInt(racersKey(LevelsKey, racer), levelOf(racer)); }

void loadCurves() {
    const std::int32_t last = std::max(curveCount() - 1, 0);
    for (std::int32_t id = 1; id < Racers; ++id)
        Race::racer(id).ReplaceDailyRaceNpcIndex(storedNumber(format(CurveKeyOfRival, id), 0, 0, last));
}
void storeCurve(const GameEntity& rival) {
    Preferences::setInt(racersKey(CurveKeyOfRival, rival), rival.dailyRaceNpcIndex().Value);
}

void loadNames() {
    for (std::int32_t id = 1; id < Racers; ++id)
        Race::racer(id).ReplaceDailyRacePlayerName(Preferences::getText(format(NameKey, id)));
}
void storeName(const GameEntity& rival) {
    Preferences::setText(racersKey(NameKey, rival), rival.dailyRacePlayerName().Value);
}

struct DailyRaceCheats final : IInitializeSystem {
    void Initialize() override {
        const std::pair<const char*, void (*)()> actions[] = {
            {"FastFroward1Hour",
             [] {
                 if (!game().hasDailyRaceStartTime()) throw std::logic_error("There is no race yet");
                 game().ReplaceDailyRaceStartTime(game().dailyRaceStartTime().Value - TimeSpan::ofHours(1));
             }},
            {"AlmostWinDailyRace",
             [] {
                 Race::racer(0).ReplaceDailyRaceLevelAmount(
                     std::max(Configs::DailyRace->DailyRaceGoalLevels - 2, 0));
             }},
            {"ResetDailyRaceStatus",
             [] {
                 game().isDailyRaceResetPlayers(true);
                 game().ReplaceDailyRaceStatus(DailyRaceStatus::None);
                 Race::cancelReminders();
             }},
            {"OpenDailyRace", [] { Race::open(); }},
        };
        for (const auto& [name, action] : actions) addSnakeGameOption({"Daily race", name, action});
    }
};

}  // namespace

// One won level passes the interval, the progress, the status, the ranks and the reminders in one frame, in
// this order.
DailyRaceFeature::DailyRaceFeature() {
    Add<InitializeDailyRacePlayerSystem>();
    Add<StoredValue>(game(), GameMatcher::DailyRaceStartTime(), &loadStartTime, &storeStartTime);
    Add<StoredValue>(game(), GameMatcher::DailyRaceStatus(), &loadStatus, &storeStatus);
    Add<StoredValue>(game(), GameMatcher::DailyRaceInterval(), "DailyRace.Interval",
                     StoredNumber{.fallback = 99, .lowest = 0});
    Add<StoredValue>(game(), GameMatcher::DailyRaceLevelAmount(), &loadLevels, &storeLevel);
    Add<StoredValue>(game(), GameMatcher::DailyRaceNpcIndex(), &loadCurves, &storeCurve);
    Add<StoredValue>(game(), GameMatcher::DailyRacePlayerName(), &loadNames, &storeName);
    Add<StoredValue>(game(), GameMatcher::DailyRacePreviousRank(), "DailyRace.PreviousRank",
                     StoredNumber{.lowest = 0, .highest = Racers});
    Add<InitializeDailyRaceBarSystem>();
    Add<UpdateDailyRaceIntervalSystem>();
    Add<MoveRivalsAfterAbsenceSystem>();
    Add<UpdateDailyRaceLevelSystem>();
    Add<UpdateDailyRaceStatusSystem>();
    Add<UpdateDailyRaceRankSystem>();
    Add<ShowDailyRaceEndScreenSystem>();
    Add<ShowDailyRaceStartPopupSystem>();
    Add<DailyRaceNotificationSystem>();
    if (Phone::isDebugBuild()) Add<DailyRaceCheats>();
}
