/*
 * Leads the publisher's side of the game through its start and stamps each report on its way to
 * the queue. Init recalls what the last run saved, opens a session, asks the server and applies
 * its answer or the stored one; becomeReady then lets the steps of each frame work on the queue.
 * The methods share openResponse, userId and session_, which describe copies into records, so the
 * order in which they change decides what a report says. Files carry the answer, the user and the
 * first start over to the next run.
 */
#include "publisher/vimbel_core.h"

#include "device/device.h"
#include "engine/base/files.h"
#include "engine/platform/phone.h"
#include "framework/config/build_info.h"
#include "framework/config/remote_config.h"
#include "publisher/analytics_manager.h"
#include "publisher/attribution_manager.h"
#include "publisher/consent.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/meta_data_utils.h"
#include "publisher/monitoring_utils.h"
#include "publisher/phone_record.h"
#include "publisher/publisher_ids.h"
#include "publisher/push_manager.h"
#include "publisher/quorret_publishing.h"
#include "publisher/signed_call.h"
#include "publisher/social_network_manager.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

// The names tie one run to the next. If RemoteConfigFile were renamed, recallLastRun would find
// nothing saved and take an old player for a new one.
static constexpr std::string_view RemoteConfigFile = "VIMBEL_REMOTE_CONFIG_DATA", UserFile = "USER_DB_ID",
                                  OpenResponseFile = "CACHED_OPEN_RESPONSE", FirstOpenFile = "FIRST_OPEN_TS",
                                  OfflineFile = "OFFLINE_FLAG", ConsentFile = "VIMBEL_TC_STRING";
// Patience bounds Init's wait for the handshake and is also handed to the calls for the user and
// the health check.
static constexpr float PatienceSeconds = 10, HealthCheckSeconds = 300;
static constexpr std::size_t LongestId = 200, MostCarried = 5'000;  // bytes that go with every report

// Set in whenCreated and cleared in whenDestroyed, so callers have to expect null before and
// after.
static VimbelCore* instance = nullptr;
VimbelCore* VimbelCore::Instance() { return instance; }

// Milliseconds since 1970, rounded: 1'700'000'000.1234 seconds give 1'700'000'000'123.
std::int64_t timestamp() { return std::llround(Clock::utcNow().unixSeconds() * 1000); }

static std::int64_t readNumber(std::string_view file) {
    // A file that is missing or holds no number reads as 0, which noteFirstOpen takes for "not
    // written yet".
    return parseInteger(Files::read(file).value_or("")).value_or(0);
}

static const std::string& oskelnVersion() {
    static const std::string version = BuildInfo::load().OskelnVersion;
    return version;
}

void VimbelCore::whenCreated() {
    instance = this;
    startedAt_ = Clock::monotonicSeconds();
    // Made here and not in Init, because Init itself already sends events, and report uses the
    // queue without a test.
    queue_ = std::make_unique<RequestQueue>();
}
void VimbelCore::whenQuitting() { queue_->end(); }
void VimbelCore::whenDestroyed() { instance = nullptr; }

// --- the start ---

