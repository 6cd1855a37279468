// A player of the building mode who never pays, and plays by taps and drags.
//
// He looks at the entities to decide, as a person looks at the screen, and makes four moves in three seconds.
// To keep tests short, the frames between his moves are as long as the game allows.
#pragma once

#include "components/input.h"
#include "components/tap_to_build_tutorial.h"
#include "device/ad_mediation.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/engine.h"
#include "play/taptobuild/shopper.h"
#include "taptobuild/board/board_input.h"
#include "taptobuild/objects/input_panel.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/progress/trader.h"
#include "taptobuild/shell/clock.h"

namespace building {

using M = TapToBuildMatcher;
using Objects = std::vector<TapToBuildEntity*>;

// Drives the mode by repeated calls to move(), each of which waits, answers an open popup or
// follows the tutorial, and otherwise reads the board afresh and makes the first move that is
// possible. Places on the board are touched through reach(), which scrolls them into view, and
// popups are met on the move after the one that opened them. What has been seen gathers in met,
// which also keeps him from repeating errands, so one object should live through a whole session,
// breaks included.
class Builder {
public:
    explicit Builder(Player& player) : player_(player) {}

    std::set<std::string> met;  // screens and popups by their names, and what he did on the board

    // False when there is nothing to do and nothing to wait for.
    bool move() {
        pause(0.7);
        // An answered popup uses up the move. While the mode blocks or the board is not loaded he
        // only lets time pass, which still counts as something to wait for.
        if (answerModal() || mode().isPrestigeUiUpdateBlocker() || !mode().hasLoadedBoard()) return true;
        // Comes before the check for full input, because followTutorial() works with narrower
        // permissions such as the spawn button alone.
        if (Contexts::sharedInstance().tapToBuildTutorial.hasCurrentState()) return followTutorial();
        if (!isAllowed(InputState::All) || player_.sees("BoardLoadingScreen")) return true;
        look();
        // The order is the priority, and evaluation stops at the first move that returns true.
        // makeRoom() stays last because it trims objects_, which the moves before it search.
        if (collectOrder() || liftClouds() || runErrand() || trade() || merge() || openCrate() ||
            buildOnWater() || upgradeBuilding() || buyCrate() || makeRoom()) {
            idleMoves_ = 0;
            return true;
        }
        // The first four idle moves in a row just return true; from the fifth on, waitForMeans()
        // decides whether to go on.
        return ++idleMoves_ < 5 || waitForMeans();
    }

    // The mode forgets its settings when it closes.
    void takeBreak(double hours, bool hasExperts) {
        press("ExitButton");
        skipSeconds(hours * 3600);
        player_.minimise(1);
        pause(1);
        // Set between closing and reopening, so that the new session starts with the wanted value.
        Configs::TapToBuildExperts->ExpertsEnabled = hasExperts;
        TapToBuildService::requestOpen();
        pause(1);
    }

private:
    // --- hands and eyes ---

    void pause(double seconds) {
        // Time under an ad does not count, and the loop cannot end while one is showing. The 0.01
        // absorbs rounding: 0.7 less seven steps of 0.1 may leave a tiny remainder, which must not
        // cost an eighth frame.
        while (seconds > 0.01 || AdMediation::onScreen()) {
            if (!AdMediation::onScreen()) seconds -= 0.1;
            Engine::frame(0.1);
        }
    }

    // True means that a tap was made, not that it had an effect. A null button gives false, so the
    // result of a failed search can be passed straight in.
    bool press(const SceneObject* button) {
        if (!button) return false;
        // The list must scroll before the centre is measured, or the tap would go to the button's
        // old place.
        if (ScrollArea* list = button->getAbove<ScrollArea>()) list->show(*button->rect());
        player_.tap(button->rect()->screenRect().center());
        pause(0.7);
        return true;
    }
    bool press(std::string_view name) { return press(player_.find(name)); }

