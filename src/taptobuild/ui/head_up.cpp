/*
 * Connects what surrounds the board to the mode. The whole interface and the header follow
 * listeners, while a conditional view asks its rule again in the late step. Button listeners are
 * added at creation. The exit button also holds the back key from being enabled in a running mode
 * until it is disabled.
 */
#include "taptobuild/ui/head_up.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/canvas/layouts.h"
#include "taptobuild/shell/service.h"
#include "ui/controls/safe_area.h"
#include "ui/modal/go_back.h"
#include "ui/screens/ui_feature.h"

namespace TapToBuild {

void TapToBuildGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    listener_.create(app()).AddAnyModalStackListener(*this);
}

void TapToBuildGameUiView::Unlink() {
    listener_.destroy();
    GameUiView::Unlink();
}

// Each stack is searched through its whole depth, not just its top, so a popup of the mode that
// lies under another modal still keeps the interface hidden.
bool TapToBuildGameUiView::IsVisible() const {
    for (const AppEntity& stack : app().GetEntities(AppMatcher::ModalStack())) {
        if (std::ranges::any_of(*stack.modalStack().Value, &GameEntity::hasLinkedTapToBuildEntity))
            return false;
    }
    return true;
}

void ConditionalView::eachLateStep() {
    if (!isModeRunning()) return;
    const bool shows = isShown();
    // Compared first, so that Content is switched only when the answer changes.
    if (Content->active() != shows) Content->active(shows);
    if (auto* item = get<LayoutItem>()) item->ignored(!shows);
    if (shows) refresh();
}

void HeadUpButton::whenCreated() {
    Button->AddClickListener([this](UiButtonBase&) {
        if (isModeRunning()) OnClick();
    });
}

void ExitButton::whenCreated() {
    Button->AddClickListener([this](UiButtonBase&) { leave(); });
}

void ExitButton::whenEnabled() {
    if (isModeRunning()) takeBackKey(app(), {this, &ExitButton::leave});
}

void ExitButton::whenDisabled() { returnBackKey(app(), {this, &ExitButton::leave}); }
void ExitButton::leave() { TapToBuildService::Instance().Stop(); }

void SettingsButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase&) { openSettings(game()); });
}

void UiHeaderView::whenCreated() {
    IndependentAppListenerView::whenCreated();
    Listener->AddAnySafeAreaListener(*this);
    // Applies the area that is already known, so the header needn't wait for a change to get its
    // size.
    if (AppEntity* area = app().safeAreaEntity()) OnAnySafeArea(*area, area->safeArea().Top, 0, 0, 0);
}

void UiHeaderView::OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t, std::int32_t, std::int32_t) {
    // The halving is done in whole numbers before the conversion: a top of 101 shifts the strip by
    // 50.
    rect().anchoredPosition({0, float(SafeAreaUtil::CalculatePhysicalHeight(float(top / 2)))});
    rect().sizeDelta({0, float(SafeAreaUtil::CalculatePhysicalHeight(float(top)) + 1)});
}

}  // namespace TapToBuild
