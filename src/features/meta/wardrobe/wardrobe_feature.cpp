/*
 * Carries a skin choice to the snakes already on the board. Two reactive systems wake when
 * SkinSelected is added. Their shared base drops choices of another type, and each then asks
 * SkinGameService for the present selection and sets it on the controllers that snakes() gathers.
 * The feature runs them beside the other skin systems, and a debug build adds console options.
 */
#include "features/meta/wardrobe/wardrobe_feature.h"

#include "components/coilvane.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/flow/level/level_cheats.h"
#include "features/meta/wardrobe/environments.h"
#include "features/meta/wardrobe/skin_popups.h"
#include "features/meta/wardrobe/skin_screen.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_feature.h"
#include "features/shared/skins/skin_game_service.h"

namespace {

void offerSkin() {
    if (GameEntity* skin = TriggerRewardedPopupSkinSystem::skinOfOffer(0))
        TriggerRewardedPopupSkinSystem::offer(*skin);
}

void winWithSkinProgress() {
    // Checked before anything is changed, so a refused call leaves the lent skin and the configs
    // as they were.
    if (!LevelService::isUndecided()) throw std::logic_error("There is no level to win");
    SkinsCheats::lendSkinTo(SkinUnlockType::Progress);
    // The threshold and both limits are changed before the level is marked complete, so whatever
    // reacts to the win finds them in place.
    Configs::Skin->MinLevelForProgressSkin = 0;
    Configs::Coilvane->LevelMovesEnabled = Configs::Coilvane->LevelTimesEnabled = false;
    game().isLevelComplete(true);
}

// For the debug console.
struct WardrobeCheats final : IInitializeSystem {
    void Initialize() override {
        DebugConsole::option({"Skins", "OpenWardrobe", SkinScreenView::open});
        DebugConsole::option({"Skins", "OfferSkin", offerSkin});
        addSnakeGameOption({"Skins", "WinWithSkinProgress", winWithSkinProgress});
        DebugConsole::option(
            {"Skins", "LoadEnvironmentAsScene", EnvironmentSelectedSystem::TryToLoadEnvironment});
    }
};

struct SnakeSkinSelectedSystem final : SkinChoiceSystem {
    SnakeSkinSelectedSystem() : SkinChoiceSystem(SkinType::SnakeSkin) {}

    void Execute(Entities) override {
        // Reads the present selection, not the entity that woke the system, so several choices in
        // one batch end in the same final skin.
        const SkinEnum skin = SkinGameService::GetSelectedSnakeSkin();
        for (SnakeController* snake : snakes()) snake->SetSkin(skin, false);
    }
};

struct AccessorySelectedSystem final : SkinChoiceSystem {
    AccessorySelectedSystem() : SkinChoiceSystem(SkinType::Accessory) {}

    void Execute(Entities) override {
        const AccessoryEnum accessory = SkinGameService::GetSelectedAccessory();
        for (SnakeController* snake : snakes()) snake->SetAccessory(accessory);
    }
};

}  // namespace

SkinChoiceSystem::SkinChoiceSystem(const char* type)
    : ReactiveSystem(game(), {GameMatcher::SkinSelected().Added()}), type_(type) {}

// The component is looked for first, because it may be gone again by the time the system runs.
bool SkinChoiceSystem::Filter(GameEntity& choice) {
    return choice.hasSkinSelected() && choice.skinSelected().Type == type_;
}

std::vector<SnakeController*> SkinChoiceSystem::snakes() const {
    std::vector<SnakeController*> all;
    for (const CoilvaneEntity& entity : board().GetEntities(CoilvaneMatcher::Snake())) {
        // An entity can carry the Snake component without a live controller; such a one is
        // skipped, so callers needn't test for null.
        if (SnakeController* snake = entity.snake().SnakeController.get()) all.push_back(snake);
    }
    return all;
}

WardrobeFeature::WardrobeFeature() {
    Add<SkinFeature>();
    Add<SnakeSkinSelectedSystem>();
    Add<AccessorySelectedSystem>();
    Add<EnvironmentSelectedSystem>();
    Add<TriggerRewardedPopupSkinSystem>();
    if (Phone::isDebugBuild()) Add<WardrobeCheats>();
}
