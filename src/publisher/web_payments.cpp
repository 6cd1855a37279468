#include "publisher/web_payments.h"

#include "engine/phone.h"
#include "engine/preferences.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/publisher_ids.h"
#include "publisher/remote_config.h"
#include "publisher/service_adapters.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr const char* QueueKey = "VIMBEL_CONFIRM_QUEUE";

struct StartCheckoutRequest : BaseData {
    std::string product_id;
    bool is_test = false;
    FIELDS(BaseData, product_id, is_test)
};
struct MarkPaymentProcessedRequest : BaseData {
    std::string transaction_id;
    FIELDS(BaseData, transaction_id)
};
struct PaymentCheckoutResponse : Record {
    std::string escrow_code;
    std::int64_t expiry = 0;
    FIELDS(Record, escrow_code, expiry)
};

// The answer is a bare list.
template <class T>
static std::vector<T> listIn(const ServerReply& reply) {
    std::vector<T> all;
    guarded("VimbelPayments", [&] {
        if (reply.text.empty()) return;
        const Json list = Json::parse(reply.text);
        for (const Json& each : list.items()) read(all.emplace_back(), each);
    });
    return all;
}

template <class T>
static Task<ServerReply> askShop(std::string_view operation, T request, float patience = 0) {
    VimbelCore* core = VimbelCore::Instance();
    if (!core) return ServerReply{.error = "The publisher's core isn't there"};
    core->fill(request);
    return signedCall(publisherUrl("/v3/direct_store/" + std::string(operation)), request, patience);
}

static Params describe(const VimbelProduct& product, const std::string& transaction) {
    return Params::New()
        .Set("product_id", product.product_id)
        .Set("price", product.price)
        .Set("transaction_id", transaction);
}

void VimbelPayments::fail(VimbelPaymentErrorType type, const std::string& message) {
    VimbelLog::LogError("VimbelPayments", message);
    if (listener_.OnError) listener_.OnError(type, message);
}

void VimbelPayments::Initialize(Listener listener) {
    if (isInitialized_) return;
    isInitialized_ = true;
    listener_ = std::move(listener);
    const std::string stored = Preferences::getText(QueueKey);
    guarded("VimbelPayments", [&] {
        if (stored.empty()) return;
        const Json ids = Json::parse(stored);
        for (const Json& id : ids.items()) confirmed_.insert(id.asText());
    });
    if (VimbelCore* core = VimbelCore::Instance())
        core->OnApplicationFocusTrue += {this, &VimbelPayments::whenBack};
    fetchProducts();
    CheckForPendingPurchases();
    tellServer();
}

Task<> VimbelPayments::fetchProducts() {
    Vimbel::Event("vimbel_ds_product_fetching");
    const ServerReply reply = co_await askShop("list_products", BaseData());
    if (!reply.isSuccess()) {
        fail(VimbelPaymentErrorType::ProductsFetchFailed, "Failed to fetch products. " + reply.error);
        co_return;
    }
    const auto products = listIn<VimbelProduct>(reply);
    Vimbel::Event("vimbel_ds_product_fetched", -1, Params::New().Set("product_count", int(products.size())));
    if (listener_.OnProductsFetched) listener_.OnProductsFetched(products);
}

// --- paying ---

static std::string checkoutUrl(const PaymentCheckoutResponse& checkout) {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const std::string success = remote.Get("ds_checkout_success_path", "");
    return publisherIds().CheckoutHost + "/checkout-v3?code=" + checkout.escrow_code +
           "&expiry=" + std::to_string(checkout.expiry) +
           "&checkout_context=zeroshot_direct&checkout_var=" + remote.Get("ds_checkout_var", "default") +
           "&client_id=3" + (success.empty() ? "" : "&success_path=" + success);
}

Task<> VimbelPayments::PurchaseWeb(std::string productId, std::function<void()> onPaymentDialogueClosed) {
    const Params product = Params::New().Set("product_id", productId);
    Vimbel::Event("vimbel_ds_escrow_started", -1, product);
    StartCheckoutRequest request;
    request.product_id = productId;
    request.is_test = RemoteConfig::GetInstance().GetBool("ds_payments_test_enabled", false);
    const ServerReply reply = co_await askShop("start_checkout", request);
    PaymentCheckoutResponse checkout;
    reply.read(checkout);
    if (checkout.escrow_code.empty()) {
        Vimbel::Event("vimbel_ds_escrow_failed", -1, product);
        fail(reply.isSuccess() ? VimbelPaymentErrorType::NoEscrowCode
                               : VimbelPaymentErrorType::StartCheckoutFailed,
             "Checkout could not start. " + reply.error);
        co_return;
    }
    Vimbel::Event(
        "vimbel_ds_escrow_completed", -1,
        Params(product).Set("escrow_code", checkout.escrow_code).Set("expiry", double(checkout.expiry)));
    whenClosed_ = std::move(onPaymentDialogueClosed);
    isPaying_ = true;
    const std::string url = checkoutUrl(checkout);
    Vimbel::Event("vimbel_ds_checkout_started", -1, Params::New().Set("url", url));
    Phone::open(url);
}

