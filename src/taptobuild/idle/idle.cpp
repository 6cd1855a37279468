#include "taptobuild/idle/idle.h"

#include "framework/services/taptic_feedback_service.h"
#include "framework/text/localization.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/chances.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/floating_texts.h"
#include "ui/views/effects.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static const std::string IdleUi = "IdleUi";

const IdleObjectConfig* findIdle(TapToBuildContext& game, const std::string& objectId) {
    const auto found = game.idleMap().Value->find(objectId);
    return found == game.idleMap().Value->end() ? nullptr : found->second.get();
}

const IdleObjectConfig& idleOf(TapToBuildContext& game, const TapToBuildEntity& building) {
    return *game.idleMap().Value->at(building.objectId().Value);
}

static const IdleObjectLevelConfig& levelOf(TapToBuildContext& game, const TapToBuildEntity& building) {
    return idleOf(game, building).GetLevel(building.idleTimer().Level);
}

BigInteger idleReward(TapToBuildContext& game, const TapToBuildEntity& building) {
    const float multiplier = game.hasLoadedBoard()
                                 ? boostedIncomeMultiplier(game, loadedBoard(game).Idle.IdleRewardMultiplier)
                                 : 1;
    return Multiply(AsBigInt(levelOf(game, building).Reward), multiplier);
}

BigInteger idleUpgradeCost(TapToBuildContext& game, const TapToBuildEntity& building) {
    const float multiplier = game.hasLoadedBoard() ? loadedBoard(game).Idle.IdleCostMultiplier : 1;
    return Multiply(AsBigInt(levelOf(game, building).Cost), multiplier);
}

static void setTimer(TapToBuildContext& game, TapToBuildEntity& building, std::int64_t start, int level) {
    float interval = float(idleOf(game, building).GetLevel(level).Interval);
    if (game.hasActivateIdleSpeedBoost())
        interval -= Configs::TapToBuildRewardedVideos->IdleSpeedUpAmount * interval;
    building.ReplaceIdleTimer(start, start + std::int64_t(interval), level);
}

void startInterval(TapToBuildContext& game, TapToBuildEntity& building, int level) {
    setTimer(game, building, TotalSeconds(), level);
}

static void payOut(Contexts& contexts, TapToBuildEntity& building) {
    TapToBuildContext& game = contexts.tapToBuild;
    startInterval(game, building, building.idleTimer().Level);
    ReceiveCurrency(game, TapToBuildCurrencyType::SoftCurrency, "end_of_chain_building",
                    configOf(game, building).Type, idleReward(game, building));
    AnimateSoftCurrency(game, 0);
    building.showAnimatedActivation(true);
    const std::string& effect = Configs::TapToBuildEffects->IdleCollectEffect;
    if (!effect.empty() && !building.isObscured())
        ::CreateEffect(contexts.game, effect, {.position = building.tapToBuildPosition3().Value});
}

// A board that isn't saved would pay the same interval again.
void collectDueBuildings(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    if (!game.hasLoadedBoard() || !game.isSaveSystemEnabled()) return;
    for (TapToBuildEntity& building : game.GetEntities(M::IdleTimer())) {
        if (!building.isDestroyed() && building.idleTimer().NextCollectable <= TotalSeconds())
            payOut(contexts, building);
    }
}

bool refuseToGiveUp(Contexts& contexts, const TapToBuildEntity& object) {
    static const auto lasting = M::IdleTimer().NoneOf(M::UnsavedObject(), M::Dupe(), M::Destroyed());
    if (!lasting.Matches(object) || contexts.tapToBuild.GetGroup(lasting).count() > 1) return false;
    ShowFloatingText(contexts, Localization::find("TapToBuild.Idle.LastBuilding"), true);
    return true;
}

class LoadIdleUserDataSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                     public IInitializeSystem {
public:
    explicit LoadIdleUserDataSystem(TapToBuildContext& game)
        : UnfilteredReactiveSystem(game, {M::LoadedBoard().Added()}), game_(game) {}

    void Initialize() override {
        auto byId = std::make_shared<std::map<std::string, std::shared_ptr<IdleObjectConfig>>>();
        for (const IdleObjectConfig& idle : Configs::TapToBuildBoardObject->IdleObjects)
            byId->emplace(idle.ObjectId, std::make_shared<IdleObjectConfig>(idle));
        game_.ReplaceIdleMap(byId);
    }

protected:
    void Trigger() override {
        if (!game_.hasLoadedBoard()) return;
        std::unordered_map<Vector2Int, IdleObjectSaveData> stored;
        for (const IdleObjectSaveData& entry :
             SaveGameService::LoadIdleSaveData(loadedBoard(game_)).IdleObjects)
            stored[entry.Position] = entry;
        for (TapToBuildEntity& object : game_.GetEntities(M::AllOf(M::ObjectId(), M::BoardPosition()))) {
            if (!findIdle(game_, object.objectId().Value)) continue;
            const auto entry = stored.find(object.boardPosition().Value);
            if (entry == stored.end())
                startInterval(game_, object, 0);
            else
                restore(object, entry->second);
        }
    }

private:
    // An interval that begins in the future, by a clock that was set back since, begins now.
    void restore(TapToBuildEntity& building, const IdleObjectSaveData& saved) {
        setTimer(game_, building, std::min(saved.LastCollected, TotalSeconds()), std::max(saved.Level, 0));
    }

