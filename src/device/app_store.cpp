/*
 * Sells products through questions to Device and hands a purchase to the game again at each start
 * until the game says it is done. A bought product goes from buy() to hearBuyer(), is written to
 * the ledger as open, and reaches the game through handOver(); acknowledge() closes it and, unless
 * it is consumable, notes it as owned. The products and handlers live in one shared state that
 * reset() empties, while the ledger is read from Device's memory whenever it is needed and so
 * outlasts it.
 */
#include "device/app_store.h"

#include <algorithm>

#include "device/device.h"
#include "engine/base/codec.h"
#include "engine/core/fields.h"

namespace {

struct State {
    std::function<AppStore::Verdict(const StoreProduct&)> deliver;
    Event<const StoreProduct&, StoreFault, const std::string&> failed;
    Event<bool, const std::string&> started;
    std::vector<StoreProduct> products;
    bool isStarting = false, isStarted = false;
    std::string asking;  // the product whose dialog is on the screen
};

// Never deleted, so that it is still there while other static objects are destroyed at exit.
State& state() {
    static State& instance = *new State;
    return instance;
}

StoreProduct* findProduct(std::string_view id) {
    auto& all = state().products;
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const StoreProduct& each) { return each.id == id; });
    return found == all.end() ? nullptr : &*found;
}

// What the store knows of this player: {"owned": {"noads": "transaction"}, "open": {"transaction":
// "product"}}.
class Ledger {
public:
    Ledger() : json_(Device::recall("store")) {}

    bool owns(std::string_view id) const { return json_["owned"].has(id); }
    bool owes(std::string_view id) const {
        return std::ranges::any_of(open(), [&](const auto& each) { return each.second.asText() == id; });
    }
    const Json::Members& owned() const { return json_["owned"].members(); }
    const Json::Members& open() const { return json_["open"].members(); }

    // Written out before the product is handed over: if the game ends during deliver(), the
    // transaction is still open and the next start() finds it.
    std::string begin(const std::string& id) {
        const std::string transaction = newGuid();
        Json open = json_["open"];
        open.set(transaction, id);
        json_.set("open", std::move(open));
        write();
        return transaction;
    }
    void complete(const std::string& transaction) {
        Json open = json_["open"];
        const std::string id = open[transaction].asText();
        // A transaction closes once. start() also hands over owned products under a transaction
        // that closed long ago; acknowledging that again finds nothing to remove and changes
        // nothing.
        if (!open.remove(transaction)) return;
        json_.set("open", std::move(open));
        const StoreProduct* product = AppStore::find(id);
        // Completing T1 for "noads" moves it from "open" to "owned" as {"noads": "T1"}. A
        // consumable just leaves "open", so it can be bought again.
        if (product && product->kind != ProductKind::Consumable && !owns(id)) {
            Json owned = json_["owned"];
            owned.set(id, transaction);
            json_.set("owned", std::move(owned));
        }
        write();
    }

private:
    void write() const { Device::remember("store", json_); }
    Json json_;
};

// The price list among the content says what each thing costs; what isn't on it has the usual price.
std::string priceOf(std::string_view id) {
    static const Json prices = Device::content("store_prices.json");
    // Falls back twice: to the entry "usual", then to 1.99 if the list doesn't have that either.
    return std::string(prices[id].asText(prices["usual"].asText("1.99")));
}

void handOver(const std::string& transaction, const std::string& id) {
    const StoreProduct* known = AppStore::find(id);
    if (!known || !state().deliver) return;  // the next start tries again
    // A copy, because it gets the transaction, and because deliver() may define more products,
    // which can move the known ones in memory.
    StoreProduct product = *known;
    product.transaction = transaction;
    if (state().deliver(product) == AppStore::Verdict::Complete) AppStore::acknowledge(transaction);
}

// The handlers get copies, since buy() may pass a temporary product that is gone by the time they
// run.
void fail(const StoreProduct& product, StoreFault fault, const std::string& message) {
    Device::later(0, [=] { state().failed(product, fault, message); });
}

void hearBuyer(const std::string& id, const std::string& answer) {
    // Cleared first, so that a handler called below may buy again at once.
    state().asking.clear();
    if (answer == "buy") {
        const std::string transaction = Ledger().begin(id);
        return handOver(transaction, id);
    }
    // "cancel" isn't the name of a fault and is mapped by hand; "PaymentDeclined" is found by its
    // name, and an answer that matches nothing becomes Unknown.
    const auto fault = answer == "cancel"
                           ? int(StoreFault::UserCancelled)
                           : enumValue(enumNames(StoreFault()), answer).value_or(int(StoreFault::Unknown));
    state().failed(*findProduct(id), StoreFault(fault), "The store says: " + answer);
}

}  // namespace

