/*
 * Turns what the game tells about levels, advertisements and currency into JSON records and hands
 * them to VimbelCore. Level reports and events with named values pass through CustomEvent, which
 * logs them; sendEvent adds the level, the revenue and the slots of Params, and send puts the
 * core's common fields in front. Transaction has fields of its own and goes to send directly.
 * Crash keys and level counters are updated before a report is built, so they don't wait for a
 * core.
 */
#include "publisher/vimbel.h"

#include "engine/base/codec.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "engine/sound/sound.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/text_list.h"
#include "framework/helpers/web_request.h"
#include "publisher/ltv_manager.h"
#include "publisher/meta_data_utils.h"
#include "publisher/monitoring_utils.h"
#include "publisher/publisher_ids.h"
#include "publisher/quorret_publishing.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

// Used in two places that must agree: set refuses a ninth key of a kind, and addTo writes eight
// slots for each kind. Another number here changes the fields that the server receives.
static constexpr std::size_t MaxParameterCount = 8;
// Indexed by Kind, so the order must stay that of the enum: Text, Integer, Real. The words also
// become part of the field names in addTo.
static constexpr std::string_view KindNames[] = {"string", "int", "double"};

Params& Params::setCustomData(std::string text) {
    customData_ = std::move(text);
    return *this;
}

Params& Params::set(Kind kind, std::string_view key, Json value) {
    auto& values = values_[kind];
    const auto known =
        std::find_if(values.begin(), values.end(), [&](const auto& each) { return each.first == key; });
    // A known key is looked for before the limit is tested: with eight integers set, one of them
    // can still change, while a ninth key is logged and dropped. The same key under two kinds
    // takes a slot in each.
    if (known != values.end())
        known->second = std::move(value);
    else if (values.size() < MaxParameterCount)
        values.emplace_back(key, std::move(value));
    else
        logError("Vimbel", format("You cannot set more than {0} {1} values for event parameters.",
                                  MaxParameterCount, KindNames[kind]));
    return *this;
}

void Params::addTo(Json& record) const {
    // With nothing but Set("step", 3), key_int1 is "step" and value_int1 is 3, while value_int2 to
    // value_int8 are 0 and their keys are empty. Three kinds of eight slots make 48 fields besides
    // custom_data.
    for (std::size_t kind = 0; kind < values_.size(); ++kind) {
        for (std::size_t i = 0; i < MaxParameterCount; ++i) {
            const std::string slot = std::string(KindNames[kind]) + std::to_string(i + 1);
            const bool isSet = i < values_[kind].size();
            record.set("key_" + slot, isSet ? Json(values_[kind][i].first) : Json());
            record.set("value_" + slot, isSet ? values_[kind][i].second : kind == Text ? Json() : Json(0));
        }
    }
    record.set("custom_data", Json(customData_));
}

std::string Params::text() const {
    std::vector<std::string> pairs;
    for (const auto& values : values_) {
        for (const auto& [key, value] : values) {
            // These values are hidden in this text only; addTo still writes them as they are.
            const bool isSecret =
                key == "device_token" || key == "escrow_code" || key == "url";  // of a checkout
            pairs.push_back(key + ": " + (isSecret ? "…" : value.isText() ? value.asText() : value.text()));
        }
    }
    if (!customData_.empty()) pairs.push_back("customData: " + customData_);
    return joined(pairs, ", ");
}

// Reports say first who speaks, then what happened.
static void send(std::string_view path, const Json& what) {
    VimbelCore* core = VimbelCore::Instance();
    if (!core)
        return VimbelLog::LogError(
            "VIMBEL",
            "Vimbel SDK isn't working correctly, make sure you put Vimbel prefab into your first scene..");
    // fill uses up the core's next order number, so it is called once for each record, and only
    // when there is a core to queue it.
    BaseData common;
    core->fill(common);
    Json record = write(common);
    for (const auto& [name, value] : what.members()) record.set(name, value);
    core->report(path, record);
}

static void sendEvent(std::string_view path, std::string_view type, int level, std::string_view levelId,
                      std::int64_t levelTime, const Params& parameters) {
    Json event = Json::object({
        {"type", type},
        {"level", level},
        {"level_id", levelId.empty() ? Json(MonitoringUtils::Instance().GetCurrentLevel().original_level)
                                     : Json(levelId)},
        {"level_time", levelTime},
        {"ltv", LtvManager::LifeTimeRevenue()},
    });
    parameters.addTo(event);
    send(path, event);
}

static void setCrashKeys(int level, std::string_view levelId) {
    // Runs before MetaDataUtils hears of the level, so the total is the one from before this
    // report.
    VimbelLog::LogCustomKey("last_completed_level", level);
    VimbelLog::LogCustomKey("last_completed_level_id", levelId);
    VimbelLog::LogCustomKey("total_level_completes", MetaDataUtils::LevelCompletes.get());
}

static std::int64_t timeInLevel() {
    // In milliseconds. The level_time of the current level is a moment, not a duration: a level
    // begun at 1'000'000 and left at 1'042'500 gives 42'500.
    return timestamp() - MonitoringUtils::Instance().GetCurrentLevel().level_time;
}

// Conditions on the level see the one before: they are looked at before the new one is counted.
void Vimbel::LevelStarted(int level, std::string_view originalLevelId, const Params& parameters) {
    setCrashKeys(level, originalLevelId);
    // Set before the event goes out, because an event without an id borrows the one of the current
    // level.
    MonitoringUtils::Instance().SetCurrentLevel(level, originalLevelId);
    MetaDataUtils::levelStarted(level, originalLevelId);
    CustomEvent("level_started", level, originalLevelId, 0, parameters);
}

