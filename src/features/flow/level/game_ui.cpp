/*
 * Puts up the canvases of a level and keeps them current. They are created at initialization, and
 * the views then look after themselves: the label follows the count of completed levels, and the
 * particles close on a timer. The base view lets a subclass replace the way it is shown or hidden.
 */
#include "features/flow/level/game_ui.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/unlock_service.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

namespace {

struct InitializeGameUiSystem final : IInitializeSystem {
    void Initialize() override {
        // The map brings a display of its own.
        if (!SagaMapService::SagaMapEnabled()) CreateGameCanvasView(game(), "CoilvaneGameUi", true);
        CreateGameCanvasView(game(), "LevelHelp", true);
    }
};

void ClearTutorialPopupFlags() {
    board().isBombTutorialShown(false);
    board().isPropellerTutorialShown(false);
    board().isTrapTutorialShown(false);
    board().isGemTutorialShown(false);
    board().isCarnivoreSnakeTutorialShown(false);
    board().isLockTutorialShown(false);
    board().isMultipleLockTutorialShown(false);
    board().isTubeTutorialShown(false);
}

struct GameUICheats final : IInitializeSystem {
    void Initialize() override {
        DebugConsole::option({"Game UI", "ClearTutorialPopupFlags", ClearTutorialPopupFlags});
    }
};

}  // namespace

void CoilvaneGameUiView::UpdateVisible() {
    // An empty function means that the view has no transition, and the default applies. Otherwise
    // the default isn't run at all.
    if (const auto transition = Transition()) return transition();
    DefaultGameUiView::UpdateVisible();
}

void CurrentLevelView::whenEnabled() {
    listener_.create(game()).AddAnyCompletedLevelsListener(*this);
    // The count may have been set before this view was enabled, so it is read once here besides
    // being listened for.
    if (game().hasCompletedLevels()) show();
}

void CurrentLevelView::show() {
    // The label is one above UnlockLevel: 4 is shown as level 5.
    Label->text(Localization::GameMenuLevel(toText(UnlockService::UnlockLevel() + 1)));
}

void LevelCompleteParticlesView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    callLater(this, Duration, [this] { Close(); });
}

DefaultGameUiFeature::DefaultGameUiFeature() {
    Add<InitializeGameUiSystem>();
    if (Phone::isDebugBuild()) Add<GameUICheats>();
}
