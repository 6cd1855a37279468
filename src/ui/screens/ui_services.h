// What the framework's services show to the player. They know nothing of views; each of these turns a wish of
// theirs into the loading cover or a popup.
#pragma once

#include "ecs/contexts.h"
#include "framework/services/popups_ui_service.h"
#include "monetization/ad_service.h"
#include "monetization/iap_service.h"

// Gives the framework's advertisement, purchase and popup interfaces an implementation over the
// contexts. Calls from the services become flags in the app, game and game state contexts, or
// entities for popups; the answers come back as tasks where someone has to wait. The classes keep
// only a reference to the contexts, which must outlive them, and one remembers its open popup.
class AdsUIService final : public IAdsUIService {
public:
    explicit AdsUIService(Contexts& contexts) : contexts_(contexts) {}
    void SetLoadingAd() override;
    void SetLoadingAdComplete() override;
    Task<> Transition() override;
    void ShowNoAdsAvailablePopup() override;

private:
    Contexts& contexts_;
};

// Started and complete belong together: the first raises the cover and marks a purchase as
// running, the second undoes both.
class IapUIService final : public IIapUIService {
public:
    explicit IapUIService(Contexts& contexts) : contexts_(contexts) {}
    void SetLoadingState(bool isLoading) override;
    void OnPurchasingStarted() override;
    void OnPurchasingComplete(const TransactionResult& result) override;
    void OnRestorationComplete(bool succeeded) override;

private:
    void tell(bool succeeded, std::string title, std::string message);

    Contexts& contexts_;
};

class PopupsUIService final : public IPopupsUIService {
public:
    explicit PopupsUIService(Contexts& contexts) : contexts_(contexts) {}
    Task<> ShowNoInternetPopup() override;
    void ShowReachabilityPopup() override;
    void HideReachabilityPopup() override;
    void ShowAsyncLoading(bool cancelable) override;
    void HideAsyncLoading() override;
    void ShowGenericPopup(std::string title, std::string text, std::string buttonText);

private:
    Contexts& contexts_;
    // Not owned: it points to the open popup's entity and is null when there is none.
    GameEntity* reachabilityPopup_ = nullptr;
};
