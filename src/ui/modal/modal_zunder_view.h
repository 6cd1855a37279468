// A view that takes its turn on a stack: screens on one, popups on another.
//
// The topmost view of each stack is shown. Another one opened above it suspends it; when that one closes, it
// is resumed. The stack decides (modal_feature.h); the view carries it out, with or without a motion.
#pragma once

#include <functional>

#include "ui/views/zunder_view.h"

enum class ModalState : std::int32_t { Show, Hide, Suspend, Resume };
inline const char* enumNames(ModalState) { return "Show, Hide, Suspend, Resume"; }

class ModalZunderView : public ZunderView, public ITopModalListener, public ITopModalRemovedListener {
public:
    using Completed = std::function<void()>;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnTopModal(GameEntity& entity) override;
    void OnTopModalRemoved(GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;  // hides it first

    virtual void Show(Completed whenDone = {});
    virtual void Hide(Completed whenDone = {});
    virtual void Suspend(Completed whenDone = {});
    virtual void Resume(Completed whenDone = {});

    FIELDS(ZunderView)
};

// A view whose buttons work only while it is fully shown: the listeners come when it has arrived and go when
// it begins to leave.
struct IModalDelegate {
    virtual void AddListeners() = 0;
    virtual void RemoveListeners() = 0;

protected:
    ~IModalDelegate() = default;
};
