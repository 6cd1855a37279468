/*
 * Opens the store, buys, delivers and restores products. A purchase waits on purchase_ until
 * finish resolves it, whether the news came through deliver or whenFailed. Delivery doesn't depend
 * on a waiting purchase, so goods from an earlier run take the same way through grant. Products
 * must be registered first, because both buying and delivering look the item up by its id. The
 * saved list of granted transactions tells a repeated delivery from a new one.
 */
#include "monetization/iap_service.h"

#include "device/device.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "framework/helpers/random_service.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/reachability_service.h"
#include "framework/text/localization.h"
#include "monetization/ad_service.h"
#include "monetization/ltv_service.h"
#include "monetization/no_ads_period.h"
#include "monetization/purchase_tracking.h"
#include "publisher/ltv_manager.h"

static constexpr float StorePatienceSeconds = 15;
static constexpr const char* GrantedKey = "Oskeln.Iap.Granted";

std::string ScriptableIapItem::GrantMessage() const {
    return Localization::IapSuccessItem(Device::translated(ItemName));
}

// The item's own mode wins over the settings: with FailPopupMode Disabled a failure stays silent
// even if currentValue is true.
bool ScriptableIapItem::ApplyPopupMode(bool success, bool currentValue) const {
    const PopupMode mode = success ? SuccessPopupMode : FailPopupMode;
    return mode == PopupMode::UseIapConfig ? currentValue : mode == PopupMode::Enabled;
}

// --- the product that ends advertisements ---

void NoAdsScriptableIapItem::Grant() { NoAdsPeriod::makeEndless(); }

// Ads can also be off because a NoAdsPeriod is running, and that doesn't count as owning the
// product. Without an ad service the answer is false.
bool NoAdsScriptableIapItem::IsItemGranted() const {
    const auto ads = OskelnService::Instance().AdService;
    return ads && ads->AdsDisabled() && !NoAdsPeriod::isRunning();
}

std::string NoAdsScriptableIapItem::GrantMessage() const { return Localization::NoAdsIapSuccess(); }

// --- opening the store ---

OskelnIapService::OskelnIapService(std::shared_ptr<IIapUIService> ui)
    : ui_(ui ? std::move(ui) : std::make_shared<IIapUIService>()) {
    // The handlers registered here hold this object, so the destructor has to take back each one.
    AppStore::deliver() = [this](const StoreProduct& product) { return deliver(product); };
    AppStore::failed() += {this, &OskelnIapService::whenFailed};
    AppStore::started() += {this, &OskelnIapService::whenStoreStarted};
    GameStateService::Instance().ReadyChanged += {this, &OskelnIapService::OnGameReadyChanged};
}

OskelnIapService::~OskelnIapService() {
    AppStore::deliver() = nullptr;
    AppStore::failed() -= {this, &OskelnIapService::whenFailed};
    AppStore::started() -= {this, &OskelnIapService::whenStoreStarted};
    GameStateService::Instance().ReadyChanged -= {this, &OskelnIapService::OnGameReadyChanged};
}

ScriptableIapItem* OskelnIapService::find(std::string_view id) const {
    const auto found = std::ranges::find(items_, id, [](const auto& item) { return item->Id(); });
    return found == items_.end() ? nullptr : found->get();
}

void OskelnIapService::RegisterProduct(std::shared_ptr<ScriptableIapItem> item) {
    // Both checks come before any change, so a refused item leaves the store and items_ as they
    // were.
    if (!item || item->Id().empty()) throw std::invalid_argument("Item has empty or null Id.");
    if (find(item->Id())) throw std::invalid_argument("There is a product " + item->Id() + " already");
    AppStore::define(item->Id(), ProductKind(item->ProductType), item->ItemName);
    items_.push_back(std::move(item));
}

Task<bool> OskelnIapService::Initialize() {
    // An attempt that is running or went well is handed out again; one that ended with false is
    // replaced. After an offline try, the next call therefore runs open() afresh.
    if (!opening_ || (opening_->isDone() && !opening_->result())) opening_ = open();
    return *opening_;
}

Task<bool> OskelnIapService::open() {
    if (AppStore::isStarted()) co_return true;
    if (!co_await ReachabilityService::Instance().IsOnline()) {
        logWarning("IapService", "Reachability service returns state as `Offline`");
        co_return false;
    }
    // Each attempt gets its own completion and the timer below keeps a copy, so a timer left from
    // an earlier attempt can't end this one.
    storeAnswer_ = {};
    AppStore::start();
    // After 15 seconds of silence the attempt ends with false. If the store starts later,
    // whenStoreStarted still raises Initialized, and the next Initialize finds it started.
    callLater(nullptr, StorePatienceSeconds, [answer = storeAnswer_] { answer.set(false); }).realTime();
    co_return co_await storeAnswer_;
}

