#include "taptobuild/workers/worker_views.h"

#include "components/game.h"
#include "engine/render/sprite_view.h"
#include "engine/scene/template.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/workers/workers.h"

namespace TapToBuild {

void WorkerControllerView::Link(Contexts&, TapToBuildEntity& owner) {
    if (!owner.hasWorkerView()) owner.AddWorkerView(this);
}

void WorkerControllerView::whenStarted() {
    const ZunderView* view = object().getAbove<ZunderView>();
    if (!IsActiveWorker && view && view->LinkedEntity())
        Link(Contexts::sharedInstance(), *view->LinkedEntity());
}

void ActivatedWorkerView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    constexpr int AboveTheObjects = 120;
    ZunderView::Link(contexts, entity);
    const ActivatedWorkerComponent& task = entity.activatedWorker();
    const TapToBuildEntity* owner = GetEntityWithEntityId(mode(), task.OwnerEntityId);
    if (!owner || !owner->hasView() || !owner->hasWorkerView()) return;
    ownersFigure_ = dynamic_cast<WorkerControllerView*>(owner->workerView().Value.get());
    if (!ownersFigure_) return;

    object().position(owner->view().Value->object().position() + ownersFigure_->object().localPosition());
    figure_ = &copyOf(*ownersFigure_, &object());
    figure_->IsActiveWorker = true;
    figure_->object().localPosition({});
    figure_->object().active(true);
    ownersFigure_->object().active(false);
    for (SpriteView* sprite : figure_->object().allBelow<SpriteView>(true)) {
        sprite->order(AboveTheObjects);
        sprite->ownValues.clear();  // the owner may be in the middle of a flash
    }
    entity.AddActivatedWorkerListener(*this);
    OnActivatedWorker(entity, task.TargetPosition, task.OwnerEntityId, task.State);
}

// A new way takes the place of the old one, whose end is never reached.
void ActivatedWorkerView::OnActivatedWorker(TapToBuildEntity& worker, const Vector2Int& target, std::int32_t,
                                            WorkerState state) {
    if (state == WorkerState::Activating || !isModeRunning()) return;
    const bool isAtWork = state == WorkerState::Walking;
    Vector3 goal = GridService::GridToWorldWithElevation(target);
    if (!isAtWork && ownersFigure_) goal += ownersFigure_->object().localPosition();
    const float seconds = distance(object().position(), goal) * worker.workerData().MoveSpeed;
    // He works from the left, where the first column has no room for him.
    object().localScale({isAtWork && target.x == 0 ? -1.f : 1.f, 1, 1});
    announce(*figure_, "Moving");
    walk_ = Tween::move(*this, goal, seconds).whenCompleted([this] { arrive(); });
}

void ActivatedWorkerView::arrive() {
    TapToBuildEntity* worker = LinkedEntity();
    if (!worker || !isModeRunning()) return;
    WorkerState& state = worker->activatedWorker().State;
    if (state == WorkerState::Walking) state = WorkerState::Activating;
    // The boost may have been bought again while it walked home.
    if (state == WorkerState::Resetting && mode().hasActivateWorkersBoost()) state = WorkerState::Idle;
    announce(*figure_, state == WorkerState::Activating ? "Working" : "Idle");
    if (state != WorkerState::Resetting) return;
    if (ownersFigure_) ownersFigure_->object().active(true);
    // Its owner is free for another worker at once.
    worker->RemoveActivatedWorker();
    worker->isDestroyed(true);
}

}  // namespace TapToBuild
