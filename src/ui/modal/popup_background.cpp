#include "ui/modal/popup_background.h"

#include "components/app.h"
#include "components/game.h"
#include "ui/controls/theme.h"

void UiPopupBackground::whenCreated() {
    listener_.create(Contexts::sharedInstance().app).AddAnyModalStackListener(*this);
    Group->alpha(0);
    object().active(false);
}

void UiPopupBackground::whenDestroyed() { listener_.destroy(); }

void UiPopupBackground::OnAnyModalStack(AppEntity&, ModalCategory category,
                                        const std::shared_ptr<std::vector<GameEntity*>>& stack) {
    if (category != Category) return;
    if (stack->empty()) return show(false);
    const GameEntity& top = *stack->back();
    if (!top.hasView()) return;
    const SceneObject& view = top.view().Value->object();
    if (view.parent() != object().parent()) return show(false);  // its own canvas has a backdrop too
    standBehind(view);
    show(!top.isHidePopupBackground() && !top.isGameUiIgnorePopupBackground());
}

// Counted without the backdrop itself, which leaves its place as it takes the new one.
void UiPopupBackground::standBehind(const SceneObject& view) {
    const int place = view.siblingIndex();
    object().siblingIndex(object().siblingIndex() < place ? place - 1 : place);
}

void UiPopupBackground::show(bool isShown) {
    if (isShown) object().active(true);
    if (std::exchange(isShown_, isShown) == isShown) return;
    const float seconds = Configs::Theme->PopupAnimationDuration;
    Group->catchesTouches(isShown);  // what lies behind it is uncovered from here on
    fade_.kill();
    if (isShown)
        fade_ = Tween::fade(Group, 1, seconds / 1.5f);
    else
        fade_ = Tween::fade(Group, 0, seconds).whenCompleted([this] { object().active(false); });
}