    // Finds the first button of that name below the parent that responds to interaction, so
    // disabled ones of the same name are passed over. Null if there is none.
    static const SceneObject* working(const SceneObject& parent, std::string_view name) {
        for (const UiButtonBase* button : parent.allBelow<UiButtonBase>()) {
            if (button->object().name() == name && button->RespondsToInteraction()) return &button->object();
        }
        return nullptr;
    }
    // The named entry is only a holder; the part to be tapped is a child called "Button". False if
    // the entry is absent or its button does not respond.
    bool pressEntry(std::string_view name) {
        const SceneObject* entry = player_.find(name);
        return entry && press(working(*entry, "Button"));
    }

    // Asks the canvas what a tap at that pixel would hit. A counter or bubble lying over the board
    // makes this false.
    static bool touchesBoard(Vector2 pixel) {
        const SceneObject* hit = UiCanvas::hit(pixel);
        return hit && hit->getAbove<InputPanelView>();
    }

    // From a spot at which nothing can be picked up.
    void scrollBy(float pixels) {
        // Positive pixels mean that the place is too high, so the finger starts near the top and
        // drags down. With a height of 1000 and 300 pixels, the first start tried is at 880 and
        // the drag ends at 580.
        const float height = float(Window::size().y), direction = pixels > 0 ? 1 : -1;
        for (float part = 0.12f; part < 0.9f; part += 0.04f) {
            for (int column = 0; column < 6; ++column) {
                const Vector2 from{pixelOf(Vector2Int{column, 0}).x, height * (pixels > 0 ? 1 - part : part)};
                const TapToBuildEntity* held =
                    at(GridService::WorldToGrid(mode().camera().Value->screenToWorld(from)));
                // A drag that began on a free, draggable object would carry it off instead of
                // scrolling, and one that began on a counter would not reach the board.
                if (!touchesBoard(from) || (held && held->isDraggable() && !held->isObscured())) continue;
                // Short distances are stretched to a tenth of the screen, and long ones are cut so
                // that the finger stops 2% short of the far edge. What is cut off is left to the
                // next try in reach().
                const float way = std::clamp(std::abs(pixels), 0.1f * height, (0.98f - part) * height);
                return player_.drag(from, from - Vector2{0, direction * way}, 0.06);
            }
        }
    }

    // Scrolls the place out from under the counters, and shuts the bubble that may hang over it.
    Vector2 reach(Vector3 place) {
        // Heights are measured from the bottom. A place above 72% or below 20% of the screen is
        // moved towards the middle, and is measured again on each try because one drag may not be
        // enough. At scroll zero a low place is accepted, since the board goes no further down.
        const float height = float(Window::size().y);
        for (int tries = 0; tries < 6; ++tries) {
            const float y = pixelOf(place).y;
            const bool isTooLow = y < 0.2f * height && mode().cameraScroll().Value > 0;
            if (y > 0.72f * height || isTooLow) scrollBy(y - 0.5f * height);
        }
        // If something still covers the place, a tap in the top left corner shuts it.
        if (!touchesBoard(pixelOf(place))) {
            player_.tap(Vector2{2, height - 2});
            pause(0.2);
        }
        // Measured anew, since scrolling has moved the place. Pixels taken before a call to
        // reach() are out of date after it.
        return pixelOf(place);
    }

    bool touch(Vector3 place) {
        player_.tap(reach(place));
        return true;
    }
    bool touch(const TapToBuildEntity& object) { return touch(object.tapToBuildPosition3().Value); }

    // Opens the bubble at that place and presses one of its buttons.
    bool pressInBubble(Vector3 place, const SceneObject& view, std::string_view button) {
        // The cell above is brought into view first, to leave room for the bubble over the place.
        // The result tells whether a working button was found and pressed.
        reach(place + Up * CellSize);
        touch(place);
        pause(0.4);
        return press(working(view, button));
    }

