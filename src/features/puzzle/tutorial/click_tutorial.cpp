/*
 * Leads the player from snake to snake: each step puts a marker and a halo on one snake and stores
 * its ID on the board, so that taps on others are ignored. A tap on the right snake, or its
 * absence from the remaining group, brings the next step. After the last one the stored ID and the
 * listener are removed and the object is switched off.
 */
#include "features/puzzle/tutorial/click_tutorial.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/render/camera.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "ui/modal/modal_service.h"

SnakeController* TutorialObject::snake() const {
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        if (entity.snake().SnakeController->ID == snakeID) return entity.snake().SnakeController.get();
    }
    return nullptr;
}

void TutorialObject::eachLateStep() {
    SnakeController* marked = snake();
    Marker->active(marked && !ModalService::Instance().HasAnyModalUi());
    if (!marked) return;
    // The halo stays lit under an open window, while the marker hides.
    marked->showHalo(true);
    lit_ = marked;
    const ViewCamera& camera = *game().camera().Value;
    const Vector3 head = camera.worldToScreen(marked->HeadTransform().position());
    Marker->position({head.x, head.y, 0});
}

void TutorialObject::whenDisabled() {
    // By now the snake may have left the remaining group, where snake() looks for it; lit_ still
    // knows it.
    if (lit_ && lit_->SnakeHead) lit_->showHalo(false);
}

void ClickTutorial::StartTutorial() {
    // beginStep reads the first entry, so an empty list has to end here.
    if (tutorialObjects.empty()) return OnTutorialCompleted();
    object().active(true);
    listener_.create(board()).AddAnySnakeTappedListener(*this);
    beginStep();
}

void ClickTutorial::beginStep() {
    step_ = tutorialObjects[currentStep_];
    step_->Activate();
    board().ReplaceTutorialCurrentSnakeID(step_->snakeID);
    // Taken before the pulse begins. point() goes back to this size, so a restart in mid-swell
    // doesn't make the marker bigger each time.
    markerSize_ = step_->Marker->localScale();
    point();
}

void ClickTutorial::point() {
    pulse_.kill();
    step_->Marker->localScale(markerSize_);
    pulse_ =
        TweenSequence(this)
            .append(Tween::scale(step_->Marker, markerSize_ * 1.5f, tutorialTime / 2).ease(Ease::InOutSine))
            .interval(0.25f)
            .append(Tween::scale(step_->Marker, markerSize_, tutorialTime / 2).ease(Ease::InOutSine))
            .interval(tutorialPause)
            .loops();
}

void ClickTutorial::endStep() {
    pulse_.kill();
    if (step_) step_->Deactivate();
    if (board().hasTutorialCurrentSnakeID()) board().RemoveTutorialCurrentSnakeID();
}

void ClickTutorial::OnAnySnakeTapped(CoilvaneEntity&, const Ref<SnakeController>& snake) {
    if (step_ && snake && snake->ID == step_->snakeID) NextTutorialStep();
}

// The lesson hides with the rest of the game's interface. Nobody could go on from a step whose snake isn't
// there.
void ClickTutorial::eachStep() {
    if (UiGroup* group = get<UiGroup>(); group && game().hasGameUiBlockers())
        group->alpha(game().gameUiBlockers().Value->empty() ? 1 : 0);
    // This may close the tutorial and clear step_, hence the second check below.
    if (step_ && !step_->snake()) NextTutorialStep();
    if (step_ && UserInput::pressed()) point();  // whoever tapped another snake looks for the right one
}

void ClickTutorial::NextTutorialStep() {
    if (++currentStep_ >= tutorialObjects.size()) return TryCloseTutorial();
    endStep();
    beginStep();
}

void ClickTutorial::TryCloseTutorial() {
    if (!step_) return;
    endStep();
    // Without a step neither a tap nor a frame can advance the tutorial again.
    step_ = nullptr;
    OnTutorialCompleted();
    listener_.destroy();
    object().active(false);
}