Task<bool> VimbelCore::Init() {
    // Comes first, since the reports and requests below carry the user id and the first start that
    // it recalls.
    recallLastRun();
    VimbelLog::Log("VIMBEL", "Initializing SDK...");
    if (trimmed(publisherIds().GameId).empty() || trimmed(publisherIds().GameSecret).empty())
        VimbelLog::LogError("VIMBEL INIT",
                            "Game ID and Game Secret are not present, make sure you replace them with yours "
                            "using Window -> Vimbel -> Edit Settings");
    if (!publisherIds().ProductionHost.empty()) start(watchHealth());
    MetaDataUtils::beginSession();
    beginSession();
    // Copied once the session has begun; records carry it beside session_id, which follows
    // session_.
    realSessionId_ = session_.start_time;
    // The answer may come when this object is gone, so the callback holds a Ref and tests it. The
    // crash keys are set again here because Firebase may become ready later than the rest of the
    // start.
    VimbelFirebaseManager::InitializeFirebase([core = Ref<VimbelCore>(this)] {
        VimbelUsercentricsManager::Instance().tellAnalytics();
        if (core) core->setCrashKeys();
    });
    VimbelFacebookManager::ActivateFacebook();
    VimbelAdjustManager::InitAdjust();
    introduceToPartner(true);

    const double gameTime = Clock::time(), realTime = Clock::monotonicSeconds();
    const std::int64_t opened = timestamp();
    // Runs on its own while Init waits. When patience ends first, Init goes on without its result
    // and the handshake is not cancelled.
    const Task<bool> handshake = openHandshake();
    co_await Wait::until([&] { return handshake.isDone(); }, PatienceSeconds);
    // result() is read only after isDone(); a handshake that is still running counts as no answer.
    const bool hasAnswer = handshake.isDone() && handshake.result();
    if (!hasAnswer && !publisherIds().ProductionHost.empty())
        logWarning("VimbelCore", "The publisher's server gave no answer; the game starts without it");
    // Called with or without an answer: in the second case openResponse holds the stored answer,
    // or just what recallLastRun put there.
    applyOpenResponse(hasAnswer);
    // Not awaited, so a slow or failed account request doesn't hold up the start.
    fetchUser();

    // The server gets all of its answer back, also what means nothing to this game.
    const std::string answer = Files::read(OpenResponseFile).value_or(write(openResponse).text());
    // All three durations are in milliseconds. timestamp() counts in them already, while the other
    // two clocks give seconds: 1.25 becomes 1250.
    Vimbel::Event("open_request", -1,
                  Params::New()
                      .Set("real_duration", double(timestamp() - opened))
                      .Set("game_duration", (Clock::time() - gameTime) * 1000)
                      .Set("real_time_since_startup", (Clock::monotonicSeconds() - realTime) * 1000)
                      .Set("is_using_remote_config", hasAnswer ? 1 : -1)
                      .setCustomData(answer));
    // True means that the handshake ended in time, not that the server answered; a quick failure
    // gives true as well.
    co_return handshake.isDone();
}

void VimbelCore::recallLastRun() {
    const std::optional<std::string> saved = Files::read(RemoteConfigFile);
    RemoteConfig& remote = RemoteConfig::GetInstance();
    // The saved config alone decides this. An empty file still counts as saved; only a missing one
    // makes a first start.
    remote.SetFirstOpen(!saved);
    if (saved)
        remote.Init(*saved);
    else
        noteFirstOpen();
    // If neither the stored answer nor the server fills openResponse, applyOpenResponse writes
    // this same text back instead of wiping the saved config.
    openResponse.remote_config_json = saved.value_or("");
    VimbelLog::isLoggingEnabled(remote.GetBool("vimbel_logs_enabled", false));
    userId = openResponse.user_id = Files::read(UserFile).value_or("");
    firstOpenTimeStamp = readNumber(FirstOpenFile);
    recallTimeSpend();
}

// The first start is remembered as such also if it ended before the server had answered.
void VimbelCore::noteFirstOpen() {
    // Keeps the earliest time: when a first start ended before a config was saved, the next one
    // comes here again, finds a positive number and leaves the three files alone.
    if (readNumber(FirstOpenFile) <= 0) {
        const std::string now = std::to_string(timestamp());
        Files::write("VIMBEL_FIRST_OPEN_TIME", now);
        Files::write("INSTALL_TIME_FOR_CV", toText(Clock::utcNow(), "yyyy-MM-dd'T'HH:mm:ss.fffffff'Z'"));
        Files::write(FirstOpenFile, now);
    }
    // Asked whether or not the times were just written. An empty referrer makes no event.
    Device::ask("install.referrer", "", [](const std::string& referrer) {
        if (!referrer.empty()) Vimbel::Event("referralData", -1, Params::New().setCustomData(referrer));
    });
}

void VimbelCore::introduceToPartner(bool isEarlyInit) {
    const std::string& gameId = openResponse.player_data.app_id;
    // Both ids are handed over before Init. This runs twice in a start, early from Init and again
    // from becomeReady, when the answer may have brought other ids.
    QuorretPublishing::QuorretGameId(gameId);
    QuorretPublishing::DravinUserId(userId);
    QuorretPublishing::Init(isEarlyInit);
    // Only reported, as init_status; it is the remote switch and not the outcome of the Init
    // above.
    const bool isEnabled = RemoteConfig::GetInstance().GetBool("dravin_quorret_publishing_sdk_enabled", true);
    Vimbel::Event("pubsdk_status", -1,
                  Params::New()
                      .Set("quorret_game_id", gameId)
                      .Set("dravin_user_id", userId)
                      .Set("has_pubsdk", 1)
                      .Set("init_status", int(isEnabled))
                      .Set("is_early_init", int(isEarlyInit)));
}

