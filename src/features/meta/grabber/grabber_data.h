// The grabber's settings, its list of levels and templates, and what it stores.
#pragma once

#include "app/data_manager.h"
#include "engine/scene/addressables.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

struct ScriptableGrabberConfig final : Config, CheckedContent {
    // Multiplies a drag already turned into world units, so at 1 the hand moves as far as the
    // finger does on screen.
    float JoystickSensitivity = 1;
    // At 18, a step of 0.02 seconds takes 0.36 units off the arm.
    float HandSpeed = 18;  // units a second, as the arm pulls back
    float CameraFollowSpeed = 4;
    std::int32_t LevelCoinReward = 0;
    FIELDS(Config, JoystickSensitivity, HandSpeed, CameraFollowSpeed, LevelCoinReward)

    std::vector<std::string> faults() const override;
};

struct ScriptableGrabberLevelProgressionConfig final : Config, CheckedContent {
    struct LevelInfo final : Record {
        AssetReference LevelRef;
        FIELDS(Record, LevelRef)
    };

    // Played in this order. Progress is stored as a count, not a name, so inserting or removing a
    // level shifts what a returning player gets next.
    std::vector<LevelInfo> Levels;
    bool TestModeOn = false;
    LevelInfo TestLevel;
    // Matters only after the first pass through Levels. If it names them all, it is ignored and
    // all of them repeat.
    std::vector<std::int32_t> DontRepeatLevels;  // counted from 1
    FIELDS(Config, Levels, TestModeOn, TestLevel, DontRepeatLevels)

    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableGrabberConfig> Grabber{};
inline constexpr ConfigOf<ScriptableGrabberLevelProgressionConfig> GrabberLevelProgression{};
}  // namespace Configs

struct GrabberAddressableAssetsCatalog final : DataAsset, CheckedContent {
    AssetReference GrabberRef, GrabberCameraRef, GrabberCanvasRef, fx_BrickDestroyRef, fx_CoinPickUpRef;
    AssetReference GrabberConfigRef, GrabberLevelProgressionRef;
    // What levels are made of.
    AssetReference ArmoredPowerUpViewRef, BombObstacleRef, BoxObstacleRef, BricksObstacleRef, CoinRef,
        KeyViewRef, LaserViewRef, LockViewRef, MovalbeBoxObstacleRef, MovingObstaclePartRef,
        MovingObstacleViewRef, SkullElementRef, TargetGemRef;
    // The catalog's faults() walks through this list, so a reference missing here goes unchecked.
    FIELDS(DataAsset, GrabberRef, GrabberCameraRef, GrabberCanvasRef, fx_BrickDestroyRef, fx_CoinPickUpRef,
           GrabberConfigRef, GrabberLevelProgressionRef, ArmoredPowerUpViewRef, BombObstacleRef,
           BoxObstacleRef, BricksObstacleRef, CoinRef, KeyViewRef, LaserViewRef, LockViewRef,
           MovalbeBoxObstacleRef, MovingObstaclePartRef, MovingObstacleViewRef, SkullElementRef, TargetGemRef)

    static GrabberAddressableAssetsCatalog& current();
    std::vector<std::string> faults() const override;
};

// The progress that outlasts a level. InitGrabberSystem hands it to the data manager before
// anything asks for current().
class GrabberGameData final : public PersistentDataBase {
public:
    Event<std::int32_t, std::int32_t> OnGrabberLevelChanged;
    Event<bool, bool> OnNoAdsPopupShownChanged;

    // Dereferences what the service returns, so the data must be tracked by then.
    static GrabberGameData& current() { return *PersistentDataService::GetData<GrabberGameData>(); }
    std::string DataId() const override { return "GrabberGameData"; }

    // It is also the position of the next level in the first pass: after 3 completed levels comes
    // Levels[3], the fourth.
    std::int32_t GrabberLevel() const { return GrabberLevel_; }  // how many have been completed
    // Changes go through set with their event, so code that changes the level should call this
    // rather than write the field.
    void GrabberLevel(std::int32_t level) { set(GrabberLevel_, level, OnGrabberLevelChanged); }
    bool NoAdsPopupShown() const { return NoAdsPopupShown_; }
    void NoAdsPopupShown(bool shown) { set(NoAdsPopupShown_, shown, OnNoAdsPopupShownChanged); }

    FIELDS(PersistentDataBase, GrabberLevel_, NoAdsPopupShown_)

private:
    std::int32_t GrabberLevel_ = 0;
    bool NoAdsPopupShown_ = false;
};

// The coins of the level being played. Building the next level resets them, so whoever needs the
// count must read it before that.
class GrabberLevelData final : public PersistentDataBase {
public:
    Event<std::int32_t, std::int32_t> OnCoinsCollectedChanged;

    static GrabberLevelData& current() { return *PersistentDataService::GetData<GrabberLevelData>(); }
    std::string DataId() const override { return "GrabberLevelData"; }

    std::int32_t CoinsCollected() const { return CoinsCollected_; }
    // Takes the new total, not an amount to add; CoinPickUpSystem reads the count and passes one
    // more.
    void CoinsCollected(std::int32_t coins) { set(CoinsCollected_, coins, OnCoinsCollectedChanged); }
    // Writes the field directly, without set, so OnCoinsCollectedChanged isn't raised and a view
    // of the count must read it anew for a new level.
    void Reset() { CoinsCollected_ = 0; }  // stored only with the next coin

    FIELDS(PersistentDataBase, CoinsCollected_)

private:
    std::int32_t CoinsCollected_ = 0;
};
