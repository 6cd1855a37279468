/*
 * Derives a separate, repeatable identity for each service from the device id.
 */
#include "publisher/publisher_ids.h"

#include "engine/base/codec.h"
#include "engine/platform/phone.h"

std::string identityAt(const std::string& service) {
    return toHex(sha256(service + Phone::deviceId())).substr(0, 32);
}
