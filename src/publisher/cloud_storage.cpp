#include "publisher/cloud_storage.h"

#include "engine/preferences.h"
#include "publisher/publisher_ids.h"
#include "publisher/remote_config.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static constexpr const char *VersionKey = "STORAGE_VERSION", *TextKey = "VIMBEL_STORAGE_LOCAL";
static constexpr std::string_view Tag = "VIMBEL-StorageManager";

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

static float patience() { return RemoteConfig::GetInstance().GetFloat("storage_timeout", 10); }

static std::string collectiblesUrl(const std::string& path = {}) {
    const std::string& host = publisherIds().LiveOpsHost;
    return host.empty() ? host : host + "/api/v2/collectibles" + path;
}

// --- the record ---

void VimbelStorageManager::store(int version, const std::string& text) {
    Preferences::setInt(VersionKey, version);
    Preferences::setText(TextKey, text);
    Preferences::save();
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
    const ServerReply reply = co_await signedCall(publisherUrl("/v3/storage/download"), request, patience());
    StorageDownloadResponse copy;
    if (!reply.read(copy) || copy.version <= Preferences::getInt(VersionKey)) co_return;
    if (copy.storage_data.empty()) copy.storage_data = Preferences::getText(TextKey);
    store(copy.version, copy.storage_data);
    Vimbel::Event("storage_restored", -1, Params::New().SetCustomData(write(copy).text()));
}

Task<> VimbelStorageManager::LoadStorage(std::shared_ptr<Record> model, bool autoClaim) {
    if (model_) {
        VimbelLog::LogError(Tag, "Storage is already loaded!");
        co_return;
    }
    co_await request_;
    const std::string text = Preferences::getText(TextKey);
    if (!text.empty()) guarded(Tag, [&] { read(*model, Json::parse(text)); });
    model_ = std::move(model);
    if (autoClaim) showCollectibles();
    while (true) {
        co_await Wait::seconds(RemoteConfig::GetInstance().GetFloat("storage_save_interval_seconds", 30));
        SaveStorage();
    }
}

void VimbelStorageManager::SaveStorage() {
    if (!model_) return;
    const std::string text = write(*model_).text();
    if (text == Preferences::getText(TextKey)) return;
    store(Preferences::getInt(VersionKey) + 1, text);
    VimbelCore* core = VimbelCore::Instance();
    if (!core) return;
    StorageUploadRequest request;
    core->fill(request);
    request.version = Preferences::getInt(VersionKey);
    request.storage_data = text;
    signedCall(publisherUrl("/v3/storage/sync"), request, 0, "PUT");
}

// --- presents ---

Task<> VimbelStorageManager::fetchCollectibles() {
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const ServerReply reply = co_await signedCall(collectiblesUrl(), request, patience());
    if (!reply.isSuccess()) co_return;
    guarded(Tag, [&] {
        const Json list = Json::parse(reply.text);
        for (const Json& each : list.items()) read(collectibles_.emplace_back(), each);
    });
}

Task<> VimbelStorageManager::showCollectibles() {
    while (!collectibles_.empty()) {
        const Collectible& next = collectibles_.front();
        co_await VimbelPopup::ask({.text = next.message, .buttons = {next.button_name}});
        ClaimNextCollectible();
    }
}

// What doesn't fit is left out. The record is safe before the server hears of it.
void VimbelStorageManager::ClaimNextCollectible() {
    if (collectibles_.empty() || !model_) return;
    const Collectible collectible = std::move(collectibles_.front());
    collectibles_.pop_front();
    for (const CollectibleChange& change : collectible.payload) {
        if (!apply(*model_, change)) VimbelLog::LogError(Tag, "A present can't be put into " + change.key);
    }
    SaveStorage();
    VimbelCore* core = VimbelCore::Instance();
    if (!core) return;
    Vimbel::Event("collectible_claimed", -1, Params::New().SetCustomData(write(collectible).text()));
    BaseData request;
    core->fill(request);
    signedCall(collectiblesUrl("/" + std::to_string(collectible.id) + "/claim"), request);
}

bool VimbelStorageManager::apply(Record& model, const CollectibleChange& change) {
    Record* owner = &model;
    const Field* field = nullptr;
    for (const std::string& name : splitAt('/', change.key)) {
        if (field) owner = field->type->record ? field->type->record(field->in(*owner)) : nullptr;
        field = owner ? findField(*owner, name) : nullptr;
        if (!field) return false;
    }
    std::string operation = change.operation;
    for (char& c : operation) c = char(std::tolower(static_cast<unsigned char>(c)));
    const FieldType& type = *field->type;
    const bool isCount = type.kind == FieldKind::Real || (type.kind == FieldKind::Integer && type.size <= 4);
    if (operation == "add" ? !isCount : !operation.empty() && operation != "set") return false;

    Json value = change.value;
    if (operation != "set" && isCount) {
        if (!value.isNumber()) return false;
        const double sum = write(type, field->in(*owner)).asNumber() + value.asNumber();
        value = type.kind == FieldKind::Integer ? Json(std::int64_t(sum)) : Json(sum);
    }
    try {
        FieldReader().read(type, field->in(*owner), value);
        return true;
    } catch (const JsonError&) {
        return false;
    }
}
