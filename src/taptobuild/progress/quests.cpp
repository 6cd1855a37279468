#include "taptobuild/progress/quests.h"

#include "components/game.h"
#include "components/input.h"
#include "engine/render/camera.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/camps/camp_views.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
using Ids = std::vector<std::string>;
static const std::string OrderPanel = "BeaconUi";

TapToBuildEntity* orderOfLoadedBoard(TapToBuildContext& game) {
    return game.hasLoadedBoard() ? GetEntityWithBeaconOrder(game, loadedBoard(game).QuestOrderSaveKey())
                                 : nullptr;
}

TapToBuildEntity* findBeacon(TapToBuildContext& game) {
    if (!game.hasLoadedBoard()) return nullptr;
    for (TapToBuildEntity& beacon : GetEntitiesWithObjectId(game, loadedBoard(game).Quest.TargetId)) {
        if (!beacon.isDestroyed()) return &beacon;
    }
    return nullptr;
}

void setOrderStatus(TapToBuildEntity& order, OrderStatus status) {
    order.ReplaceBeaconOrder(order.beaconOrder().SaveKey, status, order.beaconOrder().CompletedIds);
}

void storeOrder(const TapToBuildEntity& order) {
    OrderData data;
    data.Status = order.beaconOrder().Status;
    data.Completed = *order.beaconOrder().CompletedIds;
    storeRecord(order.beaconOrder().SaveKey, data);
}

// In the order's own sequence; an id that it asks for twice takes two objects.
static Ids matchedIds(TapToBuildContext& game) {
    Ids matched;
    for (const std::string& id : loadedBoard(game).Quest.Order) {
        int standing = 0;
        for (const TapToBuildEntity& object : GetEntitiesWithObjectId(game, id))
            standing += !object.isDestroyed();
        if (std::ranges::count(matched, id) < standing) matched.push_back(id);
    }
    return matched;
}

// The panel opens for the first object and for the last.
static void reevaluateOrder(TapToBuildContext& game) {
    TapToBuildEntity* order = orderOfLoadedBoard(game);
    if (!order || order->beaconOrder().Status != OrderStatus::Active) return;
    const auto matched = std::make_shared<Ids>(matchedIds(game));
    const auto before = order->beaconOrder().CompletedIds;
    const bool isComplete = matched->size() == loadedBoard(game).Quest.Order.size();
    if (*matched == *before && !isComplete) return;
    order->ReplaceBeaconOrder(order->beaconOrder().SaveKey,
                              isComplete ? OrderStatus::Completed : OrderStatus::Active, matched);
    TapToBuildEntity* beacon = findBeacon(game);
    if (beacon && (isComplete || (matched->size() == 1 && before->size() != 1)))
        beacon->isActivatedBoardObject(true);
}

class InitializeBeaconOrdersSystem final : public IInitializeSystem {
public:
    explicit InitializeBeaconOrdersSystem(Contexts& contexts) : contexts_(contexts) {}

    void Initialize() override {
        InitializeContextUiPool(contexts_, OrderPanel);
        for (const auto& world : Configs::TapToBuildWorld->Worlds) {
            for (const auto& board : world->Sequence) load(board->QuestOrderSaveKey());
        }
    }

private:
    void load(const std::string& key) {
        OrderData data = loadRecord<OrderData>(key).value_or(OrderData());
        if (data.Status < OrderStatus::Inactive || data.Status > OrderStatus::Collected) {
            logWarning("TapToBuild", "The order under " + key + " has no known status");
            data = {};
        }
        contexts_.tapToBuild.CreateEntity().AddBeaconOrder(key, data.Status,
                                                           std::make_shared<Ids>(data.Completed));
    }

    Contexts& contexts_;
};

class UpdateBeaconOrderSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit UpdateBeaconOrderSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::ObjectId().NoneOf(M::Destroyed()).Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override { reevaluateOrder(game_); }

private:
    TapToBuildContext& game_;
};

// The panel stays shut until the order is active.
class AssignBeaconUiSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit AssignBeaconUiSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::LockedAreaMap().Added()}), contexts_(contexts) {}

protected:
    void Trigger() override {
        TapToBuildEntity* beacon = findBeacon(contexts_.tapToBuild);
        if (beacon && !beacon->isObscured() && !beacon->hasContextUi())
            CreateContextUi(contexts_, OrderPanel, *beacon);
    }