static bool readOpening(const Json& answer, OpenResponse& response) {
    if (!readLeniently(answer, response)) return false;
    // Measured as JSON text, so 5'000 bytes pass and 5'001 don't. describe puts this data into
    // each record, and an oversized piece is dropped without rejecting the rest of the answer.
    if (answer["mirror_data"].text().size() > MostCarried) {
        VimbelLog::LogError("OPEN REQUEST", "The server wants more back with every report than it holds");
        response.mirror_data.clear();
    }
    return true;
}

// True when the server itself has spoken, if only to say that nothing is new.
Task<bool> VimbelCore::openHandshake() {
    Vimbel::Event("vimbel_sdk_versions_info", -1,
                  Params::New().setCustomData(Json::object({{"appVersion", Phone::version()},
                                                            {"sdkVersion", oskelnVersion()},
                                                            {"osVersion", Phone::system()},
                                                            {"mediationVersion", nullptr},
                                                            {"zunderVersion", Phone::version()},
                                                            {"mediationName", nullptr},
                                                            {"oskelnVersion", oskelnVersion()}})
                                                  .text()));
    // The stored answer is read first, because the request has to name its hash and because it is
    // what remains when the server can't be reached.
    const bool isKnown =
        readOpening(parseLeniently(Files::read(OpenResponseFile).value_or("")), openResponse);
    OpenData request;
    fill(request);
    request.hash = openResponse.hash;
    request.tc_string = GetTCString();

    const ServerReply reply = co_await signedCall(publisherUrl("/v3/open"), request);
    // Read into a separate object, so a reply that can't be understood leaves the stored answer in
    // openResponse untouched.
    if (OpenResponse fresh; reply.status == 200 && readOpening(reply.body, fresh)) {
        openResponse = std::move(fresh);
        // Saved as it came, with fields that OpenResponse doesn't know. Oversized mirror data is
        // saved too, and readOpening drops it again at the next start.
        Files::write(OpenResponseFile, reply.body.text());
        co_return true;
    }
    if (!isKnown) co_return false;
    // 204 means that the hash still fits and the stored answer is current. Anything else, also a
    // 200 that couldn't be read, falls back on the stored answer and returns false.
    const bool isUnchanged = reply.isSuccess() && reply.status == 204;
    Vimbel::Event(isUnchanged ? "hashed_open_response" : "fallback_open_response");
    co_return isUnchanged;
}

// The account that an older answer names may have been replaced since.
void VimbelCore::applyOpenResponse(bool isFresh) {
    RemoteConfig& remote = RemoteConfig::GetInstance();
    // Has to come before the switches below are read, as they are looked up in this config.
    remote.Init(openResponse.remote_config_json);
    Files::write(RemoteConfigFile, openResponse.remote_config_json);
    VimbelLog::isLoggingEnabled(remote.GetBool("vimbel_logs_enabled", false));
    isSoundFixEnabled = remote.GetBool("sound_fix_enabled", false);
    // With "B" remembered and "A" in the stored answer, a start without the server keeps "B". When
    // no user is remembered, "A" is taken.
    if (!openResponse.user_id.empty() && (isFresh || userId.empty())) rememberUser(openResponse.user_id);
    queue_->usesBatches = openResponse.internal_config.request_logic_enabled;
    queue_->waitsForNetwork = openResponse.internal_config.reachability_check_enabled;
    setCrashKeys();
}

void VimbelCore::setCrashKeys() {
    VimbelLog::LogCustomKey("sdk_version", oskelnVersion());
    VimbelLog::LogCustomKey("user_id", userId);
    VimbelLog::LogCustomKey("session_id", session_.start_time);
    VimbelLog::LogCustomKey("install_time", firstOpenTimeStamp);
    // Left out while it is empty, so that a blank doesn't replace an id set earlier.
    if (!adjustId.empty()) VimbelLog::LogCustomKey("adjust_id", adjustId);
}

// The report of the answer is safe first. Without its hash, the server takes this copy for none of its own,
// and so the server has the last word whenever it can be reached.
void VimbelCore::settle(bool& isOpen) {
    isOpen = false;
    queue_->flush();
    openResponse.hash.clear();
    // From here the file holds openResponse as we write it, no longer the server's own text, and
    // the next handshake sends an empty hash.
    Files::write(OpenResponseFile, write(openResponse).text());
}