    // Refills objects_ with what he can use now. The pointers are meant for the current move only,
    // so this must run before any move that reads the list. Dupes and crates for gems are noted in
    // met but left out, as are obscured and flying objects.
    void look() {
        objects_.clear();
        for (TapToBuildEntity& object : mode().GetEntities(M::AllOf(M::StackSize(), M::BoardPosition()))) {
            if (object.hasDupe()) met.insert("a dupe");
            if (object.hasIapCrate()) met.insert("a crate for gems");
            if (!object.isObscured() && !object.isFlying() && !object.hasDupe() && !object.hasIapCrate())
                objects_.push_back(&object);
        }
        std::ranges::sort(objects_, {}, [](const auto* object) { return object->boardPosition().Value.y; });
        if (mode().GetGroup(M::ActivatedWorker()).count() > 0) met.insert("workers at work");
        if (mode().GetGroup(M::AllOf(M::TemporaryUpgrade(), M::Active())).count() > 0)
            met.insert("a board's boost");
        for (const TapToBuildEntity& upgrade : mode().GetEntities(M::UpgradeLevel())) {
            if (upgrade.upgradeLevel().Value > 0) met.insert("a lasting upgrade");
        }
        if (mode().isRewardedVideoExpertsOfferClaimed()) met.insert("the free chest");
        if (mode().rewardedVideoHardCurrencyClaimedOffer().Value <
            Configs::TapToBuildRewardedVideos->RewardedVideoDailyLimitForHardCurrency)
            met.insert("free gems");
        if (mode().hasActivateIdleSpeedBoost()) met.insert("buildings sped up");
    }

    // Counts only while the order is active. merge() and makeRoom() use it to spare what the order
    // still asks for.
    static bool isOrdered(const std::string& id) {
        const BoardMapData& board = loadedBoard();
        return board.GetOrderStatus() == OrderStatus::Active && std::ranges::count(board.Quest.Order, id);
    }

    // --- popups ---

    // Each category has a stack of its own.
    static const GameEntity* topModal() {
        // Modals already marked as destroyed are skipped, and the highest category wins. Null when
        // nothing is open.
        const GameEntity* top = nullptr;
        for (const GameEntity& modal : game().GetEntities(GameMatcher::TopModal())) {
            if (!modal.isDestroyed() && (!top || modal.modalCategory().Value > top->modalCategory().Value))
                top = &modal;
        }
        return top;
    }

    // Returns true whenever a popup was open, even if no button could be pressed, so that the
    // board is left alone beneath it.
    bool answerModal() {
        const GameEntity* top = topModal();
        if (!top) return false;
        pause(0.4);
        // The popup may have been replaced during the pause or have no view yet; the next move
        // looks again.
        if (top != topModal() || !top->hasView()) return true;
        const std::string name = top->asset().Value;
        const bool isNew = met.insert(name).second;
        const Ref<SceneObject> view = &top->view().Value->object();
        if (name == "TapToBuildStoreScreen") shop(*view);
        if (name == "CampMenu") tendCamps(*view);
        // Swapping is tried only until the assignment screen has been met once.
        if (name == "ExpertsMainScreen" && !met.contains("ExpertAssignScreen"))
            press(working(*view, "SwapExpertButton"));
        // The special handling above may have closed this popup or opened another over it, so the
        // general buttons are tried only if it is still on top.
        if (!view || top != topModal()) return true;

        // The order is the preference, and only the first working button is pressed: a popup with
        // both "CollectButton" and "CloseButton" is collected from, not closed.
        std::vector<const char*> buttons = {"PrestigeButton", "TapToPlayButton", "FreeButton", "TicketButton",
                                            "AcceptButton",   "CollectButton",   "EnterButton"};
        // Pressed only the first time a popup of this name appears, so that later visits go on to
        // the other buttons.
        if (isNew) buttons.push_back("BoostButton");
        buttons.insert(buttons.end(),
                       {"AdButton", "BackButton", "ConfirmButton", "OpenButton", "OkButton", "CloseButton"});
        // The first time he takes the video, afterwards he goes back.
        if (name == "StaminaRefillPopup") buttons = {isNew ? "RewardedVideoButton" : "BackButton"};
        for (const char* button : buttons) {
            if (press(working(*view, button))) break;
        }
        return true;
    }

    void tendCamps(const SceneObject& menu) {
        const std::int64_t before = coins();
        press(working(menu, "CollectDoubleButton"));
        pause(1);
        // Only a gain of more than 1000 counts: from 500 coins, 1600 is noted and 1500 is not.
        if (coins() > before + 1000) met.insert("camps collected");
        press(working(*menu.below("Layout"), "Button"));
        press(working(menu, "UpgradeButton"));
        // With the upgrade panel open over the menu, back has to close the panel and leave the
        // menu standing, which the check below confirms.
        player_.pressBack();
        pause(0.7);
        EXPECT_TRUE(player_.sees("CollectButton") && !player_.sees("UpgradeView"))
            << "back shuts the panel alone";
        for (const TapToBuildEntity& camp : mode().GetEntities(M::TapToBuildCampObject())) {
            if (camp.tapToBuildCampObject().Level > 0) met.insert("an upgraded camp");
        }
    }

