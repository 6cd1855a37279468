/*
 * Pays soft currency for each building whose timer has run out. A timer holds its start, the
 * second at which it is due and the building's level; it is set when a board loads, a building
 * appears, a payment is made or an upgrade is bought. The map from object id to idle config is
 * built at initialization and shared through the mode, so no building may be looked up before
 * that. Saving and panels react to the timer component rather than being called, so changes have
 * to go through ReplaceIdleTimer.
 */
#include "taptobuild/idle/idle.h"

#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/chances.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr const char* IdleUi = "IdleUi";

// Null means that the object is no idle building, which is how the systems below sort board
// objects. The pointer leads into the shared map and isn't the caller's to free.
const IdleObjectConfig* findIdle(const std::string& objectId) {
    const auto found = mode().idleMap().Value->find(objectId);
    return found == mode().idleMap().Value->end() ? nullptr : found->second.get();
}

const IdleObjectConfig& idleOf(const TapToBuildEntity& building) {
    // The lookup throws for an id that isn't in the map, so ask findIdle first where the object
    // may be of another kind.
    return *mode().idleMap().Value->at(building.objectId().Value);
}

static const IdleObjectLevelConfig& levelOf(const TapToBuildEntity& building) {
    return idleOf(building).GetLevel(building.idleTimer().Level);
}

BigInteger idleReward(const TapToBuildEntity& building) {
    const float multiplier =
        mode().hasLoadedBoard() ? boostedIncomeMultiplier(loadedBoard().Idle.IdleRewardMultiplier) : 1;
    return Multiply(AsBigInt(levelOf(building).Reward), multiplier);
}

BigInteger idleUpgradeCost(const TapToBuildEntity& building) {
    // The cost comes from the row of the level the building has now: row 0 holds the price of
    // going from level 0 to 1.
    const float multiplier = mode().hasLoadedBoard() ? loadedBoard().Idle.IdleCostMultiplier : 1;
    return Multiply(AsBigInt(levelOf(building).Cost), multiplier);
}

static void setTimer(TapToBuildEntity& building, std::int64_t start, int level) {
    // The speed-up is a share taken off the interval, and the cast drops the fraction: 10 seconds
    // with an amount of 0.25 become 7.5 and then 7. It counts only at this moment, so a boost that
    // starts or ends later leaves a running timer alone.
    float interval = float(idleOf(building).GetLevel(level).Interval);
    if (mode().hasActivateIdleSpeedBoost())
        interval -= Configs::TapToBuildRewardedVideos->IdleSpeedUpAmount * interval;
    building.ReplaceIdleTimer(start, start + std::int64_t(interval), level);
}

void startInterval(TapToBuildEntity& building, int level) { setTimer(building, TotalSeconds(), level); }

static void payOut(TapToBuildEntity& building) {
    startInterval(building, building.idleTimer().Level);
    ReceiveCurrency(TapToBuildCurrencyType::SoftCurrency, "end_of_chain_building", configOf(building).Type,
                    idleReward(building));
    AnimateSoftCurrency(0);
    building.showAnimatedActivation(true);
    const std::string& effect = Configs::TapToBuildEffects->IdleCollectEffect;
    if (!effect.empty() && !building.isObscured())
        CreateEffect(effect, {.position = building.tapToBuildPosition3().Value});
}

// A board that isn't saved would pay the same interval again.
void collectDueBuildings() {
    if (!mode().hasLoadedBoard() || !mode().isSaveSystemEnabled()) return;
    for (TapToBuildEntity& building : mode().GetEntities(M::IdleTimer())) {
        if (!building.isDestroyed() && building.idleTimer().NextCollectable <= TotalSeconds())
            payOut(building);
    }
}

bool isLastBuilding(const TapToBuildEntity& object) {
    static const auto lasting = M::IdleTimer().NoneOf(M::UnsavedObject(), M::Dupe(), M::Destroyed());
    // The object has to match too, so the answer is false for a dupe or a destroyed building even
    // when one real building is left.
    return lasting.Matches(object) && mode().GetGroup(lasting).count() == 1;
}

namespace {

struct LoadIdleUserDataSystem final : UnfilteredReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    LoadIdleUserDataSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Initialize() override {
        auto byId = std::make_shared<std::map<std::string, std::shared_ptr<IdleObjectConfig>>>();
        for (const IdleObjectConfig& idle : Configs::TapToBuildBoardObject->IdleObjects)
            byId->emplace(idle.ObjectId, std::make_shared<IdleObjectConfig>(idle));
        mode().ReplaceIdleMap(byId);
    }

    void Trigger() override {
        if (!mode().hasLoadedBoard()) return;
        // Saved entries are matched to objects by cell; of two entries for one cell the later
        // wins.
        std::unordered_map<Vector2Int, IdleObjectSaveData> stored;
        for (const IdleObjectSaveData& entry : SaveGameService::loadIdleSaveData(loadedBoard()).IdleObjects)
            stored[entry.Position] = entry;
        for (TapToBuildEntity& object : mode().GetEntities(M::AllOf(M::ObjectId(), M::BoardPosition()))) {
            if (!findIdle(object.objectId().Value)) continue;
            const auto entry = stored.find(object.boardPosition().Value);
            if (entry == stored.end())
                startInterval(object, 0);
            else
                restore(object, entry->second);
        }
    }

private:
    // An interval that begins in the future, by a clock that was set back since, begins now.
    void restore(TapToBuildEntity& building, const IdleObjectSaveData& saved) {
        // A long absence leaves the due time in the past: last collected at 1000 with an interval
        // of 10 makes it due at 1010, so at 5000 it pays once and is next due at 5010. A negative
        // saved level counts as 0.
        setTimer(building, std::min(saved.LastCollected, TotalSeconds()), std::max(saved.Level, 0));
    }
};

