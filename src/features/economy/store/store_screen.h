// The store's screen: its pages, a tab for each when there are several, and the purse.
//
// While coins are being bought it takes no further order. Whoever came from a level is back there as soon as
// he has bought something.
#pragma once

#include "features/economy/coins/currency_ui_view.h"
#include "features/economy/store/store_pages.h"
#include "ui/modal/modal_ui_screen.h"

enum class CoilvaneStoreUiTab : std::int32_t { Offers };

struct StoreTabData : Record {
    std::string Name;  // the key of its caption
    std::shared_ptr<Sprite> PageIcon;
    bool InitScreen = false;
    TemplateOf<StorePageBaseView> Page;
    TemplateOf<StorePageToggleView> Toggle;
    TemplateOf<SceneObject> Separator;  // between this page and the next
    FIELDS(Record, Name, PageIcon, InitScreen, Page, Toggle, Separator)
};

struct StoreScreenData final : DataAsset {
    std::vector<StoreTabData> Tabs;
    FIELDS(DataAsset, Tabs)
};

class StoreMainScreenView final : public ModalUiScreen,
                                  public IAnyRequestStorePurchaseListener,
                                  public IAnyPurchaseSuccessfulListener,
                                  public IAnyPurchaseFailedListener {
public:
    std::shared_ptr<StoreScreenData> ScreenData;
    Ref<SwipeableScreenManager> StoreSwipe;
    Ref<CurrencyUiView> Coins;
    Ref<SceneObject> TabsContainer, TouchBlocker;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyRequestStorePurchase(GameEntity&, const std::shared_ptr<ScriptableIapItem>& product) override;
    void OnAnyPurchaseSuccessful(GameEntity&) override;
    void OnAnyPurchaseFailed(GameEntity&) override { TouchBlocker->active(false); }

    FIELDS(ModalUiScreen, ScreenData, StoreSwipe, Coins, TabsContainer, TouchBlocker)

private:
    void addPages(bool hasTabs);
    void OnTabSelected(int index) { StoreSwipe->SetScreen(index, false); }
};
