// Collectors and the systems that live on them.
#include "small_context.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Writes down the colours of each pass, and does what the test asks for on top.
class RecordingSystem final : public ReactiveSystem<Pebble> {
public:
    RecordingSystem(Beach& beach, std::initializer_list<TriggerOnEvent<Pebble>> triggers)
        : ReactiveSystem(beach, triggers) {}

    // Turns away an entity that has no colour, such as a destroyed one, because Execute below
    // reads the colour of whatever gets through.
    std::function<bool(Pebble&)> filter = [](Pebble& pebble) { return pebble.HasComponent(ColorIndex); };
    std::function<void(Pebble&)> work = [](Pebble&) {};

    // Calls through the interface because the override that takes entities hides the Execute
    // without arguments. The record is cleared here and not in Execute, so a nested call of
    // Execute adds to the same record.
    std::vector<int> pass() {
        seen_.clear();
        static_cast<IExecuteSystem&>(*this).Execute();
        return seen_;
    }
    int waiting() const { return collector_.count(); }

protected:
    bool Filter(Pebble& pebble) override { return filter(pebble); }
    void Execute(Entities pebbles) override {
        for (Pebble& pebble : pebbles) {
            // Noted before the work runs, since the work may change the colour or throw.
            seen_.push_back(pebble.color());
            work(pebble);
        }
    }

private:
    std::vector<int> seen_;
};

// The beach is declared first, so the system and its collector are gone before the context they
// listen to.
struct Reactive : testing::Test {
    Beach beach;
    RecordingSystem system{beach, {PebbleMatcher::Color().Added()}};
};

}  // namespace

TEST_F(Reactive, SeesEachChangedEntityOnceInOrder) {
    Pebble& first = beach.add(1);
    Pebble& second = beach.add(2);
    // The entity is already waiting with colour 1. It keeps its one place in front of the second,
    // and the pass reads the colour of that moment, 3.
    first.color(3);
    EXPECT_EQ(first.retainCount(), 3) << "by the context, the group and the collector";
    EXPECT_THAT(system.pass(), ElementsAre(3, 2));
    EXPECT_THAT(system.pass(), IsEmpty());
    second.color(4);
    EXPECT_THAT(system.pass(), ElementsAre(4));
    EXPECT_EQ(second.retainCount(), 2);
}

TEST_F(Reactive, WatchesWhatItWasToldTo) {
    RecordingSystem frozen(beach, {PebbleMatcher::Frozen().Removed()});
    // Two triggers feed one collector. The passes below show 1 whichever component changed,
    // because the record holds colours.
    RecordingSystem both(beach, {PebbleMatcher::Frozen().AddedOrRemoved(), PebbleMatcher::Size().Added()});
    Pebble& pebble = beach.add(1);
    pebble.frozen(true);
    EXPECT_THAT(frozen.pass(), IsEmpty());
    EXPECT_THAT(both.pass(), ElementsAre(1));
    pebble.frozen(false);
    EXPECT_THAT(frozen.pass(), ElementsAre(1));
    EXPECT_THAT(both.pass(), ElementsAre(1));
    pebble.size(1);
    EXPECT_THAT(both.pass(), ElementsAre(1));
}

TEST_F(Reactive, HoldsTheDestroyedUntilTheyWereOffered) {
    // The collector still holds the entity after Destroy, so the context can't reuse it yet. The
    // pass filters it out, having no colour, and lets go of it all the same.
    beach.add(1).Destroy();
    EXPECT_EQ(beach.retainedEntitiesCount(), 1);
    EXPECT_THAT(system.pass(), IsEmpty());
    EXPECT_EQ(beach.reusableEntitiesCount(), 1);
}