struct SaveIdleSystem final : SavingSystem {
    SaveIdleSystem() : SavingSystem({M::AllOf(M::IdleTimer(), M::BoardPosition()).AddedOrRemoved()}) {}

    void Trigger() override {
        // The key belongs to the loaded board, so without one there is nowhere to write.
        if (!mode().isSaveSystemEnabled() || !mode().hasLoadedBoard()) return;
        storeRecord(loadedBoard().IdleSaveKey(), SaveGameService::GetIdleSaveData());
    }
};

struct AssignIdlePropertyOnEvolutionSystem final : ReactiveSystem<TapToBuildEntity> {
    AssignIdlePropertyOnEvolutionSystem() : ReactiveSystem(mode(), {M::ObjectId().Added()}) {}

    bool Filter(TapToBuildEntity& object) override {
        // A building that has a timer already is passed over, or a level restored from the save
        // would fall back to 0.
        return object.hasObjectId() && !object.hasIdleTimer() && findIdle(object.objectId().Value);
    }
    void Execute(Entities buildings) override {
        if (!isOnWorldBoard()) return;
        for (TapToBuildEntity& building : buildings) startInterval(building, 0);
    }
};

// A building under clouds has no view to carry a panel; it gets one when they lift.
struct AssignIdleUiSystem final : ReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    AssignIdleUiSystem()
        : ReactiveSystem(mode(), {M::IdleTimer().NoneOf(M::Obscured(), M::Dupe()).Added()}) {}
    void Initialize() override { InitializeContextUiPool(IdleUi); }

    bool Filter(TapToBuildEntity& building) override {
        // The test with showsContextUi keeps a building from getting a second panel when it enters
        // the group again.
        return ReactiveSystem::Filter(building) && !building.isDestroyed() &&
               !showsContextUi(building, IdleUi);
    }
    void Execute(Entities buildings) override {
        if (!isOnWorldBoard()) return;
        for (TapToBuildEntity& building : buildings) CreateContextUi(IdleUi, building);
    }
};

struct CollectIdleSystem final : IExecuteSystem {
    void Execute() override {
        constexpr double CheckInterval = 0.5;
        // The pace is kept by the monotonic clock, which a change of the device's time doesn't
        // touch, while due times are compared with TotalSeconds. After a check at 10.0 a call at
        // 10.5 is still skipped.
        if (Clock::monotonicSeconds() - lastCheck_ <= CheckInterval) return;
        lastCheck_ = Clock::monotonicSeconds();
        collectDueBuildings();
    }

private:
    double lastCheck_ = 0;
};

// The interval that is running keeps its length.
struct IdleUpgradeSystem final : ReactiveSystem<TapToBuildEntity> {
    IdleUpgradeSystem() : ReactiveSystem(mode(), {M::RequestIdleUpgrade().Added()}) {}

    bool Filter(TapToBuildEntity& building) override {
        return building.isRequestIdleUpgrade() && building.hasIdleTimer() && !building.isDestroyed();
    }
    void Execute(Entities buildings) override {
        for (TapToBuildEntity& building : buildings) upgrade(building);
    }

private:
    void upgrade(TapToBuildEntity& building) {
        const IdleTimerComponent& timer = building.idleTimer();
        // Copied, because the timer is replaced before the level is last used.
        const int level = timer.Level;
        const std::string& type = configOf(building).Type;
        if (idleOf(building).isLast(level)) return;
        // Comes after the test for the last level, so that nobody is charged where there is no
        // next one; a failed payment leaves the building as it was.
        if (!tryPay({TapToBuildCurrencyType::SoftCurrency, idleUpgradeCost(building), "idle_upgrade",
                     format("{0}_{1}", type, level)}))
            return;
        // Start and due time stay, but idleReward reads the level at the payout, so an upgrade in
        // mid-interval already earns the new level's reward when this interval ends.
        building.ReplaceIdleTimer(timer.Value, timer.NextCollectable, level + 1);
        if (levelOf(building).Star) rewardStar(building, format("{0}_{1}", type, level + 1));
        TrackBuildingUpgrade(type, level + 1);
    }

    void rewardStar(const TapToBuildEntity& building, const std::string& details) {
        const int reward = Configs::TapToBuild->IdleUpgradeHcReward;
        ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, "idle_upgrade", details, reward);
        AnimateHardCurrency(reward, pixelOf(building));
        playSound(Configs::TapToBuildEffects->IdleUpgradeAudio);
        TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
    }
};

}  // namespace

IdleFeature::IdleFeature() {
    // Its Initialize builds the map in which the other systems look buildings up, so it is added
    // first.
    Add<LoadIdleUserDataSystem>();
    Add<SaveIdleSystem>();
    Add<AssignIdlePropertyOnEvolutionSystem>();
    Add<AssignIdleUiSystem>();
    Add<CollectIdleSystem>();
    Add<IdleUpgradeSystem>();
}

}  // namespace TapToBuild
