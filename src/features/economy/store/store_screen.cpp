/*
 * Builds the store screen from its data and follows purchases while it is open. Link makes the
 * pages, chooses the first one to show and then registers for purchase events. A request raises
 * the touch blocker, and either outcome lowers it again.
 */
#include "features/economy/store/store_screen.h"

#include "components/game.h"
#include "features/shared/settings/coilvane_config.h"

void StoreMainScreenView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    const bool hasTabs = ScreenData->Tabs.size() > 1;
    // The pages must exist before SetScreen below can choose one.
    addPages(hasTabs);
    const bool wantsTab = entity.hasCoilvaneStoreTargetUiTab();
    StoreSwipe->SetScreen(wantsTab ? int(entity.coilvaneStoreTargetUiTab().Value) : 0, true);
    Coins->Show(0.3f, 0.2f);
    TabsContainer->active(hasTabs);
    TouchBlocker->active(false);
    entity.AddAnyRequestStorePurchaseListener(*this);
    entity.AddAnyPurchaseSuccessfulListener(*this);
    entity.AddAnyPurchaseFailedListener(*this);
}

void StoreMainScreenView::addPages(bool hasTabs) {
    std::vector<StoreTabData> tabs = ScreenData->Tabs;
    // Works on a copy, so the shared asset keeps its full list. The template is asked, before any
    // page is made from it.
    std::erase_if(tabs, [](const StoreTabData& tab) { return !tab.Page->IsValid(); });
    int index = 0;
    for (const StoreTabData& tab : tabs) {
        StorePageBaseView& page = tab.Page.instantiate(&StoreSwipe->Content->object());
        page.Setup(hasTabs);
        // Three pages get two separators. Comparing addresses works because the loop goes through
        // tabs by reference.
        if (tab.Separator && &tab != &tabs.back())
            tab.Separator.instantiate(&StoreSwipe->Separators->object());
        StorePageToggleView& toggle = tab.Toggle.instantiate(&StoreSwipe->Pagination->object());
        // The index counts up with the AddScreen calls, so the number that a toggle reports is the
        // one SetScreen needs.
        toggle.Setup(tab.InitScreen, index++, {this, &StoreMainScreenView::OnTabSelected});
        toggle.show(tab.Name, tab.PageIcon);
        StoreSwipe->AddScreen(page, toggle);
    }
}

// A purchase that is refused on the spot has ended before its request is heard of.
void StoreMainScreenView::OnAnyRequestStorePurchase(GameEntity&,
                                                    const std::shared_ptr<ScriptableIapItem>& product) {
    // The product against advertisements doesn't block the screen.
    if (product != Configs::Coilvane->NoAdsProduct && !game().isPurchaseFailed()) TouchBlocker->active(true);
}

void StoreMainScreenView::OnAnyPurchaseSuccessful(GameEntity&) {
    TouchBlocker->active(false);
    // In the main menu the store stays open after a purchase.
    if (!game().isMainMenu()) Close();
}
