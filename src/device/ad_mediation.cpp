/*
 * Plays the part of an advertisement mediator: the facts of each advertisement are made up from a
 * table and counters, and Device::ask supplies the outcome of each load and show. A full-screen
 * advertisement goes from load to show, begins when the answer comes, counts down in step and ends
 * in close. The banner has a slot of its own and is paid once it is both loaded and wanted. All of
 * it shares one State, and handlers called from here may call back in, so state is settled and
 * facts are copied before most events.
 */
#include "device/ad_mediation.h"

#include "device/device.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "engine/platform/window.h"

namespace {

struct KindFacts {
    std::string_view name, format;
    double revenue, length;
};
// The rows must stand in the order of AdKind's values, because factsOf uses the value as an index.
// The name begins the questions put to the device, as in "rewarded.load"; the length is in
// seconds.
constexpr KindFacts Kinds[] = {
    {"interstitial", "INTER", 0.012, 3},
    {"rewarded", "REWARDED", 0.021, 5},
    {"appopen", "APPOPEN", 0.008, 2},
    {"banner", "BANNER", 0.0004, 0},
};
const KindFacts& factsOf(AdKind kind) { return Kinds[int(kind)]; }

// The two flags are independent: a unit that is ready may be loading again, and if that load
// fails, the earlier advertisement stays ready.
struct Unit {
    AdFacts facts;
    bool isLoading = false;
    bool isReady = false;
};

// Paid at most once for each createBanner, which puts a fresh Banner here.
struct Banner {
    std::string unit;  // empty: there is none
    std::string placement;
    AdFacts facts;
    bool isLoaded = false;
    bool isPaid = false;
};

struct State {
    AdEvents events[std::size(Kinds)];
    // isStarting stays true after the start as well, which makes later calls of start() do
    // nothing.
    bool isStarting = false, isStarted = false;
    std::vector<std::pair<AdKind, std::string>> waitingForStart;
    std::map<std::string, Unit> units;
    std::optional<AdOnScreen> onScreen;
    std::string viewer;  // what a script has the viewer do: watch, skip, click; empty: a player decides
    Banner banner;
    bool isBannerWanted = false;
    Color bannerColor{1, 1, 1, 1};
    Json options;
    int loads = 0;
    int turns[std::size(Kinds)] = {};  // two networks take them
};

State& state() {
    // Never deleted, so code that runs while the program's statics are destroyed still finds it.
    static State& instance = *new State;
    return instance;
}

// The number counts loads of all kinds together, which gives each creative a name of its own until
// reset; begin relies on that. Load 7 becomes "creative-7" at "spot-3" with a latency of 120 + 35
// * 2 = 190. The networks alternate within each kind.
AdFacts makeFacts(AdKind kind, const std::string& unit) {
    const int number = ++state().loads;
    return {.unit = unit,
            .format = std::string(factsOf(kind).format),
            .network = ++state().turns[int(kind)] % 2 ? "Paper Boat" : "Lemonade",
            .networkPlacement = "spot-" + std::to_string(number % 4),
            .creative = "creative-" + std::to_string(number),
            .revenue = factsOf(kind).revenue,
            .latency = 120 + 35 * (number % 5),
            .waterfall = "default",
            .testName = "control",
            .country = Phone::country()};
}

AdFailure failureCalled(const std::string& answer) {
    if (answer == "no fill")
        return {AdFailure::NoFill, "NoFill", "No advertisement was to be had", "two networks asked", 90};
    return {AdFailure::LoadFailed, "AdLoadFailed", "The advertisement could not be loaded",
            "one network failed", 90};
}

// "fill" makes the unit ready. "lapse" reports a load but leaves the unit unready, so a show that
// follows is refused. Other answers are failures. The loading flag falls first, so a handler of
// the failure can ask for the next load at once.
void hearLoad(AdKind kind, const std::string& name, const std::string& answer) {
    Unit& unit = state().units[name];
    unit.isLoading = false;
    AdEvents& events = state().events[int(kind)];
    if (answer != "fill" && answer != "lapse") return events.loadFailed(name, failureCalled(answer));
    unit.facts = makeFacts(kind, name);
    unit.isReady = answer == "fill";
    const AdFacts facts = unit.facts;  // a handler may load or show at once
    events.loaded(facts);
}

void begin(AdKind kind, const AdFacts& facts, const std::string& answer) {
    // The answer may come after cancelShow, or when another advertisement has taken the screen;
    // the creative's name tells them apart.
    if (!state().onScreen || state().onScreen->facts.creative != facts.creative) return;  // cancelled
    AdEvents& events = state().events[int(kind)];
    if (answer == "fail") {
        // Cleared before the event, so that its handler can show something else.
        state().onScreen.reset();
        return events.displayFailed(
            {AdFailure::Unspecified, "Unspecified", "The advertisement could not be shown"}, facts);
    }
    state().viewer = answer;
    // A length above zero marks the advertisement as begun. Until then step and close ignore it,
    // and only until then can cancelShow remove it.
    state().onScreen->length = state().onScreen->secondsLeft = factsOf(kind).length;
    events.displayed(facts);
    events.paid(facts);
    Engine::pause(true);
}

// Needs an advertisement on screen. It is taken off and the engine runs again before any handler
// is called, so a handler of hidden may show the next one. The reward comes before hidden, so
// whoever waits for the end already knows of it.
void end(bool isRewarded) {
    const AdOnScreen ad = *std::exchange(state().onScreen, std::nullopt);
    AdEvents& events = state().events[int(ad.kind)];
    Engine::pause(false);
    if (ad.isClicked) events.clicked(ad.facts);
    if (isRewarded) events.rewarded(ad.facts);
    events.hidden(ad.facts);
}

// Called both when the banner loads and when it is shown, as either may come last. The paid mark
// is set only if the banner is visible, because the second test is not reached otherwise.
void payBanner() {
    Banner& banner = state().banner;
    if (!AdMediation::isBannerVisible() || std::exchange(banner.isPaid, true)) return;
    const AdFacts facts = banner.facts;
    state().events[int(AdKind::Banner)].paid(facts);
}

// The unit's name is captured to recognise an answer that arrives after the banner was destroyed
// or given another unit.
void loadBanner() {
    const std::string name = state().banner.unit;
    Device::ask("banner.load", "fill", [name](const std::string& answer) {
        Banner& banner = state().banner;
        if (banner.unit != name) return;  // destroyed meanwhile
        AdEvents& events = state().events[int(AdKind::Banner)];
        if (answer != "fill") return events.loadFailed(name, failureCalled(answer));
        banner.facts = makeFacts(AdKind::Banner, name);
        banner.facts.placement = banner.placement;
        banner.isLoaded = true;
        const AdFacts facts = banner.facts;
        events.loaded(facts);
        payBanner();
    });
}

}  // namespace

