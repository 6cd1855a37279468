/*
 * Opens a popup when the board marks a golden snake as collected, and pays for the snake through a
 * multiplier bar. Link wires the two outcomes of the bar, and enter sets the amount and notes it
 * as owed. Success, cancel and the popup's destruction each settle that debt. After success the
 * popup closes by itself once the flight time is over; after cancel an interstitial comes in
 * between.
 */
#include "features/flow/popups/golden_snake_popup.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/owed_coins.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "ui/modal/opening_views.h"

namespace {

// It reacts to the flag being added, which is why OnDestroyed has to take the flag off again.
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
    Bar->Location = "golden_snake";
    // The debt is settled at once and not in the delayed call, which comes to nothing if the popup
    // closes first.
    Bar->OnSuccess += [this] {
        settleDebt();
        later(FlightTime, [this] { Close(); });
    };
    Bar->OnCancel += [this] {
        settleDebt();
        later(FlightTime, [this] { advertiseAndContinue(); });
    };
}

// As the last snake of its level it is worth what the level is. If the game is killed before the bar has
// paid, the next start does.
void GoldenSnakeCollectedPopup::enter(TweenSequence& entrance) {
    PraisePopupView::enter(entrance);
    // With a level end currency of 40 and 25 in the settings, 40 is owed; without the former it is
    // 25.
    owed_ =
        game().hasLevelEndCurrency() ? game().levelEndCurrency().Value : Configs::Coilvane->GoldenSnakeCoins;
    OwedCoins::setOut(owed_);
    GoldenSnakeService::notePaid();
    Bar->CustomEndCurrency(owed_);
    letIn(*Bar, entrance);
}

// The amount is zeroed as it is handed over. After a success with 40 owed, OnDestroyed passes on 0
// and not another 40.
void GoldenSnakeCollectedPopup::settleDebt() { OwedCoins::arrive(std::exchange(owed_, 0)); }

void GoldenSnakeCollectedPopup::advertiseAndContinue() {
    ShowInterstitial(*Bar->CancelButton,
                     {"golden_snake", "golden_snake_complete", toText(LevelService::CurrentLevel())},
                     whileOpen([this] { Close(); }));
}

// However it was closed, the next golden snake gets a popup again.
void GoldenSnakeCollectedPopup::OnDestroyed(GameEntity& entity) {
    board().isGoldenSnakeCollected(false);
    settleDebt();
    Bar->Close();
    PraisePopupView::OnDestroyed(entity);
}

GoldenSnakeFeature::GoldenSnakeFeature() {
    Add<GoldenSnakeCollectedSystem>();
    if (Phone::isDebugBuild()) Add<GoldenSnakeCheats>();
}
