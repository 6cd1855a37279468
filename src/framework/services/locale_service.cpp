/*
 * Finds the player's region and answers from it which consent is needed. Load() first fills in
 * what is known without the network, so the getters have a value while the request runs, and then
 * replaces it with the server's answer, which it also stores for the next run. The consent checks
 * only compare the current codes with fixed lists, so their answers can change when Load() ends.
 * Before Load() has begun, both are false.
 */
#include "framework/services/locale_service.h"

#include "engine/platform/phone.h"
#include "framework/config/framework_configs.h"
#include "framework/helpers/web_request.h"
#include "framework/saving/player_prefs.h"

static constexpr const char* RegionKey = "Oskeln.Locale.Region";
static constexpr const char* SubRegionKey = "Oskeln.Locale.SubRegion";
static constexpr double PatienceSeconds = 3;

Task<> LocaleService::Load() {
    // The order matters, as the sub-region falls back to the region just found: a first run on a
    // phone set to "DE" gives "DE" for both.
    region_ = PlayerPrefs::GetString(RegionKey, Phone::country());
    subRegion_ = PlayerPrefs::GetString(SubRegionKey, region_);
    if (Configs::App->RegionHost.empty()) co_return;

    const HttpAnswer answer =
        co_await sendWebRequest({.url = Configs::App->RegionHost + "/b.txt", .timeout = PatienceSeconds});
    const auto header = [&](std::string_view name) {
        const auto found = answer.headers.find(name);
        return found == answer.headers.end() ? std::string() : found->second;
    };
    const std::string region = header("x-client-region"), subRegion = header("x-client-sub-region");
    // Region and sub-region are replaced together or not at all, so that an incomplete answer
    // can't pair a new region with an old sub-region.
    if (!answer.isSuccess() || region.empty() || subRegion.empty()) {
        co_return logWarning("LocaleService",
                             "The region stays " + region_ + ": " +
                                 (answer.isSuccess() ? "the server names none" : answer.error));
    }
    region_ = region;
    subRegion_ = subRegion;
    PlayerPrefs::SetString(RegionKey, region_);
    PlayerPrefs::SetString(SubRegionKey, subRegion_);

    // The place is an extra: without a readable one the region above still counts and is already
    // stored.
    const std::string place = header("x-client-lat-long");  // "52.52,13.40"
    const std::size_t comma = place.find(',');
    if (comma == std::string::npos) co_return;
    const auto latitude = parseNumber(place.substr(0, comma));
    // Takes what is between the first comma and a second one, or the end. In "52.52,13.40" the
    // first comma is at 5 and there is no second, so the length becomes huge and substr() stops at
    // the end. In "52.52,13.40,7" it is 11 - 5 - 1 = 5 characters, "13.40".
    const auto longitude = parseNumber(place.substr(comma + 1, place.find(',', comma + 1) - comma - 1));
    // Neither coordinate is set unless both can be read.
    if (!latitude || !longitude) co_return;
    latitude_ = float(*latitude);
    longitude_ = float(*longitude);
}

template <std::size_t Count>
static bool contains(const std::string_view (&codes)[Count], std::string_view code) {
    return std::find(codes, codes + Count, code) != codes + Count;
}

bool LocaleService::NeedsGdprConsent() const {
    static constexpr std::string_view codes[] = {
        "AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE", "IT", "LV",
        "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB", "IS", "NO", "LI", "CH"};
    return contains(codes, region_);
}

bool LocaleService::NeedsCcpaConsent() const {
    // The bare "US" matters when no state is known, as the sub-region then equals the region.
    // "USNY" isn't listed, so it gives false.
    static constexpr std::string_view codes[] = {"US", "USCA", "USCO", "USCT", "USFL", "USOR", "USTX"};
    return contains(codes, subRegion_);
}
