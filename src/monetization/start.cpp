#include "monetization/start.h"

#include "device/debug_console.h"
#include "framework/configs.h"
#include "framework/oskeln_service.h"
#include "monetization/advertising.h"
#include "monetization/iap_service.h"
#include "monetization/mediation.h"

static constexpr float SecondsBetweenAttempts = 3;

static Advertising* advertising() {
    return dynamic_cast<Advertising*>(OskelnService::Instance().AdService.get());
}

static void addDebugOptions() {
    static const AdCallParameters cheat{"cheat"};
    DebugConsole::option({"Ads", "Show interstitial", [] {
                              if (advertising()) advertising()->ForceShowInterstitial(cheat, {});
                          }});
    DebugConsole::option({"Ads", "Show rewarded video", [] {
                              if (advertising()) advertising()->ShowRewardedVideo(cheat, {}, {});
                          }});
    DebugConsole::option({"Ads", "Switch on or off",
                          [] {
                              if (advertising()) advertising()->AdsDisabled(!advertising()->AdsDisabled());
                          },
                          [] { return advertising() && advertising()->AdsDisabled() ? "off" : "on"; }});
}

void createAds() {
    OskelnService& service = OskelnService::Instance();
    service.AdService = std::make_shared<Advertising>(service.AdsUI);
    startMediation();
    addDebugOptions();
}

Task<> showAppOpenAds() { return advertising() ? advertising()->ShowAppOpenAds() : Task<>(); }

void startAds() {
    if (advertising()) advertising()->Start();
}

// A faulty product costs that one product only.
void createIapService() {
    OskelnService& service = OskelnService::Instance();
    service.Iap = std::make_shared<OskelnIapService>(service.IapUI);
    for (const auto& item : Configs::Iap->Items) {
        guarded("IapService", [&] { service.Iap->RegisterProduct(item); });
    }
}

static Task<> keepOpening(std::shared_ptr<OskelnIapService> shop) {
    while (!co_await shop->Initialize()) co_await Wait::realSeconds(SecondsBetweenAttempts);
}

void openStore() {
    if (const auto shop = OskelnService::Instance().Iap) keepOpening(shop);
}
