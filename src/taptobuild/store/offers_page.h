// The store's page of currencies: gems for a video or for real money, and tickets and coins for gems.
#pragma once

#include "taptobuild/store/store_config.h"
#include "taptobuild/store/store_pages.h"

namespace TapToBuild {

// A pack is worth as much more as the player's latest island is dearer, also while he visits an event.
BigInteger coinsOf(const ShopSoftCurrencyData& pack);

class StorePackCellView final : public StorePageBaseCellView {
public:
    RefOrNone<UiImage> Icon;
    Ref<UiLabel> Amount, Price;
    Ref<UiButtonBase> Button;
    FIELDS(StorePageBaseCellView, Icon, Amount, Price, Button)

    // A tap makes a new entity, which `request` fills.
    void Setup(const std::string& amount, std::string price, const std::string& iconFile,
               std::function<void(TapToBuildEntity&)> request);
};

class StoreOfferPageView final : public StorePageBaseView {
public:
    Ref<SceneObject> GemPacks, CoinPacks;
    TemplateOf<StorePageBaseCellView> RewardedVideoCellTemplate;
    TemplateOf<StorePackCellView> TicketCellTemplate;
    // One for each pack; the last one serves for any beyond them.
    std::vector<TemplateOf<StorePackCellView>> IapCellTemplates, CoinCellTemplates;
    FIELDS(StorePageBaseView, GemPacks, CoinPacks, RewardedVideoCellTemplate, TicketCellTemplate,
           IapCellTemplates, CoinCellTemplates)

    void Setup() override;

private:
    void addTickets(const ShopTicketData& pack);
    void addGems(const std::shared_ptr<ShopIapProduct>& pack, int index);
    void addCoins(const std::shared_ptr<ShopSoftCurrencyData>& pack, int index);
};

}  // namespace TapToBuild
