/*
 * Holds one entity per board of the worlds with that board's beacon order, and takes the order
 * from Inactive through Active and Completed to Collected. The orders are loaded at the start, a
 * request activates the one of the loaded board, and changes among the objects recount it. Orders
 * are found by the board's save key. Status and ids change by replacing the component, which is
 * what the views listen to and what hands the order to storeOrder().
 */
#include "taptobuild/progress/quests.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"
#include "taptobuild/board/board_input.h"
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
static constexpr const char* OrderPanel = "BeaconUi";

TapToBuildEntity* orderOfLoadedBoard() {
    // The lookup goes by key, so a board for which Initialize() made no order gives null too.
    return mode().hasLoadedBoard() ? GetEntityWithBeaconOrder(mode(), loadedBoard().QuestOrderSaveKey())
                                   : nullptr;
}

TapToBuildEntity* findBeacon() {
    if (!mode().hasLoadedBoard()) return nullptr;
    for (TapToBuildEntity& beacon : GetEntitiesWithObjectId(mode(), loadedBoard().Quest.TargetId)) {
        // An entity marked destroyed can still be found by its id, and must not pass for the
        // beacon.
        if (!beacon.isDestroyed()) return &beacon;
    }
    return nullptr;
}

void setOrderStatus(TapToBuildEntity& order, OrderStatus status) {
    // The list of ids is shared with the old component, so it must be replaced as a whole and not
    // edited in place.
    order.ReplaceBeaconOrder(order.beaconOrder().SaveKey, status, order.beaconOrder().CompletedIds);
}

void storeOrder(const TapToBuildEntity& order) {
    OrderData data;
    data.Status = order.beaconOrder().Status;
    data.Completed = *order.beaconOrder().CompletedIds;
    storeRecord(order.beaconOrder().SaveKey, data);
}

// In the order's own sequence; an id that it asks for twice takes two objects.
static Ids matchedIds() {
    Ids matched;
    for (const std::string& id : loadedBoard().Quest.Order) {
        int standing = 0;
        for (const TapToBuildEntity& object : GetEntitiesWithObjectId(mode(), id))
            standing += !object.isDestroyed();
        // With {a, a, b} ordered and one a and one b standing, the first a passes (0 < 1), the
        // second doesn't (1 < 1) and b does, so two of three are matched.
        if (std::ranges::count(matched, id) < standing) matched.push_back(id);
    }
    return matched;
}

// The panel opens for the first object and for the last.
static void reevaluateOrder() {
    TapToBuildEntity* order = orderOfLoadedBoard();
    // Once completed, an order is no longer recounted, so it stays completed when its objects
    // leave the board.
    if (!order || order->beaconOrder().Status != OrderStatus::Active) return;
    const auto matched = std::make_shared<Ids>(matchedIds());
    const auto before = order->beaconOrder().CompletedIds;
    const bool isComplete = matched->size() == loadedBoard().Quest.Order.size();
    // A complete list goes on even when unchanged, because the status is still Active here and has
    // to follow.
    if (*matched == *before && !isComplete) return;
    order->ReplaceBeaconOrder(order->beaconOrder().SaveKey,
                              isComplete ? OrderStatus::Completed : OrderStatus::Active, matched);
    TapToBuildEntity* beacon = findBeacon();
    // Going from no match to one opens the panel, from one to two of three doesn't, and swapping
    // one single match for another doesn't either.
    if (beacon && (isComplete || (matched->size() == 1 && before->size() != 1)))
        beacon->isActivatedBoardObject(true);
}

namespace {

struct InitializeBeaconOrdersSystem final : IInitializeSystem {
    void Initialize() override {
        InitializeContextUiPool(OrderPanel);
        for (const auto& world : Configs::TapToBuildWorld->Worlds) {
            for (const auto& board : world->Sequence) load(board->QuestOrderSaveKey());
        }
    }

private:
    void load(const std::string& key) {
        // A board without a record starts as Inactive with no ids.
        OrderData data = loadRecord<OrderData>(key).value_or(OrderData());
        // A stored number can lie outside the enum. The whole record is then given up, ids
        // included.
        if (data.Status < OrderStatus::Inactive || data.Status > OrderStatus::Collected) {
            logWarning("TapToBuild", "The order under " + key + " has no known status");
            data = {};
        }
        mode().CreateEntity().AddBeaconOrder(key, data.Status, std::make_shared<Ids>(data.Completed));
    }
};

struct UpdateBeaconOrderSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    // An object marked destroyed leaves this group, so losing an object triggers a recount just as
    // gaining one does.
    UpdateBeaconOrderSystem()
        : UnfilteredReactiveSystem(mode(), {M::ObjectId().NoneOf(M::Destroyed()).AddedOrRemoved()}) {}

    void Trigger() override { reevaluateOrder(); }
};

