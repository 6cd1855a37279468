// What the views of the building game derive from.
//
// The interface makes views for Game entities only, while the mode keeps its state in a context of its own.
// So each view stands on a pair of entities (shell/links.h makes them) and reads its input from the mode's.
// Flagging that one ends both; for a popup or a screen, so does flagging the other.
//
//     void RefillPopup::Link(Contexts& contexts, TapToBuildEntity& entity) {
//         ModalUiPopup::Link(contexts, entity);      // first, always
//         on(*BuyButton, [this] { buy(); });
//     }
#pragma once

#include "components/tap_to_build_listeners.h"
#include "ecs/listener_entity.h"
#include "ui/modal/modal_ui_popup.h"
#include "ui/modal/modal_ui_screen.h"

namespace TapToBuild {

// From the end of the mode's start to the beginning of its closing: its clock, settings and balances are
// there.
bool isModeRunning();

// Plays the state of that name on the animators of the object: this is how a template answers what its view
// announces ("Expand", "Tapped").
void announce(const Behaviour& view, std::string_view happening);

// A view of one of the mode's entities that is linked by whoever places it.
class IView : public ::IView {
public:
    void Link(Contexts&, GameEntity&) override {}
    virtual void Link(Contexts& contexts, TapToBuildEntity& entity) = 0;
};

template <class Base>
class PairedView : public Base, public ITapToBuildDestroyedListener {
public:
    // None once it has gone, which may be while the view still leaves the screen.
    TapToBuildEntity* LinkedEntity() const { return entity_; }
    GameEntity* LinkedGameEntity() const { return Base::LinkedEntity(); }

    void Link(Contexts& contexts, GameEntity& entity) override;
    virtual void Link(Contexts& contexts, TapToBuildEntity& entity);
    void Unlink() override;
    using Base::OnDestroyed;
    void OnDestroyed(TapToBuildEntity&) override { Base::Close(); }

private:
    void OnEntityGone(Entity&);

    TapToBuildEntity* entity_ = nullptr;
};

class ZunderView : public PairedView<::ZunderView> {
public:
    FIELDS(::ZunderView)
};

template <class Base>
class PairedModal : public PairedView<Base>, public IModalDelegate {
public:
    using Completed = ModalZunderView::Completed;
    using Action = std::function<void()>;

    void Unlink() override;
    using PairedView<Base>::OnDestroyed;
    void OnDestroyed(GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void Resume(Completed whenDone = {}) override;
    void Hide(Completed whenDone = {}) override;
    void AddListeners() override {}
    void RemoveListeners() override {}

protected:
    // What the button does while the view stands, in place of what it did before.
    void on(UiButtonBase& button, Action action);

private:
    // Its buttons give way to a finger only once it listens to them.
    Completed whenArrived(Completed whenDone);
    bool answers() const;

    std::vector<Ref<UiButtonBase>> buttons_;
};

class ModalUiPopup : public PairedModal<::ModalUiPopup> {
public:
    FIELDS(::ModalUiPopup)
};

class ModalUiScreen : public PairedModal<::ModalUiScreen> {
public:
    FIELDS(::ModalUiScreen)
};

class DependentZunderView : public Behaviour, public IView {
public:
    SceneObject& object() const final { return Behaviour::object(); }
    TapToBuildEntity* LinkedEntity() const { return entity_; }
    using IView::Link;
    void Link(Contexts&, TapToBuildEntity& entity) override { entity_ = &entity; }
    void Unlink() override {}

    FIELDS(Behaviour)

private:
    TapToBuildEntity* entity_ = nullptr;
};

// Shows no entity of its own.
class IndependentView : public Behaviour {
public:
    FIELDS(Behaviour)
};

// These hear of any entity's changes for as long as they live: Listener->AddAnyPlayerLevelListener(*this).
class IndependentGameListenerView : public IndependentView {
public:
    FIELDS(IndependentView)

protected:
    void whenCreated() override;
    void whenDestroyed() override { Listener.destroy(); }

    ListenerEntity<TapToBuildEntity> Listener;
};

class IndependentAppListenerView : public IndependentView {
public:
    FIELDS(IndependentView)

protected:
    void whenCreated() override;
    void whenDestroyed() override { Listener.destroy(); }

    ListenerEntity<AppEntity> Listener;
};

extern template class PairedView<::ZunderView>;
extern template class PairedView<::ModalUiPopup>;
extern template class PairedView<::ModalUiScreen>;
extern template class PairedModal<::ModalUiPopup>;
extern template class PairedModal<::ModalUiScreen>;

}  // namespace TapToBuild
