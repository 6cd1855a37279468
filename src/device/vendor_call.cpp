/*
 * Reports a call to a vendor and, where somebody listens, asks the device for the answer, even if
 * the vendor is silenced.
 */
#include "device/vendor_call.h"

#include "engine/base/codec.h"
#include "engine/core/fields.h"
#include "engine/platform/phone.h"

void callVendor(Vendor vendor, const std::string& call, Telemetry::Parameters parameters,
                Device::Answer hear) {
    const std::string question = std::string(enumName(enumNames(vendor), int(vendor))) + "." + call;
    Telemetry::send(vendor, call, std::move(parameters));
    if (!hear) return;
    const bool isIdentity = call == "id" || call == "token" || call == "player";
    // The hash takes in question and device, so identities differ by question; 32 of its 64 digits
    // are kept.
    const std::string usual = isIdentity ? toHex(sha256(question + Phone::deviceId())).substr(0, 32) : "done";
    Device::ask(question, usual, std::move(hear));
}
