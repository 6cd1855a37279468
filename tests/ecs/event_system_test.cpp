/*
 * Runs the event systems of the game frame by frame against listeners that write down what they
 * hear. Changes pile up until Execute, which then tells what still holds, so each test makes its
 * changes first, calls frame() and compares the log. A listener on an entity hears of that entity
 * alone, while one on a listener entity hears of any entity in the context. Listeners may also act
 * within a call, which shows what a frame does when its own entities and lists change underneath
 * it.
 */
#include "components/features.h"
#include "components/game.h"
#include "components/game_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Log = std::vector<std::string>;

// Hears all eight kinds of events: of its own entity or of any, of data or of a flag, added or removed.
struct Ear : IActiveItemListener,
             IActiveItemRemovedListener,
             ISkinSeenListener,
             ISkinSeenRemovedListener,
             IAnyLevelMovesListener,
             IAnyLevelMovesRemovedListener,
             IAnyLevelCompleteListener,
             IAnyLevelCompleteRemovedListener {
    void listenTo(GameEntity& entity) {
        entity.AddActiveItemListener(*this);
        entity.AddActiveItemRemovedListener(*this);
        entity.AddSkinSeenListener(*this);
        entity.AddSkinSeenRemovedListener(*this);
    }
    void listenToAny(GameEntity& entity) {
        entity.AddAnyLevelMovesListener(*this);
        entity.AddAnyLevelMovesRemovedListener(*this);
        entity.AddAnyLevelCompleteListener(*this);
        entity.AddAnyLevelCompleteRemovedListener(*this);
    }

    void OnActiveItem(GameEntity&, std::int32_t value) override { hear("item " + std::to_string(value)); }
    void OnActiveItemRemoved(GameEntity&) override { hear("no item"); }
    void OnSkinSeen(GameEntity&) override { hear("seen"); }
    void OnSkinSeenRemoved(GameEntity&) override { hear("unseen"); }
    void OnAnyLevelMoves(GameEntity&, std::int32_t value) override { hear("moves " + std::to_string(value)); }
    void OnAnyLevelMovesRemoved(GameEntity&) override { hear("no moves"); }
    void OnAnyLevelComplete(GameEntity&) override { hear("complete"); }
    void OnAnyLevelCompleteRemoved(GameEntity&) override { hear("incomplete"); }

    void hear(const std::string& what) {
        heard.push_back(what);
        // The answer is taken out before it runs, so a call that it sets off can't start it again.
        if (auto answer = std::exchange(meanwhile, nullptr)) answer();
    }

    Log heard;
    std::function<void()> meanwhile;  // done once, within the next call
};

class Events : public testing::Test {
protected:
    Events() { systems.CommitChanges(); }

    Log frame(Ear& ear) {
        systems.Execute();
        return std::exchange(ear.heard, {});
    }
    Log frame() { return frame(ear); }

    // The order of these members matters: the systems are built from the contexts, and the two
    // entities come from the game context, so the contexts have to be there first.
    Contexts contexts;
    GameContext& game = contexts.game;
    GameEventSystems systems{contexts};
    GameEntity& entity = game.CreateEntity();
    GameEntity& room = CreateListenerEntity(game);
    Ear ear;
};

}  // namespace

TEST_F(Events, TellOnceAFrameWhatStillHolds) {
    ear.listenTo(entity);
    ear.listenToAny(room);

    entity.AddActiveItem(1);
    entity.ReplaceActiveItem(2);
    entity.isSkinSeen(true);
    game.SetLevelMoves(8);
    game.ReplaceLevelMoves(7);
    game.isLevelComplete(true);
    game.isLevelComplete(true);
    // Two changes to one value give one call with the last value: 2 for the item, 7 for the moves.
    // The calls don't follow the order of the changes, as the skin was seen before the moves were
    // set but is heard of last.
    EXPECT_THAT(frame(), ElementsAre("item 2", "complete", "moves 7", "seen"));
    EXPECT_THAT(frame(), IsEmpty());

    game.ReplaceLevelMoves(7);
    EXPECT_THAT(frame(), ElementsAre("moves 7")) << "the same value is news, too";

    entity.RemoveActiveItem();
    entity.isSkinSeen(false);
    game.RemoveLevelMoves();
    game.isLevelComplete(false);
    EXPECT_THAT(frame(), ElementsAre("no item", "incomplete", "no moves", "unseen"));

    entity.AddActiveItem(3);
    entity.RemoveActiveItem();
    game.SetLevelMoves(5);
    game.RemoveLevelMoves();
    game.SetLevelMoves(4);
    // An item that was added and taken within the frame is heard of only as gone. For the moves
    // both are told: 4 as the present value, and then the removal.
    EXPECT_THAT(frame(), ElementsAre("no item", "moves 4", "no moves"));
}

