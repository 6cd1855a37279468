#include "publisher/vimbel_core.h"

#include "engine/files.h"
#include "engine/phone.h"
#include "publisher/cloud_storage.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/meta_data_utils.h"
#include "publisher/monitoring_utils.h"
#include "publisher/publisher_ids.h"
#include "publisher/remote_config.h"
#include "publisher/service_adapters.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static constexpr std::string_view RemoteConfigFile = "VIMBEL_REMOTE_CONFIG_DATA", UserFile = "USER_DB_ID",
                                  OpenResponseFile = "CACHED_OPEN_RESPONSE", FirstOpenFile = "FIRST_OPEN_TS",
                                  TimeSpendFile = "Time_Spend", OfflineFile = "OFFLINE_FLAG",
                                  ConsentFile = "VIMBEL_TC_STRING";
static constexpr float HandshakeSeconds = 10;

static VimbelCore* instance = nullptr;
VimbelCore* VimbelCore::Instance() { return instance; }

std::int64_t timestamp() { return std::llround(Clock::utcNow().unixSeconds() * 1000); }

static std::int64_t readNumber(std::string_view file) {
    return parseInteger(Files::read(file).value_or("")).value_or(0);
}

int CompareVersions(std::string_view a, std::string_view b) {
    if (a.empty() || b.empty()) return 0;
    const auto takePiece = [](std::string_view& rest) {
        const std::size_t end = std::min(rest.find('.'), rest.size());
        std::string_view piece = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (piece.ends_with("_internal")) piece.remove_suffix(9);
        return parseInteger(piece).value_or(0);
    };
    while (!a.empty() || !b.empty()) {
        const std::int64_t left = takePiece(a), right = takePiece(b);
        if (left != right) return left < right ? -1 : 1;
    }
    return 0;
}

void VimbelCore::whenCreated() {
    instance = this;
    queue_ = std::make_unique<RequestQueue>();
}

// --- the start ---

Task<> VimbelCore::Init() {
    VimbelLog::Log("VIMBEL", "Initializing SDK...");
    recallLastRun();
    MetaDataUtils::beginSession();
    beginSession();
    realSessionId_ = session_.start_time;
    VimbelFirebaseManager::InitializeFirebase();
    VimbelFacebookManager::ActivateFacebook();
    VimbelAdjustManager::InitAdjust();

    const double gameTime = Clock::time(), realTime = Clock::monotonicSeconds();
    const std::int64_t opened = timestamp();
    const Task<bool> handshake = openHandshake();
    co_await Wait::until([&] { return handshake.isDone() || Clock::time() - gameTime > HandshakeSeconds; });
    const bool hasAnswer = handshake.isDone() && handshake.result();
    applyOpenResponse();
    fetchUser();

    Vimbel::Event("open_request", -1,
                  Params::New()
                      .Set("real_duration", double(timestamp() - opened))
                      .Set("game_duration", (Clock::time() - gameTime) * 1000)
                      .Set("real_time_since_startup", (Clock::monotonicSeconds() - realTime) * 1000)
                      .Set("is_using_remote_config", hasAnswer ? 1 : -1)
                      .SetCustomData(write(openResponse).text()));
    if (!publisherIds().ProductionHost.empty()) start(watchHealth());
}

void VimbelCore::recallLastRun() {
    const std::optional<std::string> saved = Files::read(RemoteConfigFile);
    RemoteConfig& remote = RemoteConfig::GetInstance();
    remote.SetFirstOpen(!saved);
    if (saved) remote.Init(*saved);
    if (!saved) Files::write(FirstOpenFile, std::to_string(timestamp()));
    openResponse.remote_config_json = saved.value_or("");
    VimbelLog::isLoggingEnabled(remote.GetBool("vimbel_logs_enabled", false));
    userId = openResponse.user_id = Files::read(UserFile).value_or("");
    firstOpenTimeStamp = readNumber(FirstOpenFile);
    timeSpend = readNumber(TimeSpendFile);
}

// True when the server itself has spoken, if only to say that nothing is new.
Task<bool> VimbelCore::openHandshake() {
    Vimbel::Event("vimbel_sdk_versions_info", -1,
                  Params::New().SetCustomData(Json::object({{"appVersion", Phone::version()},
                                                            {"sdkVersion", OskelnVersion},
                                                            {"osVersion", Phone::system()},
                                                            {"oskelnVersion", OskelnVersion}})
                                                  .text()));
    OpenResponse known;
    const bool isKnown = ServerReply{.text = Files::read(OpenResponseFile).value_or("")}.read(known);
    OpenData request;
    fill(request);
    request.hash = known.hash;
    request.tc_string = GetTCString();

    const ServerReply reply = co_await signedCall(publisherUrl("/v3/open"), request);
    if (reply.status == 200 && reply.read(openResponse)) {
        Files::write(OpenResponseFile, reply.text);
        co_return true;
    }
    if (!isKnown) co_return false;
    const bool isUnchanged = reply.isSuccess() && reply.status == 204;
    Vimbel::Event(isUnchanged ? "hashed_open_response" : "fallback_open_response");
    openResponse = known;
    co_return isUnchanged;
}

