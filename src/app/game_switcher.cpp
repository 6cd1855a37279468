/*
 * Replaces one game by another while the application keeps running. SwitchGame only leaves a
 * request in the app context; SwitchGameSystem takes it up in a later pass, tears down the game
 * that plays and brings in the next. A game's features live inside the two barriers of the app
 * systems for as long as it plays. Entities made meanwhile are tagged with its name, and by that
 * tag the teardown finds what has to go. startGames must run first, since it adds the switcher and
 * registers the games.
 */
#include "app/game_switcher.h"

#include "app/app_systems.h"
#include "components/app.h"
#include "components/audio.h"
#include "components/config.h"
#include "components/game.h"
#include "components/game_state.h"
#include "components/input.h"
#include "components/tap_to_build.h"
#include "device/debug_console.h"
#include "device/telemetry.h"
#include "ecs/reactive_system.h"
#include "engine/core/asset_library.h"
#include "engine/sound/sound.h"
#include "framework/helpers/object_pool.h"
#include "framework/services/oskeln_service.h"

// Each game becomes an entity that holds its name and a share in it. Switching looks the games up
// by these names, so this must come before the first request is carried out.
void GameSwitcherService::Init(Contexts& contexts, const Games& games) {
    contexts_ = &contexts;
    for (const auto& game : games) contexts.app.CreateEntity().AddGame(game->Name(), game);
}

// The building mode lies over the game, and would stay without it.
void GameSwitcherService::SwitchGame(const std::string& name, Parameters parameters) {
    if (contexts_->tapToBuild.isTapToBuildGameActive())
        throw std::logic_error("The building mode must be left for that");
    // Stored before the request and the event, so that whoever reacts to either finds the new
    // parameters.
    parameters_ = std::move(parameters);
    // The old game is still active after this line. A second request before the switch replaces
    // the first, so the last name wins.
    contexts_->app.ReplaceRequestGameSwitch(name);
    GameSwitched(name);
}

// New entities bear the name of the game that plays.
template <class E>
static void tagNewEntities(AppContext& app, Context<E>& context) {
    // Entities made while no game is active stay untagged and so outlast the games. The cast holds
    // because a context of E creates entities of E.
    context.OnEntityCreated += [&app](IContext&, Entity& entity) {
        if (const AppEntity* playing = app.activeGameEntity()) {
            static_cast<E&>(entity).AddGameTag(playing->game().GameName);
        }
    };
}

// Brings in up to two features; a game may leave out either. Reactive systems are activated before
// the members initialize, so that they notice what these create. Each feature executes once by
// itself before it joins its barrier, and the view feature is complete before the other one
// begins.
static void initializeGame(Contexts& contexts, IGame& game) {
    const auto join = [](const std::shared_ptr<Feature>& systems, Systems& barrier) {
        if (!systems) return;
        systems->CommitChanges();
        systems->ActivateReactiveSystems();
        initializeMembers(*systems);
        systems->Execute();
        barrier.Add(systems);
    };
    join(game.ViewBarrierSystems(), *contexts.app.appSystemsViewBarrier().Value);
    join(game.AfterEventsBarrierSystems(), *contexts.app.appSystemsAfterEventsBarrier().Value);
    contexts.app.appSystems().value->CommitChanges();
}

// The application's own sound outlives its games, whoever played when it was made.
static bool isShared(const AudioEntity& entity) {
    return entity.isMuted() || entity.hasAppAudioSource() || entity.hasGameAudioSource() ||
           entity.hasAudioSourcePool();
}

static void endSounds(AudioContext& audio, const std::string& game) {
    for (AudioEntity& entity : GetEntitiesWithGameTag(audio, game)) {
        if (isShared(entity)) continue;
        // A lent source is switched off and handed back before its entity ends, so that the pool
        // can lend it again to the next game.
        if (entity.hasPooledAudioSource()) {
            const Ref<SoundSource> lent = entity.pooledAudioSource().Value;
            if (lent) lent->object().active(false);
            audio.audioSourcePool().Value->Push(lent);
        }
        entity.Destroy();
    }
}

// Views return to their pools as their entities end, so the pools are emptied before and after.
static void destroyPooledViews(GameContext& game) {
    for (const GameEntity& entity : game.GetEntities(GameMatcher::ObjectPool())) {
        for (const Ref<IView>& view : entity.objectPool().Value->drain()) {
            if (auto* behaviour = dynamic_cast<Behaviour*>(view.object())) behaviour->object().destroy();
        }
    }
}

