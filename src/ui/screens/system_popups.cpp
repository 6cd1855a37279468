/*
 * Answers the buttons of the system popups and decides whether an old version may still be used.
 * Popups that someone waits for give their answer first and then close. The reachability popup
 * borrows the loading cover for a moment, and the update popup compares version numbers to offer
 * or hide its skip button.
 */
#include "ui/screens/system_popups.h"

#include <charconv>

#include "components/app.h"
#include "components/game.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "framework/config/framework_configs.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

void NoInternetPopupView::OnOkButton(UiButtonBase&) {
    answer(*LinkedEntity(), true);
    Close();
}

void ReachabilityPopupView::OnOkButton(UiButtonBase&) {
    // While a delayed call is pending, further taps are ignored, so one cover has one call that
    // lifts it.
    if (trying_) return;
    contexts().app.isAsyncLoading(true);
    trying_ = callLater(this, 1, [this] { contexts().app.isAsyncLoading(false); });
}

// The cover has no way out of its own, so it must not outlast the one who would lift it.
void ReachabilityPopupView::OnDestroyed(GameEntity& entity) {
    if (trying_) contexts().app.isAsyncLoading(false);
    // The pending call's lambda holds this view, so it must not run once the view is gone.
    trying_.kill();
    GenericPopupView::OnDestroyed(entity);
}

void IapFailedView::Link(Contexts& contexts, GameEntity& entity) {
    // Asked before the base class links this view, so that its own linking can't influence the
    // answer.
    const bool isSecond = ModalService::Instance().HasModal<IapFailedView>();
    GenericPopupView::Link(contexts, entity);
    if (isSecond) Close();
}

void ForceUpdatePopupView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    Title->SetStaticText(Localization::ForceUpdatePopupTitle(std::string(Phone::productName())));
    SkipButton->object().active(isNewEnough(Phone::version(), Configs::App->MinimumAppVersion));
}

void ForceUpdatePopupView::AddListeners() {
    UpdateButton->AddClickListener({this, &ForceUpdatePopupView::UpdateApp});
    SkipButton->AddClickListener({this, &ForceUpdatePopupView::Skip});
}
void ForceUpdatePopupView::RemoveListeners() {
    UpdateButton->RemoveAllClickListeners();
    SkipButton->RemoveAllClickListeners();
}

// The popup stays: there is no way around the update but to skip it.
void ForceUpdatePopupView::UpdateApp(UiButtonBase&) { OskelnService::Instance().AppRating->UpdateApp(); }

void ForceUpdatePopupView::Skip(UiButtonBase&) {
    answer(*LinkedEntity(), true);
    Close();
}

static std::vector<int> versionNumbers(std::string_view text) {
    std::vector<int> numbers;
    while (!text.empty()) {
        int number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // One unreadable or overflowing part discards the whole version: "1.2.beta" gives an empty
        // list, not 1 and 2.
        if (error != std::errc()) return {};
        numbers.push_back(number);
        // Skips the number and the one character after it; the minimum keeps the last number,
        // which has none after it, within the text.
        text.remove_prefix(std::min(text.size(), std::size_t(end - text.data()) + 1));
    }
    return numbers;
}

bool ForceUpdatePopupView::isNewEnough(std::string_view installed, std::string_view minimum) {
    // Vectors compare number by number, so "1.10" is newer than "1.9". An unreadable installed
    // version gives an empty list, which is older than any readable minimum.
    return versionNumbers(installed) >= versionNumbers(minimum);
}
