// Pages that lie side by side on a strip, one screen wide each, and the toggles that slide it to theirs.
//
// Only the pages that can be seen are active.
#pragma once

#include "engine/animation/animator.h"
#include "engine/canvas/controls.h"
#include "engine/scene/tween.h"

class BaseSwipableScreen : public Behaviour {
public:
    virtual void OnForeground() {}  // the strip sets off for it
    virtual void OnVisible() { object().active(true); }
    virtual void OnHidden() { object().active(false); }

    FIELDS(Behaviour)
};

class BaseSwipableScreenToggle : public Behaviour {
public:
    Ref<TickBox> Toggle;
    Ref<StateAnimator> Animator;  // plays "isOn" and "!isOn"

    // Tells its page's index whenever it is switched on.
    void Setup(bool isOn, int index, Delegate<int> onSelected);
    void SetToggleStatus(bool isOn) { Toggle->isOn(isOn); }

    FIELDS(Behaviour, Toggle, Animator)

private:
    void OnToggleValueChanged(TickBox& toggle);

    int index_ = 0;
    Delegate<int> onSelected_;
};

class SwipeableScreenManager : public Behaviour {
public:
    static constexpr float UiWidth = 1080;

    Ref<UiRect> Content, Separators;
    Ref<TickGroup> Pagination;
    Ease SlideEase = Ease::Linear;

    void AddScreen(BaseSwipableScreen& screen, BaseSwipableScreenToggle& toggle);  // behind the others
    void SetScreen(int index, bool isImmediate);  // a page that isn't there is ignored
    virtual void GoToScreen(int index);

    FIELDS(Behaviour, Content, Separators, Pagination, SlideEase)

private:
    struct Page {
        Ref<BaseSwipableScreen> screen;
        Ref<BaseSwipableScreenToggle> toggle;
    };
    Page& page(int index) { return pages_[std::size_t(index)]; }
    Vector2 placeThatShows(int index) const;
    void hideOthers();

    std::vector<Page> pages_;
    int current_ = 0;
    Tween slide_;
};