void VimbelCore::applyOpenResponse() {
    RemoteConfig& remote = RemoteConfig::GetInstance();
    remote.Init(openResponse.remote_config_json);
    Files::write(RemoteConfigFile, openResponse.remote_config_json);
    VimbelLog::isLoggingEnabled(remote.GetBool("vimbel_logs_enabled", false));
    isSoundFixEnabled = remote.GetBool("sound_fix_enabled", false);
    if (!openResponse.user_id.empty()) {
        userId = openResponse.user_id;
        Files::write(UserFile, userId);
    }
    queue_->usesBatches = openResponse.internal_config.request_logic_enabled;
    queue_->waitsForNetwork = openResponse.internal_config.reachability_check_enabled;
    VimbelLog::LogCustomKey("user_id", userId);
    VimbelLog::LogCustomKey("session_id", session_.start_time);
    VimbelLog::LogCustomKey("sdk_version", OskelnVersion);
}

Task<> VimbelCore::waitForNetwork() {
    if (!openResponse.internal_config.reachability_check_enabled) co_return;
    while (Phone::network() == PhoneNetwork::None) {
        Files::write(OfflineFile, std::to_string(session_.start_time));
        VimbelLog::LogCustomKey("last_offline_session", session_.start_time);
        co_await VimbelPopup::ask({.text = "No internet connection.\nPlease check your internet settings.",
                                   .buttons = {"Try Again"}});
    }
}

void VimbelCore::becomeReady() {
    isReady_ = true;
    const std::string offline = Files::read(OfflineFile).value_or("");
    if (!offline.empty())
        Vimbel::Event("previous_offline_session", -1, Params::New().Set("sessionId", offline));
    Files::remove(OfflineFile);
    if (openResponse.internal_config.dynamic_events_enabled) fetchDynamicEvents();
}

Task<bool> VimbelCore::fetchUser() {
    NewUserRequest request;
    fill(request);
    request.locale.clear();
    request.tc_string = GetTCString();
    const ServerReply reply = co_await signedCall(publisherUrl("/v4/user"), request);
    OpenResponse user;
    if (reply.status != 200 || !reply.read(user) || user.user_id.empty()) {
        VimbelLog::Log("COMPLIANCE", "Error on new user creation: " + reply.error);
        co_return false;
    }
    userId = user.user_id;
    Files::write(UserFile, userId);
    co_return true;
}

Task<> VimbelCore::fetchDynamicEvents() {
    BaseData request;
    fill(request);
    const ServerReply reply = co_await signedCall(publisherUrl("/v3/event/retrieve"), request);
    if (EventLogicResponse logic; reply.read(logic))
        DravinEventUtils::Instance().dynamicEvents(std::move(logic.events));
}

// While the server says that it isn't well, failed reports stay here. A refusal says nothing about it.
Routine VimbelCore::watchHealth() {
    HealthCheckResponse health;
    co_await Wait::seconds(1);
    while (true) {
        VimbelData question;
        question.current_session_id = session_.start_time;
        const ServerReply reply = co_await signedCall(publisherUrl("/health_check"), question);
        if (reply.isSuccess()) queue_->isServerIll = reply.status != 200;
        reply.read(health);
        co_await Wait::seconds(float(std::max(health.retry_period, 10)));
    }
}

// --- sessions ---

void VimbelCore::beginSession() {
    session_ = {};
    session_.start_time = timestamp();
    queue_->sessionId = session_.start_time;
    MonitoringUtils::Instance().beginSession();
}

