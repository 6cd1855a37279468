/*
 * Animates explanations: a popup's icon grows from nothing while it turns from black to its own
 * colour, and a child loops through its box while its view is enabled. The view keeps its tweens
 * so that disabling it can kill them.
 */
#include "features/puzzle/tutorial/tutorial_views.h"

#include <numbers>

void BaseTutorialPopupUiView::Show(Completed whenDone) {
    GenericPopupUiView::Show(std::move(whenDone));
    Icon->object().localScale({});
    Icon->color({0, 0, 0, 1});
    Entrance->Play()
        .insert(0.05f, Tween::scale(Icon, 1, 0.45f).ease(IconEase))
        .insert(0.05f, Tween::color(Icon, iconColor_, 0.45f))
        .insert(0.15f, Tween::punchScale(Title, One * 0.25f, 0.36f))
        .insert(0.2f, Tween::punchScale(Name, One * 0.25f, 0.36f));
}

void TutorialMoveView::whenEnabled() {
    TweenSequence oneAfterAnother(this);
    for (Picture* picture : object().allBelow<Picture>()) {
        // A disabled picture gets no place in the sequence, or the others would wait 0.4 seconds
        // for it.
        if (!picture->enabled()) continue;
        picture->color(picture->color().withAlpha(0));
        oneAfterAnother.append(Tween::fade(*picture, 1, 0.4f));
    }
    fade_ = oneAfterAnother;
    SetInfinityPosition(0);
    move_ = Tween::value<float>(this, 0, 1, Duration, [this](float t) { SetInfinityPosition(t); })
                .ease(Ease::Linear)
                .loops();
}

void TutorialMoveView::whenDisabled() {
    fade_.kill();
    move_.kill();
}

void TutorialMoveView::SetInfinityPosition(float t) {
    const float angle = 2 * std::numbers::pi_v<float> * t;
    // One wave across and two upwards make the crossing. As parts of the box's size, the offset is
    // (0.5, 0) at t = 0, about (0.35, 0.5) at t = 0.125 and (0, 0) at t = 0.25.
    Child->anchoredPosition(Vector2{std::cos(angle), std::sin(2 * angle)} * Box->size() * 0.5f);
}
