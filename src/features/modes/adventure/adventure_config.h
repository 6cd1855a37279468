// What adventures are made of: a theme and a list of levels each, and the settings of the whole mode.
#pragma once

#include "engine/scene/addressables.h"
#include "engine/scene/checked_content.h"
#include "features/shared/skins/skin_data.h"
#include "framework/config/config_catalog.h"

enum class AdventureLevelDifficulty : std::int32_t { Normal, Hard };
inline const char* enumNames(AdventureLevelDifficulty) { return "Normal, Hard"; }

enum class NodeState : std::int32_t { Idle, Next, Completed };
enum class PathDecoratorSide : std::int32_t { Right, Left, Center };

struct AdventureLevelConfig : Record {
    std::string LevelName;
    std::int32_t Moves = 0, Time = 0;
    std::int32_t LevelReward = 0;  // for designers; a level pays by its difficulty
    AdventureLevelDifficulty Difficulty = AdventureLevelDifficulty::Normal;
    FIELDS(Record, LevelName, Moves, Time, LevelReward, Difficulty)

    bool isHard() const { return Difficulty == AdventureLevelDifficulty::Hard; }
};

// Its asset's name is a stored key: under it the game notes that the theme's rewards were shown.
struct AdventureTheme : DataAsset {
    using Decorator = TemplateOf<SceneObject>;  // with an AdventurePathDecoratorView

    std::string NameKey;
    ::AccessoryEnum AccessoryEnum = ::AccessoryEnum::None;
    ::EnvironmentEnum EnvironmentEnum = ::EnvironmentEnum::EnvironmentLight;

    std::shared_ptr<Material> BackgroundMaterial;
    float BackgroundHeightOffset = 0;
    Color TrailColor, TrailEdgeColor;
    std::shared_ptr<SoundAsset> AmbientSound;
    AssetReference NodeReference;

    // Of each kind one is picked at random for every stretch; the reference says how long a stretch is.
    float SideDecoratorHeightOffset = 0, BackgroundDecoratorHeightOffset = 0,
          WalkwayDecoratorHeightOffset = 0;
    Decorator SideDecoratorReference, BackgroundDecoratorReference, WalkwayDecoratorReference;
    std::vector<Decorator> SideDecorators, BackgroundDecorators, WalkwayDecorators;

    float GoalPositionOffset = 0;  // beyond the last node
    AssetReference GoalAssetReference;
    TemplateOf<SceneObject> HatAccessory;

    AssetReference PresentationPopUpReference;
    std::shared_ptr<Sprite> TopBackgroundSprite, BottomBackgroundSprite, EmojiHat;
    std::shared_ptr<Sprite> GoldSprite, HatSprite, LevelBackgroundSprite;

    FIELDS(DataAsset, NameKey, AccessoryEnum, EnvironmentEnum, BackgroundMaterial, BackgroundHeightOffset,
           TrailColor, TrailEdgeColor, AmbientSound, NodeReference, SideDecoratorHeightOffset,
           SideDecoratorReference, SideDecorators, BackgroundDecoratorHeightOffset,
           BackgroundDecoratorReference, BackgroundDecorators, WalkwayDecoratorHeightOffset,
           WalkwayDecoratorReference, WalkwayDecorators, GoalPositionOffset, GoalAssetReference, HatAccessory,
           PresentationPopUpReference, TopBackgroundSprite, BottomBackgroundSprite, EmojiHat, GoldSprite,
           HatSprite, LevelBackgroundSprite)
};

// The asset "Adventure_3_1" is the adventure named "3_1": id 3, variant 1.
struct AdventureData : DataAsset, CheckedContent {
    std::shared_ptr<::AdventureTheme> AdventureTheme;
    std::vector<AdventureLevelConfig> AdventureLevels;
    FIELDS(DataAsset, AdventureTheme, AdventureLevels)

    std::vector<std::string> faults() const override;

    // As designers keep the levels in a spreadsheet; table_text.h tells how.
    static void FromTsv(std::vector<AdventureLevelConfig>& levels, std::string_view text);
    static std::string ToTsv(const std::vector<AdventureLevelConfig>& levels);
    void HardLevelsFromTsv();  // both through the clipboard
    void HardLevelsToTsv() const;
};

