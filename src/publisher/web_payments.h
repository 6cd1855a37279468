// Purchases through the publisher's own web shop.
//
// The game names a product, and the player pays on a page inside the game or in the browser. When the player
// comes back, the server is asked what has been paid. The game grants each payment that it is given and
// confirms it. A confirmed one is never given again, also after a restart, and the server is told until it
// has understood.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "framework/helpers/singleton.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"

struct VimbelProduct : Record {
    std::string product_id;
    double price = 0;
    FIELDS(Record, product_id, price)
};

struct VimbelPayment : Record {
    VimbelProduct purchased_product;
    std::string transaction_id;
    FIELDS(Record, purchased_product, transaction_id)
};

enum class VimbelPaymentErrorType {
    Unknown,
    ProductsFetchFailed,
    StartCheckoutFailed,
    NoEscrowCode,
    PendingCheckFailed,
    ConfirmPurchaseInvalidTransaction,
    ConfirmPurchaseBackendFailed
};

struct VimbelPaymentsError {
    VimbelPaymentErrorType Type = VimbelPaymentErrorType::Unknown;
    std::string Message, RawError, ProductId, TransactionId;
};

class VimbelPayments : public Singleton<VimbelPayments> {
public:
    struct Listener {
        std::function<void(const std::vector<VimbelProduct>&)> OnProductsFetched;
        std::function<void(const VimbelPayment&)> OnPaymentPending;  // to be granted, then confirmed
        std::function<void(const VimbelPaymentsError&)> OnError;
    };
    // Once a run.
    void Initialize(Listener listener);

    Task<> PurchaseWeb(std::string productId, std::function<void()> onPaymentDialogueClosed = {});
    Task<> CheckForPendingPurchases(Patience patience = {});
    bool isChecking() const { return isChecking_; }
    void ConfirmPurchase(const VimbelPayment& payment);

private:
    template <class T>
    Task<ServerReply> askShop(std::string_view operation, T request, Patience patience = {}) const;
    void RaiseError(const VimbelPaymentsError& error) const;
    void loadQueue();
    bool openCheckout(const std::string& code, std::int64_t expiry);
    Task<> fetchProducts();
    void whenBack(const std::string& reason);
    Task<> poll();
    void tellServer();
    Task<> markProcessed(std::string id);
    void saveQueue() const;

    Listener listener_;
    VimbelEnvironment environment_ = VimbelEnvironment::Production;
    bool isInitialized_ = false, isTestMode_ = false, isPaying_ = false, isChecking_ = false;
    std::function<void()> whenClosed_;
    std::set<std::string> pending_;                  // as the server last said
    std::set<std::string> given_;                    // to the game, in this run
    std::set<std::string> confirmed_;                // by the game, kept until the server knows
    std::set<std::string> underWay_;                 // to the server
    std::map<std::string, VimbelProduct> products_;  // of what was confirmed in this run
    int handedOver_ = 0;
    int polls_ = 0;  // a new one ends the one before
};
