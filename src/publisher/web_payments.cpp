/*
 * Sells products through a checkout page on the web and sees each payment through to the server's
 * receipt. PurchaseWeb() opens the page, and when the player returns, whenBack() starts asking for
 * the list of payments. New ones go to the listener, which answers with ConfirmPurchase(); the id
 * is then saved and reported until the server accepts it. All of this meets in transactions_,
 * where each id has a stage: Listed, Given, Confirmed, Reported, Closed. Initialize() must come
 * first, as purchases and checks are refused without it.
 */
#include "publisher/web_payments.h"

#include "device/web_view.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "framework/config/remote_config.h"
#include "publisher/attribution_manager.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr const char* QueueKey = "VIMBEL_CONFIRM_QUEUE";
static constexpr const char* SuccessPath = "/checkout-completed-successfully";

using enum VimbelPaymentErrorType;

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

// Takes the request by value, because fill() writes the common part into it. Without a core the
// caller gets a reply with an error, in the same form as a server's answer.
template <class T>
Task<ServerReply> VimbelPayments::askShop(std::string_view operation, T request, Patience patience) const {
    VimbelCore* core = VimbelCore::Instance();
    if (!core) return ServerReply{.error = "VimbelCore.Instance is null."};
    core->fill(request);
    return signedCall(publisherUrl(format("/v3/direct_store/{0}", operation), environment_), request,
                      patience);
}

static Params describe(const VimbelProduct& product, const std::string& transaction) {
    return Params::New()
        .Set("product_id", product.product_id)
        .Set("price", product.price)
        .Set("transaction_id", transaction);
}

void VimbelPayments::RaiseError(const VimbelPaymentsError& error) const {
    VimbelLog::LogError("VimbelPayments", "[VimbelPayments] " + error.Message +
                                              (error.RawError.empty() ? "" : " | " + error.RawError));
    if (listener_.OnError) listener_.OnError(error);
}

void VimbelPayments::Initialize(Listener listener) {
    // Only the first call counts; the listener of a later one is dropped.
    if (std::exchange(isInitialized_, true)) return;
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    isTestMode_ = remote.GetBool("ds_payments_test_enabled", false);
    if (remote.GetBool("ds_payments_dev_env_enabled", false)) environment_ = VimbelEnvironment::Development;
    listener_ = std::move(listener);
    // Must precede the first check. Ids confirmed in an earlier run are then known as Confirmed,
    // and the check doesn't hand them to the listener again.
    loadQueue();
    if (VimbelCore* core = VimbelCore::Instance()) {
        core->OnApplicationFocusTrue += [this] {
            if (!WebView::isOpen()) whenBack("focus");  // else the player is still paying
        };
    }
    fetchProducts();
    CheckForPendingPurchases();
    // Reports again what an earlier run confirmed but couldn't get accepted.
    tellServer();
}

Task<> VimbelPayments::fetchProducts() {
    Vimbel::Event("vimbel_ds_product_fetching");
    const ServerReply reply = co_await askShop("list_products", BaseData());
    if (!reply.isSuccess())
        co_return RaiseError({ProductsFetchFailed, "Failed to fetch products.", reply.error});
    const auto products = reply.readList<VimbelProduct>();
    Vimbel::Event("vimbel_ds_product_fetched", -1, Params::New().Set("product_count", int(products.size())));
    if (listener_.OnProductsFetched) listener_.OnProductsFetched(products);
}

// --- paying ---

Task<> VimbelPayments::PurchaseWeb(std::string productId, std::function<void()> onPaymentDialogueClosed) {
    const Params product = Params::New().Set("product_id", productId);
    Vimbel::Event("vimbel_ds_escrow_started", -1, product);
    if (!isInitialized_)
        co_return RaiseError({StartCheckoutFailed, "VimbelPayments not initialized.", "", productId});
    StartCheckoutRequest request;
    request.product_id = productId;
    request.is_test = isTestMode_;
    const ServerReply reply = co_await askShop("start_checkout", request);
    PaymentCheckoutResponse checkout;
    reply.read(checkout);
    // The code decides, since no page can be opened without one. A successful reply without it is
    // NoEscrowCode, a failed one StartCheckoutFailed.
    if (checkout.escrow_code.empty()) {
        if (reply.isSuccess())
            RaiseError({NoEscrowCode, "Checkout could not start: no escrow code returned.", "", productId});
        else
            RaiseError(
                {StartCheckoutFailed, "Purchase failed while starting checkout.", reply.error, productId});
        co_return Vimbel::Event("vimbel_ds_escrow_failed", -1, product);
    }
    Vimbel::Event(
        "vimbel_ds_escrow_completed", -1,
        Params(product).Set("escrow_code", checkout.escrow_code).Set("expiry", double(checkout.expiry)));
    if (!openCheckout(checkout.escrow_code, checkout.expiry))
        co_return RaiseError({StartCheckoutFailed, "Purchase failed while starting checkout.",
                              "The page can't be opened", productId});
    // Set only once the page is open. After a failed opening, the next focus is then an ordinary
    // return and no end of a payment.
    whenClosed_ = std::move(onPaymentDialogueClosed);
    isPaying_ = true;
}