struct OverrideData : Record {
    bool Override = false;
    std::int32_t OverrideSet = 0;
    FIELDS(Record, Override, OverrideSet)
};

struct ScriptableAdventureModeConfig : Config, CheckedContent {
    static constexpr std::int32_t UsualDuration = 5;

    bool AdventureLevelTime = false;  // its levels are limited by time instead of moves
    bool AllowRevive = true;
    bool HasAdventureThemedBackgroundLevels = true;
    bool IsAdventureModeEnabled = true;
    bool IsAdventurePanelDecorated = true;
    bool IsAdventureThemed = true;
    std::int32_t LevelsUntilAdventureMode = 37;
    std::int32_t AdventureDuration = UsualDuration;  // days
    bool IsDailyAdventureOfferEnabled = false;       // the offer comes with each start instead of once
    std::int32_t DailyOfferTimes = -1;               // but only with so many first starts; -1: with any
    bool AvailableRewards = true;                    // its skins can be won, and stand in the wardrobe
    std::int32_t AdventureCompletedReward = 400, AdventureRewardPerLevelCompleted = 10;
    std::int32_t AdventureNormalReward = 25, AdventureHardReward = 50;
    std::string OverrideSets;  // names of adventures, such as "1;2_1;3"
    std::vector<std::shared_ptr<AdventureData>> Adventures;

    // The map stays in the scene during its levels, so it lies where no level's camera looks.
    Vector3 BasePosition{600, 0, 0};
    bool OverrideHide = true;  // the camera is as high as the map's width asks for
    Vector3 CameraInitialPosition{600, 145, 0}, CameraInitialRotation{90, 0, 0};
    float ScrollSpeed = -60;  // with which the camera glides on, against the finger
    float SnakeMovementDuration = 0.7f;
    std::int32_t VisibilityNodesMargin = 3;
    ColorEnum SnakeColorEnum = ColorEnum::Purple;
    float Volume = 0.5f, Pitch = 1, MusicFadeDuration = 0.8f;
    float NodePositionIncrement = 6.4f, NodePositionOffset = 4.2f, SideDecoratorMargin = 11;

    FIELDS(Config, AdventureLevelTime, AllowRevive, HasAdventureThemedBackgroundLevels,
           IsAdventureModeEnabled, IsAdventurePanelDecorated, IsAdventureThemed, LevelsUntilAdventureMode,
           AdventureDuration, IsDailyAdventureOfferEnabled, DailyOfferTimes, AvailableRewards,
           AdventureCompletedReward, AdventureRewardPerLevelCompleted, AdventureNormalReward,
           AdventureHardReward, OverrideSets, Adventures, BasePosition, OverrideHide, CameraInitialPosition,
           CameraInitialRotation, ScrollSpeed, SnakeMovementDuration, VisibilityNodesMargin, SnakeColorEnum,
           Volume, Pitch, MusicFadeDuration, NodePositionIncrement, NodePositionOffset, SideDecoratorMargin)

    const char* remote() const override {
        return "AdventureLevelTime, AllowRevive, HasAdventureThemedBackgroundLevels, IsAdventureModeEnabled, "
               "IsAdventurePanelDecorated, IsAdventureThemed, LevelsUntilAdventureMode, AdventureDuration, "
               "IsDailyAdventureOfferEnabled, DailyOfferTimes, AvailableRewards, AdventureCompletedReward, "
               "AdventureRewardPerLevelCompleted, AdventureNormalReward, AdventureHardReward, OverrideSets";
    }
    std::vector<std::string> faults() const override;

    // Puts the adventures that OverrideSets names into the places of the list, once at the start.
    void applyOverrideSets();
    const std::string& nameOf(std::int32_t adventure) const { return names_.at(std::size_t(adventure)); }
    std::int64_t lifetime();  // of an adventure, in seconds

private:
    std::vector<std::string> names_;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableAdventureModeConfig> AdventureMode{};
}
