// Settings: one record a feature.
//
//     struct ScriptableCoinConfig : Config {
//         bool Enabled = true;
//         int CoinsPerSnake = 1;
//         FIELDS(Config, Enabled, CoinsPerSnake)
//         const char* remote() const override { return "Enabled"; }
//     };
//     namespace Configs {
//     inline constexpr ConfigOf<ScriptableCoinConfig> Coin{};  // read as Configs::Coin->CoinsPerSnake
//     }
//
// The values written here hold until content/data/config/ScriptableCoinConfig.json says otherwise, and those
// named in remote() until the publisher's server does, under the feature's name and the field's:
// "Coin_Enabled". A value with a key of its own is written "FirstAdFreeSeconds =
// oskeln_ads_first_interstitial_delay".
#pragma once

#include "engine/scene/data_asset.h"

struct Config : DataAsset {
    virtual const char* remote() const { return ""; }

    // The feature's name: "Coin" of ScriptableCoinConfig and PrefabCoinConfig.
    std::string feature() const;
    struct RemoteValue {
        std::string key;
        const FieldType* type;
        void* value;
    };
    std::vector<RemoteValue> remoteValues();
    // Reads the server's values over the present ones; what is absent or unreadable stays as it is.
    void Update();

    FIELDS(DataAsset)
};