AdEvents& AdMediation::events(AdKind kind) { return state().events[int(kind)]; }

void AdMediation::start() {
    if (std::exchange(state().isStarting, true)) return;
    Device::ask("ads.start", "start", [](const std::string&) {
        // Must be set before the queue is worked off, or load() would put each request back into
        // it.
        state().isStarted = true;
        for (const auto& [kind, unit] : std::exchange(state().waitingForStart, {})) load(kind, unit);
        if (!state().banner.unit.empty()) loadBanner();
    });
}
bool AdMediation::isStarted() { return state().isStarted; }

void AdMediation::load(AdKind kind, const std::string& name) {
    // Loads asked for too early are kept in order and sent by start().
    if (!isStarted()) return void(state().waitingForStart.emplace_back(kind, name));
    Unit& unit = state().units[name];
    // A second request during a load adds nothing; the one under way answers for both.
    if (std::exchange(unit.isLoading, true)) return;
    Device::ask(std::string(factsOf(kind).name) + ".load", "fill",
                [kind, name](const std::string& answer) { hearLoad(kind, name, answer); });
}

bool AdMediation::isReady(const std::string& unit) {
    const auto found = state().units.find(unit);
    return found != state().units.end() && found->second.isReady;
}

// True means only that the request was accepted; whether the advertisement appears is told later
// by displayed or displayFailed.
bool AdMediation::show(AdKind kind, const std::string& name, const std::string& placement) {
    if (!isReady(name) || onScreen()) {
        logWarning("AdMediation", "There is nothing to show for \"" + name + "\"");
        return false;
    }
    Unit& unit = state().units[name];
    // One load serves one showing, even if that showing fails or is cancelled.
    unit.isReady = false;
    unit.facts.placement = placement;
    state().onScreen = {.kind = kind, .facts = unit.facts};
    // Where a player is present the default answer is empty, which leaves closing to him;
    // otherwise the advertisement is watched to its end.
    Device::ask(std::string(factsOf(kind).name) + ".show", Device::hasPlayer() ? "" : "watch",
                [kind, facts = unit.facts](const std::string& answer) { begin(kind, facts, answer); });
    return true;
}

