/*
 * Makes an entity of each configured skin and keeps up to date what follows from owning it. The
 * systems don't call each other but meet in the entities' components: an unlock by level, by time
 * or by a cheat changes SkinUnlocked, and that makes the cost and the unseen markers be worked out
 * again. SkinFeature adds them all, with the one that creates the entities at the head because the
 * others look skins up there.
 */
#include "features/shared/skins/skin_feature.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_reports.h"
#include "features/shared/skins/skin_saves.h"
#include "features/shared/skins/skin_service.h"
#include "monetization/ltv_service.h"

namespace {

struct SkinInitializeSystem final : IInitializeSystem {
    void Initialize() override {
        for (const auto& data : Configs::CoilvaneSkins->GetSkins()) {
            // Ids are how entities are found, so of two skins with the same id the first stays and
            // the later one is only logged.
            if (SkinService::find(data->Id))
                logError("Skins", "Two skins have the id " + data->Id);
            else
                CreateSkinEntity(data);
        }
        // The group is counted when the function is called, so the answer includes skins unlocked
        // since.
        LtvService::Instance().RegisterRetrievingFunction(
            LtvParam::SkinsUnlocked, [] { return game().GetGroup(GameMatcher::SkinUnlocked()).count(); });
    }

private:
    void CreateSkinEntity(const std::shared_ptr<SkinData>& data) {
        // A negative place means that the list doesn't name the skin, which then keeps its own
        // order. The new order is written to the shared data before the component below copies it,
        // so both agree.
        if (const std::int32_t listed = SkinService::GetSkinUnlockOrder(data->Id); listed >= 0)
            data->UnlockOrder = listed;
        GameEntity& skin = game().CreateEntity();
        skin.isSkinInitializing(true);
        skin.AddSkinId(data->Id);
        skin.AddSkinType(data->Type());
        skin.AddSkinData(data);
        skin.AddSkinUnlockType(data->UnlockType);
        skin.AddSkinUnlockOrder(data->UnlockOrder);
        skin.isSkinUnlocked(data->UnlockedByDefault);
        // Skins owned from the start count as seen, so they raise no marker.
        skin.isSkinSeen(data->UnlockedByDefault);
    }
};

struct SkinTimeUnlockSystem final : IExecuteSystem {
    SkinTimeUnlockSystem() : waiting_(game().GetGroup(GameMatcher::SkinUnlockTime())) {}
    void Execute() override {
        const DateTime now = Clock::utcNow();
        for (GameEntity& skin : waiting_.GetEntities()) {
            // The first test keeps a skin whose time has passed from being unlocked again at every
            // execution.
            if (!skin.isSkinUnlocked() && now >= skin.skinUnlockTime().Value) SkinService::unlock(skin);
        }
    }

private:
    Group<GameEntity>& waiting_;
};

// Keeps one entity a type with the cost of its next Money skin.
struct SkinCostSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem {
    SkinCostSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::SkinUnlocked().AddedOrRemoved()}) {}
    // Without this first run there would be no cost until some skin is unlocked.
    void Initialize() override { Trigger(); }

    void Trigger() override {
        for (const std::string& type : SkinService::GetSkinTypes()) {
            // Skins got in other ways don't raise the price. With two Money skins owned, the
            // default settings make the next one 300 + 150 = 450.
            const auto owned =
                std::int32_t(SkinService::GetUnlockedSkins(type, SkinUnlockType::Money).size());
            GameEntity* cost = GetEntityWithSkinCost(game(), type);
            if (!cost) cost = &game().CreateEntity();
            cost->ReplaceSkinCost(type, Configs::Skin->priceWith(owned));
        }
    }
};

// A type has a marker while more of its skins are owned than seen.
struct UnseenSkinsSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem {
    // Both components matter: unlocking can call for a marker, and seeing the skin can end it.
    UnseenSkinsSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::SkinUnlocked().AddedOrRemoved(),
                                            GameMatcher::SkinSeen().AddedOrRemoved()}) {}
    void Initialize() override { Trigger(); }

    void Trigger() override {
        for (const std::string& type : SkinService::GetSkinTypes()) {
            const auto owned =
                SkinService::GetSkins(type, [](const GameEntity& skin) { return skin.isSkinUnlocked(); });
            const auto seen =
                SkinService::GetSkins(type, [](const GameEntity& skin) { return skin.isSkinSeen(); });
            const bool hasUnseen = seen.size() < owned.size();
            GameEntity* marker = GetEntityWithUnseenThemes(game(), type);
            // A marker is made only if there is none and flagged only if there is one, so a type
            // never gets a second from here.
            if (hasUnseen && !marker) game().CreateEntity().AddUnseenThemes(type);
            if (!hasUnseen && marker) marker->isDestroyed(true);
        }
    }
};

void unlockAll(bool areUnlocked) {
    // Sets the flag directly instead of going through SkinService::unlock. Locking takes the
    // default skins away too.
    for (GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) skin.isSkinUnlocked(areUnlocked);
}

void FillProgressionSkin() {
    // Does nothing while no skin progress exists.
    if (game().hasSkinProgress()) game().ReplaceSkinProgress(100);
}

}  // namespace

SkinLevelUnlockSystem::SkinLevelUnlockSystem()
    : UnfilteredReactiveSystem(game(), {GameMatcher::CurrentLevel().Added()}) {}

void SkinLevelUnlockSystem::Trigger() {
    // The completed levels are read once, so all skins are measured against the same number.
    // Equality is enough: an order of 7 opens with the seventh completed level.
    const auto isReached = [completed = LevelService::CompletedLevels()](const GameEntity& skin) {
        return completed >= skin.skinUnlockOrder().Value;
    };
    // The list holds the skins' data, so each entity is looked up by id before it is unlocked.
    for (const auto& skin : SkinService::GetLockedSkins(SkinUnlockType::Level, isReached))
        SkinService::unlock(*SkinService::find(skin->Id));
}

void SkinsCheats::Initialize() {
    DebugConsole::option({"Skins", "UnlockAllSkins", [] { unlockAll(true); }});
    DebugConsole::option({"Skins", "LockAllSkins", [] { unlockAll(false); }});
    DebugConsole::option({"Skins", "FillProgressionSkin", FillProgressionSkin});
}

// Gives a way of unlocking something to hand out by moving the first locked Money skin to it.
// Nothing happens if no Money skin is locked or the way already has a locked skin of its own.
void SkinsCheats::lendSkinTo(SkinUnlockType way) {
    const SkinService::Skins spare = SkinService::GetLockedSkins(SkinUnlockType::Money);
    if (spare.empty() || !SkinService::GetLockedSkins(way).empty()) return;
    spare.front()->UnlockType = way;
    spare.front()->UnlockOrder = 0;
    // The entity has its own copy of the unlock type, so changing the data alone would leave it a
    // Money skin.
    SkinService::find(spare.front()->Id)->ReplaceSkinUnlockType(way);
}

SkinFeature::SkinFeature() {
    // Must stay first: the level, cost and marker systems find nothing before the entities exist.
    Add<SkinInitializeSystem>();
    Add<SkinsUserDataMigrationSystem>();
    Add<SkinsUserDataLoadedSystem>();
    Add<SkinSavesFeature>();
    Add<SkinLevelUnlockSystem>();
    Add<SkinCostSystem>();
    Add<UnseenSkinsSystem>();
    Add<SkinTimeUnlockSystem>();
    Add<TrackSkinSelectedSystem>();
    Add<TrackSkinUnlockedSystem>();
    // The cheats are added in debug builds only, so other builds don't register their console
    // options here.
    if (Phone::isDebugBuild()) Add<SkinsCheats>();
}
