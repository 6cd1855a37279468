#include "monetization/start.h"

#include "framework/config/framework_configs.h"
#include "framework/services/oskeln_service.h"
#include "monetization/advertising.h"
#include "monetization/iap_service.h"
#include "monetization/monetization_cheats.h"

static constexpr float SecondsBetweenAttempts = 3;

static Advertising* advertising() {
    return dynamic_cast<Advertising*>(OskelnService::Instance().AdService.get());
}

// The service is there before anything can go wrong; without the mediation it shows nothing.
void createAds() {
    OskelnService& service = OskelnService::Instance();
    const auto ads = std::make_shared<Advertising>(service.AdsUI);
    service.AdService = ads;
    addAdsCheats(*ads);
    addAnalyticsCheats();
    ads->Init();
}

Task<> showAppOpenAds() { return advertising() ? advertising()->ShowAppOpenAds() : Task<>(); }

// Without an advertisement at the start, the mediation gets a second to itself.
Task<> startAds() {
    if (!Configs::Service->AppOpenAdsEnabled) co_await Wait::realSeconds(1);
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
    do {
        co_await Wait::realSeconds(SecondsBetweenAttempts);
    } while (!co_await shop->Initialize());
}

Task<> openStore() {
    const auto shop = OskelnService::Instance().Iap;
    if (shop && !co_await shop->Initialize()) keepOpening(shop);
}
