#include "publisher/cloud_storage.h"

#include "engine/base/preferences.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/text_list.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static constexpr const char *VersionKey = "STORAGE_VERSION", *TextKey = "VIMBEL_STORAGE_LOCAL";
static constexpr std::string_view Tag = "VIMBEL-StorageManager";
// Larger ones stay on this device. In an answer a record may take three times its length: as "\u0431" a
// letter of two bytes takes six.
static constexpr std::size_t LargestRecord = 4 << 20, LargestDownload = 3 * LargestRecord + 1000;

struct StorageDownloadRequest : BaseData {
    std::string client_id;
    std::int32_t version = 0;
    FIELDS(BaseData, client_id, version)
};
struct StorageUploadRequest : BaseData {
    std::int32_t version = 0;
    std::string storage_data;
    FIELDS(BaseData, version, storage_data)
};
struct StorageDownloadResponse : Record {
    std::int32_t version = 0;
    std::string storage_data;
    FIELDS(Record, version, storage_data)
};

static float patience() { return float(RemoteConfig::GetInstance().GetInt("storage_timeout", 10)); }

// --- the record ---

void VimbelStorageManager::store(int version, const std::string& text) {
    Preferences::setInt(VersionKey, version);
    Preferences::setText(TextKey, text);
    Preferences::saveNow();
}

Task<> VimbelStorageManager::RequestStorage() {
    request_ = allOf(download(), fetchCollectibles());
    return request_;
}

Task<> VimbelStorageManager::download() {
    VimbelCore& core = *VimbelCore::Instance();
    StorageDownloadRequest request;
    core.fill(request);
    request.client_id = core.userId;
    request.version = Preferences::getInt(VersionKey);
    const ServerReply reply = co_await signedCall(publisherUrl("/v3/storage/download"), request, patience(),
                                                  "POST", LargestDownload);
    StorageDownloadResponse copy;
    if (!reply.isSuccess())
        co_return VimbelLog::LogError(Tag, "Failed to download storage due to: " + reply.error);
    reply.read(copy);
    if (copy.storage_data.size() > LargestRecord)
        co_return VimbelLog::LogError(Tag, "The server's copy is larger than any record of ours");
    if (copy.version <= request.version)
        co_return VimbelLog::Log(
            Tag, copy.version == request.version ? "Storage in sync." : "Storage is out of sync.");
    if (copy.storage_data.empty())
        copy.storage_data = Preferences::getText(TextKey);
    else if (!parseLeniently(copy.storage_data).isObject())
        co_return VimbelLog::LogError(Tag, "The server's copy is damaged, so ours stays");
    store(copy.version, copy.storage_data);
    Vimbel::Event("storage_restored", -1, Params::New().setCustomData(write(copy).text()));
}

Task<> VimbelStorageManager::LoadStorage(std::shared_ptr<Record> model, bool autoClaim) {
    if (std::exchange(isLoading_, true)) co_return VimbelLog::LogError(Tag, "Storage is already loaded!");
    co_await request_;
    const std::string text = Preferences::getText(TextKey);
    if (text.empty() || Preferences::getInt(VersionKey) < 1)
        VimbelLog::Log(Tag, "No valid storage data available to initialize the model.");
    else if (!guarded(Tag, [&] { read(*model, Json::parse(text)); }))
        VimbelLog::LogError(Tag, "Storage json can't be parsed!");
    model_ = std::move(model);
    if (autoClaim) showCollectibles();
    saveRegularly();
}

Task<> VimbelStorageManager::saveRegularly() {
    while (true) {
        co_await Wait::seconds(RemoteConfig::GetInstance().GetFloat("storage_save_interval_seconds", 30));
        SaveStorage();
    }
}

static Task<> upload(StorageUploadRequest request) {
    const ServerReply reply = co_await signedCall(publisherUrl("/v3/storage/sync"), request, {}, "PUT");
    if (!reply.isSuccess()) VimbelLog::LogError("StorageOps", reply.error);
}

void VimbelStorageManager::SaveStorage() {
    if (!model_) return VimbelLog::LogError(Tag, "Storage not loaded yet!");
    const std::string text = write(*model_).text();
    if (text == Preferences::getText(TextKey)) return VimbelLog::Log(Tag, "No changes to save!");
    store(saturated(std::int64_t(Preferences::getInt(VersionKey)) + 1), text);
    VimbelCore* core = VimbelCore::Instance();
    if (!core || !core->openResponse.internal_config.storage_remote_enabled) return;
    if (text.size() > LargestRecord)
        return VimbelLog::LogError(Tag, "The record is too large to be fetched again, so it isn't uploaded");
    StorageUploadRequest request;
    core->fill(request);
    request.version = Preferences::getInt(VersionKey);
    request.storage_data = text;
    upload(request);
}

