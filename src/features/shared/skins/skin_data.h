// The skins of this game as its configuration lists them: bodies, accessories, environments and sounds.
#pragma once

#include <string>

#include "engine/graphics/sprite.h"
#include "engine/sound/sound.h"
#include "features/shared/skins/snake_skin.h"

// The numbers tie skins to their catalogue entries, and the gaps keep groups apart. Counting goes
// on from each given number, so AccessoryVegas is 54 and BackpackAccessory4 is 104.
enum class AccessoryEnum : std::int32_t {
    None = 0,
    Accessory1 = 1,
    Accessory2,
    Accessory3,
    Accessory4,
    Accessory5,
    Accessory6,
    Accessory7,
    Accessory8,
    Accessory9,
    Accessory10,
    Accessory11,
    Accessory12,
    AccessoryJungle = 50,
    AccessorySpace,
    AccessoryViking,
    AccessoryBeach,
    AccessoryVegas,
    BackpackAccessory1 = 100,
    BackpackAccessory2,
    BackpackAccessory3,
    BackpackAccessory4
};
// Repeats the enum in its order with the same restarts at 50 and 100. A value added above must be
// added here at the same place, or names and numbers drift apart.
inline const char* enumNames(AccessoryEnum) {
    return "None, Accessory1, Accessory2, Accessory3, Accessory4, Accessory5, Accessory6, Accessory7, "
           "Accessory8, Accessory9, Accessory10, Accessory11, Accessory12, AccessoryJungle = 50, "
           "AccessorySpace, AccessoryViking, AccessoryBeach, AccessoryVegas, BackpackAccessory1 = 100, "
           "BackpackAccessory2, BackpackAccessory3, BackpackAccessory4";
}

// EnvironmentGrass is 5 and 6 is left out, so that from Environment7 to Environment13 the name's
// number is the value. The themed ones run from 20 to 24.
enum class EnvironmentEnum : std::int32_t {
    EnvironmentLight,
    EnvironmentDark,
    EnvironmentSand,
    EnvironmentStone,
    EnvironmentWood,
    EnvironmentGrass,
    Environment7 = 7,
    Environment8,
    Environment9,
    Environment10,
    Environment11,
    Environment12,
    Environment13,
    EnvironmentJungle = 20,
    EnvironmentSpace,
    EnvironmentViking,
    EnvironmentBeach,
    EnvironmentVegas
};
// Must match the enum above, the jumps to 7 and 20 included.
inline const char* enumNames(EnvironmentEnum) {
    return "EnvironmentLight, EnvironmentDark, EnvironmentSand, EnvironmentStone, EnvironmentWood, "
           "EnvironmentGrass, Environment7 = 7, Environment8, Environment9, Environment10, Environment11, "
           "Environment12, Environment13, EnvironmentJungle = 20, EnvironmentSpace, EnvironmentViking, "
           "EnvironmentBeach, EnvironmentVegas";
}

enum class SoundEnum : std::int32_t { Snake, Fart, Duck };
inline const char* enumNames(SoundEnum) { return "Snake, Fart, Duck"; }

// How a skin is obtained.
enum class SkinUnlockType : std::int32_t {
    // Standing at -1, it leaves 0 to Money, and a page entry of this value shows the Money group.
    Disabled = -1,
    // From here on the values must follow each other without gaps, because SkinsOnPage::shownTypes
    // adds one to each entry. Seasonal_Easter is 14, so a page shows it through the entry
    // Leaderboard, 13.
    Money,
    // Unlocked once the completed levels reach the skin's UnlockOrder: with 10, after ten levels.
    Level,
    Instagram,
    Progress,
    Buy,
    Chest,
    Rewarded,
    RewardedRandom,
    Time,
    Goal,
    Puzzle,
    Adventure,
    RewardedPopups,
    Leaderboard,
    Seasonal_Easter
};
inline const char* enumNames(SkinUnlockType) {
    return "Disabled = -1, Money, Level, Instagram, Progress, Buy, Chest, Rewarded, RewardedRandom, Time, "
           "Goal, Puzzle, Adventure, RewardedPopups, Leaderboard, Seasonal_Easter";
}