    // One thing a visit, so that coins are left for crates.
    void shop(const SceneObject& store) {
        constexpr const char* Tabs[] = {"UpgradesTab", "BoostsTab", "ExpertsTab", "OffersTab"};
        // The tabs take turns over the visits: visits 0 to 3 open the four in order, and visit 4
        // starts again with the upgrades.
        const std::string tab = Tabs[storeVisits_++ % std::size(Tabs)];
        press(tab);
        auto buttons = store.allBelow<UiButtonBase>();
        if (tab == "UpgradesTab")
            std::ranges::reverse(buttons);  // those that give the boosts a chance to raise
        for (const UiButtonBase* button : buttons) {
            const Vector2 pixel = button->rect().screenRect().center();
            // Only the horizontal position is checked, because press() scrolls the list to a
            // button that is too high or too low.
            const bool isOnPage =
                button->object().getAbove<ScrollArea>() && pixel.x > 0 && pixel.x < float(Window::size().x);
            if (!isOnPage || !button->RespondsToInteraction() || button->object().name() == "InfoButton")
                continue;
            press(&button->object());
            return;
        }
    }

    // --- the board ---

    bool followTutorial() {
        // move() has not looked yet at this point, and both openCrate() and merge() search
        // objects_.
        look();
        if (isAllowed(InputState::SpawnButton)) return touch(spawnButton());
        if (isAllowed(InputState::ResourceNodes)) return openCrate();
        if (isAllowed(InputState::Stacks))
            merge();
        else
            player_.tap(Vector2{100, 300});
        return true;
    }

    bool collectOrder() {
        if (loadedBoard().GetOrderStatus() != OrderStatus::Completed) return false;
        // Relies on a completed order having its beacon on the board.
        const TapToBuildEntity& beacon = *findBeacon();
        pressInBubble(beacon.tapToBuildPosition3().Value, beacon.view().Value->object(), "CollectButton");
        pause(1.5);
        return true;
    }

    bool liftClouds() {
        // Clouds are measured against the player's level on the world board and against event
        // points on an event board. Reaching the required number exactly is enough.
        const int reached = isOnWorldBoard() ? mode().playerLevel().Value : mode().playerEventPoints().Value;
        for (const TapToBuildEntity& clouds : mode().GetEntities(M::LockedArea())) {
            const RectInt area = clouds.lockedArea().Value;
            if (clouds.lockedArea().Level <= reached)
                return touch(GridService::GridToWorld(Vector2Int{area.x + 1, area.y}));
        }
        return false;
    }

    // Looks behind each entry once, into the store with every level, and at one event.
    bool runErrand() {
        if (isOnEventBoard())
            return stamina() < 48 && !met.contains("StaminaRefillPopup") && press("Stamina");
        // Each entry is paired with the popup it leads to. answerModal() puts that name into met,
        // so an entry is tried again until its popup has really been seen.
        constexpr std::pair<const char*, const char*> EntriesAndViews[] = {
            {"JournalButton", "DiscoveryMainScreen"},
            {"CampButton", "CampMenu"},
            {"ExpertsButton", "ExpertAssignScreen"},
            {"WorkersButton", "ActivateWorkersPopup"},
            {"SpeedUpButton", "TapToBuild IdleOfferPopup"},
            {"GenericBoostButton", "TapToBuild GenericBoosterOfferPopup"}};
        for (const auto& [entry, view] : EntriesAndViews) {
            if (!met.contains(view) && pressEntry(entry)) return true;
        }
        for (const char* entry : {"WorldMapButton", "ThirtyDaysButton"}) {
            // These two are remembered by the entry itself, as soon as it is pressed. The
            // insertion is new here, so this returns true.
            if (!met.contains(entry) && pressEntry(entry)) return met.insert(entry).second;
        }
        const int level = mode().playerLevel().Value;
        // The assignment stores the level and also serves as the result. It is true because level
        // 0 equals the starting value of shoppedAt_ and never gets this far.
        if (shoppedAt_ != level && coins() > 400 && pressEntry("StoreButton")) return shoppedAt_ = level;
        const bool isEventOpen = mode().hasTimedEvent() && TotalSeconds() >= mode().timedEvent().StartTime;
        return isEventOpen && !met.contains("TimedEventsRewardPopup") && pressEntry("EventButton");
    }

