// Everything that the game reports about itself: to analytics, attribution, crash reports and partners.
//
// No vendor is there to listen, so one log keeps what each was told, in order. A vendor whose collection is
// switched off is told nothing. Names of parameters may repeat.
#pragma once

#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/json.h"

enum class Vendor {
    Analytics,
    Attribution,
    CrashReports,
    Social,
    Partner,
    HelpDesk,
    Push,
    SignIn,
    OnlineServices
};
const char* enumNames(Vendor);

struct Report {
    Vendor to;
    std::string name;
    std::vector<std::pair<std::string, Json>> parameters;
};

class Telemetry {
public:
    using Parameters = std::vector<std::pair<std::string, Json>>;

    static void send(Vendor to, std::string name, Parameters parameters = {});
    static void collect(Vendor vendor, bool collects);  // at first all do
    static bool collects(Vendor vendor);
    // Goes with every later report to this vendor; the last value of a name counts, and null ends it.
    static void always(Vendor vendor, const std::string& name, Json value);

    static const std::deque<Report>& log();  // the latest ten thousand
    static void reset();
};