void Vimbel::LevelCompleted(int level, std::string_view originalLevelId, const Params& parameters) {
    setCrashKeys(level, originalLevelId);
    MetaDataUtils::levelCompleted(level, originalLevelId);
    CustomEvent("level_completed", level, originalLevelId, timeInLevel(), parameters);
    // The report is on its way before any listener runs. Without listeners the method ends here,
    // and the rating level isn't looked at either.
    if (OnLevelCompleted().empty()) return;
    OnLevelCompleted()();
    const int ratingLevel = RemoteConfig::GetInstance().GetInt("oskeln_rate_us_show_on_level_completed", -1);
    // -1 stands for no rating level and needs its own test, since callers also pass -1 for no
    // level. With 12 in the config, only completing level 12 asks.
    if (ratingLevel != -1 && ratingLevel == level) RequestRateUs(level);
}

void Vimbel::LevelFailed(int level, std::string_view originalLevelId, const Params& parameters) {
    setCrashKeys(level, originalLevelId);
    MetaDataUtils::levelFailed(level, originalLevelId);
    CustomEvent("level_failed", level, originalLevelId, timeInLevel(), parameters);
}

void Vimbel::Event(std::string_view type, int level, const Params& parameters,
                   std::string_view originalLevelId) {
    CustomEvent(type, level, originalLevelId, 0, parameters);
}

void Vimbel::CustomEvent(std::string_view type, int level, std::string_view originalLevelId,
                         std::int64_t levelTime, const Params& parameters) {
    VimbelLog::Log("EVENT",
                   format("Event: {0}, Level: {1}, Parameters: {2}", type, level, parameters.text()));
    sendEvent("/v3/event", type, level, originalLevelId, levelTime, parameters);
}

void Vimbel::AdEvent(std::string_view type, int level, std::string_view originalLevelId,
                     std::int64_t levelTime, const Params& parameters) {
    // Unlike CustomEvent this writes no log line; AdEventV2 writes its own before it comes here.
    sendEvent("/v3/ad_event", type, level, originalLevelId, levelTime, parameters);
}

void Vimbel::AdEventV2(std::string_view type, std::string json) {
    VimbelLog::Log("AD", format("Event: {0} JSON: {1}", type, json));
    const VimbelCore* core = VimbelCore::Instance();
    // The log has its line by now in any case; the event itself needs a core and the switch in the
    // server's answer.
    if (!core || !core->openResponse.ad_config.ad_callback_logs) return;
    AdEvent("AdEvent_" + std::string(type), -1, "", 0, Params::New().setCustomData(std::move(json)));
}

void Vimbel::RewardedEvent(std::string_view eventType, int level, std::string_view type,
                           std::string_view source, std::string_view item, std::string_view adUuid,
                           int result, std::string_view mediationInfo) {
    // Goes out as an ordinary event to /v3/event, not through AdEvent. An info "net" and an id
    // "42" share one text slot as "net|42", so four of the eight text slots are taken here.
    Event(eventType, level,
          Params::New()
              .Set("ad_placement_category", type)
              .Set("ad_placement_source", source)
              .Set("ad_placement_item", item)
              .Set("mediation_info", format("{0}|{1}", mediationInfo, adUuid))
              .Set("result", result));
}

void Vimbel::InterstitialEvent(std::string_view eventType, int level, std::string_view source,
                               std::string_view adUuid, int result, std::string_view mediationInfo) {
    Event(eventType, level,
          Params::New()
              .Set("ad_placement_source", source)
              .Set("mediation_info", format("{0}|{1}", mediationInfo, adUuid))
              .Set("result", result));
}

void Vimbel::Transaction(std::string_view type, int level, std::int64_t amount, std::int64_t finalAmount,
                         std::string_view source) {
    send("/v3/transaction", Json::object({
                                {"type", type},
                                {"amount", amount},
                                {"final_amount", finalAmount},
                                {"source", source},
                                {"level", level},
                            }));
    // The fourth argument is the balance before the change: an amount of 50 that ends at 250 gives
    // 200, and an amount of -50 that ends at 250 gives 300.
    QuorretPublishing::LogGameEconomyEvent(source, type, amount, finalAmount - amount, finalAmount);
}

::Event<>& Vimbel::OnLevelCompleted() {
    // Made at the first call and never destroyed, so code that runs while the program ends still
    // finds it. The leading :: is needed because inside Vimbel the name Event means the method.
    static ::Event<>& event = *new ::Event<>;
    return event;
}

void Vimbel::RequestRateUs(int) { VimbelLog::Log("RateUs", "RateUs only works on IOS"); }

void Vimbel::ResetSoundWithDelay() {
    const VimbelCore* core = VimbelCore::Instance();
    // The lambda captures nothing, so it doesn't depend on the caller or the core still being
    // there when it runs.
    if (core && core->isSoundFixEnabled) callLater(nullptr, 3, [] { Speaker::reset(); });
}

void Vimbel::ShowAlertDialog(std::string title, std::string message) {
    VimbelPopup::ask(
        PopupType::Notice,
        {.title = std::move(title), .text = std::move(message), .buttons = {publisherText("Ok")}});
}

void Vimbel::ShowSupportView(std::string_view subject, std::string_view body) {
    const VimbelCore* core = VimbelCore::Instance();
    // Without a core the Vimbel ID stays blank, but the mail still names the phone and the game.
    const std::string signature = "\n\nVimbel ID: " + (core ? core->userId : "") +
                                  "\nIDFV: " + Phone::deviceId() + "\nGame ID: " + publisherIds().GameId;
    // Subject and body are encoded because a raw "&" would end the field early: "A&B" has to
    // travel as "A%26B". The line breaks of the signature need it too.
    Phone::open("mailto:" + publisherIds().SupportAddress + "?subject=" + percentEncoded(subject) +
                "&body=" + percentEncoded(std::string(body) + signature));
}
