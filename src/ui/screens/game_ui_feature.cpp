#include "ui/screens/game_ui_feature.h"

#include "components/app.h"
#include "components/game.h"
#include "ui/screens/game_ui_view.h"
#include "ui/screens/splash_screen.h"

GameUiFeature::GameUiFeature(Contexts& contexts) {
    using Blockers = std::unordered_set<Identity>;
    contexts.app.SetSplashScreenBlockers(std::make_shared<std::unordered_set<SplashScreenBlockerReason>>());
    contexts.game.SetGameUiBlockers(std::make_shared<Blockers>());
    contexts.game.SetDefaultGameUiBlockers(std::make_shared<Blockers>());
    Add<GameUiModalStackBlockerSystem>(contexts);
}

GameUiModalStackBlockerSystem::GameUiModalStackBlockerSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::Modal().AddedOrRemoved(),
                                               GameMatcher::GameUiIgnoreModal().AddedOrRemoved()}),
      game_(contexts.game),
      blocking_(
          contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::ModalCategory())
                                     .NoneOf(GameMatcher::GameUiIgnoreModal(), GameMatcher::Destroyed()))) {}

void GameUiModalStackBlockerSystem::Trigger() { blockGameUi(game_, this, blocking_.count() > 0); }
