/*
 * Asks whether each vendor may use the player's data, and keeps the answers in Device's memory
 * under "consent". start() sets the list of vendors that the other functions go through. The short
 * form, unless it is put off, and the detailed one both end in keep(), which replaces the whole
 * record. Nothing is cached: consents() and text() read the record anew and so show the latest
 * answer.
 */
#include "device/consent_service.h"

#include "device/device.h"
#include "engine/base/codec.h"

static bool isUp = false;
static std::vector<ConsentVendor> vendors;

// {"answered": true, "granted": ["analytics"]}
static void keep(const std::function<bool(const std::string&)>& isGranted) {
    // Denying everything still sets "answered", with an empty list; that is how start() tells a
    // refusal from a question that is still open.
    Json granted = Json::list();
    for (const ConsentVendor& vendor : vendors) {
        if (isGranted(vendor.id)) granted.append(vendor.id);
    }
    Device::remember("consent", Json::object({{"answered", true}, {"granted", granted}}));
}

void ConsentService::start(std::vector<ConsentVendor> known, std::function<void(bool, bool)> whenStarted) {
    vendors = std::move(known);
    Device::ask("consent.start", "start", [whenStarted = std::move(whenStarted)](const std::string& answer) {
        isUp = answer == "start";
        // When the service didn't start, the player needn't be asked, whatever is remembered.
        whenStarted(isUp, isUp && !Device::recall("consent")["answered"].asBool());
    });
}
bool ConsentService::isStarted() { return isUp; }

std::vector<DataConsent> ConsentService::consents() {
    const Json memory = Device::recall("consent");
    std::vector<DataConsent> result;
    for (const ConsentVendor& vendor : vendors) {
        const auto& granted = memory["granted"].items();
        result.push_back(
            {vendor, std::find(granted.begin(), granted.end(), Json(vendor.id)) != granted.end()});
    }
    return result;
}

std::string ConsentService::text() {
    // One digit for each vendor, in the order given to start(): with the first and third of three
    // granted, "101" becomes "CMTAx". Another order of vendors therefore gives another text for
    // the same choices.
    std::string choices;
    for (const DataConsent& each : consents()) choices += each.isGranted ? '1' : '0';
    return choices.empty() ? "" : "C" + toBase64Url(choices);
}

void ConsentService::acceptAll() {
    keep([](const std::string&) { return true; });
}
void ConsentService::denyAll() {
    keep([](const std::string&) { return false; });
}

static void hear(const std::string& answer, const ConsentService::WhenAnswered& whenAnswered) {
    ConsentAnswer meaning = ConsentAnswer::None;
    if (answer == "accept all") {
        ConsentService::acceptAll();
        meaning = ConsentAnswer::AcceptAll;
    }
    if (answer == "deny all") {
        ConsentService::denyAll();
        meaning = ConsentAnswer::DenyAll;
    }
    // Any other answer, such as "later", leaves the record as it was, so a player who never
    // answered is due to be asked again at the next start().
    whenAnswered({meaning, ConsentService::consents()});
}

void ConsentService::ask(WhenAnswered whenAnswered) {
    Device::ask(
        {.question = "consent.ask",
         .title = "Your data, your choice",
         .text = "May this game and its partners use data about how you play?",
         .choices = {"accept all", "deny all", "later"}},
        [whenAnswered = std::move(whenAnswered)](const std::string& answer) { hear(answer, whenAnswered); });
}

// One question for each vendor, then all answers together.
static void askAbout(std::size_t index, std::set<std::string> granted,
                     ConsentService::WhenAnswered whenAnswered) {
    // Nothing is kept before the last answer, so a round that breaks off leaves the old choices
    // standing. With no vendors this is reached at once, without a question.
    if (index == vendors.size()) {
        keep([&](const std::string& vendor) { return granted.contains(vendor); });
        return whenAnswered({ConsentAnswer::Granular, ConsentService::consents()});
    }
    const ConsentVendor vendor = vendors[index];
    const bool isGranted = ConsentService::consents()[index].isGranted;
    const bool hasAnswered = Device::recall("consent")["answered"].asBool();
    const char* today = isGranted ? "May use your data today." : "May not use your data today.";
    DeviceDialog dialog{.question = "consent.detail",
                        .title = vendor.name,
                        .text = hasAnswered ? today : "You haven't decided yet.",
                        .choices = {"allow", "deny"}};
    // Today's choice stands first. An undecided vendor counts as not granted, so "deny" leads
    // there, too.
    if (!isGranted) std::swap(dialog.choices[0], dialog.choices[1]);
    Device::ask(std::move(dialog), [=](const std::string& answer) {
        std::set<std::string> all = granted;
        if (answer == "allow") all.insert(vendor.id);
        askAbout(index + 1, std::move(all), whenAnswered);
    });
}
void ConsentService::askInDetail(WhenAnswered whenAnswered) { askAbout(0, {}, std::move(whenAnswered)); }