static std::string checkoutUrl(const std::string& code, std::int64_t expiry, bool usesWebView) {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const bool isTrial = remote.GetBool("ds_payments_checkout_dev_url_enabled", false);
    const std::string url = format(
        "{0}/checkout-v3?code={1}&expiry={2}&checkout_context={3}&checkout_var={4}&client_id=3",
        isTrial ? publisherIds().DevelopmentCheckoutHost : publisherIds().CheckoutHost, code, expiry,
        usesWebView ? "zeroshot_webview" : "zeroshot_direct", remote.Get("ds_checkout_var", "default"));
    // The web view is given the same path in openCheckout(), so the two must agree. For the
    // browser the path comes from the remote settings, and an empty one is left out.
    if (usesWebView) return url + "&auto_redirect=true&success_path=" + SuccessPath;
    const std::string success = remote.Get("ds_checkout_success_path", "");
    return success.empty() ? url : url + "&success_path=" + success;
}

// On this phone a tab of the browser is the browser.
bool VimbelPayments::openCheckout(const std::string& code, std::int64_t expiry) {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const bool usesTab = remote.GetBool("ds_use_chrome_custom_tabs", false);
    // A tab wins over the web view. With no remote values the web view is used; with both switches
    // off it is the browser.
    const bool usesWebView = !usesTab && remote.GetBool("ds_webview_enabled", true);
    const std::string url = checkoutUrl(code, expiry, usesWebView);
    Params opened = Params::New().Set("url", url);
    if (usesTab) opened.Set("method", "chrome_custom_tabs");
    Vimbel::Event("vimbel_ds_checkout_started", -1, opened);
    // The browser calls nothing back, so this payment's end is noticed when the game regains
    // focus.
    if (!usesWebView) return Phone::open(url);
    WebView::open(url, SuccessPath, [this](const std::string& reason) { whenBack(reason); });
    return true;
}

void VimbelPayments::whenBack(const std::string& reason) {
    // The first return after a checkout takes the flag and starts the polling. If the web view
    // reports and a focus follows, the second call only checks the list, so the callback runs
    // once.
    if (std::exchange(isPaying_, false)) {
        if (whenClosed_) whenClosed_();
        Vimbel::Event("vimbel_ds_checkout_completed", -1, Params::New().Set("reason", reason));
        poll();
    } else {
        CheckForPendingPurchases();
    }
    tellServer();
}

// The bank may take its time, so the pauses grow.
Task<> VimbelPayments::poll() {
    polling_.cancel();
    // A later poll() cancels this round through polling_. The round keeps its own handle, so it
    // sees that it was cancelled and not the state of its successor.
    const Cancellation self = polling_ = Cancellation();
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const int attempts = remote.GetInt("ds_polling_max_attempts", 8);
    const float longest = remote.GetFloat("ds_polling_max_interval", 32);
    // With the defaults the pauses are 1, 2, 4, 8, 16, 32, 32 and 32 seconds: 127 in all, besides
    // the time that the checks take.
    float pause = remote.GetFloat("ds_polling_initial_interval", 1);
    // Counts what has gone beyond Listed. Such entries are never erased, so a higher count means
    // that a new payment has reached the listener and the round can end.
    const std::ptrdiff_t known = countGiven();
    for (int i = 0; i < attempts; ++i) {
        co_await CheckForPendingPurchases(remote.GetFloat("ds_polling_timeout", 5));
        // Looked at after each wait, because a newer round may have begun meanwhile.
        if (countGiven() > known || self.isCancelled()) co_return;
        co_await Wait::seconds(pause);
        if (self.isCancelled()) co_return;
        pause = std::min(2 * pause, longest);
    }
}

std::ptrdiff_t VimbelPayments::countGiven() const {
    return std::ranges::count_if(transactions_,
                                 [](const auto& each) { return each.second.stage != Stage::Listed; });
}

void VimbelPayments::forgetList() {
    // Listed entries were never handed out, so they can go and come back with the new list. Given
    // ones become Closed until the list names them again; one that it no longer names can't be
    // confirmed. Confirmed and Reported ones are left alone, as their report is still under way.
    std::erase_if(transactions_, [](const auto& each) { return each.second.stage == Stage::Listed; });
    for (auto& [id, transaction] : transactions_) {
        if (transaction.stage == Stage::Given) transaction.stage = Stage::Closed;
    }
}

