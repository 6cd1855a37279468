/*
 * Registers debug console options for trying out advertisements and analytics. The advertisement
 * options keep a reference to the object they are given, so it has to live as long as they can be
 * chosen. The crash tester is a scene component that one option creates and another removes.
 */
#include "monetization/monetization_cheats.h"

#include "device/debug_console.h"
#include "device/debug_screen.h"
#include "engine/platform/phone.h"
#include "engine/scene/scene_object.h"
#include "framework/config/framework_configs.h"
#include "monetization/advertising.h"
#include "monetization/attribution.h"

// Fails every two seconds, to see whether the crash reports arrive.
class CrashlyticsTester final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void eachStep() override {
        // The counter begins at 0, so the first step throws at once. It is set back before the
        // throw, because otherwise it would stay below zero and every later step would throw.
        // After that 120 steps pass quietly, two seconds at 60 steps a second, and the next one
        // throws.
        if (framesLeft_-- > 0) return;
        framesLeft_ = 120;
        throw std::runtime_error("Test exception - please ignore");
    }

private:
    int framesLeft_ = 0;
};

static Task<> tryInterstitial(Advertising& ads) {
    const ShowAdResult result = co_await ads.ShowInterstitial({.Call = {"cheat"}});
    logInfo("AdsCheats", format("ShowInterstitial: success={0}", result.Success));
}

// Also for the levels that have pauses of their own.
static void addNumber(const char* name, std::int32_t ScriptableAppConfig::* field,
                      std::int32_t ScriptableDynamicInterstitialConfig::* fieldOfLevels) {
    // One typed number goes into both configs so that they can't drift apart, while the value
    // shown is read from the app's config alone.
    const auto write = [=](const std::string& typed) {
        const std::int32_t value = DebugConsole::number(typed, 0);
        (*Configs::App).*field = value;
        (*Configs::DynamicInterstitial).*fieldOfLevels = value;
    };
    DebugConsole::option({.category = "Ads",
                          .name = name,
                          .read = [=] { return toText((*Configs::App).*field); },
                          .write = write});
}

void addAdsCheats(Advertising& ads) {
    // Rewarded videos have a switch of their own, so both are set to the same value.
    const auto disable = [&ads](bool value) {
        ads.RewardedVideosDisabled(value);
        ads.AdsDisabled(value);
    };
    DebugConsole::option({"Ads", "EnableAds", [=] { disable(false); }});
    DebugConsole::option({"Ads", "DisableAds", [=] { disable(true); }});
    // The second function supplies the text for the option: the present trigger, or "too soon"
    // while it is empty.
    DebugConsole::option({"Ads", "ShowInterstitial", [&ads] { tryInterstitial(ads); },
                          [&ads] { return ads.GetAdTrigger().empty() ? "too soon" : ads.GetAdTrigger(); }});
    DebugConsole::option({"Ads", "ShowRewardedVideo", [&ads] { ads.ShowRewardedVideo({.Item = "cheat"}); }});
    DebugConsole::option({"Ads", "PrintAdId", [] { logInfo("AdsCheats", Phone::advertisingId()); }});
    DebugConsole::option({"Ads", "ShowMediationDebugger", &AdMediation::showDebugger});
    using OfLevels = ScriptableDynamicInterstitialConfig;
    addNumber("AdFreeSeconds", &ScriptableAppConfig::AdFreeSeconds, &OfLevels::AdFreeSeconds);
    addNumber("AdFreeSkips", &ScriptableAppConfig::AdFreeSkips, &OfLevels::AdFreeSkips);
}

// The whole object goes, since it was created for the tester alone. Without a tester nothing
// happens.
static void stopCrashTester() {
    if (auto* tester = World::find<CrashlyticsTester>()) tester->object().destroy();
}

// Destroys the debug screen, if there is one, after opening the search, so it doesn't cover the
// game in a recording.
static void findRecorder() {
    Phone::open("market://search?q=screen+recorder");
    if (auto* console = World::find<DebugScreen>()) console->object().destroy();
}

void addAnalyticsCheats() {
    AttributionService& attribution = AttributionService::Instance();
    DebugConsole::option({"Analytics", "StartCrashlyticsTester",
                          [] { SceneObject::create("CrashlyticsTester").add<CrashlyticsTester>(); }});
    DebugConsole::option({"Analytics", "StopCrashlyticsTester", &stopCrashTester});
    DebugConsole::option({"Analytics", "IsCpeCampaign",
                          [&] { attribution.IsCpeCampaign(!attribution.IsCpeCampaign()); },
                          [&] { return toText(attribution.IsCpeCampaign()); }});
    DebugConsole::option({"Analytics", "Record", &findRecorder});
}
