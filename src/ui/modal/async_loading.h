// Covers everything while the player has to wait: an advertisement is about to start, a purchase is under
// way.
//
//     app().isAsyncLoading(true);
//     app().asyncLoadingEntity()->isCancelable(true);   // a close button shows up after a while
//     ...
//     app().isAsyncLoading(false);
//
// Closing the cover doesn't end what it was waiting for. While it is there the back key does nothing.
#pragma once

#include "components/app_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "ecs/reactive_system.h"
#include "engine/canvas/ui_group.h"
#include "ui/controls/ui_button.h"
#include "ui/views/zunder_view.h"

class AsyncLoadingSystem final : public ReactiveSystem<AppEntity> {
public:
    explicit AsyncLoadingSystem(Contexts& contexts);

protected:
    bool Filter(AppEntity& entity) override;
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class AsyncLoadingView final : public ZunderView, public IAnyAsyncLoadingRemovedListener {
public:
    Ref<UiGroup> Background;
    Ref<UiImage> Logo;
    Ref<UiImageButton> CloseButton;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void OnAnyAsyncLoadingRemoved(AppEntity& ended) override;

    FIELDS(ZunderView, Background, Logo, CloseButton)

private:
    void appear(bool fades);
    void offerToClose();
    void OnCloseButton(UiButtonBase&);

    ListenerEntity<AppEntity> listener_;
    const AppEntity* wait_ = nullptr;  // the one that it covers
    Tween coming_, closeButtonComing_;
};