void OskelnIapService::whenStoreStarted(bool isOpen, const std::string& message) {
    storeAnswer_.set(isOpen);
    if (!isOpen) return logError("IapService", "ZunderStoreAdapter failed to initialize. " + message);
    Initialized();
}

// --- buying ---

const StoreProduct* OskelnIapService::GetProduct(const ScriptableIapItem& item) const {
    return IsInitialized() ? AppStore::find(item.Id()) : nullptr;
}

std::string OskelnIapService::GetProductPrice(const ScriptableIapItem& item) const {
    if (const StoreProduct* product = GetProduct(item)) return product->priceText;
    // Only a product that an open store doesn't know is logged; before the opening, the
    // placeholder comes back quietly.
    if (IsInitialized()) logError("IapService", "GetProductPrice: cannot find product with Id: " + item.Id());
    return "$???";
}

Task<TransactionResult> OskelnIapService::PurchaseProduct(std::shared_ptr<ScriptableIapItem> item,
                                                          std::string entryPoint) {
    if (!item) throw std::invalid_argument("There is nothing to buy");
    // "unknown" remains if something below throws. The exception stops here and the caller still
    // gets a result.
    TransactionResult result{.Item = item, .Message = "unknown"};
    // Request 1 waits for the store, the player taps again and requests_ becomes 2. When 1 resumes
    // it differs from 2, so it ends as cancelled without telling the interface, and 2 goes on to
    // buy.
    const int request = ++requests_;
    try {
        ui_->OnPurchasingStarted();
        const bool isOpen = co_await Initialize();
        // A player who didn't wait for a slow store may have asked anew. That request counts, and ends the
        // waiting.
        if (request != requests_) co_return TransactionResult{.Item = item, .Message = "user_cancelled"};
        result.Message = isOpen ? co_await buy(*item, std::move(entryPoint)) : "store_initialization_failed";
        result.Success = result.Message.empty();
    } catch (...) {
        reportException("IapService");
    }
    // Guarded one by one, so trouble in the interface doesn't keep PurchaseCompleted from being
    // raised.
    guarded("IapService", [&] { ui_->OnPurchasingComplete(result); });
    guarded("IapService", [&] { PurchaseCompleted(result); });
    co_return result;
}

static std::string newFunnelId() {
    static constexpr std::string_view letters =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    // Sixteen characters out of 62; the id links the start report of a purchase with its end
    // report.
    std::string id(16, ' ');
    for (char& each : id) each = RandomService::App.pick(letters);
    return id;
}

// Ends with the reason why it wasn't bought, or with none.
Task<std::string> OskelnIapService::buy(const ScriptableIapItem& item, std::string entryPoint) {
    // Just one purchase can be under way, as finish has a single purchase_ to compare with.
    if (purchase_) co_return "existing_purchase_pending";
    const StoreProduct* product = GetProduct(item);
    if (!product || !find(item.Id())) co_return "invalid_product";
    // Read before the wait, so the product pointer isn't needed after it.
    const double price = priceOf(*product);
    funnelId_ = newFunnelId();
    entryPoint_ = std::move(entryPoint);
    TrackPurchaseStart({.product = *product, .funnelId = funnelId_, .entryPoint = entryPoint_});
    // purchase_ must be set before AppStore::buy, or an immediate answer would find nobody
    // waiting. The local copy of the completion is needed because finish empties purchase_.
    const Completion<std::string> failure = purchase_.emplace(Purchase{item.Id(), {}}).failure;
    AppStore::buy(item.Id());
    const std::string reason = co_await failure;
    if (!reason.empty()) co_return reason;
    // Reached only after grant has given the goods. Deliveries that no purchase waits for don't
    // come through here, so they neither raise this value nor begin an ad pause.
    LtvService::Instance().IncreaseIapLtv(float(price));
    if (const auto ads = OskelnService::Instance().AdService) ads->beginPause();
    co_return "";
}

Task<> OskelnIapService::RestoreApplePurchases() {
    if (Phone::isAndroid())
        co_return logError("IapService", "Cannot restore apple purchases on platform: Android");
    if (!co_await Initialize()) co_return logError("IapService", "Couldn't initialize Iap Service.");
    // Switched on only once the store is open, so the early returns above leave no loading state
    // behind.
    ui_->SetLoadingState(true);
    const Completion<bool> answer;
    AppStore::restore([answer](bool isGood, const std::string&) { answer.set(isGood); });
    const bool isRestored = co_await answer;
    ui_->SetLoadingState(false);
    ui_->OnRestorationComplete(isRestored);
}

