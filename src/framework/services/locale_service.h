// Where in the world the player is.
//
// A server knows best; it is asked once a run. Until it answers, and when it doesn't, its last answer counts,
// and before the first one the country that the device is set to.
#pragma once

#include <string>

#include "engine/core/task.h"
#include "framework/helpers/singleton.h"

class LocaleService : public Singleton<LocaleService> {
public:
    Task<> Load();

    const std::string& Region() const { return region_; }        // "DE"
    const std::string& SubRegion() const { return subRegion_; }  // "DEBY"
    float Latitude() const { return latitude_; }                 // both 0 when the server doesn't say
    float Longitude() const { return longitude_; }

    // Which law asks for the player's consent.
    bool NeedsGdprConsent() const;
    bool NeedsCcpaConsent() const;

private:
    friend class Singleton<LocaleService>;
    LocaleService() = default;

    std::string region_, subRegion_;
    float latitude_ = 0, longitude_ = 0;
};
