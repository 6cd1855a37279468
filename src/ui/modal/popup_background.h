// Dims what lies behind the topmost popup, and keeps touches from it.
//
// It stands among the popups of its canvas and moves directly behind the one on top. A popup whose entity is
// flagged for it does without.
#pragma once

#include "components/app_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/tween.h"
#include "ui/modal/modal_zunder_view.h"

class UiPopupBackground final : public Behaviour, public IAnyModalStackListener {
public:
    ModalCategory Category = ModalCategory::Popup;
    Ref<UiGroup> Group;

    FIELDS(Behaviour, Category, Group)

    void OnAnyModalStack(AppEntity& entity, ModalCategory category,
                         const std::shared_ptr<std::vector<GameEntity*>>& stack) override;

protected:
    void whenCreated() override;
    void whenDestroyed() override;

private:
    void standBehind(const SceneObject& view);
    void show(bool isShown);

    ListenerEntity<AppEntity> listener_;
    bool isShown_ = false;
    Tween fade_;
};
