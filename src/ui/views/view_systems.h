// Gives entities the views that they ask for.
//
// An Asset, AssetString or AssetReference names the template, Parent the view to stand under. Whoever asks up
// to the view barrier has the view before this frame's events. A pooled view comes from its template's pool
// when one is free there, and stands above its siblings like a new one.
//
// A view that fails costs its own entity only: it is logged and flagged as destroyed, so that nothing waits
// for a popup that will never show.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/scene/template.h"
#include "ui/views/zunder_view.h"

class AddViewSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit AddViewSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override;
    void Execute(Entities entities) override;

private:
    void addView(GameEntity& entity);
    IView& takePooled(const Template& asset, const std::string& name, SceneObject* parent);

    Contexts& contexts_;
};