void VimbelCore::endSession() {
    leftAt_ = timestamp();
    timeSpend += leftAt_ - session_.start_time;
    Files::write(TimeSpendFile, std::to_string(timeSpend));
    DravinEventUtils::Instance().SendTimeSpendEvents(timeSpend / 60'000);

    fill(session_);
    session_.end_time = leftAt_;
    report("/v3/session", session_);
    MonitoringData record = MonitoringUtils::Instance().takeRecord();
    fill(record);
    report("/v3/monitoring", record);
    VimbelStorageManager::Instance().SaveStorage();
    queue_->flush();
}

void VimbelCore::whenFocused(bool focused) {
    if (session_.start_time == 0 || focused == (leftAt_ == 0)) return;
    if (!focused) return endSession();
    const std::int64_t absence = timestamp() - std::exchange(leftAt_, 0);
    beginSession();
    if (double(absence) > openResponse.internal_config.focus_interval * 1000.0) {
        MetaDataUtils::beginSession();
        eventOrder_ = 0;
        realSessionId_ = session_.start_time;
        VimbelLog::LogCustomKey("current_session_count", MetaDataUtils::Sessions.get());
    }
    VimbelLog::LogCustomKey("total_time_spent", timeSpend);
    OnApplicationFocusTrue();
}

void VimbelCore::whenQuitting() { queue_->end(); }

void VimbelCore::whenDestroyed() { instance = nullptr; }

void VimbelCore::eachStep() {
    if (!isReady_ || !openResponse.internal_config.monitoring_enabled) return;
    const bool isConnected = Phone::network() != PhoneNetwork::None;
    if (isConnected != wasConnected_) {
        wasConnected_ = isConnected;
        OnInternetConnectionChanged(isConnected);
        waitForNetwork();
    }
    MonitoringUtils::Instance().step(openResponse.internal_config.memory_usage_enabled);
}

void VimbelCore::eachLateStep() {
    if (isReady_ && leftAt_ == 0) queue_->step();
}

// --- records ---

// In the order of Phone::languages(); those after them are told as English.
static std::string_view languageCode() {
    static constexpr std::string_view codes[] = {"AF", "AR", "EU", "BE", "BG", "CA", "ZH", "CS", "DA", "NL",
                                                 "EN", "ET", "FO", "FI", "FR", "DE", "EL", "IW", "HU", "IS",
                                                 "IN", "IT", "JA", "KO", "LV", "LT", "NO", "PL", "PT", "RO",
                                                 "RU", "SH", "SK", "SL", "ES", "SV", "TH", "TR", "UK", "VI"};
    const auto languages = Phone::languages();
    const auto index =
        std::size_t(std::find(languages.begin(), languages.end(), Phone::language()) - languages.begin());
    return index < std::size(codes) ? codes[index] : "EN";
}

static std::string processorKind() {
    constexpr bool is64Bit = sizeof(void*) == 8;
    std::string processor = Phone::processor();
    for (char& c : processor) c = char(std::toupper(static_cast<unsigned char>(c)));
    const bool isArm = processor.find("ARM") != processor.npos || processor.find("AARCH") != processor.npos;
    return isArm ? (is64Bit ? "ARM64" : "ARM") : (is64Bit ? "x86_64" : "x86");
}

static std::string zoneText() {
    const TimeSpan offset = Clock::zoneOffset(Clock::utcNow());
    return (offset.ticks < 0 ? "-" : "") + toText(offset.ticks < 0 ? -offset : offset, "hh\\:mm\\:ss");
}

void VimbelCore::fill(BaseData& record) {
    record.idfa = Phone::advertisingId();
    record.idfv = Phone::deviceId();
    record.bundle = Phone::package();
    record.lang = languageCode();
    record.app_version = Phone::version();
    record.build_number = std::to_string(Phone::buildNumber());
    record.device_cpu_arch = processorKind();
    record.os_version = Phone::system();
    record.sdk_version = record.oskeln_version = OskelnVersion;
    record.device_model = Phone::model();
    record.user_tag = RemoteConfig::GetInstance().GetTag();
    record.create_date = timestamp();
    record.session_id = session_.start_time;
    record.real_session_id = realSessionId_;
    record.real_time_since_start_up = float(Clock::monotonicSeconds());
    record.first_install_time = Phone::installTime();
    record.install_time = firstOpenTimeStamp;
    record.timezone_offset = zoneText();
    record.user_id = record.vimbel_id = userId;
    record.consent_status = consentStatus;
    record.order = eventOrder_++;
    record.mirror_data = openResponse.mirror_data;
    record.adid = adjustId;
    record.network_name = networkName;
    record.campaign_name = campaignName;
    record.adgroup_name = adGroupName;
    record.creative_name = creativeName;
    record.ua_cost = uaCost;
    record.locale = Phone::locale();
}

void VimbelCore::report(std::string_view path, const BaseData& record) { report(path, write(record)); }
void VimbelCore::report(std::string_view path, const Json& record) {
    queue_->add(publisherUrl(path), record.text());
}

int VimbelCore::DaysSinceFirstInstall() const {
    return int((timestamp() - Phone::installTime()) / (TimeSpan::Day / 10'000));
}
bool VimbelCore::CheckAdFreePeriod() const {
    return DaysSinceFirstInstall() < RemoteConfig::GetInstance().GetInt("ad_free_days", 7);
}
std::string VimbelCore::GetTCString() { return Files::read(ConsentFile).value_or(""); }
void VimbelCore::SetTCString(std::string_view consents) { Files::write(ConsentFile, consents); }
