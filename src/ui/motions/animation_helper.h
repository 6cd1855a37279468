// Brings a group onto the screen or takes it off; it answers touches only while it is all there.
#pragma once

#include "engine/canvas/ui_group.h"
#include "engine/scene/tween.h"

struct AnimationHelper {
    static void PopupFadeIn(UiGroup& group, std::function<void()> onComplete = {}) {
        group.object().active(true);
        group.interactable(false);
        Tween::fade(group, 1, 0.5f).from(0).whenCompleted([&group, onComplete] {
            group.interactable(true);
            if (onComplete) onComplete();
        });
    }

    static void PopupFadeOut(UiGroup& group, std::function<void()> onComplete = {}) {
        group.interactable(false);
        Tween::fade(group, 0, 0.5f).whenCompleted([&group, onComplete] {
            group.object().active(false);
            if (onComplete) onComplete();
        });
    }
};
