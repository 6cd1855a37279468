/*
 * Holds two queues, answers that wait for their time and dialogs that wait for the screen, and
 * plays the phone on them. A question takes its answer from the script or falls back on the usual
 * one, then goes through later(), so that its listener is called from step(). A dialog does the
 * same once it comes to the front, or waits for choose(). step() counts the delays down, hands
 * over what is due, and then moves the services and the screens on.
 */
#include "device/device.h"

#include <deque>
#include <fstream>
#include <iterator>

#include "device/ad_mediation.h"
#include "device/app_review.h"
#include "device/app_store.h"
#include "device/debug_console.h"
#include "device/debug_screen.h"
#include "device/notification_center.h"
#include "device/phone_screen.h"
#include "device/telemetry.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"

namespace {

struct ScriptedAnswer {
    std::string answer;
    double delay = 0;
};

struct LaterAnswer {
    double delay;
    Device::Rest rest;
    std::function<void()> answer;
};

struct OpenDialog {
    DeviceDialog dialog;
    Device::Answer hear;
};

std::map<std::string, std::deque<ScriptedAnswer>, std::less<>> scripts;
std::vector<LaterAnswer> waiting;
// Shared, so that a scripted choice still waiting can tell whether its own dialog is the one in
// front.
std::deque<std::shared_ptr<OpenDialog>> dialogs;  // the first is on the screen
bool somebodyPlays = false;

constexpr std::string_view Silence = "silence";

std::optional<ScriptedAnswer> takeScripted(std::string_view question) {
    const auto found = scripts.find(question);
    // A used up queue stays in the map and counts as no script.
    if (found == scripts.end() || found->second.empty()) return std::nullopt;
    ScriptedAnswer answer = std::move(found->second.front());
    found->second.pop_front();
    return answer;
}

// A dialog that comes to the screen may already have its answer.
void showFirstDialog() {
    if (dialogs.empty()) return;
    const auto open = dialogs.front();
    std::optional<ScriptedAnswer> answer = takeScripted(open->dialog.question);
    // Unscripted, the first choice is taken only where nobody plays; at() throws for a dialog
    // without choices. With a player the dialog stays until choose().
    if (!answer && !somebodyPlays) answer = {open->dialog.choices.at(0), 0};
    if (!answer || answer->answer == Silence) return;
    const auto choose = [open, choice = answer->answer] {
        // The player may be quicker. If a script cancels after 2 seconds and the player taps after
        // 1, the next dialog may be in front by then and must not get this choice.
        if (!dialogs.empty() && dialogs.front() == open) Device::choose(choice);
    };
    Device::later(answer->delay, choose, Device::Rest::Never);
}

std::string fileOf(std::string_view service) { return "device/" + std::string(service) + ".json"; }

}  // namespace

void Device::script(std::string_view question, std::string_view answer, double delay) {
    scripts[std::string(question)].push_back({std::string(answer), delay});
}

void Device::script(const Json& script) {
    for (const auto& [question, answers] : script.members()) {
        for (const Json& each : answers.items()) {
            if (each.isText())
                Device::script(question, each.asText());
            else
                Device::script(question, each["answer"].asText(), each["delay"].asNumber());
        }
    }
}

void Device::forgetScript() { scripts.clear(); }

void Device::ask(std::string_view question, std::string_view usual, Answer hear) {
    const ScriptedAnswer answer = takeScripted(question).value_or(ScriptedAnswer{std::string(usual)});
    if (answer.answer == Silence) return;
    later(answer.delay, [hear = std::move(hear), text = answer.answer] { hear(text); });
}

void Device::ask(DeviceDialog dialog, Answer hear) {
    dialogs.push_back(std::make_shared<OpenDialog>(OpenDialog{std::move(dialog), std::move(hear)}));
    if (dialogs.size() == 1) showFirstDialog();
}

const DeviceDialog* Device::dialog() { return dialogs.empty() ? nullptr : &dialogs.front()->dialog; }

void Device::choose(std::string_view choice) {
    if (dialogs.empty()) return;
    // The choice may point into this dialog's own choices, so the shared pointer keeps them alive
    // past the pop until the text is copied. The listener is due in a later step and rests while
    // the game is paused.
    const auto answered = dialogs.front();
    dialogs.pop_front();
    later(0, [answered, text = std::string(choice)] { answered->hear(text); });
    showFirstDialog();
}

void Device::later(double delay, std::function<void()> answer, Rest rest) {
    waiting.push_back({delay, rest, std::move(answer)});
}

Json Device::recall(std::string_view service) {
    const std::string file = fileOf(service);
    try {
        return Json::parse(Files::read(file).value_or("{}"));
    } catch (const JsonError& fault) {
        logWarning("Device", file + " is damaged: " + fault.what());
        return Json::object();
    }
}

void Device::remember(std::string_view service, Json memory) {
    Files::write(fileOf(service), memory.text(true), Files::Care::Durable);
}

Json Device::content(std::string_view path) {
    std::ifstream file(AssetLibrary::file(path));
    Json content;
    guarded(path, [&] { content = Json::parse(std::string(std::istreambuf_iterator<char>(file), {})); });
    return content;
}

std::string Device::translated(const std::string& english) {
    static const Json& words = *new Json(content("texts/phone.json"));
    return std::string(words[english][Phone::language()].asText(english));
}

void Device::start(bool hasPlayer) {
    // Scripts are kept, so answers queued before the start still count in the new run.
    somebodyPlays = hasPlayer;
    waiting.clear();
    dialogs.clear();
    AdMediation::reset();
    AppStore::reset();
    Telemetry::reset();
    NotificationCenter::start();
    AppReview::servePages();
    DebugConsole::start();
}
bool Device::hasPlayer() { return somebodyPlays; }
void Device::hasPlayer(bool plays) { somebodyPlays = plays; }

// A question that an answer raises is answered in the next frame at the earliest.
void Device::step(double seconds) {
    // Split first, because an answer may call later() and so add to waiting, which would break a
    // loop over it.
    std::vector<LaterAnswer> due, rest;
    for (LaterAnswer& each : waiting) {
        const bool rests = each.rest == Rest::WithTheGame && Engine::isPaused();
        // Rounding leaves a delay of 1 at about 1.4e-16 after ten steps of 0.1; the margin makes
        // it due in the tenth frame, not the eleventh.
        if (!rests) each.delay -= seconds;
        (!rests && each.delay <= 1e-9 ? due : rest).push_back(std::move(each));
    }
    waiting = std::move(rest);
    for (const LaterAnswer& each : due) guarded("Device", each.answer);
    AdMediation::step(seconds);
    NotificationCenter::step();
    DebugConsole::step();
    // Drawn after the answers, so a dialog they raise is seen in the same frame.
    PhoneScreen::update(seconds);
    if (Phone::isDebugBuild()) DebugScreen::update();
}

Surroundings& Device::phone() {
    struct PlayedPhone final : Surroundings {
        void start(bool hasPlayer) override { Device::start(hasPlayer); }
        void step(double seconds) override { Device::step(seconds); }
        bool coversGame() const override { return PhoneScreen::coversGame(); }
        void hearBackKey() override { PhoneScreen::hearBackKey(); }
    };
    static PlayedPhone phone;
    return phone;
}
