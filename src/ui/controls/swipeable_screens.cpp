/*
 * Moves a strip of pages so that the chosen one fills the screen. AddScreen comes first and fixes
 * a page's index and place; SetScreen then jumps or slides. current_ is the page that the strip
 * shows or is heading for, and hideOthers goes by it once a slide has ended.
 */
#include "ui/controls/swipeable_screens.h"

#include "engine/canvas/awareness.h"

static constexpr float SecondsPerPage = 0.1f;

void BaseSwipableScreenToggle::Setup(bool isOn, int index, Delegate<int> onSelected) {
    index_ = index;
    // Set before the handler is attached, so that the initial state doesn't report a selection.
    // The animator has to be told separately for that reason.
    Toggle->isOn(isOn);
    Toggle->changed += {this, &BaseSwipableScreenToggle::OnToggleValueChanged};
    Animator->set("isOn", isOn);
    onSelected_ = std::move(onSelected);
}

void BaseSwipableScreenToggle::OnToggleValueChanged(TickBox& toggle) {
    if (toggle.isOn()) onSelected_(index_);
    Animator->set("isOn", toggle.isOn());
}

void SwipeableScreenManager::AddScreen(BaseSwipableScreen& screen, BaseSwipableScreenToggle& toggle) {
    // The third page lies at 2 * 1080 = 2160, and placeThatShows(2) moves the strip to -2160.
    screen.rect().anchoredPosition({float(pages_.size()) * UiWidth, screen.rect().anchoredPosition().y});
    screen.OnHidden();
    pages_.push_back({&screen, &toggle});
}

void SwipeableScreenManager::SetScreen(int index, bool isImmediate) {
    if (index < 0 || index >= int(pages_.size())) return;
    if (!isImmediate) return GoToScreen(index);
    current_ = index;
    page(index).screen->OnVisible();
    page(index).toggle->SetToggleStatus(true);
    Content->anchoredPosition(placeThatShows(index));
}

void SwipeableScreenManager::GoToScreen(int index) {
    const int from = std::exchange(current_, index);
    // The pages in between slide through the picture, so they are shown as well. From 1 to 3 that
    // is 1, 2 and 3, in 0.2 seconds.
    for (int i = std::min(from, index); i <= std::max(from, index); ++i) page(i).screen->OnVisible();
    page(index).screen->OnForeground();
    Awareness::opens(page(index).screen->object());
    // A slide under way gives up here, and the new one starts from wherever the strip is by now.
    slide_.kill();
    slide_ =
        Tween::moveAnchored(Content, placeThatShows(index), SecondsPerPage * float(std::abs(index - from)))
            .ease(SlideEase)
            .whenCompleted([this] { hideOthers(); });
}

Vector2 SwipeableScreenManager::placeThatShows(int index) const {
    return {-float(index) * UiWidth, Content->anchoredPosition().y};
}

void SwipeableScreenManager::hideOthers() {
    for (int i = 0; i < int(pages_.size()); ++i) {
        if (i != current_) page(i).screen->OnHidden();
    }
}