Task<> VimbelPayments::CheckForPendingPurchases(Patience patience) {
    // One check at a time. A call during another returns at once without a result of its own.
    if (!isInitialized_ || isChecking_) co_return;
    isChecking_ = true;
    Vimbel::Event("vimbel_ds_payment_checking");
    const ServerReply reply = co_await askShop("list_ds_payments", BaseData(), patience);
    isChecking_ = false;
    if (!reply.isSuccess())
        co_return RaiseError({PendingCheckFailed, "Failed to check pending payments.", reply.error});
    // Reached only with a good reply, so a failed check leaves all stages as they were.
    forgetList();
    for (const VimbelPayment& payment : reply.readList<VimbelPayment>()) {
        const std::string& id = payment.transaction_id;
        if (id.empty()) continue;
        Stage& stage = transactions_[id].stage;
        // The server still lists it, so it may be confirmed again, but the listener isn't told
        // twice.
        if (stage == Stage::Closed) stage = Stage::Given;
        if (stage != Stage::Listed) continue;
        Vimbel::Event("vimbel_ds_payment_pending", -1, describe(payment.purchased_product, id));
        // With nobody to take it, the payment stays Listed and comes up again at the next check.
        if (!listener_.OnPaymentPending) continue;
        // Set before the call, because the listener may confirm at once. Set afterwards, it would
        // overwrite Confirmed or Reported, and the confirmation would be lost.
        stage = Stage::Given;
        guarded("VimbelPayments", [&] { listener_.OnPaymentPending(payment); });
    }
}

// --- confirming ---

void VimbelPayments::ConfirmPurchase(const VimbelPayment& payment) {
    const std::string& id = payment.transaction_id;
    if (id.empty())
        return RaiseError(
            {ConfirmPurchaseInvalidTransaction, "ConfirmPurchase called with null or empty transactionId."});
    const auto known = transactions_.find(id);
    // An id that was never listed is refused, and so is one that is finished or has left the
    // server's list.
    if (known == transactions_.end() || known->second.stage == Stage::Closed) {
        return RaiseError({ConfirmPurchaseInvalidTransaction,
                           "ConfirmPurchase called for transaction that is not reported as pending.", "",
                           payment.purchased_product.product_id, id});
    }
    // Skipped when the payment is queued already, so a repeated confirmation doesn't count the
    // revenue twice.
    if (!known->second.isQueued()) {
        VimbelAdjustManager::TrackPurchaseRevenue(ConfigCatalog::Get<AdjustTokens>().Ds_payment,
                                                  payment.purchased_product.price, "USD");
        known->second = {Stage::Confirmed, payment.purchased_product};
        // Saved before the server is told, so the confirmation outlasts a run that ends before the
        // reply.
        saveQueue();
    }
    tellServer();
}

void VimbelPayments::loadQueue() {
    try {
        const Json ids = Json::parse(Preferences::getText(QueueKey, "[]"));
        // Only ids are kept between runs. They return as Confirmed, whatever became of their last
        // report.
        for (const Json& id : ids.items()) transactions_[id.asText()].stage = Stage::Confirmed;
    } catch (const JsonError& fault) {
        RaiseError({Unknown, "Failed to load confirmation queue, clearing local data.", fault.what()});
    }
}

// Writes the whole queue anew, so whatever has left it since the last time drops out.
void VimbelPayments::saveQueue() const {
    Json ids = Json::list();
    for (const auto& [id, transaction] : transactions_) {
        if (transaction.isQueued()) ids.append(id);
    }
    Preferences::setText(QueueKey, ids.text());
    if (!Preferences::saveNow()) RaiseError({Unknown, "Failed to save confirmation queue."});
}

// The server forgets a payment when it hears of it, so the goods must be on the disk by then.
void VimbelPayments::tellServer() {
    const auto waits = [](const auto& each) { return each.second.stage == Stage::Confirmed; };
    // If the disk refuses, nothing is sent. The stages stay Confirmed, and the next call tries
    // again.
    if (std::ranges::none_of(transactions_, waits) || !Preferences::saveNow()) return;
    for (auto& [id, transaction] : transactions_) {
        if (transaction.stage != Stage::Confirmed) continue;
        // Marked before the request goes out, so another call during the wait doesn't send the
        // same id twice.
        transaction.stage = Stage::Reported;
        markProcessed(id);
    }
}

// The id is taken by value, since it is needed again after the wait.
Task<> VimbelPayments::markProcessed(std::string id) {
    MarkPaymentProcessedRequest request;
    request.transaction_id = id;
    const ServerReply reply = co_await askShop("mark_ds_payment_processed", request);
    Transaction& transaction = transactions_[id];
    // A failure puts it back to Confirmed, and the next tellServer() sends it again, for instance
    // when the player returns to the game.
    transaction.stage = reply.isSuccess() ? Stage::Closed : Stage::Confirmed;
    if (!reply.isSuccess())
        co_return RaiseError(
            {ConfirmPurchaseBackendFailed, "Failed to confirm purchase with backend.", reply.error, "", id});
    Vimbel::Event("vimbel_ds_payment_completed", -1, describe(transaction.product, id));
    // Takes the closed id off the disk. A failed report needs no saving, as its id is still there.
    saveQueue();
}
