/*
 * Keeps the wardrobe in step with adventures through three reactive systems. One hands the
 * player's snake skin to the map, one unlocks the theme's skins after a completed adventure, and
 * one swaps the environment as levels and the menu come. The last keeps the player's own choice in
 * the store while a theme is worn: wearTheme writes it, ResetSelectedSkin reads and deletes it, so
 * the key's presence means that something is borrowed.
 */
#include "features/modes/adventure/adventure_skins.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_game_service.h"
#include "features/shared/skins/skin_service.h"
#include "framework/saving/user_data.h"

namespace {

// Only hats and environments can belong to a theme; skin data of another type, or none at all,
// gives false.
bool belongsTo(const AdventureTheme& theme, const GameEntity& skin) {
    const SkinData* data = skin.skinData().Value.get();
    if (const auto* hat = dynamic_cast<const AccessorySkinData*>(data))
        return hat->Accessory == theme.AccessoryEnum;
    const auto* place = dynamic_cast<const EnvironmentSkinData*>(data);
    return place && place->Environment == theme.EnvironmentEnum;
}

struct AdventureSnakeSkinSelectedSystem final : ReactiveSystem<GameEntity> {
    AdventureSnakeSkinSelectedSystem() : ReactiveSystem(game(), {GameMatcher::SkinSelected().Added()}) {}

    void Execute(Entities choices) override {
        for (const GameEntity& choice : choices) {
            if (choice.skinSelected().Type == SkinType::SnakeSkin)
                game().ReplaceAdventureSnakeSkin(SkinGameService::GetSelectedSnakeSkin());
        }
    }
};

struct AdventureUnlockSkinsSystem final : ReactiveSystem<GameEntity> {
    AdventureUnlockSkinsSystem() : ReactiveSystem(game(), {GameMatcher::AdventureCompleted().Added()}) {}

    void Execute(Entities) override {
        // By the time this runs, endAdventure has moved on to the next adventure, so the current
        // theme would be the wrong one.
        const AdventureTheme& theme = *AdventureModeService::endedAdventure().AdventureTheme;
        for (GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) {
            if (!skin.isSkinUnlocked() && belongsTo(theme, skin)) SkinService::unlock(skin);
        }
    }
};

// The player's own environment waits in the store, so that it comes back after a restart too. It is back on
// the menu already, before the wardrobe could show a borrowed one as the player's choice.
struct AdventureTravelSkinSystem final : UnfilteredReactiveSystem<GameEntity> {
    AdventureTravelSkinSystem()
        : UnfilteredReactiveSystem(game(),
                                   {GameMatcher::LevelType().Added(), GameMatcher::MainMenu().Added()}) {}

    void Trigger() override {
        if (!Configs::AdventureMode->HasAdventureThemedBackgroundLevels) return;
        if (LevelService::CurrentLevelType() == LevelKind::Adventure)
            wearTheme();
        else
            ResetSelectedSkin();
    }

private:
    static constexpr const char* AdventureLastEnvironmentKey = "AdventureLastEnvironment";

    // By hand, and since a theme's environment was put on.
    static bool hasChosenAnother() {
        const GameEntity* choice = GetEntityWithSkinSelected(game(), SkinType::Environment);
        const GameEntity* worn = SkinService::worn(SkinType::Environment);
        if (!worn || choice->skinSelected().Method != SkinSelectionMethod::Manual) return false;
        // wearTheme selects as Manual too, so the method alone cannot tell a borrowed environment
        // from a chosen one. The worn one is compared with the themes of all adventures, since the
        // current adventure may have changed meanwhile.
        return std::ranges::none_of(Configs::AdventureMode->Adventures, [&](const auto& adventure) {
            return belongsTo(*adventure->AdventureTheme, *worn);
        });
    }

    static void wearTheme() {
        UserData& store = UserData::Instance();
        const GameEntity* worn = SkinService::worn(SkinType::Environment);
        // Say the player wears A: the first adventure level stores A and puts on the theme. At the
        // second the key exists and the theme is worn, so A stays. Had he picked B in between, B
        // would replace it.
        if (worn && (!store.HasKey(AdventureLastEnvironmentKey) || hasChosenAnother()))
            store.SetString(AdventureLastEnvironmentKey, worn->skinId().Value);
        for (GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) {
            if (skin.skinType().Value == SkinType::Environment && &skin != worn &&
                belongsTo(AdventureModeService::GetCurrentTheme(), skin))
                SkinService::select(skin, SkinSelectionMethod::Manual);
        }
        // Whoever ends the game here starts the next one in his own, and no report names a borrowed one.
        if (worn)
            store.SetString(SkinService::SelectedSkinKey(SkinType::Environment),
                            store.GetString(AdventureLastEnvironmentKey));
    }

    static void ResetSelectedSkin() {
        UserData& store = UserData::Instance();
        if (!store.HasKey(AdventureLastEnvironmentKey)) return;
        const GameEntity* own = SkinService::find(store.GetString(AdventureLastEnvironmentKey));
        // Deleted before the lookup is judged, so an unknown environment is reported once and the
        // next call finds nothing borrowed.
        store.DeleteKey(AdventureLastEnvironmentKey);
        if (!own) return logWarning("Adventure", "The environment from before the adventure is unknown");
        // A newer choice of the player's own wins over the stored one.
        if (!hasChosenAnother()) SkinService::select(*own, SkinSelectionMethod::Manual);
    }
};

}  // namespace

AdventureSkinsFeature::AdventureSkinsFeature() {
    Add<AdventureSnakeSkinSelectedSystem>();
    Add<AdventureUnlockSkinsSystem>();
    Add<AdventureTravelSkinSystem>();
}