private:
    Contexts& contexts_;
};

// The beacon comes down to where the player works, and the view goes with it.
class ActivateBeaconOrderSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit ActivateBeaconOrderSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::RequestBaeconOrder().Added()}),
          contexts_(contexts),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        constexpr Vector2Int Home{2, 2};
        constexpr float Delay = 0.3f, Seconds = 1;
        for (TapToBuildEntity& request : game_.GetEntities(M::RequestBaeconOrder()))
            request.isDestroyed(true);
        TapToBuildEntity *order = orderOfLoadedBoard(game_), *beacon = findBeacon(game_);
        if (!order || !beacon || order->beaconOrder().Status != OrderStatus::Inactive) return;
        setOrderStatus(*order, OrderStatus::Active);
        TweenService::Move(game_, *beacon, Home, Seconds, [this, beacon] { arrive(*beacon); }).delay(Delay);
        const auto scroll = [this](float height) { game_.ReplaceCameraScroll(height); };
        whileOpen().keep(Tween::value(nullptr, game_.cameraScroll().Value, 0, Seconds, scroll).delay(Delay));
    }

private:
    void arrive(TapToBuildEntity& beacon) {
        beacon.isDroppedBoardObject(true);
        beacon.showAnimatedActivation(true);
        beacon.isActivatedBoardObject(true);
        contexts_.input.ReplaceTapToBuildInputState(InputState::All);
        reevaluateOrder(game_);
    }

    Contexts& contexts_;
    TapToBuildContext& game_;
};

class BeaconOrderUserDataSystem final : public ReactiveSystem<TapToBuildEntity>, public ITearDownSystem {
public:
    explicit BeaconOrderUserDataSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {M::BeaconOrder().Added()}) {}

    void TearDown() override { FilteringSystem::Execute(); }

protected:
    bool Filter(TapToBuildEntity& order) override { return order.hasBeaconOrder(); }
    void Execute(Entities orders) override {
        for (const TapToBuildEntity& order : orders) storeOrder(order);
    }
};

// Without experts, a finished board's beacon flies off to become a camp.
class CollectBeaconOrderSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit CollectBeaconOrderSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {M::TapToBuildRequestCampObjectUnlock().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    bool Filter(TapToBuildEntity& request) override {
        return request.hasTapToBuildRequestCampObjectUnlock() && game_.hasLoadedBoard() &&
               request.tapToBuildRequestCampObjectUnlock().Value == loadedBoard(game_).CampLevelSaveKey();
    }

    void Execute(Entities) override {
        TapToBuildEntity* beacon = findBeacon(game_);
        if (Configs::TapToBuildExperts->ExpertsEnabled || !beacon || !beacon->hasView()) return;
        SceneObject& view = beacon->view().Value->object();
        beacon->isFlying(true);
        Tween::scale(view, 0, 0.6f).delay(0.4f);
        Tween::move(view, campButtonPlace(), 1.1f)
            .whenCompleted([&game = game_, flown = EntityHandle(*beacon)] {
                if (flown) removeObject(game, *flown);
            });
    }

private:
    Vector3 campButtonPlace() const {
        const CampButtonView* button = World::find<CampButtonView>(true);
        const Vector2 pixel = button ? button->rect().screenRect().center() : Vector2();
        return game_.camera().Value->screenToWorld(pixel).xy();
    }

    TapToBuildContext& game_;
};

BeaconOrderFeature::BeaconOrderFeature(Contexts& contexts) {
    Add<InitializeBeaconOrdersSystem>(contexts);
    Add<UpdateBeaconOrderSystem>(contexts);
    Add<AssignBeaconUiSystem>(contexts);
    Add<ActivateBeaconOrderSystem>(contexts);
    Add<BeaconOrderUserDataSystem>(contexts);
    Add<CollectBeaconOrderSystem>(contexts);
    addCheat("Board", "CompleteCurrentBeaconOrder", [](TapToBuildContext& game) {
        if (TapToBuildEntity* order = orderOfLoadedBoard(game))
            setOrderStatus(*order, OrderStatus::Completed);
    });
}

}  // namespace TapToBuild