// The order matters: the game's own teardown runs while its entities still exist, then they are
// marked, and one more full pass lets all systems react. Only after that are its reactive systems
// switched off and its features taken out of the barriers.
static void tearDownGame(Contexts& contexts, IGame& game) {
    const std::string name = game.Name();
    AppSystems& all = *contexts.app.appSystems().value;
    // These shared pointers keep both features alive after the barriers have let go of them, until
    // the game has been reset.
    const std::shared_ptr<Feature> rules = game.ViewBarrierSystems(), last = game.AfterEventsBarrierSystems();
    if (rules) rules->TearDown();
    if (last) last->TearDown();
    destroyPooledViews(contexts.game);

    // Game and state entities are only marked here, so that the pass and the cleanup below can
    // still act on their end. Input and config entities are destroyed outright afterwards.
    for (GameEntity& entity : GetEntitiesWithGameTag(contexts.game, name)) {
        entity.isDestroyed(true);
        entity.isPooled(false);
    }
    for (GameStateEntity& entity : GetEntitiesWithGameTag(contexts.gameState, name)) entity.isDestroyed(true);
    guarded("SwitchGameSystem", [&] { all.Execute(); });  // its rules may miss what they tore down
    all.Cleanup();

    for (InputEntity& entity : GetEntitiesWithGameTag(contexts.input, name)) entity.Destroy();
    for (ConfigEntity& entity : GetEntitiesWithGameTag(contexts.config, name)) entity.Destroy();
    endSounds(contexts.audio, name);
    // Whoever hid its interface has gone with it.
    contexts.game.gameUiBlockers().Value->clear();
    contexts.game.defaultGameUiBlockers().Value->clear();
    if (rules) rules->DeactivateReactiveSystems();
    if (last) last->DeactivateReactiveSystems();
    destroyPooledViews(contexts.game);

    contexts.app.appSystemsViewBarrier().Value->Remove(rules.get());
    contexts.app.appSystemsAfterEventsBarrier().Value->Remove(last.get());
    all.CommitChanges();
    game.Reset();
    // Comes last, when views, sounds and features have let go of their assets, so that more of
    // them count as unused.
    AssetLibrary::forgetUnused();
}

namespace {

struct SwitchGameSystem final : ReactiveSystem<AppEntity>, IInitializeSystem {
    explicit SwitchGameSystem(Contexts& contexts)
        : ReactiveSystem(contexts.app, {AppMatcher::RequestGameSwitch().Added()}), contexts_(contexts) {}

    void Initialize() override {
        // Entities made before this subscription bear no tag from it, and belong to the
        // application.
        tagNewEntities(contexts_.app, contexts_.game);
        tagNewEntities(contexts_.app, contexts_.gameState);
        tagNewEntities(contexts_.app, contexts_.config);
        tagNewEntities(contexts_.app, contexts_.audio);
    }

    bool Filter(AppEntity& entity) override { return entity.hasRequestGameSwitch(); }
    // From A to B, A is torn down and loses its flag, then B gets the flag and is initialized. A
    // request for the game that already plays restarts it. If no entity has the requested name,
    // the old game still ends and none follows.
    void Execute(Entities) override {
        AppContext& app = contexts_.app;
        const std::string name = app.requestGameSwitch().Value;
        // Removed before the teardown, which executes all systems again from inside this one. With
        // the request gone, the filter has nothing to accept in that inner pass.
        app.RemoveRequestGameSwitch();

        if (AppEntity* playing = app.activeGameEntity()) {
            tearDownGame(contexts_, *playing->game().Game);
            // The flag stays on through the teardown, so that anything tagged meanwhile still
            // bears the old game's name.
            playing->isActiveGame(false);
            Telemetry::always(Vendor::Attribution, "game", nullptr);
        }
        // The flag comes first, so that what the game makes while it initializes is its own.
        if (AppEntity* next = GetEntityWithGame(app, name)) {
            next->isActiveGame(true);
            initializeGame(contexts_, *next->game().Game);
            Telemetry::always(Vendor::Attribution, "game", name);
        }
    }

private:
    Contexts& contexts_;
};

}  // namespace

// The other systems have initialized long ago, so the switcher does it by itself.
void startGames(Contexts& contexts, const Games& games) {
    const auto switcher = std::make_shared<SwitchGameSystem>(contexts);
    switcher->Initialize();
    AppSystems& systems = *contexts.app.appSystems().value;
    // Added behind the after-events barrier, so a switch comes after the frame's rules and events.
    systems.Add(switcher).CommitChanges();

    GameSwitcherService::Instance().Init(contexts, games);
    DebugConsole::option({"Game", "Unload", [] { GameSwitcherService::Instance().SwitchGame(""); }});
    for (const auto& game : games) {
        DebugConsole::option({"Game", "Play " + game->Name(),
                              [name = game->Name()] { GameSwitcherService::Instance().SwitchGame(name); }});
    }
    // A single game is requested at once, without SwitchGame and therefore without its event. With
    // any other number nothing is requested here: the application reports itself ready and waits
    // for a call to SwitchGame.
    if (games.size() == 1)
        contexts.app.SetRequestGameSwitch(games.front()->Name());
    else
        GameStateService::Instance().IsGameReady(true);
}
