/*
 * Owns the ten contexts behind a Contexts object, gives access to the shared one, and adds the
 * index that finds challenge levels. Construction creates the contexts, binds the public
 * references to them and then sets up the indexes. The free accessors look up the shared instance
 * on every call, so once it is replaced they lead to the new set, while references taken earlier
 * still point into the old one.
 */
#include "ecs/contexts.h"

#include "components/app.h"
#include "components/audio.h"
#include "components/battle_pass.h"
#include "components/coilvane.h"
#include "components/config.h"
#include "components/game.h"
#include "components/game_state.h"
#include "components/input.h"
#include "components/tap_to_build.h"
#include "components/tap_to_build_tutorial.h"
#include "ecs/entity_index.h"

// Defined here so that the header gets by with the contexts' names. Members are destroyed in
// reverse order, app last.
struct Contexts::All {
    AppContext app;
    AudioContext audio;
    BattlePassContext battlePass;
    ConfigContext config;
    GameContext game;
    GameStateContext gameState;
    InputContext input;
    CoilvaneContext coilvane;
    TapToBuildContext tapToBuild;
    TapToBuildTutorialContext tapToBuildTutorial;
};

Contexts::Contexts()
    : all_(std::make_unique<All>()),
      app(all_->app),
      audio(all_->audio),
      battlePass(all_->battlePass),
      config(all_->config),
      game(all_->game),
      gameState(all_->gameState),
      input(all_->input),
      coilvane(all_->coilvane),
      tapToBuild(all_->tapToBuild),
      tapToBuildTutorial(all_->tapToBuildTutorial) {
    InitializeEntityIndices();
}

// Has to stand where All is complete, since unique_ptr cannot delete it otherwise.
Contexts::~Contexts() = default;

std::array<IContext*, 10> Contexts::allContexts() const {
    return {&app,       &audio, &battlePass, &config,     &game,
            &gameState, &input, &coilvane,   &tapToBuild, &tapToBuildTutorial};
}

void Contexts::Reset() {
    for (IContext* context : allContexts()) context->Reset();
}

// Never freed at the end of the process: the last scene objects still let go of their entities then.
static std::shared_ptr<Contexts>& shared() {
    static auto& contexts = *new std::shared_ptr<Contexts>;
    return contexts;
}

Contexts& Contexts::sharedInstance() {
    // The pointer stays empty until the constructor is done, so nothing the constructor runs may
    // ask for the shared instance: it would start making another.
    if (!shared()) shared() = std::make_shared<Contexts>();
    return *shared();
}

void Contexts::sharedInstance(std::shared_ptr<Contexts> contexts) { shared() = std::move(contexts); }

AppContext& app() { return Contexts::sharedInstance().app; }
AudioContext& audio() { return Contexts::sharedInstance().audio; }
BattlePassContext& battlePass() { return Contexts::sharedInstance().battlePass; }
GameContext& game() { return Contexts::sharedInstance().game; }
GameStateContext& gameState() { return Contexts::sharedInstance().gameState; }
InputContext& input() { return Contexts::sharedInstance().input; }
CoilvaneContext& board() { return Contexts::sharedInstance().coilvane; }
TapToBuildContext& TapToBuild::mode() { return Contexts::sharedInstance().tapToBuild; }
TapToBuildTutorialContext& TapToBuild::tutorial() { return Contexts::sharedInstance().tapToBuildTutorial; }

const Matcher<BattlePassEntity>& Contexts::BattlePassesMatcher() {
    static const auto passes =
        BattlePassMatcher::AllOf(BattlePassMatcher::BattlePass(), BattlePassMatcher::BattlePassConfig())
            .NoneOf(BattlePassMatcher::BattlePassDestroyed());
    return passes;
}

// --- challenge levels, by number and difficulty ---

using ChallengeLevelIndex = PrimaryEntityIndex<GameEntity, std::int32_t>;
static const char* const ChallengeLevelIndexName = "ChallengeLevelPrimaryEntityIndex";

// Level 3 with difficulty 1 gives 3 * 65536 + 1 = 196609. Keys stay distinct while the difficulty
// lies between 0 and 65535; levels above 32767 would overflow.
static std::int32_t challengeKey(std::int32_t level, ChallengeDifficulty difficulty) {
    return std::int32_t(difficulty) + level * 65536;
}

static std::unique_ptr<IEntityIndex> makeChallengeLevelIndex(GameContext& game) {
    // A level flagged as destroyed leaves the group and with it the index, which frees its key for
    // a successor. Two members with the same level and difficulty make the index throw.
    auto& levels =
        game.GetGroup(GameMatcher::AllOf(GameMatcher::ChallengeLevel()).NoneOf(GameMatcher::Destroyed()));
    return std::make_unique<ChallengeLevelIndex>(
        ChallengeLevelIndexName, levels, GameComponentsLookup::ChallengeLevel, [](const IComponent& record) {
            // The index passes the ChallengeLevel record even when another component caused the
            // change, so the cast holds.
            const auto& level = static_cast<const ChallengeLevelComponent&>(record);
            return challengeKey(level.Value, level.Difficulty);
        });
}

GameEntity* GetEntityWithChallengeLevel(GameContext& context, std::int32_t level,
                                        ChallengeDifficulty difficulty) {
    // The cast relies on this name being registered with an index of exactly this type. Without a
    // match the result is null.
    const auto& index =
        static_cast<const ChallengeLevelIndex&>(context.GetEntityIndex(ChallengeLevelIndexName));
    return index.GetEntity(challengeKey(level, difficulty));
}

void Contexts::InitializeEntityIndices() {
    app.InitializeEntityIndices();
    audio.InitializeEntityIndices();
    config.InitializeEntityIndices();
    game.InitializeEntityIndices();
    gameState.InitializeEntityIndices();
    input.InitializeEntityIndices();
    coilvane.InitializeEntityIndices();
    tapToBuild.InitializeEntityIndices();
    game.AddEntityIndex(makeChallengeLevelIndex(game));
}

// Takes the camera from the shared instance, even if this context belongs to another Contexts.
CameraComponent& TapToBuildContext::camera() const { return Contexts::sharedInstance().game.camera(); }
