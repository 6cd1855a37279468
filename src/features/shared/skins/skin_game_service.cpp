/*
 * Finds what is worn in two steps: the type leads to the entity of the choice, and the id kept
 * there leads to the skin and its data. Nothing is cached, so each call sees the choice of that
 * moment. Where a step finds nothing, the getters of enum values answer with a default, so their
 * callers need no check.
 */
#include "features/shared/skins/skin_game_service.h"

#include "components/game.h"
#include "ecs/contexts.h"

template <class Data>
static std::shared_ptr<Data> selected(const char* type) {
    const GameEntity* selection = GetEntityWithSkinSelected(game(), type);
    if (!selection) return nullptr;
    const GameEntity* skin = GetEntityWithSkinId(game(), selection->skinSelected().Id);
    // Data of another class than the one asked for becomes null here too.
    return skin && skin->hasSkinData() ? std::dynamic_pointer_cast<Data>(skin->skinData().Value) : nullptr;
}

SkinEnum SkinGameService::GetSelectedSnakeSkin() {
    const auto data = selected<SnakeSkinData>(SkinType::SnakeSkin);
    return data ? data->Skin : SkinEnum::Skin1A;
}

AccessoryEnum SkinGameService::GetSelectedAccessory() {
    const auto data = selected<AccessorySkinData>(SkinType::Accessory);
    return data ? data->Accessory : AccessoryEnum::None;
}

EnvironmentEnum SkinGameService::GetSelectedEnvironment() {
    const auto data = selected<EnvironmentSkinData>(SkinType::Environment);
    return data ? data->Environment : EnvironmentEnum::EnvironmentLight;
}

// No default here: callers have to expect null.
std::shared_ptr<SoundSkinData> SkinGameService::GetSelectedSoundSkinData() {
    return selected<SoundSkinData>(SkinType::Sound);
}

SoundEnum SkinGameService::GetSelectedSound() {
    const auto data = GetSelectedSoundSkinData();
    return data ? data->SoundType : SoundEnum::Snake;
}

SkinGameService::EquippedSkins SkinGameService::GetEquippedSkins() {
    EquippedSkins all;
    all.snake = GetSelectedSnakeSkin();
    all.accessory = GetSelectedAccessory();
    all.environment = GetSelectedEnvironment();
    all.sound = GetSelectedSound();
    return all;
}
