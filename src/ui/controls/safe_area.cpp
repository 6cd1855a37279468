/*
 * Measures the insets of the screen, publishes them in the app context and fits cameras and
 * canvases to them. measureSafeArea stores the insets in pixels and, beside them, the canvas size
 * that makes up for them. Cameras work from the pixels alone, while canvases also need that second
 * component, so both must be there before a canvas adapts.
 */
#include "ui/controls/safe_area.h"

#include "components/app.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/platform/phone.h"
#include "engine/platform/window.h"

// A larger inset at the top is no notch; some phones report one while they turn.
static constexpr int HighestNotch = 300;

static Vector2 screenSize() { return {float(Window::size().x), float(Window::size().y)}; }

void measureSafeArea(Contexts& contexts) {
    const Rect area = Phone::safeArea();
    const Vector2 screen = screenSize();
    // Heights count from below. If the area reaches from 60 to 2300 on a screen 2400 high, the
    // notch is 100 and the bottom inset 60.
    const int notch = int(screen.y - area.max().y), bottom = int(area.y);
    const int top = notch > HighestNotch ? 0 : notch;
    contexts.app.SetSafeArea(top, bottom, 0, 0);

    const Vector2 border{0, float(top + bottom)};
    // On 1080 by 2400 pixels with a border of 160 and a reference of 1080 by 1920, the height
    // becomes 2560 / 2400 * 1920 = 2048. The tighter fit is then the width, at one pixel per unit,
    // so the border takes 160 units too.
    const Vector2 required = (screen + border) / screen * Configs::SafeArea->ReferenceResolution;
    const float pixelsPerUnit = std::min(screen.x / required.x, screen.y / required.y);
    contexts.app.ReplaceSafeAreaFactor(border, border / pixelsPerUnit, required);
}

Rect SafeAreaUtil::CalculateSafeAreaRect(int top, int bottom, int left, int right) {
    const Vector2 screen = screenSize();
    return {float(left), float(bottom), screen.x - float(left + right), screen.y - float(top + bottom)};
}

int SafeAreaUtil::CalculatePhysicalHeight(float pixels) {
    AppContext& app = Contexts::sharedInstance().app;
    // Without a border there is no ratio to convert by, and the division below would be by zero.
    if (!app.hasSafeAreaFactor() || app.safeAreaFactor().BorderScreenSize.y <= 0) return int(pixels);
    const SafeAreaFactorComponent& factor = app.safeAreaFactor();
    return int(factor.BorderCanvasSize.y * pixels / factor.BorderScreenSize.y);
}

void AbstractSafeArea::whenCreated() {
    AppContext& app = Contexts::sharedInstance().app;
    listener_.create(app).AddAnySafeAreaListener(*this);
    // The listener hears of later changes; an area that was published before has to be fetched by
    // hand.
    if (!app.hasSafeArea()) return;
    const SafeAreaComponent& area = app.safeArea();
    OnAnySafeArea(*app.safeAreaEntity(), area.Top, area.Bottom, area.Left, area.Right);
}

void AbstractSafeArea::whenDestroyed() { listener_.destroy(); }

void SafeAreaCamera::whenCreated() {
    // Must be kept before the base class is called, as that may adapt the camera at once. Later
    // changes start from these values too, so they don't add up.
    size_ = get<ViewCamera>()->orthographicSize;
    position_ = object().position();
    AbstractSafeArea::whenCreated();
}

void SafeAreaCamera::OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t bottom, std::int32_t left,
                                   std::int32_t right) {
    const Rect free = SafeAreaUtil::CalculateSafeAreaRect(top, bottom, left, right);
    const bool isWide = free.width / free.height > targetAspectRatio;
    // On 1080 by 2400 with insets of 100 and 60 the free part is 1080 by 2240, narrower than
    // 0.5625. The width decides: visible is 1920, and the camera's size grows by 2400 / 1920 =
    // 1.25.
    const float screen = screenSize().y, visible = isWide ? free.height : free.width / targetAspectRatio;
    const float size = screen / visible * size_;
    get<ViewCamera>()->orthographicSize = size;
    // An orthographic size is half the height, and the free part's middle is off by half the
    // difference of the insets, so the two halves cancel out. A larger inset at the top moves the
    // camera up and thus the picture down.
    object().position(position_ + Vector3{0, size / screen * float(top - bottom), 0});
}

void SafeAreaCanvas::OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t bottom, std::int32_t,
                                   std::int32_t) {
    const Vector2 required = Contexts::sharedInstance().app.safeAreaFactor().RequiredCanvasSize;
    object().getAbove<UiCanvas>()->reference(required);

    const auto keepFree = [](LayoutItem* spacer, int pixels) {
        if (spacer) spacer->preferredHeight(float(SafeAreaUtil::CalculatePhysicalHeight(float(pixels))));
    };
    keepFree(Top.get(), top);
    keepFree(Bottom.get(), bottom);
}