    TapToBuildContext& game_;
};

class SaveIdleSystem final : public SavingSystem {
public:
    explicit SaveIdleSystem(TapToBuildContext& game)
        : SavingSystem(game, {M::AllOf(M::IdleTimer(), M::BoardPosition()).AddedOrRemoved()}), game_(game) {}

protected:
    void Trigger() override {
        if (!game_.isSaveSystemEnabled() || !game_.hasLoadedBoard()) return;
        storeRecord(loadedBoard(game_).IdleSaveKey(), SaveGameService::GetIdleSaveData(game_));
    }

private:
    TapToBuildContext& game_;
};

class AssignIdlePropertyOnEvolutionSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit AssignIdlePropertyOnEvolutionSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {M::ObjectId().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& object) override {
        return object.hasObjectId() && !object.hasIdleTimer() && findIdle(game_, object.objectId().Value);
    }
    void Execute(Entities buildings) override {
        if (!isOnWorldBoard(game_)) return;
        for (TapToBuildEntity& building : buildings) startInterval(game_, building, 0);
    }

private:
    TapToBuildContext& game_;
};

// A building under clouds has no view to carry a panel; it gets one when they lift.
class AssignIdleUiSystem final : public ReactiveSystem<TapToBuildEntity>, public IInitializeSystem {
public:
    explicit AssignIdleUiSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {M::IdleTimer().NoneOf(M::Obscured(), M::Dupe()).Added()}),
          contexts_(contexts) {}
    void Initialize() override { InitializeContextUiPool(contexts_, IdleUi); }

protected:
    bool Filter(TapToBuildEntity& building) override {
        return building.hasIdleTimer() && !building.isObscured() && !building.hasDupe() &&
               !building.isDestroyed() && !showsContextUi(building, IdleUi);
    }
    void Execute(Entities buildings) override {
        if (!isOnWorldBoard(contexts_.tapToBuild)) return;
        for (TapToBuildEntity& building : buildings) CreateContextUi(contexts_, IdleUi, building);
    }

private:
    Contexts& contexts_;
};

class CollectIdleSystem final : public IExecuteSystem {
public:
    explicit CollectIdleSystem(Contexts& contexts) : contexts_(contexts) {}

    void Execute() override {
        constexpr double CheckInterval = 0.5;
        if (Clock::monotonicSeconds() - lastCheck_ <= CheckInterval) return;
        lastCheck_ = Clock::monotonicSeconds();
        collectDueBuildings(contexts_);
    }

private:
    Contexts& contexts_;
    double lastCheck_ = 0;
};

// The interval that is running keeps its length.
class IdleUpgradeSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit IdleUpgradeSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {M::RequestIdleUpgrade().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& building) override {
        return building.isRequestIdleUpgrade() && building.hasIdleTimer() && !building.isDestroyed();
    }
    void Execute(Entities buildings) override {
        for (TapToBuildEntity& building : buildings) upgrade(building);
    }

private:
    void upgrade(TapToBuildEntity& building) {
        const IdleTimerComponent& timer = building.idleTimer();
        const int level = timer.Level;
        const std::string& type = configOf(game_, building).Type;
        if (idleOf(game_, building).isLast(level)) return;
        if (!tryPay(game_, {TapToBuildCurrencyType::SoftCurrency, idleUpgradeCost(game_, building),
                            "idle_upgrade", format("{0}_{1}", type, level)}))
            return;
        building.ReplaceIdleTimer(timer.Value, timer.NextCollectable, level + 1);
        if (levelOf(game_, building).Star) rewardStar(building, format("{0}_{1}", type, level + 1));
        TrackBuildingUpgrade(type, level + 1);
    }

    void rewardStar(const TapToBuildEntity& building, const std::string& details) {
        const int reward = Configs::TapToBuild->IdleUpgradeHcReward;
        ReceiveCurrency(game_, TapToBuildCurrencyType::HardCurrency, "idle_upgrade", details, reward);
        AnimateHardCurrency(game_, reward, pixelOf(building));
        playSound(Configs::TapToBuildEffects->IdleUpgradeAudio);
        TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
    }

    TapToBuildContext& game_;
};

IdleFeature::IdleFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<LoadIdleUserDataSystem>(game);
    Add<SaveIdleSystem>(game);
    Add<AssignIdlePropertyOnEvolutionSystem>(game);
    Add<AssignIdleUiSystem>(contexts);
    Add<CollectIdleSystem>(contexts);
    Add<IdleUpgradeSystem>(game);
}

}  // namespace TapToBuild
