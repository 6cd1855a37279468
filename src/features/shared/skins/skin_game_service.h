// What the player has chosen to see and hear. Without a choice it is the first snake, no accessory, the light
// environment and the snakes' own sounds.
#pragma once

#include "features/shared/skins/skin_data.h"

struct SkinGameService {
    static SkinEnum GetSelectedSnakeSkin();
    static AccessoryEnum GetSelectedAccessory();
    static EnvironmentEnum GetSelectedEnvironment();
    static std::shared_ptr<SoundSkinData> GetSelectedSoundSkinData();
    static SoundEnum GetSelectedSound();

    struct EquippedSkins final : Record {
        SkinEnum snake = SkinEnum::Skin1A;
        AccessoryEnum accessory = AccessoryEnum::None;
        EnvironmentEnum environment = EnvironmentEnum::EnvironmentLight;
        SoundEnum sound = SoundEnum::Snake;
        FIELDS(Record, snake, accessory, environment, sound)
    };
    static EquippedSkins GetEquippedSkins();
};
