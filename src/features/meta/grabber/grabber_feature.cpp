/*
 * Runs the loop from one level to the next. A request entity makes StartGrabberSystem clear the
 * old level, load a template and build the level with its player. The touch systems then change
 * what the hand meets, and when no gem is left, LevelCompleteCheckSystem raises the stored count
 * and puts in the next request. The flags for an active and a completed level keep the clearing of
 * an old level from counting as a win.
 */
#include "features/meta/grabber/grabber_feature.h"

#include "components/app.h"
#include "device/debug_console.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "features/flow/level/level_cheats.h"
#include "features/meta/grabber/grabber_data.h"
#include "features/meta/grabber/grabber_rules.h"
#include "features/meta/grabber/grabber_service.h"
#include "ui/views/zunder_view.h"

namespace Grabber {

namespace {

constexpr Vector3 FigurePlace{0, -4.5f, 0};

void requestLevel() { game().CreateEntity().isStartGrabberRequest(true); }

void completeLevel() {
    GrabberGameData& data = GrabberGameData::current();
    // The count stops at the largest value instead of overflowing: there min gives one less, and
    // adding 1 gives the same value again. It is raised before the request because the next level
    // is chosen from it.
    data.GrabberLevel(std::min(data.GrabberLevel(), std::numeric_limits<std::int32_t>::max() - 1) + 1);
    requestLevel();
}

struct InitGrabberSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        DataManager& manager = *app().dataManager().Value;
        // Both must be tracked before current() is used, which happens just below.
        manager.AddDataToTrack(std::make_shared<GrabberGameData>());
        manager.AddDataToTrack(std::make_shared<GrabberLevelData>());
        // A negative count would pass ConvertIndex as a first-round level and index Levels before
        // its start.
        if (GrabberGameData& data = GrabberGameData::current(); data.GrabberLevel() < 0) {
            logWarning("Grabber", "The stored level " + toText(data.GrabberLevel()) + " makes no sense");
            data.GrabberLevel(0);
        }
        addSnakeGameOption({"Grabber", "StartGrabber", [] { GrabberService::Instance().Start(); }});
        DebugConsole::option({"Grabber", "StopGrabber", [] { GrabberService::Instance().Stop(); }});
        DebugConsole::option({"Grabber", "SkipGrabberLevel", completeLevel});
    }

    void TearDown() override { GrabberService::Instance().Stop(); }
};

struct LevelCompleteCheckSystem final : ReactiveSystem<GameEntity> {
    LevelCompleteCheckSystem() : ReactiveSystem(game(), {GameMatcher::Target().Removed()}) {}

    // A gem that went with its level wasn't brought home.
    bool Filter(GameEntity& gem) override {
        // A gem whose entity is gone is no longer enabled. The last condition stops a second win
        // until the next level has been built.
        return gem.isEnabled() && game().isGrabberLevelActive() && !game().isGrabberLevelComplete();
    }

    void Execute(Entities) override {
        // One gem not yet marked as destroyed is enough to keep the level going.
        for (const GameEntity& gem : game().GetEntities(GameMatcher::Target())) {
            if (!gem.isDestroyed()) return;
        }
        game().isGrabberLevelComplete(true);
        completeLevel();
    }
};

struct StartGrabberSystem final : ReactiveSystem<GameEntity> {
    StartGrabberSystem() : ReactiveSystem(game(), {GameMatcher::StartGrabberRequest().Added()}) {}
    // The loading coroutine uses this system's members after its waits, so it has to be stopped
    // before they go.
    ~StartGrabberSystem() override { loading_.cancel(); }

