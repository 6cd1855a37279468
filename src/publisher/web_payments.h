// Purchases through the publisher's own web shop.
//
// The game names a product, and the player pays on a page inside the game or in the browser. When the player
// comes back, the server is asked what has been paid. The game grants each payment that it is given and
// confirms it. A confirmed one is never given again, also after a restart, and the server is told until it
// has understood.
#pragma once

#include <functional>
#include <map>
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
    // How far a payment has come. The game gets it once in a run, at most.
    enum class Stage {
        Listed,     // by the server; the game hasn't got it
        Given,      // to the game
        Confirmed,  // by the game; stored until the server knows
        Reported,   // the same, and the server is being told
        Closed      // the game has got it, and the server lists it no more; a late list may still name it
    };
    struct Transaction {
        Stage stage = Stage::Listed;
        VimbelProduct product;  // of what was confirmed in this run

        bool isQueued() const { return stage == Stage::Confirmed || stage == Stage::Reported; }
    };

    template <class T>
    Task<ServerReply> askShop(std::string_view operation, T request, Patience patience = {}) const;
    void RaiseError(const VimbelPaymentsError& error) const;
    void loadQueue();
    bool openCheckout(const std::string& code, std::int64_t expiry);
    Task<> fetchProducts();
    void whenBack(const std::string& reason);
    Task<> poll();
    std::ptrdiff_t countGiven() const;
    void forgetList();  // what the server listed last
    void tellServer();
    Task<> markProcessed(std::string id);
    void saveQueue() const;

    Listener listener_;
    VimbelEnvironment environment_ = VimbelEnvironment::Production;
    bool isInitialized_ = false, isTestMode_ = false, isPaying_ = false, isChecking_ = false;
    std::function<void()> whenClosed_;
    std::map<std::string, Transaction> transactions_;  // by their ids
    Cancellation polling_;                             // a new poll ends the one before
};
