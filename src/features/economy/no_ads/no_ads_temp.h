// Some days without advertisements: the product, its end, and the one offer that the game makes by itself.
#pragma once

#include "ecs/systems.h"
#include "engine/graphics/sprite.h"
#include "monetization/iap_service.h"

class NoAdsTempScriptableProduct final : public ScriptableIapItem {
public:
    float DaysWithoutAds = 1;
    Color TopPanelColor, BottomPanelColor;  // behind the icon in its offer
    std::shared_ptr<Sprite> IconSprite;

    void Grant() override;
    std::string GrantMessage() const override;
    bool IsItemGranted() const override { return false; }

    FIELDS(ScriptableIapItem, DaysWithoutAds, TopPanelColor, BottomPanelColor, IconSprite)
};

struct NoAdsService {
    // The one of the days that the settings ask for, or else the first; none while none is on offer.
    static std::shared_ptr<NoAdsTempScriptableProduct> GetTemporaryNoAdsProduct();
    static bool hasAds();  // that the player can get rid of
    static bool CanShowButtonInMainUi();
};

class NoAdsTempFeature final : public Feature {
public:
    NoAdsTempFeature();
};