    bool trade() {
        for (const TapToBuildEntity& trader : mode().GetEntities(M::TraderRequest().NoneOf(M::Obscured()))) {
            // A trade is worth a visit only if something is still wanted and the board holds such
            // an object.
            const auto canGive = [&](const SavedTradeData& trade) {
                return trade.remaining() > 0 &&
                       GridService::TryGetFurthestEntityWithObjectId(trade.ObjectId, {-1, -1});
            };
            const auto record = trader.traderRequest().Value;
            // Traders under a vine, or with no trade he can serve, are passed over in favour of
            // the next.
            if (GridService::IsBoardPositionVine(record->Position) ||
                std::ranges::none_of(record->Trades, canGive))
                continue;
            pressInBubble(trader.tapToBuildPosition3().Value, trader.view().Value->object(), "GiveButton");
            if (record->IsFinished()) met.insert("a trader served");
            return true;
        }
        return false;
    }

    // A stack that is about to evolve is carried to a vine first, where one is near.
    bool merge() {
        for (TapToBuildEntity* stack : objects_) {
            const std::string& id = stack->objectId().Value;
            const MergeConfig* rule = findMerge(id);
            const Vector2Int cell = stack->boardPosition().Value;
            const TapToBuildEntity* other = GridService::TryGetFurthestEntityWithObjectId(id, cell);
            // Things without a merge rule, without a partner or wanted by the order stay as they
            // are.
            if (!rule || !other || isOrdered(id)) continue;
            // With a StackAmount of 5, stacks of 3 and 2 evolve, while 2 and 2 only make a bigger
            // stack and are merged by a plain tap.
            const bool evolves = stack->stackSize().Value + other->stackSize().Value >= rule->StackAmount;
            const std::optional<Vector2Int> better = evolves ? placeBesideVine(cell) : std::nullopt;
            if (!better) return touch(*stack);
            const Vector2 from = reach(stack->tapToBuildPosition3().Value);
            // The target's pixel is taken after reach(), which may have scrolled the board. The
            // drag only moves the stack; the tap below does the merge.
            player_.drag(from, pixelOf(*better), 0.1);
            pause(0.4);
            met.insert("a vine cut");
            return touch(GridService::GridToWorld(*better));  // a worker may have taken the stack meanwhile
        }
        return false;
    }

    // Gives the first empty cell next to a visible vine, not the nearest one. It must lie within
    // two rows of the stack, so that both ends of the drag fit on the screen without scrolling
    // between them.
    static std::optional<Vector2Int> placeBesideVine(Vector2Int from) {
        for (const TapToBuildEntity& vine : mode().GetEntities(M::VineArea().NoneOf(M::Obscured()))) {
            for (const Vector2Int step : Neighbours) {
                const Vector2Int cell = vine.vineArea().Value + step;
                if (GridService::IsTileEmpty(cell) && cell.y >= 0 && std::abs(cell.y - from.y) <= 2)
                    return cell;
            }
        }
        return std::nullopt;
    }

    bool openCrate() {
        if (!GridService::IsAnyTileEmpty()) return false;
        for (const TapToBuildEntity* crate : objects_) {
            if (!crate->hasLootData()) continue;
            // Ordinary crates open with a tap. Premium ones go through their bubble, at most three
            // in his lifetime, and are then skipped so that ordinary crates behind them are still
            // found.
            if (!crate->hasPremiumCrate()) return touch(*crate);
            if (videoCrates_ >= 3) continue;
            // Counted before the attempt, so a button that does not respond uses up one of the
            // three as well.
            ++videoCrates_;
            met.insert("a video crate");
            return pressInBubble(crate->tapToBuildPosition3().Value, crate->view().Value->object(),
                                 "BuyButton") ||
                   true;
        }
        return false;
    }