// The panel stays shut until the order is active.
struct AssignBeaconUiSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    AssignBeaconUiSystem() : UnfilteredReactiveSystem(mode(), {M::LockedAreaMap().Added()}) {}

    void Trigger() override {
        TapToBuildEntity* beacon = findBeacon();
        // The map can change again later, and hasContextUi() keeps the beacon from getting a
        // second panel.
        if (beacon && !beacon->isObscured() && !beacon->hasContextUi()) CreateContextUi(OrderPanel, *beacon);
    }
};

// The beacon comes down to where the player works, and the view goes with it.
struct ActivateBeaconOrderSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    ActivateBeaconOrderSystem() : UnfilteredReactiveSystem(mode(), {M::RequestBaeconOrder().Added()}) {}

    void Trigger() override {
        constexpr Vector2Int Home{2, 2};
        constexpr float Delay = 0.3f, Seconds = 1;
        // Requests are used up before the checks below, so one that can't be met doesn't linger.
        for (TapToBuildEntity& request : mode().GetEntities(M::RequestBaeconOrder()))
            request.isDestroyed(true);
        TapToBuildEntity *order = orderOfLoadedBoard(), *beacon = findBeacon();
        if (!order || !beacon || order->beaconOrder().Status != OrderStatus::Inactive) return;
        // Set before the flight starts, so a second request during it no longer finds the order
        // Inactive.
        setOrderStatus(*order, OrderStatus::Active);
        TweenService::Move(*beacon, Home, Seconds, [this, beacon] { arrive(*beacon); }).delay(Delay);
        const auto scroll = [](float height) { mode().ReplaceCameraScroll(height); };
        // Same delay and length as the beacon's move, so both end 1.3 seconds after the request.
        whileOpen().keep(Tween::value(nullptr, mode().cameraScroll().Value, 0, Seconds, scroll).delay(Delay));
    }

private:
    void arrive(TapToBuildEntity& beacon) {
        beacon.isDroppedBoardObject(true);
        beacon.showAnimatedActivation(true);
        beacon.isActivatedBoardObject(true);
        resumeBoardInput();
        // Objects that stood here before the order became active cause no change of their own, so
        // they are counted now.
        reevaluateOrder();
    }
};

// Without experts, a finished board's beacon flies off to become a camp.
struct CollectBeaconOrderSystem final : ReactiveSystem<TapToBuildEntity> {
    CollectBeaconOrderSystem() : ReactiveSystem(mode(), {M::TapToBuildRequestCampObjectUnlock().Added()}) {}

    bool Filter(TapToBuildEntity& request) override {
        // Requests can name other camps, and only the loaded board's own key sends its beacon off.
        return request.hasTapToBuildRequestCampObjectUnlock() && mode().hasLoadedBoard() &&
               request.tapToBuildRequestCampObjectUnlock().Value == loadedBoard().CampLevelSaveKey();
    }

    void Execute(Entities) override {
        TapToBuildEntity* beacon = findBeacon();
        if (Configs::TapToBuildExperts->ExpertsEnabled || !beacon || !beacon->hasView()) return;
        SceneObject& view = beacon->view().Value->object();
        beacon->isFlying(true);
        // The shrinking ends after 0.4 + 0.6 = 1 second, just before the move ends at 1.1, so
        // nothing is left to see when the beacon is removed.
        Tween::scale(view, 0, 0.6f).delay(0.4f);
        // The beacon may be gone before the flight ends, so the handle is tested before use.
        Tween::move(view, campButtonPlace(), 1.1f).whenCompleted([flown = EntityHandle(*beacon)] {
            if (flown) removeObject(*flown);
        });
    }

private:
    Vector3 campButtonPlace() const {
        const CampButtonView* button = World::find<CampButtonView>(true);
        const Vector2 pixel = button ? button->rect().screenRect().center() : Vector2();
        return mode().camera().Value->screenToWorld(pixel).xy();
    }
};

}  // namespace

BeaconOrderFeature::BeaconOrderFeature() {
    Add<InitializeBeaconOrdersSystem>();
    Add<UpdateBeaconOrderSystem>();
    Add<AssignBeaconUiSystem>();
    Add<ActivateBeaconOrderSystem>();
    // No common key is given here, since storeOrder() writes each order under its own SaveKey.
    Add<StoredValue>(mode(), M::BeaconOrder(), nullptr, &storeOrder);
    Add<CollectBeaconOrderSystem>();
    addCheat("Board", "CompleteCurrentBeaconOrder", [] {
        TapToBuildEntity* order = orderOfLoadedBoard();
        if (!order || order->beaconOrder().Status != OrderStatus::Active)
            throw std::logic_error("There is no open order");
        // Only the status changes, and the list of completed ids stays as it was.
        setOrderStatus(*order, OrderStatus::Completed);
    });
}

}  // namespace TapToBuild
