// A worker's figure stands in its owner's view. While the worker is out, that one is hidden and a copy walks.
#pragma once

#include "engine/scene/delayed_call.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

// Makes an owner of the entity in whose view it stands. Its animator plays "Idle", "Moving" and "Working".
class WorkerControllerView final : public IndependentView, public IView {
public:
    bool IsActiveWorker = false;  // the copy, which owns nothing
    FIELDS(IndependentView, IsActiveWorker)

    SceneObject& object() const override { return Behaviour::object(); }
    using IView::Link;
    void Link(Contexts&, TapToBuildEntity& owner) override;
    void Unlink() override {}

protected:
    void whenStarted() override;
};

class ActivatedWorkerView final : public ZunderView, public IActivatedWorkerListener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnActivatedWorker(TapToBuildEntity&, const Vector2Int& target, std::int32_t,
                           WorkerState state) override;

private:
    void arrive();

    Ref<WorkerControllerView> figure_, ownersFigure_;
    TimerHandle walk_;
};

}  // namespace TapToBuild
