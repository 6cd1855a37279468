// A configuration record that is an asset: one file, content/data/**/NAME.json, that names its class.
//
//     struct LevelsConfig : DataAsset, ILevelsConfig {
//         int FirstLevel = 1;
//         std::vector<std::string> Recipes;
//         FIELDS(DataAsset, FirstLevel, Recipes)
//     };
//
//     {"type": "LevelsConfig", "FirstLevel": 3}
//
// "base": "NAME" takes another one's values first, so a variant writes only what differs. Other assets and
// templates are written by their names. What is wrong with a file is logged with its line and left out.
#pragma once

#include "engine/core/asset.h"

struct DataAsset : Asset {
    using AssetKind = DataAsset;
    FIELDS(Asset)
};
