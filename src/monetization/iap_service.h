// Purchases, as everyone sees them who sells something.
//
//     OskelnService::Instance().Iap->PurchaseProduct(Configs::Iap->NoAds, "main_menu");
//
// The goods come from the item's own Grant, once for each payment: what was paid and not yet given when the
// game ended is given at the next start, as soon as the game is ready. So hardly anyone waits for the result.
#pragma once

#include <optional>

#include "device/app_store.h"
#include "engine/core/task.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

// Whether the player is told how a purchase went: as the settings say, always, or never.
enum class PopupMode : std::int32_t { UseIapConfig, Enabled, Disabled };
inline const char* enumNames(PopupMode) { return "UseIapConfig, Enabled, Disabled"; }

enum class ProductType : std::int32_t { Consumable, NonConsumable, Subscription };
inline const char* enumNames(ProductType) { return "Consumable, NonConsumable, Subscription"; }

// What the store sells; the game's products say what buying them gives.
class ScriptableIapItem : public DataAsset {
public:
    PopupMode SuccessPopupMode = PopupMode::UseIapConfig, FailPopupMode = PopupMode::UseIapConfig;
    ::ProductType ProductType = ::ProductType::Consumable;
    std::string ItemName, ID;
    bool OverrideGoogleId = false;
    std::string GoogleId;

    const std::string& Id() const { return OverrideGoogleId ? GoogleId : ID; }  // in this phone's store
    // Whether the player is told of this end, when the settings would or wouldn't tell him.
    bool ApplyPopupMode(bool success, bool currentValue) const;

    // What can't be given now throws, and is given at the next start.
    virtual void Grant() = 0;
    virtual std::string GrantMessage() const;
    virtual bool IsItemGranted() const = 0;

    FIELDS(DataAsset, SuccessPopupMode, FailPopupMode, ProductType, ItemName, ID, OverrideGoogleId, GoogleId)
};

// A product that is made in code.
class IapItem final : public ScriptableIapItem {
public:
    std::function<void()> OnGrant;
    std::function<bool()> IsGranted;

    void Grant() override {
        if (OnGrant) OnGrant();
    }
    std::string GrantMessage() const override { return ItemName; }
    bool IsItemGranted() const override { return IsGranted && IsGranted(); }
};

// A game without interstitials and banners.
class NoAdsScriptableIapItem final : public ScriptableIapItem {
public:
    void Grant() override;
    std::string GrantMessage() const override;
    bool IsItemGranted() const override;
    FIELDS(ScriptableIapItem)
};

struct ScriptableIapConfig : Config {
    bool SpawnSuccessPopup = true, SpawnFailPopup = true;
    std::string SuccessPopup = "IapSuccessPopup", FailPopup = "IapFailPopup";
    std::shared_ptr<ScriptableIapItem> NoAds;
    std::vector<std::shared_ptr<ScriptableIapItem>> Items;  // all that the store is asked for
    FIELDS(Config, SpawnSuccessPopup, SpawnFailPopup, SuccessPopup, FailPopup, NoAds, Items)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableIapConfig> Iap{};
}

struct TransactionResult {
    std::shared_ptr<ScriptableIapItem> Item;
    bool Success = false;
    std::string Message;  // why not: "user_cancelled"
};

// What the service asks the interface to show around a purchase. By itself it shows nothing.
class IIapUIService {
public:
    virtual ~IIapUIService() = default;
    virtual void SetLoadingState(bool) {}
    virtual void OnPurchasingStarted() {}
    virtual void OnPurchasingComplete(const TransactionResult&) {}
    virtual void OnRestorationComplete(bool) {}
};

class OskelnIapService {
public:
    explicit OskelnIapService(std::shared_ptr<IIapUIService> ui);
    ~OskelnIapService();
    OskelnIapService(const OskelnIapService&) = delete;

    Event<> Initialized;  // the store has opened, and prices are known
    Event<const TransactionResult&> PurchaseCompleted;

    // Throws for an item without an id, and for the second one of an id.
    void RegisterProduct(std::shared_ptr<ScriptableIapItem> item);

    // Opens the store, unless it is open already. All who ask meanwhile share one attempt.
    Task<bool> Initialize();
    // Until then there is neither a price nor a way to pay it, so no offer opens by itself.
    static bool IsInitialized() { return AppStore::isStarted(); }
    // The entry point says from where in the game it was started.
    Task<TransactionResult> PurchaseProduct(std::shared_ptr<ScriptableIapItem> item, std::string entryPoint);

    // Gives again what the player owns for good, and tells him how that went. Not on phones whose store does
    // so by itself.
    Task<> RestoreApplePurchases();

    const StoreProduct* GetProduct(const ScriptableIapItem& item) const;  // none before the store is open
    // As the store writes it, "$1.99"; "$???" as long as the store can't tell.
    std::string GetProductPrice(const ScriptableIapItem& item) const;

private:
    struct Purchase {
        std::string id;
        Completion<std::string> failure;  // empty: it went well
    };

    ScriptableIapItem* find(std::string_view id) const;
    Task<bool> open();
    Task<std::string> buy(const ScriptableIapItem& item, std::string entryPoint);
    AppStore::Verdict deliver(const StoreProduct& product);
    bool grant(const StoreProduct& product);
    void finish(const StoreProduct& product, const std::string& failure, const std::string& details);

    void whenStoreStarted(bool isOpen, const std::string& message);
    void whenFailed(const StoreProduct& product, StoreFault fault, const std::string& message);
    void OnGameReadyChanged(bool isReady);

    const std::shared_ptr<IIapUIService> ui_;
    std::vector<std::shared_ptr<ScriptableIapItem>> items_;
    std::optional<Task<bool>> opening_;
    Completion<bool> storeAnswer_;
    int requests_ = 0;
    std::optional<Purchase> purchase_;
    std::vector<StoreProduct> undelivered_;  // paid, but the game isn't ready yet
    std::string funnelId_, entryPoint_;      // of the latest purchase; what comes late is reported with them
};
