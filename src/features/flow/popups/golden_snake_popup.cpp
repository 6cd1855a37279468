#include "features/flow/popups/golden_snake_popup.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/configs.h"
#include "ui/modal/opening_views.h"

GoldenSnakeFeature::GoldenSnakeFeature(Contexts& contexts) {
    Add<GoldenSnakeCollectedSystem>(contexts);
    if (Phone::isDebugBuild()) Add<GoldenSnakeCheats>();
}

GoldenSnakeCollectedSystem::GoldenSnakeCollectedSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::GoldenSnakeCollected().Added()}),
      game_(contexts.game) {}

void GoldenSnakeCollectedSystem::Execute(Entities) {
    CreateGamePopup(game_, "CoilvaneGoldenSnakeCollected", true);
}

void GoldenSnakeCheats::Initialize() {
    DebugConsole::option(
        {"Golden snake", "TurnAllPossibleSnakesGolden", GoldenSnakeService::TurnAllPossibleSnakesGolden});
}

void GoldenSnakeCollectedPopup::Link(Contexts& contexts, GameEntity& entity) {
    PraisePopupView::Link(contexts, entity);
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(contexts, *Bar);
    Bar->CustomEndCurrency(Configs::Coilvane->GoldenSnakeCoins);
    Bar->Location = "golden_snake";
    Bar->OnSuccess += [this] { later(FlightTime, [this] { Close(); }); };
    Bar->OnCancel += [this] { later(FlightTime, [this] { advertiseAndContinue(); }); };
}

// As the last snake of its level it is worth what the level is.
void GoldenSnakeCollectedPopup::enter(TweenSequence& entrance) {
    PraisePopupView::enter(entrance);
    GameContext& game = contexts().game;
    if (game.hasLevelEndCurrency()) Bar->CustomEndCurrency(game.levelEndCurrency().Value);
    letIn(*Bar, entrance);
}

void GoldenSnakeCollectedPopup::advertiseAndContinue() {
    ShowInterstitial(*Bar->CancelButton,
                     {"golden_snake", "golden_snake_complete", toText(LevelService::CurrentLevel())},
                     whileOpen([this] { Close(); }));
}

// However it was closed, the next golden snake gets a popup again.
void GoldenSnakeCollectedPopup::OnDestroyed(GameEntity& entity) {
    contexts().coilvane.isGoldenSnakeCollected(false);
    Bar->Close();
    PraisePopupView::OnDestroyed(entity);
}
