// The store that sells things for money.
//
// Define the products, start, buy. Each bought product is handed to `deliver`, which answers whether the game
// has given and saved it. Until it says so, now or later through acknowledge(), the store hands the product
// over again at each start and sells no second one, so nothing that was paid is lost, whenever the game dies.
// What the player owns for good comes at every start, under its first transaction: the game may have lost its
// own records.
//
// Scripts: "store.start": start, fail. "store.buy": buy, cancel, or the name of another StoreFault.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"

enum class ProductKind { Consumable, Lasting, Subscription };

enum class StoreFault {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};
const char* enumNames(StoreFault);

struct StoreProduct {
    std::string id;
    ProductKind kind = ProductKind::Consumable;
    std::string title;
    std::string priceText;    // "$1.99"
    std::string price;        // the same as an exact decimal number: "1.99"
    std::string currency;     // "USD"
    std::string transaction;  // of the purchase under way
    bool isOwned = false;
};

class AppStore {
public:
    enum class Verdict { Complete, Pending };

    static std::function<Verdict(const StoreProduct&)>& deliver();
    static Event<const StoreProduct&, StoreFault, const std::string&>& failed();  // with a message
    static Event<bool, const std::string&>& started();                            // false: with the reason

    // Also after the start. Buyers see the title.
    static void define(const std::string& id, ProductKind kind, const std::string& title = {});
    static void start();
    static bool isStarted();
    static const StoreProduct* find(std::string_view id);

    static void buy(const std::string& id);
    static void acknowledge(const std::string& transaction);
    // Delivers again what the player owns for good, then tells whether that went well.
    static void restore(std::function<void(bool, const std::string& message)> whenDone);

    static void reset();  // as at the start of the game, without handlers; what was bought stays bought
};
