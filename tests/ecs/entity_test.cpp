// Entities, the context that they live in, and those who hold them.
#include "small_context.h"

namespace {

// Gives the text of the std::exception that run throws, or "none" when it returns normally, so a
// mistake that goes through unnoticed fails the comparison of messages.
template <class F>
std::string failure(F&& run) {
    try {
        run();
    } catch (const std::exception& problem) {
        return problem.what();
    }
    return "none";
}

// Writes down what an entity tells, as "added 0: 5".
struct Diary {
    std::vector<std::string> lines;

    // Subscribes with this object's address, so a diary has to stay where it was built for as long
    // as the entity can tell it something.
    explicit Diary(Entity& entity) {
        entity.OnComponentAdded += {this, &Diary::added};
        entity.OnComponentRemoved += {this, &Diary::removed};
        entity.OnComponentReplaced += {this, &Diary::replaced};
    }
    // Hands over the lines and leaves an empty list, so each check sees just what happened since
    // the last read.
    std::vector<std::string> read() { return std::exchange(lines, {}); }

private:
    // Adds the value for a color record alone: color 5 at index 0 gives "0: 5", while a size at
    // index 1 gives plain "1".
    static std::string text(int index, const IComponent& component) {
        const std::string name = std::to_string(index);
        const auto* color = dynamic_cast<const ColorComponent*>(&component);
        return color ? name + ": " + std::to_string(color->Value) : name;
    }
    void added(Entity&, int index, IComponent& component) {
        lines.push_back("added " + text(index, component));
    }
    void removed(Entity&, int index, IComponent& component) {
        lines.push_back("removed " + text(index, component));
    }
    void replaced(Entity&, int index, IComponent& previous, IComponent& next) {
        lines.push_back("replaced " + text(index, previous) + " by " + text(index, next));
    }
};

// Its text appears in the messages about owners. Two holders have the same text but are told apart
// as objects, which the case with the stranger relies on.
struct Holder final : EntityOwner {
    std::string toString() const override { return "a holder"; }
};

using testing::ElementsAre;
using testing::IsEmpty;

}  // namespace

TEST(Entity, TellsWhatBecomesOfItsComponents) {
    Beach beach;
    Pebble& pebble = beach.CreateEntity();
    Diary diary(pebble);

    pebble.color(5);
    EXPECT_THAT(diary.read(), ElementsAre("added 0: 5"));
    // An equal value isn't skipped: it is told as a replacement like any other.
    pebble.color(5);
    EXPECT_THAT(diary.read(), ElementsAre("replaced 0: 5 by 0: 5"));
    IComponent& same = pebble.GetComponent(ColorIndex);
    // Here the old and the new record are one object. It must not go back to the pool as the
    // replaced one, or the next CreateComponent would hand out a record that the entity still
    // uses.
    pebble.ReplaceComponent(ColorIndex, &same);
    EXPECT_THAT(diary.read(), ElementsAre("replaced 0: 5 by 0: 5"));
    EXPECT_NE(&pebble.CreateComponent(ColorIndex), &same) << "the record is still in use";
    // Replacing a component that isn't there with null changes nothing and tells nothing.
    pebble.ReplaceComponent(SizeIndex, nullptr);
    EXPECT_THAT(diary.read(), IsEmpty());
    pebble.frozen(true);
    pebble.size(1);
    // Drops the lines about the two additions, so that only the removals remain to be compared.
    diary.read();
    // Removal goes by index and not by age: Frozen, at index 2, was added before Size, at index 1,
    // but is told after it.
    pebble.RemoveAllComponents();
    EXPECT_THAT(diary.read(), ElementsAre("removed 0: 5", "removed 1", "removed 2"));
}

