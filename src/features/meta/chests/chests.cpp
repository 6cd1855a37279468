/*
 * Decides after a won normal level whether chests are due, and ends the level with the chests or a
 * completion popup. The two halves share only the game's isChestReady flag: ChestSystem writes it
 * on level completion, and the delayed callback in OpenDefaultCompletePopup reads it. The flag
 * must therefore be set before the win animation's time is up. In debug builds, console options
 * can open the chests at once or swap in a level provider that shows them.
 */
#include "features/meta/chests/chests.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "device/debug_screen.h"
#include "device/vibrator.h"
#include "ecs/reactive_system.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/phone.h"
#include "features/meta/chests/chests_popup.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_feature.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"
#include "framework/helpers/sequences.h"
#include "ui/modal/opening_views.h"

namespace {

// A locked chest skin is reason enough. Once all are unlocked the config decides, but a game that
// has no chest skins at all gets no chests either way.
bool areChestsWorthOpening() {
    if (!SkinService::GetLockedSkins(SkinUnlockType::Chest).empty()) return true;
    return Configs::Skin->ChestWithoutSkinsEnabled &&
           !SkinService::GetAllSkinsByType(SkinUnlockType::Chest).empty();
}

// Says after each won normal level whether chests are due.
struct ChestSystem final : ReactiveSystem<GameEntity> {
    ChestSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    // The level that was just won isn't counted yet.
    void Execute(Entities) override {
        if (LevelService::CurrentLevelType() != LevelKind::Normal) return;
        const PrefabSkinConfig& config = *Configs::Skin;
        // With ChestLevelStart at 5 the sequence starts at 4, the number of completed levels while
        // the fifth is being won.
        const bool isDue = IsInIntervalSequence(LevelService::CompletedLevels(), config.ChestLevelStart - 1,
                                                config.ChestLevelInterval);
        // Written on each normal win, so a level without chests also clears the flag that an
        // earlier one left.
        game().isChestReady(isDue && areChestsWorthOpening());
    }
};

// The key Y opens the chests.
struct OpenChestPopupSystem final : IExecuteSystem {
    void Execute() override {
        const auto isY = [](const InputEvent& event) {
            return event.kind == InputEvent::KeyDown && event.key == 'y';
        };
        if (std::ranges::any_of(UserInput::events(), isY)) ChestsPopupView::open();
    }
};

// --- for the debug console ---

struct ChestsLevelProvider final : AbstractDefaultSkinLevelProvider {};

// Stays set for the rest of the run once the console option was chosen.
bool isKeyArmed = false;

void openChests() {
    SkinsCheats::lendSkinTo(SkinUnlockType::Chest);
    ChestsPopupView::open();
}

void endLevelsWithChests() {
    SkinsCheats::lendSkinTo(SkinUnlockType::Chest);
    // Chests still come only after levels for which ChestSystem has set the flag; this provider
    // merely respects it.
    game().ReplaceLevelProvider(std::make_shared<ChestsLevelProvider>());
}

struct ChestsCheats final : IInitializeSystem, IExecuteSystem {
    void Initialize() override {
        DebugConsole::option({"Chests", "OpenChests", openChests});
        DebugConsole::option({"Chests", "EndLevelsWithChests", endLevelsWithChests});
        DebugConsole::option({"Chests", "OpenWithKeyY", [] { isKeyArmed = true; }});
    }
    void Execute() override {
        // While the debug screen is open the key is ignored, so typing a y there opens nothing.
        if (isKeyArmed && !DebugScreen::isOpen()) OpenChestPopupSystem().Execute();
    }
};

}  // namespace

void AbstractDefaultSkinLevelProvider::OnLevelComplete() {
    if (LevelService::CurrentLevelType() != LevelKind::Normal) return CustomLevelProvider::OnLevelComplete();
    playConfetti();
    // With MinLevelForProgressSkin at 6, the skin popup is used from a CurrentLevel() of 5 on.
    const bool hasProgress = !SkinService::GetLockedSkins(SkinUnlockType::Progress).empty() &&
                             LevelService::CurrentLevel() >= Configs::Skin->MinLevelForProgressSkin - 1;
    OpenDefaultCompletePopup(
        popupOfActiveGame(hasProgress ? "LevelCompleteSkinPopup" : "LevelCompletePopup"));
}

void AbstractDefaultSkinLevelProvider::OpenDefaultCompletePopup(std::string popup) {
    popup_ = callLater(nullptr, Configs::Level->WinAnimationDuration, [popup = std::move(popup)] {
        Vibrator::play(VibrationPreset::Success);
        CreateGameAudio(audio(), Configs::Level->LevelCompleteSfx);
        // Read when the delay is over, not when it starts. If chests are due the passed popup is
        // dropped, and ChestsPopupView::Continue opens the completion popup instead.
        if (game().isChestReady())
            ChestsPopupView::open();
        else
            CreateGamePopup(game(), popup, true);
    });
}

ChestsFeature::ChestsFeature() {
    Add<ChestSystem>();
    if (Phone::isDebugBuild()) Add<ChestsCheats>();
}
