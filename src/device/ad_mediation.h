// Advertisements, as a mediation service sells them.
//
// Start it, load a unit, wait until it is ready, show it. A shown advertisement takes the whole screen and
// pauses the game; its events come in this order: displayed, paid, then the pause; at the end the game goes
// on, then clicked, rewarded, hidden. What is loaded before the service has started is loaded then.
//
// Scripts: "ads.start": start. "interstitial.load", "rewarded.load", "appopen.load", "banner.load": fill, no
// fill, fail, or lapse, which fills but isn't ready any more when asked. "interstitial.show",
// "rewarded.show", "appopen.show": watch, skip, click, fail. "ads.prebid": bid, or a reason.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "engine/core/event.h"

enum class AdKind { Interstitial, Rewarded, AppOpen, Banner };

// What the service says about one advertisement.
struct AdFacts {
    std::string unit, format, network, placement, networkPlacement, creative;
    double revenue = 0;  // US dollars
    std::string revenuePrecision = "exact";
    int latency = 0;  // milliseconds that loading took
    std::string waterfall, testName, country;
};

struct AdFailure {
    static constexpr int NoFill = 204, LoadFailed = -5001, Unspecified = -1;

    int code = Unspecified;
    std::string codeName, message, loadDetails;
    int latency = 0;
};

struct AdEvents {
    Event<const AdFacts&> loaded, displayed, paid, clicked, rewarded, hidden;
    Event<const AdFacts&> expanded, collapsed;               // banners only
    Event<const std::string&, const AdFailure&> loadFailed;  // with the unit
    Event<const AdFailure&, const AdFacts&> displayFailed;
};

// The advertisement that has the screen.
struct AdOnScreen {
    AdKind kind;
    AdFacts facts;
    double length = 0;       // seconds; 0 until it is displayed
    double secondsLeft = 0;  // until it may be closed with its reward
    bool isClicked = false;
};

class AdMediation {
public:
    static AdEvents& events(AdKind kind);

    static void start();
    static bool isStarted();
    static void load(AdKind kind, const std::string& unit);
    static bool isReady(const std::string& unit);
    // False, with a warning and without any event, when the unit isn't ready or another one has the screen.
    static bool show(AdKind kind, const std::string& unit, const std::string& placement = {});
    // The one that was to be shown and hasn't appeared yet won't appear any more.
    static void cancelShow();

    // The one banner, at the bottom centre of the screen.
    static void createBanner(const std::string& unit, const std::string& placement = {});
    static void destroyBanner();
    static void showBanner(bool visible);
    static bool isBannerVisible();  // it is wanted, and there is one
    static void bannerColor(Color color);
    static Color bannerColor();
    static const std::string& bannerNetwork();
    static int bannerHeight();  // pixels
    static void clickBanner();

    // What the player has chosen; it holds for later runs, too.
    static void set(const std::string& name, const std::string& value);
    static std::string setting(const std::string& name);
    // Segments, user ids, bids and whatever else the service is told for this run, of one unit or of all.
    static void option(const std::string& name, const std::string& value, const std::string& unit = {});
    static const Json& options();  // by "name" or "unit.name"
    // Asks the buyer that bids before the auction. The answer is its bid, or why it has none.
    static void prebid(const std::string& slot, std::function<void(bool hasBid, const std::string&)> hear);
    static void showDebugger();  // a page that says how each unit stands

    // What the player sees and does on the advertisement's screen.
    static const AdOnScreen* onScreen();
    static void click();
    static void close();  // before the end, a rewarded one gives nothing

    static void reset();  // everything as before the start, and no handlers
    static void step(double seconds);
};
