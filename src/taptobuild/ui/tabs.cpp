/*
 * Keeps a strip of toggles and a row of pages in step, whichever of them leads. GoToScreen slides
 * the strip to the toggle of the chosen page. A drag of the strip reverses the roles: the pages
 * follow it each late step until it is released and slow, and then the nearest toggle decides the
 * page.
 */
#include "taptobuild/ui/tabs.h"

#include "engine/canvas/layouts.h"
#include "framework/helpers/scene_helpers.h"

namespace TapToBuild {

static constexpr float HalfToggleWidth = 108;
static constexpr float RestingSpeed = 40;
static constexpr float SecondsPerPage = 0.1f;

void TabSwipe::Refresh(int initialScreen) {
    // So that the first and the last toggle can stand in the middle, too.
    ChildrenLayout& row = *Pagination->get<ChildrenLayout>();
    Margins margins = row.margins();
    // If UiWidth is 1080 the margin is 432, which puts the centre of the first toggle at 540, the
    // middle.
    margins.left = margins.right = UiWidth / 2 - HalfToggleWidth;
    row.margins(margins);

    // Refresh may run again, and the watcher's presence shows that the handler is already
    // attached.
    if (!ToggleScrollList->get<DragWatcher>())
        ToggleScrollList->object().add<DragWatcher>().heldChanged += {this, &TabSwipe::OnStripDragged};
    if (initialScreen < 0 || initialScreen >= int(toggles().size())) return;
    shown_ = initialScreen;
    SetScreen(initialScreen, true);
    stripMotion_.kill();
    ToggleScrollList->horizontalPosition(positionThatCenters(initialScreen));
}

void TabSwipe::GoToScreen(int screenIndex) {
    // Stores the new page and yields the old one in one step. From page 1 to 4 the strip takes 0.3
    // seconds; staying on the same page still allows 0.1 for centring.
    const int distance = std::abs(screenIndex - std::exchange(shown_, screenIndex));
    isFlung_ = false;
    SwipeableScreenManager::GoToScreen(screenIndex);
    stripMotion_.kill();
    stripMotion_ =
        Tween::value<float>(this, ToggleScrollList->horizontalPosition(), positionThatCenters(screenIndex),
                            SecondsPerPage * float(std::max(distance, 1)),
                            [this](float position) { ToggleScrollList->horizontalPosition(position); });
}

float TabSwipe::positionThatCenters(int index) const {
    return GetElementNormalizedPosition(*ToggleScrollList, toggles()[std::size_t(index)]->object(),
                                        {0.5f, 0.5f})
        .x;
}

int TabSwipe::nearestToggle() const {
    const std::vector<TickBox*> all = toggles();
    const float middle = ToggleScrollList->rect().screenRect().center().x;
    const auto distance = [&](const TickBox* toggle) {
        return std::abs(toggle->rect().screenRect().center().x - middle);
    };
    return int(std::ranges::min_element(all, {}, distance) - all.begin());
}

void TabSwipe::OnStripDragged(bool isHeld) {
    isHeld_ = isHeld;
    // Letting go only clears isHeld_, so the strip can coast with the pages behind it. Without
    // toggles isFlung_ isn't set here, which spares the late step from indexing an empty list.
    if (!isHeld || toggles().empty()) return;
    isFlung_ = true;
    // Both slides stop, or they would pull against the finger.
    stripMotion_.kill();
    Tween::killAll(Content->object());
}

void TabSwipe::eachLateStep() {
    if (!isFlung_) return;
    if (isHeld_ || length(ToggleScrollList->velocity()) >= RestingSpeed) return followStrip();
    const int nearest = nearestToggle();
    TickBox& toggle = *toggles()[std::size_t(nearest)];
    if (!toggle.isOn()) toggle.isOn(true);
    // Switching the toggle on may already have led to GoToScreen, which clears isFlung_. If the
    // strip came back to the toggle that was on, nothing has called it yet, and the pages still
    // need their final slide.
    if (isFlung_) GoToScreen(nearest);
}

// The pages that come into sight are shown; the slide at the end hides them again.
void TabSwipe::followStrip() {
    // With five toggles, a UiWidth of 1080 and the strip at 0.5, x is -2160, which centres the
    // page at 2160. The page at 3240 is then exactly one width away and isn't woken yet.
    const float x = float(toggles().size() - 1) * -UiWidth * ToggleScrollList->horizontalPosition();
    Content->anchoredPosition({x, Content->anchoredPosition().y});
    for (const SceneObject* child : Content->object().children()) {
        auto* page = child->get<BaseSwipableScreen>();
        if (page && !child->active() && std::abs(page->rect().anchoredPosition().x + x) < UiWidth)
            page->OnVisible();
    }
}

}  // namespace TapToBuild
