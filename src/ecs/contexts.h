// The ten contexts of the game, and the way to them for everyone who isn't given them.
//
// This header only names the contexts. Who works with one includes it: "components/game.h".
#pragma once

#include <array>
#include <memory>

#include "components/types.h"
#include "ecs/matcher.h"

class IContext;

class Contexts {
private:
    struct All;
    const std::unique_ptr<All> all_;

public:
    Contexts();
    ~Contexts();

    AppContext& app;
    AudioContext& audio;
    BattlePassContext& battlePass;
    ConfigContext& config;
    GameContext& game;
    GameStateContext& gameState;
    InputContext& input;
    CoilvaneContext& coilvane;
    TapToBuildContext& tapToBuild;
    TapToBuildTutorialContext& tapToBuildTutorial;

    std::array<IContext*, 10> allContexts() const;
    void Reset();

    // Made by the first who asks. Tests put their own in place, or none to begin anew.
    static Contexts& sharedInstance();
    static void sharedInstance(std::shared_ptr<Contexts> contexts);

    // The passes themselves; receipts carry a pass's configuration, too.
    static const Matcher<BattlePassEntity>& BattlePassesMatcher();

private:
    void InitializeEntityIndices();
};

// The shared contexts, for the rules and views of the two games. The framework is given its own.
AppContext& app();
AudioContext& audio();
BattlePassContext& battlePass();
GameContext& game();
GameStateContext& gameState();
InputContext& input();
CoilvaneContext& board();
namespace TapToBuild {
TapToBuildContext& mode();
TapToBuildTutorialContext& tutorial();
}  // namespace TapToBuild

// The index over challenge levels that counts only those not flagged as destroyed.
GameEntity* GetEntityWithChallengeLevel(GameContext& context, std::int32_t level,
                                        ChallengeDifficulty difficulty);
