/*
 * Starts the tap tutorial when the current level becomes 1, its type is "Normal" and no tutorial
 * has been counted yet. While it runs, the view chooses a snake that can leave, publishes its ID
 * in the Coilvane context and keeps the hand on its head. A tap on that snake clears the choice,
 * and eachStep() looks for the next one. When the view is destroyed the stored count goes up by
 * one, which keeps the tutorial from starting again.
 */
#include "features/tutorial/first_level_tutorial.h"

#include "engine/camera.h"
#include "engine/tween.h"
#include "features/levels/level_service.h"
#include "features/snakes/snake_service.h"
#include "framework/user_data.h"
#include "ui/opening_views.h"

static constexpr const char* PastTutorialsKey = "PastTutorials";
static constexpr std::int32_t TutorialLevel = 1;

FirstLevelTutorialSystem::FirstLevelTutorialSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::CurrentLevelID().Added()}), contexts_(contexts) {}

void FirstLevelTutorialSystem::Execute(Entities entities) {
    const bool isWanted = entities.back().currentLevelID().Value == TutorialLevel &&
                          LevelService::CurrentLevelType() == "Normal" &&
                          UserData::Instance().GetInt(PastTutorialsKey) == 0;
    if (isWanted) CreateGameCanvasView(contexts_.game, "ClickTutorial").isCleanUpWithLevel(true);
}

void ClickTutorial::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    listener_.create(contexts.coilvane).AddAnySnakeTappedListener(*this);
    Hand->active(false);
    Tween::scale(Hand, 1.2f, 0.45f).ease(Ease::InOutSine).yoyo();
}

void ClickTutorial::OnDestroyed(GameEntity& entity) {
    // Also takes the published ID out of the context, where it would otherwise outlast the
    // tutorial.
    pointAt(nullptr);
    UserData& progress = UserData::Instance();
    progress.SetInt(PastTutorialsKey, progress.GetInt(PastTutorialsKey) + 1);
    ZunderView::OnDestroyed(entity);
}

void ClickTutorial::OnAnySnakeTapped(CoilvaneEntity&, const Ref<SnakeController>& snake) {
    // A tap on another snake leaves the hand where it is.
    if (snake == snake_) pointAt(nullptr);
}

SnakeController* ClickTutorial::nextSnake() const {
    // While a snake still moves on screen nobody is chosen, so the hand stays hidden between two
    // snakes.
    if (SnakeService::GetOnScreenMovingSnakes().count() > 0) return nullptr;
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        RayHit inTheWay;
        SnakeController* snake = entity.snake().SnakeController.get();
        if (snake && !snake->IsMoving() && !snake->CheckBlockedSnake(inTheWay)) return snake;
    }
    return nullptr;
}

// Keeps three things in step: the chosen snake, the hand's visibility and the published ID. Null
// clears them all; the ID is asked for first, since there may be none to remove.
void ClickTutorial::pointAt(SnakeController* snake) {
    CoilvaneContext& coilvane = contexts().coilvane;
    snake_ = snake;
    Hand->active(snake);
    if (snake)
        coilvane.ReplaceTutorialCurrentSnakeID(snake->ID);
    else if (coilvane.hasTutorialCurrentSnakeID())
        coilvane.RemoveTutorialCurrentSnakeID();
}

void ClickTutorial::eachStep() {
    if (!LinkedEntity() || isClosing()) return;
    if (!snake_) pointAt(nextSnake());
    if (!snake_) return;
    const Vector3 head = contexts().game.camera().Value->worldToScreen(snake_->HeadTransform().position());
    Hand->position({head.x, head.y, 0});
}
