// The sounds, effects, delays and curves of the building game. Effects and sprites are named, and loaded by
// those who show them.
#pragma once

#include "engine/core/curve.h"
#include "engine/graphics/material.h"
#include "engine/sound/sound.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/ui/animated_button.h"

namespace TapToBuild {

using Sound = std::shared_ptr<SoundAsset>;

// Once, on a source of its own; none plays nothing.
void playSound(const Sound& sound, float volume = 1);

// Several materials that share one delay.
struct WaterAnimationMaterialConfig : Record {
    // Shared pointers: a change made to a material shows wherever else it is held.
    std::vector<std::shared_ptr<Material>> Materials;
    float Delay = 0;
    FIELDS(Record, Materials, Delay)
};

// The settings of the mode's effects, read through Configs::TapToBuildEffects. Every member also
// stands in FIELDS, though in another order, so a new one has to be added in both places.
struct ScriptableTapToBuildEffectsConfig : Config {
    // Seconds
    float BoardCompleteDelay = 1.5f, DiscoveryPopupDelay = 0.6f;
    float InitialTapAndHoldDelay = 0.5f, TapAndHoldInterval = 0.2f;
    float WaterAnimationDuration = 4;

    // Any of these may be null as far as playSound is concerned, which then plays nothing.
    Sound BoardCompletedSFX, BoardUnlockedSFX, BoardObjectPickAudio, BoardObjectEvolutionAudio,
        BoardObjectDropAudio, RedButtonPressAudio, DiscoveryJournalObjectSelectAudio, ExpertDiscoveredAudio,
        IdleUiOpenAudio, IdleUpgradeAudio, StoreItemSelectAudio, UnlockAudio, LevelUpAudio, CloudUnlockAudio,
        TriggerAudio, WooshAudio, VineHitAudio, PlatformBuildAudio, PlatformTapAudio;
    std::string PremiumUnlockEffect;  // may be empty
    std::string IdleCollectEffect, VineNeighborVFX, PlatformBuiltEffect;
    std::string DoubleStackSprite, FreeDupeSprite, XpMultiplierSprite, CoinMultiplierSprite,
        SpawnChanceSprite;
    // For buttons that name no animation of their own. All of them share this one object, so a
    // change to it reaches them all. It may be null: each such button then makes itself a plain
    // animation without sounds.
    std::shared_ptr<UiButtonAnimation> DefaultButtonAnimation;
    std::vector<WaterAnimationMaterialConfig> WaterAnimationMaterialConfigs;
    Curve WaterOffsetXCurve, WaterOffsetYCurve;

    FIELDS(Config, BoardCompleteDelay, BoardCompletedSFX, BoardUnlockedSFX, PremiumUnlockEffect,
           BoardObjectPickAudio, BoardObjectEvolutionAudio, BoardObjectDropAudio, RedButtonPressAudio,
           DiscoveryPopupDelay, DiscoveryJournalObjectSelectAudio, ExpertDiscoveredAudio, IdleUiOpenAudio,
           IdleUpgradeAudio, IdleCollectEffect, InitialTapAndHoldDelay, TapAndHoldInterval,
           StoreItemSelectAudio, DefaultButtonAnimation, UnlockAudio, DoubleStackSprite, FreeDupeSprite,
           XpMultiplierSprite, CoinMultiplierSprite, SpawnChanceSprite, LevelUpAudio, CloudUnlockAudio,
           TriggerAudio, WooshAudio, VineHitAudio, VineNeighborVFX, PlatformBuildAudio, PlatformTapAudio,
           PlatformBuiltEffect, WaterAnimationMaterialConfigs, WaterOffsetXCurve, WaterOffsetYCurve,
           WaterAnimationDuration)
};

}  // namespace TapToBuild

namespace Configs {
// A handle and not the settings themselves: it is constant, and code reaches the values through
// its arrow, as UiAnimatedButton::whenCreated does. Being inline, it is one object for the whole
// program. The leading :: makes sure that the global namespace is meant, whatever Configs may hold
// under the same name.
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildEffectsConfig> TapToBuildEffects{};
}