static bool isConnected() { return Phone::network() != PhoneNetwork::None; }

Task<> VimbelCore::waitForNetwork() {
    const bool isMissed = openResponse.internal_config.reachability_check_enabled && !isConnected();
    // There is one notice at a time. eachStep calls this in every frame with reports waiting, and
    // all callers get the same task; it is done only when the notice has closed.
    if (isMissed && offlineNotice_.isDone()) offlineNotice_ = showOffline();
    return offlineNotice_;
}

Task<> VimbelCore::showOffline() {
    VimbelLog::LogError("NETWORK", "No internet connection detected");
    VimbelLog::LogCustomKey("last_offline_session", session_.start_time);
    // Kept in a file because nothing can be sent now; becomeReady reports it and removes it.
    Files::write(OfflineFile, std::to_string(session_.start_time));
    Clock::timeScale(0);  // no level runs out behind the notice
    // The button can close the popup while the phone is still offline, so it is asked again.
    // isOver ends it without a tap once the network is back.
    while (!isConnected()) {
        co_await VimbelPopup::ask(PopupType::NetworkOffline, {.text = publisherText("Offline"),
                                                              .buttons = {publisherText("TryAgain")},
                                                              .isOver = isConnected});
    }
    Clock::timeScale(1);
}

void VimbelCore::becomeReady() {
    introduceToPartner(false);
    // Read before the file is removed below, so that one offline session is reported once.
    const std::string offline = Files::read(OfflineFile).value_or("");
    if (!offline.empty())
        Vimbel::Event("previous_offline_session", -1, Params::New().Set("sessionId", offline));
    Files::remove(OfflineFile);
    if (openResponse.internal_config.dynamic_events_enabled)
        DravinEventUtils::Instance().FetchTokenLogicsFromEndpoint();
    askForIntent();
    // Comes last: until it is set, both steps leave the queue alone and reports only gather there.
    isReady_ = true;
}

// The message from afar that brought the player here, if one did.
void VimbelCore::askForIntent() {
    Device::ask("push.intent", "", [core = Ref<VimbelCore>(this)](const std::string& ids) {
        // The phone may answer after this object is gone. No ids means that no message brought the
        // player here.
        if (!core || ids.empty()) return;
        core->onNotificationOpened();
        VimbelPushManager::SendPushNotificationOpenEvent(ids);
    });
}

static void reportStatus(std::string_view event, const std::string& status) {
    Vimbel::Event(event, -1, Params::New().Set("status", status));
}

void VimbelCore::triggerConsentResult(const std::string& status) {
    reportStatus("set_idfa_consent_result", status);
    IdfaConsentResult = status;
}

void VimbelCore::setConsentStatus(const std::string& status) {
    // Both reports leave before consentStatus changes. Their common fields therefore still show
    // the old status, and the new one travels as the "status" parameter.
    triggerConsentResult(status);
    reportStatus("idfa_consent_change", status);
    consentStatus = status;
}

void VimbelCore::sendUiConsentStatus(const std::string& status) {
    // Only "denied" is also recorded as the consent result; other choices in the game's own dialog
    // change consentStatus alone.
    if (status == "denied") triggerConsentResult(status);
    reportStatus("idfa_ui_consent_change", status);
    consentStatus = status;
}

// --- the account ---

void VimbelCore::rememberUser(const std::string& id) {
    // Counted in bytes: 200 pass, 201 are refused, and then the user known so far stays in memory,
    // in the file and with the partner.
    if (id.size() > LongestId) return VimbelLog::LogError("COMPLIANCE", "No user has an id that long");
    userId = id;
    Files::write(UserFile, id);
    QuorretPublishing::DravinUserId(id);
}

Task<bool> VimbelCore::fetchUser() {
    NewUserRequest request;
    fill(request);
    request.locale.clear();
    request.tc_string = GetTCString();
    const ServerReply reply = co_await signedCall(publisherUrl("/v4/user"), request, PatienceSeconds);
    OpenResponse user;
    // Needs all three: status 200, a readable body and an id that isn't empty. Otherwise the
    // present user stays as it is.
    if (reply.status != 200 || !reply.read(user) || user.user_id.empty()) {
        VimbelLog::Log("COMPLIANCE", "Error on new user creation: " + reply.error);
        co_return false;
    }
    rememberUser(user.user_id);
    co_return true;
}