    bool buildOnWater() {
        // The first platform is built in any case; later ones only when 12 or fewer tiles are
        // empty.
        if (GridService::GetEmptyTilesCount() > 12 && met.contains("a platform")) return false;
        for (const TapToBuildEntity& tile :
             mode().GetEntities(M::AllOf(M::PlatformBuildable(), M::ContextUi(), M::Affordable()))) {
            // Keeps 100 coins in hand: a tile for 300 needs at least 400. Other currencies rely on
            // the Affordable mark alone.
            if (tile.upgradeCost().Type == Currency::SoftCurrency && tile.upgradeCost().Value + 100 > coins())
                continue;
            pressInBubble(GridService::GridToWorld(tile.tilePosition().Value),
                          tile.contextUi().Value->object(), "BuyButton");
            if (tile.hasPlatform()) met.insert("a platform");
            return true;
        }
        return false;
    }

    bool upgradeBuilding() {
        if (coins() < 1500) return false;
        for (const TapToBuildEntity* building : objects_) {
            // A building that earns and has no merge rule cannot grow by merging, so coins are
            // spent only on these, up to level 2.
            const bool isFinal = building->hasIdleTimer() && !findMerge(building->objectId().Value);
            if (!isFinal || building->idleTimer().Level >= 2) continue;
            if (pressInBubble(building->tapToBuildPosition3().Value, building->view().Value->object(),
                              "UpgradeButton"))
                met.insert("an upgraded building");
            return true;
        }
        return false;
    }

    // Needs a loaded board, since the single entity is dereferenced without a check.
    static const TapToBuildEntity& spawnButton() {
        return *mode().GetGroup(M::SpawnButton()).GetSingleEntity();
    }

    bool buyCrate() {
        const ActivationCostComponent& cost = spawnButton().activationCost();
        // With 60 event points he goes back to the world board instead of buying more.
        if (isOnEventBoard() && mode().playerEventPoints().Value >= 60)
            return pressEntry("BackToWorldButton");
        return GridService::IsAnyTileEmpty() && GridService::TryGetEmptyGridPositionInCrateRow() &&
               CanAfford(cost.Type, cost.Value) && touch(spawnButton());
    }

    // The humblest thing within reach of the bin goes.
    bool makeRoom() {
        // Waits while anything is flying, since the board may still be changing.
        if (GridService::IsAnyTileEmpty() || mode().GetGroup(M::Flying()).count() > 0) return false;
        std::erase_if(objects_, [](const auto* object) {
            // Spares what cannot be deleted, crates with loot, ordered things and whatever lies
            // above row 3, too far up to be on the screen together with the bin.
            return !object->isDeletable() || object->boardPosition().Value.y > 3 || object->hasLootData() ||
                   isOrdered(object->objectId().Value);
        });
        if (objects_.empty()) return false;
        // Among equal levels the first one wins, which is the lowest on the board because objects_
        // is sorted that way.
        const auto* humblest =
            std::ranges::min(objects_, {}, [](const auto* object) { return configOf(*object).Level; });
        // The spawn button doubles as the bin. It is brought into view before the object's pixel
        // is measured, as scrolling would shift both.
        const Vector2 bin = reach(spawnButton().tapToBuildPosition3().Value);
        player_.drag(pixelOf(humblest->tapToBuildPosition3().Value), bin);
        return true;
    }

    // Stamina comes back by itself; coins do if anything earns.
    bool waitForMeans() {
        if (isOnEventBoard()) return pressEntry("BackToWorldButton");
        const bool earns = std::ranges::any_of(objects_, &TapToBuildEntity::hasIdleTimer);
        pause(5);
        // With a building that earns he keeps waiting until the fortieth idle move in a row; with
        // none he gives up after this one pause. Any successful move sets the count back to zero.
        return earns && idleMoves_ < 40;
    }

    Player& player_;
    Objects objects_;  // that he can use, from the bottom up
    // shoppedAt_ holds the player level at the last store visit, which limits him to one visit a
    // level.
    int idleMoves_ = 0, shoppedAt_ = 0, videoCrates_ = 0;
    std::size_t storeVisits_ = 0;
};

}  // namespace building
