/*
 * Fills in the part of a record that describes the phone and the installed game. describePhone()
 * takes most values straight from Phone, while three helpers work out the language code, the
 * processor kind and the time zone. Other members of the record are left as they were.
 */
#include "publisher/phone_record.h"

#include "engine/base/clock.h"
#include "engine/platform/phone.h"

// In the order of Phone::languages(); those after them are told as English.
static std::string_view languageCode() {
    static constexpr std::string_view codes[] = {"AF", "AR", "EU", "BY", "BG", "CA", "ZH", "CS", "DA", "NL",
                                                 "EN", "ET", "FO", "FI", "FR", "DE", "EL", "IW", "HU", "IS",
                                                 "IN", "IT", "JA", "KO", "LV", "LT", "NO", "PL", "PT", "RO",
                                                 "RU", "SH", "SK", "SL", "ES", "SV", "TH", "TR", "UK", "VI"};
    const auto languages = Phone::languages();
    // The place in the phone's list picks the code at the same place here, so position 2 gives
    // "EU"; both lists must keep the same order.
    const auto index =
        std::size_t(std::find(languages.begin(), languages.end(), Phone::language()) - languages.begin());
    return index < std::size(codes) ? codes[index] : "EN";
}

static std::string processorKind() {
    // The pointer size is that of this build, not of the processor: a 32-bit build on a 64-bit ARM
    // chip reports "ARM".
    constexpr bool is64Bit = sizeof(void*) == 8;
    const std::string processor = lowerCase(Phone::processor());
    if (processor == "n/a") return "unsupported_identifier";
    const bool isArm = processor.find("arm") != processor.npos || processor.find("aarch") != processor.npos;
    return isArm ? (is64Bit ? "ARM64" : "ARM") : (is64Bit ? "x86_64" : "x86");
}

static std::string zoneText() {
    const TimeSpan offset = Clock::zoneOffset(Clock::utcNow());
    // The sign is written separately and the format gets a positive span: three and a half hours
    // behind gives "-03:30:00", two hours ahead "02:00:00".
    return (offset.ticks < 0 ? "-" : "") + toText(offset.ticks < 0 ? -offset : offset, "hh\\:mm\\:ss");
}

void describePhone(BaseData& record) {
    record.idfa = Phone::advertisingId();
    record.idfv = Phone::deviceId();
    record.bundle = Phone::package();
    record.lang = languageCode();
    record.app_version = Phone::version();
    record.build_number = std::to_string(Phone::buildNumber());
    record.device_cpu_arch = processorKind();
    record.os_version = Phone::system();
    record.device_model = Phone::model();
    record.first_install_time = Phone::installTime();
    record.timezone_offset = zoneText();
    record.locale = Phone::locale();
}