// The names must keep the order of the enumerators: hearBuyer() casts the number found for a name
// straight to StoreFault.
const char* enumNames(StoreFault) {
    return "PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid, "
           "UserCancelled, "
           "PaymentDeclined, DuplicateTransaction, Unknown";
}

std::function<AppStore::Verdict(const StoreProduct&)>& AppStore::deliver() { return state().deliver; }
Event<const StoreProduct&, StoreFault, const std::string&>& AppStore::failed() { return state().failed; }
Event<bool, const std::string&>& AppStore::started() { return state().started; }

void AppStore::define(const std::string& id, ProductKind kind, const std::string& title) {
    // The first definition holds; defining an id again changes neither its kind nor its title.
    if (id.empty() || findProduct(id)) return;
    const std::string price = priceOf(id);
    state().products.push_back({.id = id,
                                .kind = kind,
                                .title = title.empty() ? id : title,
                                .priceText = "$" + price,
                                .price = price,
                                .currency = "USD",
                                .isOwned = Ledger().owns(id)});
}

void AppStore::start() {
    // The exchange marks the start as under way and tells whether it was already, so a second call
    // asks nothing. After a failed start the flag is false again and the game may retry.
    if (isStarted() || std::exchange(state().isStarting, true)) return;
    Device::ask("store.start", "start", [](const std::string& answer) {
        state().isStarting = false;
        state().isStarted = answer == "start";
        if (!isStarted()) return state().started(false, "The store can't be reached");
        state().started(true, "");
        // Read after the handlers of started() have run, so they can still define products and set
        // deliver(); handOver() passes over a product that isn't defined.
        const Ledger ledger;
        for (const auto& [id, transaction] : ledger.owned()) {
            Device::later(0, [id = id, transaction = transaction.asText()] { handOver(transaction, id); });
        }
        for (const auto& [transaction, id] : ledger.open()) {
            Device::later(0, [transaction = transaction, id = id.asText()] { handOver(transaction, id); });
        }
    });
}
bool AppStore::isStarted() { return state().isStarted; }

// The pointer holds until the next define() or reset(), as either may move or drop the products.
const StoreProduct* AppStore::find(std::string_view id) { return findProduct(id); }

void AppStore::buy(const std::string& id) {
    const StoreProduct* product = findProduct(id);
    if (!isStarted()) return fail({.id = id}, StoreFault::PurchasingUnavailable, "The store hasn't started");
    if (!product)
        return fail({.id = id}, StoreFault::ProductUnavailable, "The store doesn't know this product");
    if (!state().asking.empty())
        return fail(*product, StoreFault::ExistingPurchasePending, "Another purchase is under way");
    // Checked before ownership: while a purchase waits for its acknowledgement, even a consumable
    // can't be bought a second time.
    if (Ledger().owes(id))
        return fail(*product, StoreFault::ExistingPurchasePending, "This is paid already and not yet given");
    if (product->isOwned) return fail(*product, StoreFault::DuplicateTransaction, "This is owned already");
    state().asking = id;
    Device::ask({.question = "store.buy",
                 .title = product->title,
                 .text = product->priceText,
                 .choices = {"buy", "cancel"}},
                [id](const std::string& answer) { hearBuyer(id, answer); });
}

void AppStore::acknowledge(const std::string& transaction) {
    Ledger ledger;
    ledger.complete(transaction);
    // The acknowledgement may come long after deliver() answered Pending, so the flags are brought
    // up to date here and not in handOver().
    for (StoreProduct& product : state().products) product.isOwned = ledger.owns(product.id);
}

void AppStore::restore(std::function<void(bool, const std::string&)> whenDone) {
    Device::ask("store.restore", "restore", [whenDone = std::move(whenDone)](const std::string& answer) {
        if (!isStarted() || answer != "restore") return whenDone(false, "The store can't be reached");
        const std::vector<StoreProduct> products = state().products;  // the game may define more meanwhile
        for (const StoreProduct& product : products) {
            // The verdict isn't needed: isOwned is set from the ledger, which lists a product as
            // owned once its purchase is complete.
            if (product.isOwned && state().deliver) state().deliver(product);
        }
        whenDone(true, "");
    });
}

// Products have to be defined again after this; define() then finds in the ledger what is owned.
void AppStore::reset() { state() = {}; }