// While the server says that it isn't well, failed reports stay here. A refusal says nothing about it.
Routine VimbelCore::watchHealth() {
    // Init starts this before it begins the session, and the wait keeps the first question from
    // reading session_ too early.
    co_await Wait::seconds(1);
    while (true) {
        VimbelData question;
        question.current_session_id = session_.start_time;
        const ServerReply reply =
            co_await signedCall(publisherUrl("/health_check"), question, PatienceSeconds);
        // A reply of 200 clears the flag, a successful one with another status such as 204 sets
        // it, and a failed call leaves the last verdict standing.
        if (reply.isSuccess()) queue_->isServerIll = reply.status != 200;
        co_await Wait::seconds(HealthCheckSeconds);
    }
}

// --- each frame ---

void VimbelCore::eachStep() {
    if (!isReady_) return;
    // The task is not awaited, so the frame goes on while the notice is up.
    if (queue_->size() > 0) waitForNetwork();
    if (!openResponse.internal_config.monitoring_enabled) return;
    if (wasConnected_ != isConnected()) {
        // Turning the flag over makes it equal to the present state, so listeners hear of each
        // change once. With monitoring off this point isn't reached.
        wasConnected_ = !wasConnected_;
        VimbelLog::Log("INTERNET CONNECTION",
                       format("Connection State Changed: {0}", wasConnected_ ? "Connected" : "Disconnected"));
        OnInternetConnectionChanged(wasConnected_);
    }
    MonitoringUtils::Instance().step(openResponse.internal_config.memory_usage_enabled);
}

void VimbelCore::eachLateStep() {
    if (isReady_ && leftAt_ == 0) queue_->step();
}

// --- records ---

void VimbelCore::fill(BaseData& record) {
    describe(record);
    // The only difference from describe, which is const and leaves the counter alone. A record
    // that is filled but not sent leaves a gap in the numbers.
    record.order = eventOrder_++;
}

void VimbelCore::describe(BaseData& record) const {
    describePhone(record);
    record.sdk_version = record.oskeln_version = oskelnVersion();
    record.user_tag = RemoteConfig::GetInstance().GetTag();
    record.create_date = timestamp();
    record.session_id = session_.start_time;
    record.real_session_id = realSessionId_;
    // Seconds since whenCreated, by a clock that changes to the phone's date don't move.
    record.real_time_since_start_up = float(Clock::monotonicSeconds() - startedAt_);
    record.install_time = firstOpenTimeStamp;
    record.user_id = record.vimbel_id = userId;
    record.consent_status = consentStatus;
    record.mirror_data = openResponse.mirror_data;
    record.adid = adjustId;
    record.network_name = networkName;
    record.campaign_name = campaignName;
    record.adgroup_name = adGroupName;
    record.creative_name = creativeName;
    record.ua_cost = uaCost;
}

void VimbelCore::report(std::string_view path, const Json& record, ReportKind kind) {
    queue_->add(publisherUrl(path), record.text(), kind);
}

bool VimbelCore::isOlderThan(int hours) const {
    // The factor is 64 bits wide because in 32 bits the product would overflow from 597 hours on:
    // 597 times 3'600'000 is 2'149'200'000. Exactly the given age isn't older yet.
    return timestamp() - firstOpenTimeStamp > hours * std::int64_t(3'600'000);
}
int VimbelCore::DaysSinceFirstInstall() const {
    // Whole days, rounded down: 47 hours give 1. The division by 10'000 turns the day from ticks
    // into the milliseconds of timestamp().
    return int((timestamp() - Phone::installTime()) / (TimeSpan::Day / 10'000));
}
bool VimbelCore::CheckAdFreePeriod() const {
    // With 7, days 0 to 6 are free of advertisements and day 7 is not; with 0 there is no free
    // day.
    return DaysSinceFirstInstall() < RemoteConfig::GetInstance().GetInt("ad_free_days", 7);
}
// Empty when nothing was saved; the handshake and the account request send it either way.
std::string VimbelCore::GetTCString() { return Files::read(ConsentFile).value_or(""); }
void VimbelCore::SetTCString(std::string_view consents) { Files::write(ConsentFile, consents); }
