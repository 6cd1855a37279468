/*
 * Ties each view to its pair of entities and takes that tie apart again. Linking starts from the
 * Game entity and goes on to the mode's, and either a destroyed flag or the entity's end closes
 * the view. Modals add a gate for input: buttons registered through on() act only between arrival
 * and the end of the pair.
 */
#include "taptobuild/ui/mode_views.h"

#include "components/app.h"
#include "components/game.h"
#include "components/tap_to_build.h"
#include "engine/animation/animator.h"
#include "engine/canvas/awareness.h"

namespace TapToBuild {

bool isModeRunning() {
    return mode().isTapToBuildGameActive() && !mode().isTapToBuildQuitting() && app().hasCurrentTime();
}

void announce(const Behaviour& view, std::string_view happening) {
    for (StateAnimator* animator : view.object().all<StateAnimator>()) animator->play(happening);
}

// The second call is virtual and reaches the Link that a view overrides for its own setup. The
// link to the mode's entity is dereferenced unchecked, so the pair must be joined before this.
template <class Base>
void PairedView<Base>::Link(Contexts& contexts, GameEntity& entity) {
    Base::Link(contexts, entity);
    Link(contexts, *entity.linkedTapToBuildEntity().Value);
}

template <class Base>
void PairedView<Base>::Link(Contexts&, TapToBuildEntity& entity) {
    entity.AddTapToBuildDestroyedListener(*this);
    entity.OnDestroyEntity += {this, &PairedView::OnEntityGone};
    entity_ = &entity;
}

// An entity that outlives its view forgets the Game entity, which is about to be used for something else.
template <class Base>
void PairedView<Base>::Unlink() {
    // Emptying the pointer first makes a second Unlink skip this block. The block must come before
    // the base's Unlink, because LinkedGameEntity() is read from the base.
    if (TapToBuildEntity* entity = std::exchange(entity_, nullptr)) {
        entity->OnDestroyEntity -= {this, &PairedView::OnEntityGone};
        if (entity->hasTapToBuildDestroyedListener()) entity->RemoveTapToBuildDestroyedListener(*this);
        if (entity->hasLinkedGameEntity() && entity->linkedGameEntity().Value == LinkedGameEntity())
            entity->RemoveLinkedGameEntity();
    }
    Base::Unlink();
}

template <class Base>
void PairedView<Base>::OnEntityGone(Entity&) {
    // Forgotten at once, so that the later Unlink doesn't touch an entity that has gone. The flag
    // may have started the closing already, hence the check below.
    entity_ = nullptr;
    if (!Base::isClosing()) Base::Close();
}

template <class Base>
void PairedModal<Base>::Unlink() {
    for (const Ref<UiButtonBase>& button : std::exchange(buttons_, {})) {
        if (button) button->RemoveAllClickListeners();
    }
    PairedView<Base>::Unlink();
}

template <class Base>
void PairedModal<Base>::OnDestroyed(GameEntity& entity) {
    if (TapToBuildEntity* own = this->LinkedEntity()) own->isDestroyed(true);
    Base::OnDestroyed(entity);
}

template <class Base>
PairedModal<Base>::Completed PairedModal<Base>::whenArrived(Completed whenDone) {
    // Input opens before the caller's callback runs, so the callback finds a view that can be
    // used.
    return [this, whenDone = std::move(whenDone)] {
        this->group().interactable(true);
        if (whenDone) whenDone();
    };
}

template <class Base>
void PairedModal<Base>::Show(Completed whenDone) {
    Base::Show(whenArrived(std::move(whenDone)));
    // Asks instead of simply locking: a view that arrived within the call above has already been
    // opened to input and must stay so.
    this->group().interactable(this->hasArrived());
}

template <class Base>
void PairedModal<Base>::Resume(Completed whenDone) {
    Base::Resume(whenArrived(std::move(whenDone)));
    this->group().interactable(this->hasArrived());
}

template <class Base>
void PairedModal<Base>::Hide(Completed whenDone) {
    const bool isQuitting = mode().isTapToBuildQuitting();
    Base::Hide(std::move(whenDone));
    // A mode that is quitting doesn't wait for the animation: the motion jumps to its end.
    if (isQuitting) this->motion().complete();
}

template <class Base>
bool PairedModal<Base>::answers() const {
    return this->hasArrived() && this->LinkedEntity() && !this->LinkedGameEntity()->isDestroyed();
}

template <class Base>
void PairedModal<Base>::on(UiButtonBase& button, Action action) {
    // Registering a button again replaces its action but doesn't list it twice. Whether the view
    // answers is asked at each press, not here.
    if (std::ranges::find(buttons_, Ref<UiButtonBase>(&button)) == buttons_.end())
        buttons_.push_back(&button);
    button.RemoveAllClickListeners();
    button.AddClickListener([this, action = std::move(action)](UiButtonBase&) {
        if (answers()) action();
    });
}

// The template bodies live in this file, so a new base needs its line here and its extern
// counterpart in the header.
template class PairedView<::ZunderView>;
template class PairedView<::ModalUiPopup>;
template class PairedView<::ModalUiScreen>;
template class PairedModal<::ModalUiPopup>;
template class PairedModal<::ModalUiScreen>;

void IndependentGameListenerView::whenCreated() { Listener.create(mode()); }
void IndependentAppListenerView::whenCreated() { Listener.create(app()); }

}  // namespace TapToBuild
