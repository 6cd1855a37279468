/*
 * Opens a popup for each kind of obstacle on a new level that the player hasn't had explained. One
 * table ties a kind to its popup, a test on the level config, a flag on the board and a key in the
 * saved progress. Initialize copies the saved marks into the flags, and from then on only the
 * flags are asked. It has to run before the first level type arrives, or popups seen earlier would
 * come again.
 */
#include "features/puzzle/obstacles/obstacle_tutorials.h"

#include <ranges>

#include "features/shared/levels/level_config.h"
#include "framework/saving/user_data.h"
#include "ui/modal/opening_views.h"

namespace {

// Taking the list as a template argument yields a plain function for each, which fits the isNeeded
// pointer.
template <auto List>
bool has(const LevelConfig& level) {
    return !(level.*List).empty();
}

bool hasSeveralPadlocks(const LevelConfig& level) {
    // One lock with extras makes the whole level count as several, so the two lock tutorials are
    // never due together.
    return std::ranges::any_of(level.SnakeLocks, [](const auto& lock) { return !lock.ExtraLocks.empty(); });
}
bool hasSinglePadlocks(const LevelConfig& level) {
    return !level.SnakeLocks.empty() && !hasSeveralPadlocks(level);
}

using Is = CoilvaneContext;
struct Tutorial {
    std::string_view key;
    const char* popup;
    bool (*isNeeded)(const LevelConfig& level);
    // The table names the same member for both fields; their types pick the reader and the writer
    // among its overloads.
    bool (Is::*isShown)();
    void (Is::*setShown)(bool shown);

    // For example "Trap.TutorialPopupShown". Players' progress is stored under it, so a renamed
    // key explains its obstacle again.
    std::string progress() const { return std::string(key) + ".TutorialPopupShown"; }
    bool isDue() const {
        return board().hasCurrentLevelConfig() && isNeeded(*board().currentLevelConfig().Value) &&
               !(board().*isShown)();
    }
};

// In the order in which popups of one level come.
constexpr Tutorial Tutorials[] = {
    {"Trap", "TrapPopup", has<&LevelConfig::Traps>, &Is::isTrapTutorialShown, &Is::isTrapTutorialShown},
    {"Tube", "TubePopup", has<&LevelConfig::Tubes>, &Is::isTubeTutorialShown, &Is::isTubeTutorialShown},
    {"Lock", "KeyLockPopup", hasSinglePadlocks, &Is::isLockTutorialShown, &Is::isLockTutorialShown},
    {"MultipleLock", "MultiLockTutorialPopup", hasSeveralPadlocks, &Is::isMultipleLockTutorialShown,
     &Is::isMultipleLockTutorialShown},
    {"Bomb", "BombPopup", has<&LevelConfig::Bombs>, &Is::isBombTutorialShown, &Is::isBombTutorialShown},
    {"Propeller", "PropellerPopup", has<&LevelConfig::Propellers>, &Is::isPropellerTutorialShown,
     &Is::isPropellerTutorialShown},
    {"CarnivoreSnake", "CarnivoreSnakeTutorialPopup", has<&LevelConfig::Carnivores>,
     &Is::isCarnivoreSnakeTutorialShown, &Is::isCarnivoreSnakeTutorialShown},
    {"FrozenSnake", "FrozenSnakeTutorialPopup", has<&LevelConfig::FrozenSnakes>,
     &Is::isFrozenSnakeTutorialShown, &Is::isFrozenSnakeTutorialShown},
    {"Glue", "GluePopup", has<&LevelConfig::Glues>, &Is::isGlueTutorialShown, &Is::isGlueTutorialShown},
    {"Gems", "GemsPopup", has<&LevelConfig::Gems>, &Is::isGemTutorialShown, &Is::isGemTutorialShown},
};

}  // namespace

// Has to be asked before Execute has handled the level, as that marks everything due as shown.
bool isAnythingToExplain() { return std::ranges::any_of(Tutorials, &Tutorial::isDue); }

ObstacleTutorialPopupSystem::ObstacleTutorialPopupSystem()
    : ReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}

void ObstacleTutorialPopupSystem::Initialize() {
    UserData& progress = UserData::Instance();
    for (const Tutorial& tutorial : Tutorials) {
        const bool isShown =
            progress.HasKey(tutorial.progress()) && progress.GetInt(tutorial.progress()) == 1;
        (board().*tutorial.setShown)(isShown);
    }
}

// The popup that is opened last lies on top, and is read first.
void ObstacleTutorialPopupSystem::Execute(Entities) {
    // With traps and gems both new, GemsPopup is created first and TrapPopup last, so the trap is
    // read first.
    for (const Tutorial& tutorial : Tutorials | std::views::reverse) {
        if (!tutorial.isDue()) continue;
        CreateGamePopup(game(), tutorial.popup);
        (board().*tutorial.setShown)(true);
        UserData::Instance().SetInt(tutorial.progress(), 1);
    }
}
