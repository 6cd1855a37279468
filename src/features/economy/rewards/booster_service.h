// Boosters are aids that the player fires during a level, once each. This is what he owns of them.
//
//     if (BoosterService::BoosterAvailable(BoosterType::Rocket)) …
//     BoosterService::AddBoosters(BoosterType::Wings, 3);
//
// Each kind has one entity in the Coilvane context, from the start of the main features on.
#pragma once

#include "components/coilvane.h"
#include "engine/core/ease.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "framework/config/config_catalog.h"
#include "framework/config/guarded_config.h"

struct ScriptableBoostersConfig : Config, GuardedConfig {
    std::int32_t InitBoostersAmount = 3;  // of each kind
    bool BoostersEnabled = true;
    bool BoostersForCoinsEnabled = true;   // or else for videos
    std::int32_t BoosterMainMinLevel = 5;  // the first row of the level table that has the bar
    float HintMinDistance = 3;             // free ahead of a snake that is worth a hint

    // By the slot of the bar: how many one purchase gives, what each costs, and the level that unlocks them.
    std::vector<std::int32_t> BoosterBuyAmount{3, 3, 3}, BoosterBuyIndividualCost{60, 100, 50};
    std::vector<std::int32_t> BoosterUnlockMainLevel{9, 16, 21};

    TemplateOf<SceneObject> BoosterWingsPrefab, BoosterHintPrefab;  // for a snake's head
    std::vector<std::shared_ptr<Sprite>> BoosterIcons;              // by kind

    float TimeToFreeze = 15, SnowBallTravelTime = 1;  // seconds
    Ease SnowBallTravelEase = Ease::InCubic;

    FIELDS(Config, InitBoostersAmount, BoostersEnabled, BoostersForCoinsEnabled, BoosterMainMinLevel,
           HintMinDistance, BoosterBuyAmount, BoosterBuyIndividualCost, BoosterUnlockMainLevel,
           BoosterWingsPrefab, BoosterHintPrefab, BoosterIcons, TimeToFreeze, SnowBallTravelTime,
           SnowBallTravelEase)
    const char* remote() const override {
        return "BoostersEnabled, BoostersForCoinsEnabled, BoosterMainMinLevel, TimeToFreeze";
    }
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableBoostersConfig> Boosters{};
}

struct BoosterService {
    static CoilvaneEntity& Inventory(BoosterType type);
    static std::int32_t Count(BoosterType type) { return Inventory(type).boosterCount().Value; }
    static bool BoosterAvailable(BoosterType type) { return Count(type) > 0; }
    // Counts it as used in this level and reports it, whether there was one or not.
    static void ConsumeBooster(BoosterType type);
    static void AddBoosters(BoosterType type, std::int32_t amount);  // never below none

    static std::string Name(BoosterType type);
    static std::shared_ptr<Sprite> Icon(BoosterType type);
    static std::string GetBoosterNameKey(BoosterType type);
    static std::string GetBoosterDescriptionKey(BoosterType type);
    static std::string GetBoosterShortDescriptionKey(BoosterType type);

    // Whether the player has been introduced to it.
    static bool IsTutorialShown(BoosterType type);
    static void SetTutorialShown(BoosterType type);
};
