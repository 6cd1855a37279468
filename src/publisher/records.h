// What the game and the publisher's server tell each other. Members are spelled as they travel.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "framework/helpers/text_helpers.h"

// Lists of these serve as maps, but a key may occur twice and the readers differ:
// AdConfig::GetList() takes the first value that isn't empty, while OfferPopup takes the last.
struct MirrorData : Record {
    std::string key, value;
    // Names the base and then the members. A new member has to be added to this list as well as
    // declared.
    FIELDS(Record, key, value)
};

// Goes with every report: who plays, on what, and where the report stands in the order of all.
struct BaseData : Record {
    // describePhone() fills most of these, but not platform, sdk_version, oskeln_version or
    // user_tag.
    std::string platform = "android", idfa, idfv, bundle, lang, app_version, build_number, device_cpu_arch,
                os_version, sdk_version, oskeln_version, device_model, user_tag;
    std::int64_t create_date = 0, session_id = 0, real_session_id = 0;
    float real_time_since_start_up = 0;
    // The first of these comes from the phone through describePhone(); install_time has to be set
    // elsewhere.
    std::int64_t first_install_time = 0, install_time = 0;
    std::string timezone_offset, user_id, vimbel_id, consent_status;
    std::int32_t order = 0;
    std::vector<MirrorData> mirror_data;
    std::string adid, network_name, campaign_name, adgroup_name, creative_name;
    double ua_cost = 0;
    std::string locale;
    FIELDS(Record, platform, idfa, idfv, bundle, lang, app_version, build_number, device_cpu_arch, os_version,
           sdk_version, oskeln_version, device_model, user_tag, create_date, session_id, real_session_id,
           real_time_since_start_up, first_install_time, install_time, timezone_offset, user_id, vimbel_id,
           consent_status, order, mirror_data, adid, network_name, campaign_name, adgroup_name, creative_name,
           ua_cost, locale)
};

// Being a BaseData, it can be passed to whatever fills one, such as describePhone(). The same goes
// for the requests below.
struct SessionData : BaseData {
    std::int64_t start_time = 0, end_time = 0;  // the start is the session's id
    FIELDS(BaseData, start_time, end_time)
};

struct OpenData : BaseData {
    bool is_old_user = false, gdpr_supported = false;
    // The counterpart of OpenResponse::hash; empty as long as none has been set.
    std::string hash;  // of the answer that we have already
    std::string tc_string;
    FIELDS(BaseData, is_old_user, gdpr_supported, hash, tc_string)
};

struct NewUserRequest : BaseData {
    std::string tc_string;
    FIELDS(BaseData, tc_string)
};

struct CcpaGdprStatusRequestData : BaseData {
    // Starts as false, so a request whose answer was never set doesn't pass for consent.
    bool accepted = false;
    FIELDS(BaseData, accepted)
};

// The answer to the open handshake.

struct AdConfig : Record {
    // These values hold until an answer is read in: advertisement events are on, callback logs
    // off.
    bool ad_callback_logs = false, ad_event_enabled = true;
    // Values are plain text. GetList() turns "a,b" into two entries and gives the fallback when
    // the key is absent or has only empty values.
    std::vector<MirrorData> parameters;
    bool bidfloor_enabled = false, bidfloor_int_enabled = false, bidfloor_rw_enabled = false,
         bidfloor_test_flow_enabled = false;
    FIELDS(Record, ad_callback_logs, ad_event_enabled, parameters, bidfloor_enabled, bidfloor_int_enabled,
           bidfloor_rw_enabled, bidfloor_test_flow_enabled)

    // The parameter of that name, split at its commas.
    std::vector<std::string> GetList(std::string_view key, std::vector<std::string> fallback) const;
};

struct InternalConfig : Record {
    bool monitoring_enabled = true;
    std::string min_app_version;
    // With 300, coming back after 200 continues the real session, and after 400 begins another.
    float focus_interval = 300;  // a longer absence begins a new real session
    // Mind the sense of each switch: ads_disabled is worded the other way round, so its false
    // leaves advertisements on, while false for its neighbours means off.
    bool request_logic_enabled = true, reachability_check_enabled = false, memory_usage_enabled = false,
         storage_remote_enabled = true, helpshift_enabled = false, ads_disabled = false,
         dynamic_events_enabled = true;
    FIELDS(Record, monitoring_enabled, min_app_version, focus_interval, request_logic_enabled,
           reachability_check_enabled, memory_usage_enabled, storage_remote_enabled, helpshift_enabled,
           ads_disabled, dynamic_events_enabled)
};

// What the notices share; the derived structs add only the texts of their buttons. The false in
// required is what makes a notice that was left out count as not required.
struct ComplianceBaseResponse : Record {
    bool required = false;
    std::string title, content, privacy_policy_text, privacy_policy_url, terms_of_service_text,
        terms_of_service_url;
    FIELDS(Record, required, title, content, privacy_policy_text, privacy_policy_url, terms_of_service_text,
           terms_of_service_url)
};
struct ComplianceTosResponse : ComplianceBaseResponse {
    std::string consent_text_action_button;
    FIELDS(ComplianceBaseResponse, consent_text_action_button)
};
// Here the player can agree or decline, so each answer needs its own button text, unlike the
// single action button of the terms.
struct ComplianceCcpaResponse : ComplianceBaseResponse {
    std::string agree_text_action_button, decline_text_action_button, back_to_game_text_action_button;
    FIELDS(ComplianceBaseResponse, agree_text_action_button, decline_text_action_button,
           back_to_game_text_action_button)
};
// Stands apart from the base above: it has no required flag and no policy links, and is_blocked
// decides instead.
struct ComplianceBlockedResponse : Record {
    bool is_blocked = false;
    std::string title, content, warning_text, button_text;
    FIELDS(Record, is_blocked, title, content, warning_text, button_text)
};
// What the server doesn't speak of, or answers with null, isn't required.
struct Compliance : Record {
    // vppa has the same shape as the terms, with one action button; the two consents below offer a
    // choice.
    ComplianceTosResponse tos, vppa;
    ComplianceCcpaResponse ccpa, gdpr_ad_consent;
    ComplianceBlockedResponse blocked;
    FIELDS(Record, tos, vppa, ccpa, gdpr_ad_consent, blocked)
};

struct SegmentCategory : Record {
    std::string name;
    std::int32_t categoryId = 0;
    // Held as plain text; nothing here evaluates it.
    std::string condition;
    FIELDS(Record, name, categoryId, condition)
};
struct SegmentGroup : Record {
    std::string name;
    std::int32_t segmentId = 0;
    std::vector<SegmentCategory> categories;
    FIELDS(Record, name, segmentId, categories)
};
// Segments nest in two levels, groups and the categories within them, each with a name and a
// number that is 0 until read.
struct SegmentConfig : Record {
    std::vector<SegmentGroup> segments;
    FIELDS(Record, segments)
};

struct PlayerData : Record {
    std::string app_id, player_id;  // as the publishing partner knows them
    FIELDS(Record, app_id, player_id)
};

struct OpenResponse : Record {
    // The remote config stays text here, unlike the advertisement and internal configs, which have
    // structs of their own, so its reader has to parse it separately.
    std::string user_id, remote_config_json, user_country, hash;
    PlayerData player_data;
    AdConfig ad_config;
    InternalConfig internal_config;
    std::vector<MirrorData> mirror_data;
    Compliance compliance;
    SegmentConfig segment_config;
    FIELDS(Record, user_id, remote_config_json, user_country, hash, player_data, ad_config, internal_config,
           mirror_data, compliance, segment_config)
};
