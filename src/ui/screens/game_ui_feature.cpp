/*
 * Creates the sets of blockers that the interface obeys and enters open screens and popups into
 * one of them. When a modal comes or goes, or its ignore flag changes, the system looks at how
 * many still count and blocks or frees the interface in its own name.
 */
#include "ui/screens/game_ui_feature.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/reactive_system.h"
#include "ui/screens/game_ui_view.h"
#include "ui/screens/splash_screen.h"

namespace {

// Screens and popups hide it while one of them is open.
struct GameUiModalStackBlockerSystem final : UnfilteredReactiveSystem<GameEntity> {
    explicit GameUiModalStackBlockerSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.game, {GameMatcher::Modal().AddedOrRemoved(),
                                                   GameMatcher::GameUiIgnoreModal().AddedOrRemoved()}),
          game_(contexts.game),
          blocking_(contexts.game.GetGroup(
              GameMatcher::AllOf(GameMatcher::ModalCategory())
                  .NoneOf(GameMatcher::GameUiIgnoreModal(), GameMatcher::Destroyed()))) {}

    // However many modals are open, they make one blocker, as the system is the only key. With two
    // open, closing one leaves a count of 1 and the interface stays hidden.
    void Trigger() override { blockGameUi(game_, this, blocking_.count() > 0); }

private:
    GameContext& game_;
    const Group<GameEntity>& blocking_;
};

}  // namespace

GameUiFeature::GameUiFeature(Contexts& contexts) {
    using Blockers = std::unordered_set<Identity>;
    contexts.app.SetSplashScreenBlockers(std::make_shared<std::unordered_set<SplashScreenBlockerReason>>());
    // The views and the blocking functions read these sets without checking, so they must exist
    // before either is used.
    contexts.game.SetGameUiBlockers(std::make_shared<Blockers>());
    contexts.game.SetDefaultGameUiBlockers(std::make_shared<Blockers>());
    Add<GameUiModalStackBlockerSystem>(contexts);
}
