#include "taptobuild/store/store_config.h"

#include "engine/graphics/sprite.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/sequences.h"
#include "taptobuild/currency/currencies.h"

namespace TapToBuild {

void ShopIapProduct::give(Contexts& contexts) const {
    const int amount = ShopIapData.HardCurrencyAmount;
    ReceiveCurrency(contexts.tapToBuild, TapToBuildCurrencyType::HardCurrency, Id(), Id(), amount);
    AnimateHardCurrency(contexts.tapToBuild, amount, screenCenter());
}

std::shared_ptr<Sprite> ScriptableTapToBuildStoreConfig::icon(const std::string& file) const {
    return Assets::Load<Sprite>(StoreAssetsFolderPath + file);
}

const SpawnChestsConfig& ScriptableTapToBuildRewardedVideosConfig::GetCurrentSpawnChestConfig() const {
    static const SpawnChestsConfig never = [] {
        SpawnChestsConfig config;
        config.PremiumChestUnlockLevel = std::numeric_limits<int>::max();
        return config;
    }();
    const SpawnChestsConfig* current = GetAtIndexClamped(SpawnChestsConfigs, SpawnChestConfigVersion);
    return current ? *current : never;
}

}  // namespace TapToBuild
