// Purchases through the publisher's own web shop.
//
// The game names a product, the player pays in his browser, and when he comes back the server is asked for
// what he has paid. The game grants each payment that it is given and confirms it. A confirmed one is never
// given again, also after a restart, and the server is told until it has understood.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/task.h"
#include "framework/singleton.h"
#include "publisher/records.h"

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

class VimbelPayments : public Singleton<VimbelPayments> {
public:
    struct Listener {
        std::function<void(const std::vector<VimbelProduct>&)> OnProductsFetched;
        std::function<void(const VimbelPayment&)> OnPaymentPending;  // to be granted, then confirmed
        std::function<void(VimbelPaymentErrorType, const std::string& message)> OnError;
    };
    // Once a run.
    void Initialize(Listener listener);

    Task<> PurchaseWeb(std::string productId, std::function<void()> onPaymentDialogueClosed = {});
    Task<> CheckForPendingPurchases(float patience = 0);
    void ConfirmPurchase(const VimbelPayment& payment);

private:
    void fail(VimbelPaymentErrorType type, const std::string& message);
    Task<> fetchProducts();
    void whenBack();
    Task<> poll();
    void tellServer();
    Task<> markProcessed(std::string id);
    void saveQueue() const;

    Listener listener_;
    bool isInitialized_ = false, isPaying_ = false, isChecking_ = false;
    std::function<void()> whenClosed_;
    std::set<std::string> pending_;                  // as the server last said
    std::set<std::string> given_;                    // to the game, in this run
    std::set<std::string> confirmed_;                // by the game, kept until the server knows
    std::set<std::string> underWay_;                 // to the server
    std::map<std::string, VimbelProduct> products_;  // of what was confirmed in this run
    int polls_ = 0;                                  // a new one ends the one before
};
