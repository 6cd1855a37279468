// Vendors that are only called and at most say a word in return: sign-in, help desk, push, online services,
// and the questions that analytics and attribution answer.
#pragma once

#include "device/device.h"
#include "device/telemetry.h"

// Notes the call among the reports and hands over the answer, if one is wanted. A script answers it by the
// vendor and the call: "Push.token", "SignIn.player", "Attribution.id". Unscripted, the answer is one that
// stays the same for this installation where an identity is asked for, and "done" elsewhere.
void callVendor(Vendor vendor, const std::string& call, Telemetry::Parameters parameters = {},
                Device::Answer hear = {});
