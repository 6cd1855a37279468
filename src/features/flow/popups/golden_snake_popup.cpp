#include "features/flow/popups/golden_snake_popup.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "ui/modal/opening_views.h"

namespace {

struct GoldenSnakeCollectedSystem final : ReactiveSystem<CoilvaneEntity> {
    GoldenSnakeCollectedSystem()
        : ReactiveSystem(board(), {CoilvaneMatcher::GoldenSnakeCollected().Added()}) {}

    void Execute(Entities) override { CreateGamePopup(game(), "CoilvaneGoldenSnakeCollected", true); }
};

struct GoldenSnakeCheats final : IInitializeSystem {
    void Initialize() override {
        DebugConsole::option(
            {"Golden snake", "TurnAllPossibleSnakesGolden", GoldenSnakeService::TurnAllPossibleSnakesGolden});
    }
};

}  // namespace

void GoldenSnakeCollectedPopup::Link(Contexts& contexts, GameEntity& entity) {
    PraisePopupView::Link(contexts, entity);
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(*Bar);
    Bar->CustomEndCurrency(Configs::Coilvane->GoldenSnakeCoins);
    Bar->Location = "golden_snake";
    Bar->OnSuccess += [this] { later(FlightTime, [this] { Close(); }); };
    Bar->OnCancel += [this] { later(FlightTime, [this] { advertiseAndContinue(); }); };
}

// As the last snake of its level it is worth what the level is.
void GoldenSnakeCollectedPopup::enter(TweenSequence& entrance) {
    PraisePopupView::enter(entrance);
    if (game().hasLevelEndCurrency()) Bar->CustomEndCurrency(game().levelEndCurrency().Value);
    letIn(*Bar, entrance);
}

void GoldenSnakeCollectedPopup::advertiseAndContinue() {
    ShowInterstitial(*Bar->CancelButton,
                     {"golden_snake", "golden_snake_complete", toText(LevelService::CurrentLevel())},
                     whileOpen([this] { Close(); }));
}

// However it was closed, the next golden snake gets a popup again.
void GoldenSnakeCollectedPopup::OnDestroyed(GameEntity& entity) {
    board().isGoldenSnakeCollected(false);
    Bar->Close();
    PraisePopupView::OnDestroyed(entity);
}

GoldenSnakeFeature::GoldenSnakeFeature() {
    Add<GoldenSnakeCollectedSystem>();
    if (Phone::isDebugBuild()) Add<GoldenSnakeCheats>();
}
