/*
 * A backdrop shared by the popups of one category. Each change of that category's stack moves it
 * right behind the topmost view and fades it in or out. It listens through an entity of its own
 * from creation to destruction.
 */
#include "ui/popup_background.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/listener_entity.h"
#include "ui/theme.h"

void UiPopupBackground::whenCreated() {
    listening_ = &CreateListenerEntity(Contexts::sharedInstance().app);
    listening_->AddAnyModalStackListener(*this);
    Group->alpha(0);
    object().active(false);
}

void UiPopupBackground::whenDestroyed() { DestroyListenerEntity(*listening_); }

void UiPopupBackground::OnAnyModalStack(AppEntity&, ModalCategory category,
                                        const std::shared_ptr<std::vector<GameEntity*>>& stack) {
    if (category != Category) return;
    if (stack->empty()) return show(false);
    const GameEntity& top = *stack->back();
    if (!top.hasView()) return;
    // Counted without the backdrop itself, which leaves its place as it takes the new one.
    const SceneObject& view = top.view().Value->object();
    const int place = view.siblingIndex();
    // From place 2 with the view at 5, leaving shifts the view to 4, so 4 is right behind it. From
    // 7, taking 5 pushes the view to 6.
    object().siblingIndex(object().siblingIndex() < place ? place - 1 : place);
    show(!top.isHidePopupBackground() && !top.isGameUiIgnorePopupBackground());
}

void UiPopupBackground::show(bool isShown) {
    if (isShown) object().active(true);
    // A repeated request leaves the running fade alone.
    if (std::exchange(isShown_, isShown) == isShown) return;
    const float seconds = Configs::Theme->PopupAnimationDuration;
    // A fade out that went on would deactivate the backdrop while it is being shown again.
    fade_.kill();
    if (isShown)
        fade_ = Tween::fade(Group, 1, seconds / 1.5f);
    else
        fade_ = Tween::fade(Group, 0, seconds).whenCompleted([this] { object().active(false); });
}