void AdMediation::cancelShow() {
    if (onScreen() && onScreen()->length <= 0) state().onScreen.reset();
}

const AdOnScreen* AdMediation::onScreen() { return state().onScreen ? &*state().onScreen : nullptr; }

void AdMediation::click() {
    if (state().onScreen) state().onScreen->isClicked = true;
}

// Only a rewarded advertisement whose time has run out earns the reward: closed after 3 of its 5
// seconds, it is merely hidden.
void AdMediation::close() {
    if (!state().onScreen || state().onScreen->length <= 0) return;
    const bool isWatched = state().onScreen->secondsLeft <= 0;
    end(state().onScreen->kind == AdKind::Rewarded && isWatched);
}

void AdMediation::step(double seconds) {
    if (!state().onScreen || state().onScreen->length <= 0) return;
    AdOnScreen& ad = *state().onScreen;
    ad.secondsLeft = std::max(0.0, ad.secondsLeft - seconds);
    const std::string viewer = state().viewer;
    if (viewer == "click") click();
    // "skip" closes at the first step, whatever time is left. Other scripts close when the
    // countdown reaches zero, and an empty one waits for a call of close().
    if (viewer == "skip" || (!viewer.empty() && ad.secondsLeft <= 0)) close();
}

// Before the start only the slot is filled; start() loads it then. Whether the banner is wanted is
// left as it was, so showBanner may come first.
void AdMediation::createBanner(const std::string& unit, const std::string& placement) {
    state().banner = {.unit = unit, .placement = placement};
    if (isStarted()) loadBanner();
}
void AdMediation::destroyBanner() {
    state().banner = {};
    state().isBannerWanted = false;
}
void AdMediation::showBanner(bool visible) {
    state().isBannerWanted = visible;
    payBanner();
}
bool AdMediation::isBannerVisible() { return state().isBannerWanted && state().banner.isLoaded; }

void AdMediation::bannerColor(Color color) { state().bannerColor = color; }
Color AdMediation::bannerColor() { return state().bannerColor; }
const std::string& AdMediation::bannerNetwork() { return state().banner.facts.network; }

// 50 units of 1/160 inch, as everywhere.
int AdMediation::bannerHeight() { return int(std::lround(50 * Window::dotsPerInch() / 160)); }

void AdMediation::clickBanner() {
    if (!isBannerVisible()) return;
    // A copy, since a handler may destroy the banner between these events.
    const AdFacts facts = state().banner.facts;
    AdEvents& events = state().events[int(AdKind::Banner)];
    events.clicked(facts);
    events.expanded(facts);
    events.collapsed(facts);
}

// What a vendor was told holds for later runs, too: a player is asked for his consent only once.
static constexpr const char* MemoryName = "ads";

void AdMediation::set(const std::string& name, const std::string& value) {
    // An unchanged value costs no write.
    if (setting(name) == value) return;
    Json memory = Device::recall(MemoryName);
    memory.set(name, value);
    Device::remember(MemoryName, std::move(memory));
}
std::string AdMediation::setting(const std::string& name) {
    return Device::recall(MemoryName)[name].asText();
}

void AdMediation::option(const std::string& name, const std::string& value, const std::string& unit) {
    // An option of one unit is kept as "unit.name", apart from the general one of the same name.
    state().options.set(unit.empty() ? name : unit + "." + name, value);
}
const Json& AdMediation::options() { return state().options; }

void AdMediation::prebid(const std::string& slot, std::function<void(bool, const std::string&)> hear) {
    Device::ask("ads.prebid", "bid", [slot, hear = std::move(hear)](const std::string& answer) {
        // On success the listener gets a made-up bid that names the slot, otherwise the answer
        // itself as the reason.
        hear(answer == "bid", answer == "bid" ? "bid for " + slot : answer);
    });
}

void AdMediation::showDebugger() {
    std::string text = isStarted() ? "started" : "not started";
    for (const auto& [name, unit] : state().units)
        text += "\n" + name + ": " + (unit.isReady ? "ready" : unit.isLoading ? "loading" : "empty");
    Device::ask({.question = "ads.debugger", .title = "Mediation", .text = text, .choices = {"close"}},
                [](const std::string&) {});
}

// Settings stored by set() lie with the device, not in State, and outlast this.
void AdMediation::reset() { state() = {}; }
