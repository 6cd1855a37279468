// The wardrobe's two settings: which skins there are and on which pages, and what it takes to get them.
#pragma once

#include "engine/scene/checked_content.h"
#include "features/shared/skins/skin_data.h"
#include "framework/config/config_catalog.h"

class SkinSelectionBase;

struct SkinsOnPage final : Record {
    // The page's groups from the top. Each entry stands one below the unlock type that it shows.
    std::vector<SkinUnlockType> SkinUnlock;
    FIELDS(Record, SkinUnlock)

    std::vector<SkinUnlockType> shownTypes() const;
};

struct SkinPage final : Record {
    std::string LocalizedName;  // the key of its title
    std::string Type;           // of its skins
    std::shared_ptr<Sprite> PageIcon;
    SkinsOnPage Skins;
    TemplateOf<SkinSelectionBase> CustomSkinSelectionView;  // for all its cells, if there is one
    FIELDS(Record, LocalizedName, Type, PageIcon, Skins, CustomSkinSelectionView)
};

struct ScriptableCoilvaneSkinsConfig final : Config, CheckedContent {
    std::vector<SkinPage> SkinPages;
    std::vector<std::shared_ptr<SnakeSkinData>> SnakeSkins;
    std::vector<std::shared_ptr<AccessorySkinData>> Accessories;
    std::vector<std::shared_ptr<EnvironmentSkinData>> Environments;
    std::vector<std::shared_ptr<SoundSkinData>> Sounds;
    FIELDS(Config, SkinPages, SnakeSkins, Accessories, Environments, Sounds)

    // Snakes, accessories, environments, sounds. This order breaks every tie between skins.
    std::vector<std::shared_ptr<SkinData>> GetSkins() const;
    std::vector<std::string> faults() const override;
};

struct SkinScreenViewConfig final : Record {
    SkinUnlockType Type = SkinUnlockType::Money;
    TemplateOf<SkinSelectionBase> Base;
    FIELDS(Record, Type, Base)
};

struct PrefabSkinConfig final : Config, CheckedContent {
    std::int32_t AdReward = 50;  // coins for a video on the skin screen
    std::int32_t BaseThemeCost = 300, ThemeCostIncrease = 150;
    std::vector<std::int32_t> SpecificThemeCost;  // in the place of those two, by the skins owned
    std::int32_t SkinUnlockLevel = 7;             // from which the wardrobe's button is there
    std::string SkinUnlockOrder;                  // "a,b,c": each skin's place becomes its unlock order

    Color TileBackgroundColor;
    TemplateOf<SkinSelectionBase> DefaultSelectionTemplate;
    std::vector<SkinScreenViewConfig> SelectionTemplates;

    // The skin that fills as levels are won. A step is at least MinProgress percent and below MaxProgress.
    std::shared_ptr<Material> SkinProgressLockedIcon, SkinProgressUnlockedIcon, SkinProgressUnlockableIcon;
    std::int32_t MinLevelForProgressSkin = 7, MinProgress = 15, MaxProgress = 26;
    std::shared_ptr<SoundAsset> SkinFull;

    bool AllowRewardedPopUpSkins = true;
    std::int32_t RewardedPopupSkinsStartLevel = 18, RewardedPopupSkinsLevelInterval = 20;

    bool ChestWithoutSkinsEnabled = false;
    std::int32_t ChestLevelStart = 14, ChestLevelInterval = 10;
    std::int32_t ChestMinCurrency = 20, ChestMaxCurrency = 61;  // the second is never drawn

    FIELDS(Config, AdReward, BaseThemeCost, ThemeCostIncrease, SpecificThemeCost, SkinUnlockLevel,
           SkinUnlockOrder, TileBackgroundColor, DefaultSelectionTemplate, SelectionTemplates,
           SkinProgressLockedIcon, SkinProgressUnlockedIcon, SkinProgressUnlockableIcon,
           MinLevelForProgressSkin, MinProgress, MaxProgress, SkinFull, AllowRewardedPopUpSkins,
           RewardedPopupSkinsStartLevel, RewardedPopupSkinsLevelInterval, ChestWithoutSkinsEnabled,
           ChestLevelStart, ChestLevelInterval, ChestMinCurrency, ChestMaxCurrency)
    const char* remote() const override {
        return "AllowRewardedPopUpSkins, RewardedPopupSkinsStartLevel, RewardedPopupSkinsLevelInterval";
    }

    // Of the next Money skin of a type, for whoever has so many of them.
    std::int32_t priceWith(std::int32_t owned) const;
    const TemplateOf<SkinSelectionBase>& cellFor(SkinUnlockType type) const;
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<PrefabSkinConfig> Skin{};
inline constexpr ConfigOf<ScriptableCoilvaneSkinsConfig> CoilvaneSkins{};
}  // namespace Configs