// --- presents ---

// Set from the claim until the server has understood it.
static std::string claimKey(int id) { return format("vimbel_collectible_claimed_{0}", id); }

static Task<> NotifyClaimed(int id) {
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const ServerReply reply =
        co_await signedCall(liveOpsUrl(format("/api/v2/collectibles/{0}/claim", id)), request);
    if (!reply.isSuccess()) co_return VimbelLog::LogError("VIMBEL-CollectibleOps", reply.error);
    Preferences::remove(claimKey(id));
}

Task<> VimbelStorageManager::fetchCollectibles() {
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const ServerReply reply = co_await signedCall(liveOpsUrl("/api/v2/collectibles"), request, patience());
    if (!reply.isSuccess()) VimbelLog::LogError(Tag, "Failed to get collectibles due to: " + reply.error);
    for (Collectible& each : reply.readList<Collectible>()) {
        if (Preferences::has(claimKey(each.id)))
            NotifyClaimed(each.id);
        else
            collectibles_.push_back(std::move(each));
    }
}

Task<> VimbelStorageManager::showCollectibles() {
    while (!collectibles_.empty()) {
        const Collectible& next = collectibles_.front();
        co_await VimbelPopup::ask(PopupType::Notice, {.text = next.message, .buttons = {next.button_name}});
        ClaimNextCollectible();
    }
}

// What doesn't fit is left out. The record is safe before the server hears of it.
void VimbelStorageManager::ClaimNextCollectible() {
    if (collectibles_.empty() || !model_) return VimbelLog::Log(Tag, "No collectibles available to claim.");
    const Collectible collectible = std::move(collectibles_.front());
    collectibles_.pop_front();
    for (const CollectibleChange& change : collectible.payload) {
        const std::string fault = apply(*model_, change);
        if (!fault.empty()) VimbelLog::LogError(Tag, fault);
    }
    Preferences::setInt(claimKey(collectible.id), 1);
    SaveStorage();
    OnCollectibleClaimed();
    Vimbel::Event("collectible_claimed", -1, Params::New().setCustomData(write(collectible).text()));
    if (VimbelCore::Instance()) NotifyClaimed(collectible.id);
}

// Numbers and truth values may come as texts, and the other way round.
static Json converted(const Json& value, FieldKind kind) {
    if (kind == FieldKind::Text) return value.isNumber() || value.isBool() ? Json(value.text()) : value;
    if (kind == FieldKind::Bool && value.isNumber()) return value.asNumber() != 0;
    const bool isPlain = kind == FieldKind::Bool || kind == FieldKind::Integer || kind == FieldKind::Real;
    return isPlain && value.isText() ? Json::parse(lowerCase(value.asText())) : value;
}

std::string VimbelStorageManager::apply(Record& model, const CollectibleChange& change) {
    Record* owner = &model;
    const Field* field = nullptr;
    for (const std::string& name : splitAt('/', change.key)) {
        if (field) owner = field->type->record ? field->type->record(field->in(*owner)) : nullptr;
        field = owner ? findField(*owner, name) : nullptr;
        if (!field) return "Member '" + name + "' not found.";
    }
    const std::string operation = lowerCase(change.operation);
    const FieldType& type = *field->type;
    const bool isCount = type.kind == FieldKind::Real || (type.kind == FieldKind::Integer && type.size <= 4);
    if (operation == "add" && !isCount)
        return "Cannot perform 'add' operation on non-numeric type for key: " + change.key;
    if (!operation.empty() && operation != "add" && operation != "set")
        return "Unknown operation: " + change.operation + " for key: " + change.key;

    try {
        Json value = converted(change.value, type.kind);
        if (operation != "set" && isCount) {
            if (!value.isNumber()) throw JsonError("It is no number");
            const double sum = write(type, field->in(*owner)).asNumber() + value.asNumber();
            value = type.kind == FieldKind::Integer ? Json(std::llrint(sum)) : Json(sum);
        }
        FieldReader().read(type, field->in(*owner), value);
        return {};
    } catch (const JsonError& fault) {
        return "The value doesn't fit " + change.key + ": " + fault.problem;
    }
}