void VimbelPayments::whenBack() {
    if (std::exchange(isPaying_, false)) {
        if (whenClosed_) whenClosed_();
        Vimbel::Event("vimbel_ds_checkout_completed", -1, Params::New().Set("reason", "focus"));
        poll();
    } else {
        CheckForPendingPurchases();
    }
    tellServer();
}

// The bank may take its time, so the pauses grow.
Task<> VimbelPayments::poll() {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const int attempts = remote.GetInt("ds_polling_max_attempts", 8), self = ++polls_;
    const float longest = remote.GetFloat("ds_polling_max_interval", 32);
    float pause = remote.GetFloat("ds_polling_initial_interval", 1);
    const std::size_t known = given_.size();
    for (int i = 0; i < attempts; ++i) {
        co_await CheckForPendingPurchases(remote.GetFloat("ds_polling_timeout", 5));
        if (given_.size() > known || polls_ != self) co_return;
        co_await Wait::seconds(pause);
        if (polls_ != self) co_return;
        pause = std::min(2 * pause, longest);
    }
}

Task<> VimbelPayments::CheckForPendingPurchases(float patience) {
    if (!isInitialized_ || isChecking_) co_return;
    isChecking_ = true;
    Vimbel::Event("vimbel_ds_payment_checking");
    const ServerReply reply = co_await askShop("list_ds_payments", BaseData(), patience);
    isChecking_ = false;
    if (!reply.isSuccess()) {
        fail(VimbelPaymentErrorType::PendingCheckFailed, "Failed to check pending payments. " + reply.error);
        co_return;
    }
    pending_.clear();
    for (const VimbelPayment& payment : listIn<VimbelPayment>(reply)) {
        const std::string& id = payment.transaction_id;
        if (id.empty()) continue;
        pending_.insert(id);
        if (confirmed_.contains(id) || given_.contains(id)) continue;
        Vimbel::Event("vimbel_ds_payment_pending", -1, describe(payment.purchased_product, id));
        if (!listener_.OnPaymentPending) continue;
        given_.insert(id);
        guarded("VimbelPayments", [&] { listener_.OnPaymentPending(payment); });
    }
}

// --- confirming ---

void VimbelPayments::ConfirmPurchase(const VimbelPayment& payment) {
    const std::string& id = payment.transaction_id;
    if (id.empty() || (!pending_.contains(id) && !confirmed_.contains(id)))
        return fail(VimbelPaymentErrorType::ConfirmPurchaseInvalidTransaction,
                    "No such payment is pending: " + id);
    if (confirmed_.insert(id).second) {
        VimbelAdjustManager::TrackPurchaseRevenue(ConfigCatalog::Get<AdjustTokens>().Ds_payment,
                                                  payment.purchased_product.price, "USD");
        products_[id] = payment.purchased_product;
        saveQueue();
    }
    tellServer();
}

void VimbelPayments::saveQueue() const {
    Json ids = Json::list();
    for (const std::string& id : confirmed_) ids.append(id);
    Preferences::setText(QueueKey, ids.text());
    Preferences::saveNow();
}

void VimbelPayments::tellServer() {
    for (const std::string& id : std::set<std::string>(confirmed_)) {
        if (underWay_.insert(id).second) markProcessed(id);
    }
}

Task<> VimbelPayments::markProcessed(std::string id) {
    MarkPaymentProcessedRequest request;
    request.transaction_id = id;
    const ServerReply reply = co_await askShop("mark_ds_payment_processed", request);
    underWay_.erase(id);
    if (!reply.isSuccess()) {
        fail(VimbelPaymentErrorType::ConfirmPurchaseBackendFailed,
             "Failed to confirm purchase. " + reply.error);
        co_return;
    }
    Vimbel::Event("vimbel_ds_payment_completed", -1, describe(products_[id], id));
    confirmed_.erase(id);
    products_.erase(id);
    saveQueue();
}