// --- delivering ---

// Goods may need the whole game, so what an earlier run left behind waits until that is ready.
AppStore::Verdict OskelnIapService::deliver(const StoreProduct& product) {
    // Complete needs both the goods given and the save done; otherwise the purchase stays Pending
    // with the store.
    if (GameStateService::Instance().IsGameReady())
        return grant(product) ? AppStore::Verdict::Complete : AppStore::Verdict::Pending;
    undelivered_.push_back(product);
    return AppStore::Verdict::Pending;
}

void OskelnIapService::OnGameReadyChanged(bool isReady) {
    if (!isReady) return;
    // A product whose grant fails isn't queued again here, but it isn't acknowledged either, so
    // the store still has it open.
    for (const StoreProduct& product : std::exchange(undelivered_, {})) {
        if (grant(product)) AppStore::acknowledge(product.transaction);
    }
}

// The goods and the note that they were given reach the disk in one write, and only then the store hears of
// it. If the game dies before that, both are lost and the store delivers again; if it dies after it, the note
// keeps us from giving twice.
bool OskelnIapService::grant(const StoreProduct& product) {
    ScriptableIapItem* item = find(product.id);
    // Returns before finish, so a purchase of this id would go on waiting.
    if (!item) {
        logError("IapService", "Purchase succeeded on a product that is not registered. Id: " + product.id);
        return false;
    }
    std::vector<std::string> granted;
    UserData::Instance().GetObject(GrantedKey, granted);
    // Already given: Grant is skipped and only the save is tried again. This happens when the
    // first saveNow failed and the store, told Pending, delivers once more.
    if (std::find(granted.begin(), granted.end(), product.transaction) != granted.end())
        return Preferences::saveNow();  // the disk may have refused it so far

    logInfo("IapService", "Granting item " + product.id);
    // If Grant throws, the waiting purchase ends with "unknown", but no transaction is noted, so a
    // later delivery calls Grant again.
    if (!guarded("IapService", [&] { item->Grant(); })) {
        finish(product, "unknown", "The goods could not be given yet");
        return false;
    }
    // Without a transaction id nothing can be noted, so Grant runs at each such delivery and must
    // bear being repeated.
    if (!product.transaction.empty()) {
        granted.push_back(product.transaction);
        UserData::Instance().SetObject(GrantedKey, granted);
    }
    if (!product.isOwned) LtvManager::UpdateIAPRevenue(float(priceOf(product)));  // else it is restored
    // A failed save still ends the purchase as a success, because the goods are given in memory;
    // the false result only keeps the store from closing it.
    const bool isSaved = Preferences::saveNow();
    finish(product, "", "");
    return isSaved;
}

// "user_cancelled" of UserCancelled.
static std::string underscored(std::string_view name) {
    std::string text;
    for (const char each : name) {
        // Every capital but a leading one gets an underscore, so "ABC" would become "a_b_c".
        if (std::isupper(each) && !text.empty()) text += '_';
        text += char(std::tolower(each));
    }
    return text;
}

void OskelnIapService::whenFailed(const StoreProduct& product, StoreFault fault, const std::string& message) {
    // Cancelling is no error for the log, yet it is still tracked and ends the purchase.
    if (fault != StoreFault::UserCancelled)
        logError("IapService", "Purchase failed on product with id " + product.id);
    finish(product, underscored(enumName(enumNames(fault), int(fault))), message);
}

// News of other products doesn't end the purchase under way.
void OskelnIapService::finish(const StoreProduct& product, const std::string& failure,
                              const std::string& details) {
    // For goods left from an earlier run, purchase_ and entryPoint_ are empty at first, so they
    // are reported as restored, from "restoration".
    const bool isOurs = purchase_ && purchase_->id == product.id;
    trackPurchaseEnd({.product = product,
                      .funnelId = funnelId_,
                      .entryPoint = entryPoint_.empty() ? "restoration" : entryPoint_,
                      .isRestored = failure.empty() && !isOurs,
                      .failure = failure,
                      .details = details});
    // purchase_ is emptied before the completion is set, so the code that wakes can start the next
    // purchase.
    if (isOurs) std::exchange(purchase_, std::nullopt)->failure.set(failure);
}