TEST_F(Events, EveryoneHearsTheSameValues) {
    Ear second;
    ear.listenToAny(room);
    second.listenToAny(room);
    game.SetLevelMoves(8);
    // The record goes back to the pool and comes out again on another entity.
    ear.meanwhile = [&] {
        game.levelMovesEntity()->RemoveLevelMoves();
        game.CreateEntity().AddLevelMoves(1);
    };
    frame();
    // The second listener still gets the 8 of this frame and not the 1 that the first has just
    // set. The removal is heard in the same frame, because removals are told after values; the new
    // 1 isn't.
    EXPECT_THAT(second.heard, ElementsAre("moves 8", "no moves"));
}

TEST_F(Events, SkipWhatACallHasTakenAway) {
    ear.listenTo(entity);
    GameEntity& later = game.CreateEntity();
    GameEntity& last = game.CreateEntity();
    Ear second, third;
    second.listenTo(later);
    third.listenTo(last);
    entity.AddActiveItem(1);
    later.AddActiveItem(2);
    last.AddActiveItem(3);
    ear.meanwhile = [&] {
        // The first entity is served first, so this happens before the turn of the others. Item 2
        // is gone by then, and item 3 is still there but has lost its listener.
        later.RemoveActiveItem();
        last.RemoveActiveItemListener(third);
    };
    EXPECT_THAT(frame(), ElementsAre("item 1"));
    EXPECT_THAT(second.heard, ElementsAre("no item"));
    EXPECT_THAT(third.heard, IsEmpty());
}

TEST_F(Events, ListenersComeAndGoDuringTheCalls) {
    GameEntity& secondRoom = CreateListenerEntity(game);
    Ear removed, late;
    auto dying = std::make_unique<Ear>();
    ear.listenToAny(room);
    removed.listenToAny(room);
    dying->listenToAny(room);
    game.CreateEntity().AddLevelMoves(1);
    game.CreateEntity().AddLevelMoves(2);
    ear.meanwhile = [&] {
        room.RemoveAnyLevelMovesListener(removed);
        room.AddAnyLevelMovesListener(late);
        secondRoom.AddAnyLevelMovesListener(late);
        // Ends a listener whose list is being served right now, so the calls that follow have to
        // pass it over.
        dying.reset();
    };
    frame();
    EXPECT_THAT(removed.heard, ElementsAre("moves 1")) << "its list was being served";
    // The new listener misses value 1, whose calls were already under way. For value 2 it stands
    // on the lists of both rooms and is called twice.
    EXPECT_THAT(late.heard, ElementsAre("moves 2", "moves 2")) << "once for each place on a list";

    DestroyListenerEntity(room);
    DestroyListenerEntity(secondRoom);
    game.CreateEntity().AddLevelMoves(3);
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(Events, ADestroyedObjectIsCalledUntilItIsGone) {
    struct View : Behaviour, IAnyLevelMovesListener {
        void OnAnyLevelMoves(GameEntity&, std::int32_t) override { ++calls; }
        int calls = 0;
    };
    SceneObject& object = SceneObject::create("label");
    // The hold keeps the view readable after the burial, so that its count can still be checked.
    const Hold<View> view(&object.add<View>());
    room.AddAnyLevelMovesListener(*view);
    object.destroy();
    game.SetLevelMoves(3);
    frame();
    EXPECT_EQ(1, view->calls);
    // Until here the destroyed view was still called. Now its listening ends, although the hold
    // still keeps it, and the count stays at 1.
    World::bury();
    game.ReplaceLevelMoves(2);
    frame();
    EXPECT_EQ(1, view->calls);
}

TEST_F(Events, CleanupEndsWhatLastsOneFrame) {
    GameCleanupSystems cleanup(contexts);
    cleanup.CommitChanges();
    GameEntity& moved = game.CreateEntity();
    GameEntity& taken = game.CreateEntity();
    moved.isSnakeMoved(true);
    taken.isSnakeMoved(true);
    entity.isActivated(true);
    entity.AddActiveItem(1);
    // One end takes another along.
    game.OnEntityDestroyed += [&](IContext&, Entity& destroyed) {
        // The entity taken along is also due for cleanup. The cleanup has to notice that it is
        // already destroyed, since an entity can't be destroyed twice.
        if (&destroyed == &moved) taken.Destroy();
    };
    cleanup.Cleanup();
    EXPECT_FALSE(moved.isEnabled());
    EXPECT_FALSE(taken.isEnabled());
    EXPECT_FALSE(entity.isActivated());
    EXPECT_TRUE(entity.hasActiveItem());
}