TEST(Entity, RefusesMistakesBeforeAnythingChanges) {
    Beach beach;
    Pebble& pebble = beach.add(1);
    Pebble& gone = beach.CreateEntity();
    gone.Destroy();
    Holder holder, stranger;
    pebble.Retain(holder);
    // A local record is enough, because both calls that get it are refused before anything is
    // stored.
    ColorComponent record;

    const struct {
        std::function<void()> mistake;
        std::string message;
    } cases[] = {
        {[&] { pebble.AddComponent(ColorIndex, record); },
         "Cannot add component 'Color' to Entity_0(ColorComponent)!\nEntity already has a component at index "
         "0!\n"
         "You should check if an entity already has the component before adding it or use "
         "entity.ReplaceComponent()."},
        {[&] { pebble.RemoveComponent(SizeIndex); },
         "Cannot remove component 'Size' from Entity_0(ColorComponent)!\nEntity does not have a component at "
         "index "
         "1!\nYou should check if an entity has the component before removing it."},
        {[&] { pebble.size(); },
         "Cannot get component 'Size' from Entity_0(ColorComponent)!\nEntity does not have a component at "
         "index "
         "1!\nYou should check if an entity has the component before getting it."},
        {[&] { gone.AddComponent(ColorIndex, record); },
         "Cannot add component 'Color' to Entity_1()!\nEntity is not enabled!\nThe entity has already been "
         "destroyed. You cannot modify destroyed entities."},
        {[&] { gone.Destroy(); },
         "Cannot destroy Entity_1()!\nEntity is not enabled!\nThe entity has already been destroyed. You "
         "cannot "
         "modify destroyed entities."},
        {[&] { pebble.Retain(holder); },
         "'a holder' cannot retain Entity_0(ColorComponent)!\nEntity is already retained by this "
         "object!\nThe entity "
         "must be released by this object first."},
        {[&] { pebble.Release(stranger); },
         "'a holder' cannot release Entity_0(ColorComponent)!\nEntity is not retained by this object!\nAn "
         "entity can "
         "only be released from objects that retain it."},
    };
    for (const auto& each : cases) EXPECT_EQ(failure(each.mistake), each.message);
    // After all the refusals the color is still 1, and there are still two owners: the context and
    // the holder.
    EXPECT_EQ(pebble.color(), 1);
    EXPECT_EQ(pebble.retainCount(), 2);

    pebble.Release(holder);
    // The context is the last owner now. It can't be released while the entity is alive, since an
    // entity without owners would be free for reuse although the context still has it.
    EXPECT_THROW(pebble.Release(beach), EntityIsNotDestroyedException);
    EXPECT_TRUE(beach.HasEntity(pebble));
}

TEST(Entity, IsReusedOnlyWhenNobodyHoldsIt) {
    Beach beach;
    Holder holder;
    Pebble& held = beach.add(1);
    Pebble& free = beach.add(2);
    held.Retain(holder);
    int released = 0;
    held.OnEntityReleased += [&](Entity&) { ++released; };

    held.Destroy();
    free.Destroy();
    // Both entities have left the context, but only the one without another owner is ready for
    // reuse. The held one waits, and its release isn't told yet.
    EXPECT_EQ(beach.count(), 0);
    EXPECT_EQ(beach.retainedEntitiesCount(), 1);
    EXPECT_EQ(beach.reusableEntitiesCount(), 1);
    EXPECT_EQ(released, 0);
    EXPECT_EQ(
        failure([&] { beach.DestroyAllEntities(); }),
        "'Beach' detected retained entities although all entities got destroyed!\nDid you release all "
        "entities? "
        "Try calling systems.DeactivateReactiveSystems()before calling context.DestroyAllEntities() to avoid "
        "memory leaks.Do not forget to activate them back when needed.\nEntity_0() - a holder");

    held.Release(holder);
    EXPECT_EQ(released, 1);
    // The free entity went back when it was destroyed and the held one later, at its release, so
    // the held one comes out first. It gets a new number: 0 and 1 are taken, so it becomes 2.
    Pebble& again = beach.CreateEntity();
    EXPECT_EQ(&again, &held) << "the last one released comes first";
    EXPECT_EQ(again.toString(), "Entity_2()");
    EXPECT_EQ(&beach.CreateEntity(), &free);

    // Reset starts the numbers over: the next entity is 0, where it would have been 4.
    beach.Reset();
    EXPECT_EQ(beach.CreateEntity().creationIndex(), 0);
}

TEST(Entity, HasItsComponentsUntilItsEndIsTold) {
    Beach beach;
    Pebble& pebble = beach.add(7);
    std::vector<std::string> told;
    const auto tell = [&](const char* when) {
        // The text is captured by value because the parameter ends when tell returns, long before
        // the handler is called.
        return [&, when](IContext&, Entity& entity) {
            told.push_back(when + entity.toString() + (beach.HasEntity(entity) ? " here" : " away"));
        };
    };
    beach.OnEntityWillBeDestroyed += tell("before: ");
    beach.OnEntityDestroyed += tell("after: ");
    pebble.OnDestroyEntity += [&](Entity&) { told.push_back("own"); };
    pebble.Destroy();
    // The order of the end: the entity leaves the context first, still with its components for the
    // listeners of the first event. Then the components go, and the entity's own event comes last.
    EXPECT_THAT(told, ElementsAre("before: Entity_0(ColorComponent) away", "after: Entity_0() away", "own"));
}

