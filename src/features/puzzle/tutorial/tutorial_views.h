// What explanations are made of: the popup that presents something new, and the hand that shows a drag.
#pragma once

#include "ui/modal/generic_popup.h"
#include "ui/motions/popup_entrance.h"

// The new thing grows out of its own shadow, and is named.
class BaseTutorialPopupUiView : public GenericPopupUiView {
public:
    Ref<UiImage> Icon;
    Ref<UiLabel> Title, Name;
    Ref<PopupEntrance> Entrance;
    Ease IconEase = Ease::OutBack;
    FIELDS(GenericPopupUiView, Icon, Title, Name, Entrance, IconEase)

    void Show(Completed whenDone = {}) override;

protected:
    void whenCreated() override { iconColor_ = Icon->color(); }

private:
    Color iconColor_;
};

// Draws a figure of eight over its box as long as it is there.
class TutorialMoveView final : public ZunderView {
public:
    Ref<UiRect> Box, Child;
    float Duration = 2;  // seconds for one
    FIELDS(ZunderView, Box, Child, Duration)

    void SetInfinityPosition(float t);

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    Tween fade_, move_;
};
