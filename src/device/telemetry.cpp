/*
 * Keeps one log of reports for the vendors and, for each vendor, whether it is silenced and which
 * constant parameters it gets. send() drops what a silenced vendor would be told, adds the
 * constants, writes a debug line and stores the report. All of it lives in one State, so reset()
 * also switches collection on again and forgets the constants.
 */
#include "device/telemetry.h"

#include "engine/base/log.h"
#include "engine/core/fields.h"

namespace {

constexpr std::size_t LongestLog = 10'000;

struct State {
    std::deque<Report> log;
    std::set<Vendor> silenced;
    std::map<Vendor, Json> always;
};

State& state() {
    static State& instance = *new State;
    return instance;
}

// The game's key at a vendor stays out of the log.
std::string forTheLog(const Telemetry::Parameters& parameters) {
    Json shown{Json::Members(parameters)};
    if (!shown["key"].isNull()) shown.set("key", "•••");
    return shown.text();
}

}  // namespace

const char* enumNames(Vendor) {
    // In the order of Vendor, as the number picks the name; callVendor() builds script questions
    // from them.
    return "Analytics, Attribution, CrashReports, Social, Partner, HelpDesk, Push, SignIn, OnlineServices";
}

void Telemetry::send(Vendor to, std::string name, Parameters parameters) {
    if (!collects(to)) return;
    if (const auto constant = state().always.find(to); constant != state().always.end()) {
        const Json::Members& members = constant->second.members();
        parameters.insert(parameters.end(), members.begin(), members.end());
    }
    // Written before the next line moves name and parameters away.
    logDebug(enumName(enumNames(to), int(to)), name + " " + forTheLog(parameters));
    state().log.push_back({to, std::move(name), std::move(parameters)});
    if (state().log.size() > LongestLog) state().log.pop_front();
}

void Telemetry::collect(Vendor vendor, bool collects) {
    if (collects)
        state().silenced.erase(vendor);
    else
        state().silenced.insert(vendor);
}
bool Telemetry::collects(Vendor vendor) { return !state().silenced.contains(vendor); }

void Telemetry::always(Vendor vendor, const std::string& name, Json value) {
    Json& constant = state().always[vendor];
    if (value.isNull())
        constant.remove(name);
    else
        constant.set(name, std::move(value));
}

const std::deque<Report>& Telemetry::log() { return state().log; }
void Telemetry::reset() { state() = {}; }
