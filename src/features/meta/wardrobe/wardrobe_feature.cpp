#include "features/meta/wardrobe/wardrobe_feature.h"

#include "components/coilvane.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/meta/wardrobe/environments.h"
#include "features/meta/wardrobe/skin_popups.h"
#include "features/meta/wardrobe/skin_screen.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_feature.h"
#include "features/shared/skins/skin_game_service.h"

WardrobeFeature::WardrobeFeature(Contexts& contexts) {
    Add<SkinFeature>(contexts);
    Add<SnakeSkinSelectedSystem>(contexts);
    Add<AccessorySelectedSystem>(contexts);
    Add<EnvironmentSelectedSystem>(contexts);
    Add<TriggerRewardedPopupSkinSystem>(contexts.game);
    if (Phone::isDebugBuild()) Add<WardrobeCheats>();
}

static void offerSkin() {
    if (GameEntity* skin = TriggerRewardedPopupSkinSystem::skinOfOffer(0))
        TriggerRewardedPopupSkinSystem::offer(*skin);
}

static void winWithSkinProgress() {
    SkinsCheats::lendSkinTo(SkinUnlockType::Progress);
    Configs::Skin->MinLevelForProgressSkin = 0;
    Configs::Coilvane->LevelMovesEnabled = Configs::Coilvane->LevelTimesEnabled = false;
    if (LevelService::IsUndecided()) Contexts::sharedInstance().game.isLevelComplete(true);
}

void WardrobeCheats::Initialize() {
    DebugConsole::option({"Skins", "OpenWardrobe", SkinScreenView::open});
    DebugConsole::option({"Skins", "OfferSkin", offerSkin});
    DebugConsole::option({"Skins", "WinWithSkinProgress", winWithSkinProgress});
    DebugConsole::option(
        {"Skins", "LoadEnvironmentAsScene", EnvironmentSelectedSystem::TryToLoadEnvironment});
}

SkinChoiceSystem::SkinChoiceSystem(Contexts& contexts, const char* type)
    : ReactiveSystem(contexts.game, {GameMatcher::SkinSelected().Added()}),
      contexts_(contexts),
      type_(type) {}

bool SkinChoiceSystem::Filter(GameEntity& choice) {
    return choice.hasSkinSelected() && choice.skinSelected().Type == type_;
}

std::vector<SnakeController*> SkinChoiceSystem::snakes() const {
    std::vector<SnakeController*> all;
    for (const CoilvaneEntity& entity : contexts_.coilvane.GetEntities(CoilvaneMatcher::Snake())) {
        if (SnakeController* snake = entity.snake().SnakeController.get()) all.push_back(snake);
    }
    return all;
}

SnakeSkinSelectedSystem::SnakeSkinSelectedSystem(Contexts& contexts)
    : SkinChoiceSystem(contexts, SkinType::SnakeSkin) {}

void SnakeSkinSelectedSystem::Execute(Entities) {
    const SkinEnum skin = SkinGameService::GetSelectedSnakeSkin();
    for (SnakeController* snake : snakes()) snake->SetSkin(skin, false);
}

AccessorySelectedSystem::AccessorySelectedSystem(Contexts& contexts)
    : SkinChoiceSystem(contexts, SkinType::Accessory) {}

void AccessorySelectedSystem::Execute(Entities) {
    const AccessoryEnum accessory = SkinGameService::GetSelectedAccessory();
    for (SnakeController* snake : snakes()) snake->SetAccessory(accessory);
}
