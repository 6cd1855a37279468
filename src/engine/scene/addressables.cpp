/*
 * Loads assets through a record that all copies of a handle point to. begin() fills the record and
 * posts a wait() to the inbox; whoever calls wait() earlier does the work on the spot, and the
 * posted call then finds it done. An AssetReference keeps one such handle in a record of its own,
 * which its copies share in turn.
 */
#include "engine/scene/addressables.h"

#include "engine/base/inbox.h"
#include "engine/scene/template.h"

struct AssetLoad::Operation {
    std::string address;
    std::vector<std::pair<std::string, std::string>> wanted;  // kinds and addresses
    std::vector<std::shared_ptr<Asset>> results;
    Status status = Status::None;
    bool isReleased = false;
    Completion<> done;
};

// Made at the first use, so a handler can be set even while other statics are being initialized.
static Addressables::ErrorHandler& errorHandler() {
    static Addressables::ErrorHandler handler;
    return handler;
}

bool AssetLoad::isValid() const { return operation_ && !operation_->isReleased; }
bool AssetLoad::isDone() const { return status() != Status::None; }
AssetLoad::Status AssetLoad::status() const { return isValid() ? operation_->status : Status::None; }

const std::vector<std::shared_ptr<Asset>>& AssetLoad::results() const {
    static const std::vector<std::shared_ptr<Asset>> none;
    return isValid() ? operation_->results : none;
}

const std::string& AssetLoad::address() const {
    static const std::string none;
    return operation_ ? operation_->address : none;
}

void AssetLoad::wait() const {
    if (!isValid() || isDone()) return;
    Operation& operation = *operation_;
    // Set before the first item is loaded, so a wait() on the same load from inside the loop
    // returns at once instead of starting over.
    operation.status = Status::Succeeded;
    for (const auto& [kind, address] : operation.wanted) {
        try {
            const std::shared_ptr<Asset> asset = AssetLibrary::mustLoad(kind, address);
            // Putting a template together is work that its first copy shouldn't have to wait for.
            if (const auto* made = dynamic_cast<const Template*>(asset.get())) made->root();
            operation.results.push_back(asset);
        } catch (const std::exception& error) {
            // One failure marks the whole load, but the rest is still tried: of three assets with
            // a bad second one, the results hold two.
            operation.status = Status::Failed;
            // A copy, so that a handler which calls onError() doesn't destroy itself while it
            // runs.
            if (const Addressables::ErrorHandler handler = errorHandler())
                guarded("Addressables", [&] { handler(*this, error); });
            else
                logError("Addressables", error.what());
        }
    }
    operation.done.set();
}

Task<> AssetLoad::task() const {
    if (!isValid()) throw std::logic_error("A load that isn't valid has no task");
    return operation_->done.task();
}

// A load released before its turn is never carried out, because wait() turns back on an invalid
// handle.
void AssetLoad::release() {
    if (!isValid()) return;
    operation_->isReleased = true;
    operation_->results.clear();
}

AssetLoad Addressables::begin(std::string_view title,
                              std::vector<std::pair<std::string, std::string>> wanted) {
    AssetLoad load;
    load.operation_ = std::make_shared<AssetLoad::Operation>();
    load.operation_->address = title;
    load.operation_->wanted = std::move(wanted);
    // The copy in the call keeps the record alive, so the load happens even if the caller drops
    // its handle.
    Inbox::post([load] { load.wait(); });
    return load;
}

AssetLoad Addressables::load(std::string_view kind, std::string_view address) {
    return begin(address, {{std::string(kind), std::string(address)}});
}

AssetLoad Addressables::loadLabel(std::string_view label) {
    const std::string folder = "/" + std::string(label) + "/";
    std::vector<std::pair<std::string, std::string>> wanted;
    for (const std::string& kind : AssetLibrary::kinds()) {
        for (const std::string& address : AssetLibrary::addresses(kind)) {
            // The slashes make whole folder names match: "shop" finds "ui/shop/Sign", but neither
            // "workshop/Sign" nor an asset "ui/shop". A label that matches nothing gives a load
            // that succeeds without results.
            if (("/" + address).find(folder) != std::string::npos) wanted.emplace_back(kind, address);
        }
    }
    return begin(label, std::move(wanted));
}

void Addressables::onError(ErrorHandler handler) { errorHandler() = std::move(handler); }

// --- references ---

struct AssetReference::Own {
    std::string address;
    AssetLoad load;
};

AssetReference::AssetReference(std::string address) : own_(std::make_shared<Own>()) {
    own_->address = std::move(address);
}

const std::string& AssetReference::address() const {
    static const std::string none;
    return own_ ? own_->address : none;
}

bool AssetReference::hasValidKey() const {
    for (const std::string& kind : AssetLibrary::kinds()) {
        if (AssetLibrary::exists(kind, address())) return true;
    }
    return false;
}

AssetLoad AssetReference::load(std::string_view kind) {
    // Only now does an empty reference get a record; copies taken from it earlier don't share this
    // load.
    if (!own_) *this = AssetReference("");
    // The kind counts only when a load begins. After release() the next call begins a new one.
    if (!own_->load.isValid()) own_->load = Addressables::load(kind, own_->address);
    return own_->load;
}

AssetLoad AssetReference::handle() const { return own_ ? own_->load : AssetLoad(); }

void AssetReference::release() {
    if (own_) own_->load.release();
}

AssetReference AssetReference::fromJson(const Json& json) {
    return json.asText().empty() ? AssetReference() : AssetReference(json.asText());
}

Json AssetReference::toJson() const { return address().empty() ? Json() : Json(address()); }