TEST_F(Reactive, LeavesItsOwnChangesToTheNextPass) {
    // Colour 1 becomes 2 in the first pass and 3 in the second; the third changes nothing, so the
    // fourth is empty. A change made at work must therefore reach a collector that was emptied
    // beforehand.
    system.work = [](Pebble& pebble) {
        if (pebble.color() < 3) pebble.color(pebble.color() + 1);
    };
    beach.add(1);
    EXPECT_THAT(system.pass(), ElementsAre(1));
    EXPECT_THAT(system.pass(), ElementsAre(2));
    EXPECT_THAT(system.pass(), ElementsAre(3));
    EXPECT_THAT(system.pass(), IsEmpty());
}

TEST_F(Reactive, CanBeEnteredAgainFromItsOwnWork) {
    std::vector<int> inner;
    system.work = [&](Pebble& pebble) {
        // Ends the nesting: 1 becomes 10, and the inner pass returns here. Without it the colours
        // would grow and the passes nest on and on.
        if (pebble.color() >= 10) return;
        pebble.color(pebble.color() * 10);  // the inner pass gets the very entity that the outer one holds
        IExecuteSystem& again = system;
        again.Execute();
        // Three holders are left here: the context, the group and the outer pass.
        inner.push_back(pebble.retainCount());
    };
    beach.add(1);
    beach.add(2);
    EXPECT_THAT(system.pass(), ElementsAre(1, 10, 2, 20));
    EXPECT_THAT(inner, ElementsAre(3, 3)) << "the inner pass let go of it, the outer one didn't yet";
    for (Pebble& pebble : beach.GetEntities()) EXPECT_EQ(pebble.retainCount(), 2);
}

TEST_F(Reactive, AFailureLeavesNothingHeld) {
    Pebble& good = beach.add(1);
    beach.add(2);
    system.filter = [](Pebble& pebble) {
        if (pebble.color() == 2) throw std::runtime_error("bad colour");
        return true;
    };
    // The filter throws after the good entity was let through. The pass gives up its own hold but
    // leaves the collector full, so the next pass is offered both again.
    EXPECT_THROW(system.pass(), std::runtime_error);
    EXPECT_EQ(good.retainCount(), 3) << "only the collector still has it";
    system.filter = [](Pebble&) { return true; };
    system.work = [](Pebble&) { throw std::runtime_error("bad work"); };
    // This time the collector was emptied before the work began, so the failure drops the second
    // entity too, though its turn never came.
    EXPECT_THROW(system.pass(), std::runtime_error);
    EXPECT_EQ(good.retainCount(), 2);
    EXPECT_THAT(system.pass(), IsEmpty()) << "what was at work isn't offered again";
}

TEST_F(Reactive, HearsNothingWhileItIsInactive) {
    Pebble& pebble = beach.add(1);
    // Lets go of what was already collected, so the change to colour 1 is lost along with the one
    // made while inactive.
    system.Deactivate();
    EXPECT_EQ(pebble.retainCount(), 2);
    pebble.color(2);
    system.Activate();
    // A second activation changes nothing that the passes can see: colour 3 is still offered once.
    system.Activate();
    EXPECT_THAT(system.pass(), IsEmpty());
    pebble.color(3);
    EXPECT_THAT(system.pass(), ElementsAre(3));
    EXPECT_EQ(system.waiting(), 0);
}

TEST(UnfilteredReactiveSystem, DropsTheChangesThatItsTriggerMakes) {
    struct Counting final : UnfilteredReactiveSystem<Pebble> {
        explicit Counting(Beach& beach)
            : UnfilteredReactiveSystem(beach, {PebbleMatcher::Color().Added()}), beach(beach) {}
        // Adding a pebble sets off this system's own trigger. Two changes give one call, and the
        // pebble made in it gives none, so the second Execute leaves the count at 1.
        void Trigger() override {
            ++count;
            beach.add(count);
        }
        // A local class can't use the variables of the function around it, so it needs a reference
        // of its own.
        Beach& beach;
        int count = 0;
    };
    Beach beach;
    Counting system(beach);
    system.Execute();
    EXPECT_EQ(system.count, 0);
    beach.add(1);
    beach.add(2);
    system.Execute();
    system.Execute();
    EXPECT_EQ(system.count, 1);
}