// Listeners may undo, repeat or end what they hear of.
TEST(Entity, CanBeChangedWhileItTellsOfAChange) {
    Beach beach;
    auto& colors = beach.GetGroup(PebbleMatcher::Color());
    std::vector<int> seen;
    colors.OnEntityAdded += [&](IGroup&, Entity& entity, int, IComponent& component) {
        seen.push_back(static_cast<ColorComponent&>(component).Value);
        auto& pebble = static_cast<Pebble&>(entity);
        // Each answer changes the entity within the call: color 1 leads to 2, 2 leads to 3, and
        // the third call destroys it. All of this happens before add returns.
        if (seen.size() < 3)
            pebble.color(seen.back() + 1);
        else
            pebble.Destroy();
    };
    Pebble& pebble = beach.add(1);
    EXPECT_THAT(seen, ElementsAre(1, 2, 3));
    EXPECT_FALSE(pebble.isEnabled());
    EXPECT_EQ(colors.count(), 0);
    EXPECT_EQ(beach.reusableEntitiesCount(), 1);
    // Three nested changes used three records. A record returned twice would make the pool larger
    // than 3, and a lost one would make it smaller.
    EXPECT_EQ(pebble.GetComponentPool(ColorIndex).size(), 3u) << "each record came back once";
}

// The first listener of a change destroys the entity; the others hear of it all the same.
TEST(Entity, IsNotReusedWhileOthersStillHearOfIt) {
    Beach beach;
    // This group is made first, so its listener destroys the entity before the group below tells
    // the collector of the same change.
    beach.GetGroup(PebbleMatcher::Color()).OnEntityAdded +=
        [](IGroup&, Entity& entity, int, IComponent&) { entity.Destroy(); };
    auto& both = beach.GetGroup(PebbleMatcher::AnyOf(PebbleMatcher::Color(), PebbleMatcher::Size()));
    Collector late({{&both, GroupEvent::Added}});

    Pebble& pebble = beach.CreateEntity();
    Pebble* successor = nullptr;
    // Asks for a new entity in the middle of the old one's end, when handing out the same object
    // again would mix up two lives.
    pebble.OnDestroyEntity += [&](Entity&) { successor = &beach.CreateEntity(); };
    pebble.color(1);
    EXPECT_NE(successor, &pebble);
    EXPECT_THAT(late.collectedEntities(), ElementsAre(&pebble));
    // The collector owns what it has collected, so the destroyed entity becomes reusable only once
    // the collector is cleared.
    EXPECT_EQ(beach.reusableEntitiesCount(), 0);
    late.ClearCollectedEntities();
    EXPECT_EQ(beach.reusableEntitiesCount(), 1);
    EXPECT_EQ(&beach.CreateEntity(), &pebble);
    // The entity comes out of the pool once. Getting it a second time would mean that it had been
    // put back twice.
    EXPECT_NE(&beach.CreateEntity(), &pebble);
}

TEST(Entity, RecordsServeAgain) {
    Beach beach;
    Pebble& first = beach.add(4);
    Pebble& second = beach.CreateEntity();
    IComponent& record = first.GetComponent(ColorIndex);
    first.RemoveComponent(ColorIndex);
    // Both entities draw on the same pool, so the record that the first gave up serves the second.
    // It isn't reset on the way and still says 4.
    auto& reused = second.CreateComponent<ColorComponent>(ColorIndex);
    EXPECT_EQ(&reused, &record);
    EXPECT_EQ(reused.Value, 4) << "whoever fills it sets all fields";
}

TEST(Context, ClonesWhatAnEntityHas) {
    Beach beach;
    Pebble& original = beach.add(4);
    original.size(5);
    Pebble& all = beach.CloneEntity(original);
    Pebble& part = beach.CloneEntity(original, false, {SizeIndex});
    // The original changes after the cloning. The clone keeps its 4, so it has a record of its own
    // and doesn't share the original's.
    original.color(6);
    EXPECT_EQ(all.toString(), "Entity_1(ColorComponent, SizeComponent)");
    EXPECT_EQ(all.color(), 4);
    EXPECT_EQ(part.toString(), "Entity_2(SizeComponent)");
    EXPECT_EQ(part.size(), 5);

    // From here on a new entity already has color 0 when the cloning starts to copy. With true the
    // copy replaces it and gives 6; without it the copy is an addition and is refused.
    beach.OnEntityCreated += [](IContext&, Entity& entity) { static_cast<Pebble&>(entity).color(0); };
    EXPECT_EQ(beach.CloneEntity(original, true).color(), 6);
    EXPECT_THROW(beach.CloneEntity(original), EntityAlreadyHasComponentException);
}

TEST(Context, RefusesAnIncompleteDescription) {
    struct Wrong : Context<Pebble> {
        // Announces four components while PebbleInfo names three, so the constructor has to throw.
        Wrong() : Context(4, 0, PebbleInfo) {}
    };
    EXPECT_EQ(
        failure([] { Wrong(); }),
        "Invalid ContextInfo for 'Beach'!\nExpected 4 componentName(s) but got 3:\nColor\nSize\nFrozen");
}