    // Several requests in one batch start a single load.
    void Execute(Entities) override { CreateLevel(GrabberGameData::current().GrabberLevel()); }

private:
    Task<> CreateLevel(std::int32_t level) {
        // Comes before CleanUp, so the gems removed there don't pass the completion filter.
        game().isGrabberLevelActive(false);
        const std::int32_t position = ConvertIndex(level);
        // A copy, because it is needed again after the wait.
        const std::string address = Configs::GrabberLevelProgression->Levels[position].LevelRef.address();
        GrabberService::CleanUp();
        loading_.cancel();
        // The local copy keeps this call's own token after a newer request has replaced loading_.
        // The older call then sees its cancellation and builds nothing. The link to the service's
        // visit lets that end the load too.
        const Cancellation loading = loading_ = Cancellation::linked(GrabberService::Instance().visit());

        co_await Wait::seconds(0.01f, loading);  // the old level goes first
        if (loading.isCancelled()) co_return;
        AssetLoad load = Addressables::load<Template>(address);
        co_await load.task();
        // Nobody will use the template any more, so the load is given back; no member may be
        // touched here, as the system may be gone.
        if (loading.isCancelled()) co_return load.release();
        build(load.result<Template>(), position);
    }

    // The levels come once in their order, and from then on in one shuffled round.
    std::int32_t ConvertIndex(std::int32_t currentLevel) {
        const ScriptableGrabberLevelProgressionConfig& config = *Configs::GrabberLevelProgression;
        const auto count = std::int32_t(config.Levels.size());
        if (count == 0) throw std::runtime_error("The grabber has no levels");
        // With 5 levels, counts 0 to 4 are used as positions directly.
        if (currentLevel < count) return currentLevel;
        // Shuffled once and kept, so the order stays the same while this system lives; it isn't
        // stored.
        if (shuffledRepeatLevels_.empty()) {
            std::vector<std::int32_t> all;
            for (std::int32_t position = 0; position < count; ++position) all.push_back(position);
            shuffledRepeatLevels_ = all;
            for (const std::int32_t number : config.DontRepeatLevels)
                std::erase(shuffledRepeatLevels_, number - 1);
            // If every level was left out, all of them are used, which also keeps the division
            // below from meeting a zero.
            if (shuffledRepeatLevels_.empty()) shuffledRepeatLevels_ = all;
            Random::global().shuffle(shuffledRepeatLevels_);
        }
        // With 5 levels of which one is left out, counts 5 to 8 take the 4 shuffled ones, and 9
        // starts over with the first.
        return shuffledRepeatLevels_[std::size_t(currentLevel - count) % shuffledRepeatLevels_.size()];
    }

    void build(const TemplateOf<ZunderView>& asset, std::int32_t position) {
        ZunderView& view = asset.instantiate({}, {});
        GameEntity& level = createLevelEntity();
        view.Link(Contexts::sharedInstance(), level);
        level.AddView(&view);

        GameEntity& player = createLevelEntity();
        player.AddAssetReference(GrabberAddressableAssetsCatalog::current().GrabberRef, true);
        // GrabberView::Link reads this position, so the entity needs it before its view is linked.
        player.AddPosition3(FigurePlace);
        player.isPlayer(true);

        GrabberLevelData::current().Reset();
        // The old level may have gone during a pull-back; the flag would block drags and pull in
        // the new arm.
        game().isHandAnimating(false);
        game().isGrabberLevelActive(true);
        game().isGrabberLevelComplete(false);
        game().ReplaceGrabberLevel(position);
    }

    Cancellation loading_;
    std::vector<std::int32_t> shuffledRepeatLevels_;
};

}  // namespace

// CoinPickUpSystem and StartGrabberSystem read the data that InitGrabberSystem registers, so they
// can't do without it.
GrabberGameplay::GrabberGameplay() {
    Add<InitGrabberSystem>();
    Add<LevelCompleteCheckSystem>();
    Add<BombInteractionSystem>();
    Add<BrickInteractionSystem>();
    Add<CoinPickUpSystem>();
    Add<FollowSystem>();
    Add<GrabSystem>();
    Add<MovingObstacleActivationSystem>();
    Add<LockActivationSystem>();
    Add<LaserSystem>();
    Add<EnemyActivationSystem>();
    Add<StartGrabberSystem>();
}

}  // namespace Grabber
