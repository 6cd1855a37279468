#include "features/game/start_game.h"

#include "app/framework_loaders.h"
#include "app/game_feature.h"
#include "components/game.h"
#include "engine/scene/template.h"
#include "features/game/coilvane.h"
#include "framework/services/notification_service.h"
#include "ui/modal/modal_service.h"
#include "ui/screens/ui_feature.h"

// The player has seen what the game is, no gift, offer or reward waits to be looked at, and no clock is
// running.
static bool isBetweenLevelsAfterAFew() {
    constexpr std::int32_t LevelsBefore = 5;
    if (!game().hasCompletedLevels() || game().completedLevels().Value < LevelsBefore) return false;
    if (game().isFirstPopUpShown() || ModalService::Instance().HasAnyModalUi()) return false;
    return game().isMainMenu() ||
           (!game().isLevelComplete() && game().hasMovesUsed() && game().movesUsed().Value == 0);
}

void startGame() {
    Contexts::sharedInstance(nullptr);
    auto& features = FeatureService::GetFeatures();
    features.clear();
    features.push_back(std::make_unique<UiFeature>());
    features.push_back(std::make_unique<GameFeature>(Games{std::make_shared<Coilvane>()}));
    features.push_back(std::make_unique<LocalBackendFeature>());
    NotificationService::IsGoodMomentToAsk = &isBetweenLevelsAfterAFew;
    loadScene("Boot");
}