// Pages name their type with these strings, and costs and markers are kept by them, so a changed
// one must change in the configured pages as well.
struct SkinType {
    static constexpr const char* SnakeSkin = "SnakeSkin";
    static constexpr const char* Accessory = "Accessory";
    static constexpr const char* Environment = "Environment";
    static constexpr const char* Sound = "Sound";
};

// What all kinds of skin share. The derived class decides the kind, and Type() gives its name to
// pages and entities.
class SkinData : public Record {
public:
    // Must be unique and hold neither comma nor blank; a second skin with the same id gets no
    // entity.
    std::string Id;             // known to saves and reports
    std::string LocalizedName;  // the key of its name
    // Its meaning depends on UnlockType: completed levels for Level, a price or a wait for Buy and
    // Time. A place in PrefabSkinConfig::SkinUnlockOrder overwrites it when the entities are made.
    std::int32_t UnlockOrder = 0;
    // At least one skin of each type needs this, or the content check complains. Such a skin also
    // starts as seen.
    bool UnlockedByDefault = false;
    SkinUnlockType UnlockType = SkinUnlockType::Money;
    std::shared_ptr<Sprite> Icon, ProgressIconOverride;
    std::int32_t DisplayOrder = 0;
    // The cost that SkinCostSystem keeps for Money skins comes from PrefabSkinConfig::priceWith,
    // not from here.
    float Price = 0;
    FIELDS(Record, Id, LocalizedName, UnlockOrder, UnlockedByDefault, UnlockType, Icon, ProgressIconOverride,
           DisplayOrder, Price)
    virtual std::string Type() const = 0;
};
struct SnakeSkinData final : SkinData {
    SkinEnum Skin = SkinEnum::Skin1A;
    FIELDS(SkinData, Skin)
    std::string Type() const override { return SkinType::SnakeSkin; }
};
struct AccessorySkinData final : SkinData {
    // None is valid and stands for a bare head; any other value needs an entry in the
    // AccessoryCatalog.
    AccessoryEnum Accessory = AccessoryEnum::None;
    FIELDS(SkinData, Accessory)
    std::string Type() const override { return SkinType::Accessory; }
};
struct EnvironmentSkinData final : SkinData {
    // The EnvironmentsCatalog must hold an entry with this EnumValue.
    EnvironmentEnum Environment = EnvironmentEnum::EnvironmentLight;
    FIELDS(SkinData, Environment)
    std::string Type() const override { return SkinType::Environment; }
};
struct SoundSkinData final : SkinData {
    SoundEnum SoundType = SoundEnum::Snake;
    // Carried by the skin itself, so there is no catalogue to look in; the content check demands
    // that it is set.
    std::shared_ptr<SoundAsset> SoundClip;
    FIELDS(SkinData, SoundType, SoundClip)
    std::string Type() const override { return SkinType::Sound; }
};

// What snakes can carry on their heads.
struct Accessory final : Record {
    AccessoryEnum EnumValue = AccessoryEnum::None;
    TemplateOf<SceneObject> Prefab;
    FIELDS(Record, EnumValue, Prefab)
};
struct AccessoryCatalog final : DataAsset {
    std::vector<Accessory> Catalog;
    FIELDS(DataAsset, Catalog)
};

// What boards can stand in: a backdrop, and the colours of the interface that go with it.
struct Environment final : Record {
    EnvironmentEnum EnumValue = EnvironmentEnum::EnvironmentLight;
    std::string Theme;                 // the name of a PrefabThemeConfig
    std::string EnvironmentReference;  // the name of a template
    FIELDS(Record, EnumValue, Theme, EnvironmentReference)
};
struct EnvironmentsCatalog final : DataAsset {
    std::vector<Environment> Environments;
    FIELDS(DataAsset, Environments)
};
