/*
 * Keeps the back actions in a list in the app context and runs the last one when back is pressed
 * and nothing covers the game. Initialize makes the list, so it must come before the first taking
 * or returning.
 */
#include "ui/modal/go_back.h"

#include "components/app.h"
#include "device/debug_screen.h"
#include "device/web_view.h"
#include "engine/canvas/user_input.h"
#include "publisher/offer_popup.h"
#include "publisher/vimbel_popup.h"

void takeBackKey(AppContext& app, Delegate<> action) {
    app.goBackActions().Value->push_back(std::move(action));
}

void returnBackKey(AppContext& app, const Delegate<>& action) {
    std::vector<Delegate<>>& actions = *app.goBackActions().Value;
    // The action may stand anywhere in the list; one that isn't there changes nothing.
    if (const auto found = std::ranges::find(actions, action); found != actions.end()) actions.erase(found);
}

void GoBackSystem::Initialize() { app_.SetGoBackActions(std::make_shared<std::vector<Delegate<>>>()); }

void GoBackSystem::Execute() {
    const std::vector<Delegate<>>& actions = *app_.goBackActions().Value;
    const bool isCovered = app_.isAsyncLoading() || VimbelPopup::isShown() || OfferPopup::current() ||
                           WebView::isOpen() || DebugScreen::isOpen();
    if (UserInput::backPressed() && !isCovered && !actions.empty()) actions.back()();
}
